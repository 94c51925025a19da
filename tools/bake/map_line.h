#pragma once

#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace bake {

/// Thrown for an error in a line. The caller adds the file and line number.
struct LineError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

/// Reads a line of a map word by word. A comma after a number is a separate word, and two spaces
/// before "#" start a comment.
class Line {
  public:
    Line(const std::string& text, int number);

    int number() const { return number_; }
    bool at_end() const { return next_ == words_.size(); }
    /// Skips the next word and returns true if it is `word`.
    bool accept(std::string_view word);
    /// Whether the next word is a number.
    bool is_number_next() const;

    /// These functions read the next word or value. If it is missing, they throw an error that
    /// names what was expected.
    std::string read_word(std::string_view expected);
    char read_letter();
    int read_integer(std::string_view expected);
    /// Reads a position or length in cells, which may end in .5, and returns it in half cells.
    int read_half_cells(std::string_view expected);
    /// Reads a direction and returns it as a value of `Facing`.
    int read_direction();

    void expect(std::string_view word);
    void expect_end() const;

  private:
    double read_number(std::string_view expected);

    std::vector<std::string> words_;
    std::size_t next_ = 0;
    int number_;
};

/// Returns "; did you mean …?" with the names that are most similar to this one, or an empty
/// string.
std::string similar_names(std::string_view name, const std::vector<std::string_view>& names);

}  // namespace bake
