/*
 * Turns the lines of a text program into bytes in a single pass. A line holds an operation with
 * its operands, a label, raw bytes or the names of variables. Names become numbers through one
 * LabelIds per program, which labels and variables share. No addresses are computed here: the
 * bytes only contain markers with these numbers, both where a name is used and where its place is.
 * Variables are collected on the way and get their storage at the end.
 */
#include <algorithm>

#include "bake/scripts.h"

namespace bake {
namespace {

// Kinds of operands.
constexpr char kLabel = 'L', kNumber = 'N', kNumberOrVariable = 'V', kChangedVariable = 'D';

// One word is read and two bytes are written for each character of `operands`, so "jump-equal"
// with "VVL" takes 1 + 3 * 2 = 7 bytes.
struct Operation {
    std::string_view name;
    int code;
    std::string_view operands;  ///< their kinds, such as "VL" for a number or variable and a label
};
constexpr Operation kOperations[] = {
    {"pause", 0, ""},          {"jump", 1, "L"},
    {"message", 2, "L"},       {"find-characters", 6, "L"},
    {"find-kind", 7, "L"},     {"jump-equal", 9, "VVL"},
    {"jump-other", 10, "VVL"}, {"jump-below", 11, "VVL"},
    {"jump-above", 12, "VVL"}, {"add", 15, "DV"},
    {"subtract", 16, "DV"},    {"let", 21, "DV"},
    {"section", 22, "LV"},     {"set-flag", 23, "VV"},
    {"set-value", 24, "NV"},   {"jump-flag", 25, "VVL"},
    {"get-flag", 27, "DV"},    {"get-value", 28, "DN"},
    {"call", 29, "L"},         {"return", 31, ""},
    {"position", 32, "DL"},    {"leave-map", 33, "V"},
    {"walk", 34, "L"},         {"item", 36, "VVV"},
    {"event-number", 38, "D"}, {"open-box", 39, "D"},
    {"parameter", 41, "VD"},   {"effect", 42, "VVVVV"},
    {"music", 43, "V"},        {"sound", 45, "V"},
    {"table", 46, "VL"},
};

/// Assigns numbers to the labels and variables of a program. The first five labels are those of the
/// script's tables, which have the same numbers in all scripts.
class LabelIds {
  public:
    // A name gets its number at its first use, be it a jump or the label itself, so jumping
    // forward needs no second pass. The first new name gets 20, the next one 21.
    int operator[](const std::string& name) {
        const auto [found, is_new] = numbers_.try_emplace(name, next_);
        if (is_new) ++next_;
        return found->second;
    }

  private:
    static constexpr int kFirstFree = 20;
    std::map<std::string, int> numbers_{
        {"characters", 1}, {"kinds", 2}, {"messages", 3}, {"shared", 4}, {"events", 5}};
    int next_ = kFirstFree;
};

constexpr int kFirstNameCode = 0xfc, kLastNameCode = 0xfe;  ///< the next byte is a name's number

std::string name_code(int number) {
    return {static_cast<char>(kFirstNameCode), static_cast<char>(number)};
}
/// Marks the place of a label or variable in the program.
std::string label_code(int number) { return '\xff' + name_code(number); }

// For "add x 5", where x is the first new name, the operands become fc 14 (name number 20) and 05
// 00, behind the operation's code 0f.
std::string operand_code(const ScriptLine& line, char kind, const std::string& word,
                         LabelIds& labels) {
    if (!is_number(word)) {
        if (kind == kNumber) script_error(line, "expected a number, not '" + word + "'");
        return name_code(labels[word]);
    }
    if (kind == kLabel || kind == kChangedVariable)
        script_error(line, "expected a name, not '" + word + "'");
    const int number = std::stoi(word), low_byte = number & 0xff;
    // Both 252 (0x00fc) and 508 (0x01fc) fail, since the low byte comes first and would look like
    // the start of a name.
    if (kind == kNumberOrVariable && low_byte >= kFirstNameCode && low_byte <= kLastNameCode)
        script_error(line, "the number " + word +
                               " can't be used here, because its lowest byte is a command");
    // The braces build a string of exactly two characters, so a zero byte is kept.
    return {static_cast<char>(low_byte), static_cast<char>(number >> 8)};
}

}  // namespace

std::string assemble_program(const ScriptLines& lines, std::size_t& from) {
    LabelIds labels;
    std::string bytes;
    std::vector<std::string> variables;
    const auto belongs = [](const ScriptLine& line) {
        // An unindented line with other text ends the program, and `from` stays at that line for
        // the caller.
        return line.indent > 0 || line.text.empty() || line.text.ends_with(':');
    };
    for (; from < lines.size() && belongs(lines[from]); ++from) {
        const ScriptLine& line = lines[from];
        WordReader words(line);
        if (words.at_end()) continue;
        const std::string name = words.read_word("an operation");
        if (name == "variables") {
            while (!words.at_end()) variables.push_back(words.read_word("a variable"));
        } else if (name.ends_with(':')) {
            bytes += label_code(labels[name.substr(0, name.size() - 1)]);
        } else if (name == "bytes") {
            while (!words.at_end()) bytes += static_cast<char>(words.read_number());
        } else {
            const auto* operation = std::ranges::find(kOperations, name, &Operation::name);
            if (operation == std::end(kOperations)) words.fail("there is no operation " + name);
            bytes += static_cast<char>(operation->code);
            for (const char kind : operation->operands)
                bytes += operand_code(line, kind, words.read_word("an operand"), labels);
        }
        words.expect_end();
    }
    // Variables are stored after the code, with two bytes each.
    for (const std::string& name : variables) {
        bytes += label_code(labels[name]) + std::string(2, '\0');
    }
    return bytes;
}

}  // namespace bake
