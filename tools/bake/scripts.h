#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace bake {

/// Somebody who speaks: the number of the name, and the portrait or 0.
struct Speaker {
    int name = 0, portrait = 0;
};
using Cast = std::map<std::string, Speaker, std::less<>>;

/// People of a map by name, with their field characters.
using People = std::map<std::string, int, std::less<>>;

/// One line of a script. Indented lines belong to the one above them.
struct ScriptLine {
    int number = 0;  ///< in its file
    int indent = 0;
    std::string text;
};
using ScriptLines = std::vector<ScriptLine>;

/// Lines without remarks and white space at their ends; blank ones stay, they end pages.
ScriptLines read_script(std::string_view source);
/// What is wrong, with the line's number.
[[noreturn]] void script_error(const ScriptLine& line, const std::string& what);

/// "NAME 1 2" a line.
Cast read_cast(std::string_view source);

/// Words between blanks.
std::vector<std::string> words_of(std::string_view text);

/// The text in the game's own character set.
std::string to_sjis(const ScriptLine& line);

/// A condition on the story: "flag 60 = 1", "value 2 >= 30".
struct ScriptCondition {
    bool flag = false;
    int element = 0;
    std::string comparison;
    int number = 0;
};
/// Conditions joined by "and".
std::vector<ScriptCondition> read_conditions(const ScriptLine& line,
                                             const std::vector<std::string>& words,
                                             std::size_t from);

/// Messages of one block of sections: texts, choices, branches and commands.
class MessageWriter {
  public:
    MessageWriter(const Cast& cast, const People& people) : cast_(cast), people_(people) {}

    /// A section with the lines below `from` that are indented deeper; `from` moves past them.
    void section(int number, const ScriptLines& lines, std::size_t& from);
    const std::string& bytes() const { return bytes_; }

  private:
    void line(std::string_view bytes) { (bytes_ += bytes) += '\0'; }
    void end_page(std::string_view how);
    void introduce(const ScriptLines& lines, std::size_t from, int indent);
    void body(const ScriptLines& lines, std::size_t& from, int indent, int depth);
    void speech(const ScriptLines& lines, std::size_t& from, std::size_t colon);
    void command(const ScriptLine& line);
    void put_numbers(std::vector<std::string>& words, bool moves) const;
    void choice(const ScriptLines& lines, std::size_t& from, int indent, int depth);
    void branch(const ScriptLines& lines, std::size_t& from, int indent, int depth);
    const Speaker& speaker(const ScriptLine& line, std::string_view name) const;

    const Cast& cast_;
    const People& people_;
    std::string bytes_;
    bool page_open_ = false, has_text_ = false;
    int next_section_ = 1000;  ///< for answers and branches
};

/// The byte code of a program: operations by name, labels and variables.
std::string assemble(const ScriptLines& lines, std::size_t& from);

/// A whole script as the game reads it.
std::string compile_script(std::string_view source, const Cast& cast);

}  // namespace bake
