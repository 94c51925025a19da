#pragma once

#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace bake {

/// Thrown for a mistake in a line; the reader adds file and number.
struct LineError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

/// One line of a map, taken word by word. A comma after a number is a word of its own,
/// and two blanks before "#" begin a remark.
class Line {
  public:
    Line(const std::string& text, int number);

    int number() const { return number_; }
    bool done() const { return at_ == words_.size(); }
    /// Takes the next word if it is this one.
    bool take(std::string_view word);
    /// Whether a number comes next.
    bool number_ahead() const;

    /// These take what comes next. Each throws when it isn't there, and says what should be.
    std::string word(std::string_view wanted);
    char letter();
    int whole(std::string_view wanted);
    /// A place or length in cells, which may end in .5; returned in half cells.
    int halves(std::string_view wanted);
    /// right 0, up 1, left 2, down 3
    int direction();

    void expect(std::string_view word);
    void expect_end() const;

  private:
    std::vector<std::string> words_;
    std::size_t at_ = 0;
    int number_;
};

/// ` — did you mean …?` with the names that look most like this one.
std::string nearest_names(std::string_view name, const std::vector<std::string_view>& names);

}  // namespace bake
