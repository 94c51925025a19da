#include <algorithm>
#include <stdexcept>

#include "bake/scripts.h"

namespace bake {
namespace {

constexpr std::string_view kAnd = " · ";

/// Whether the lines below this one may belong to it.
bool opens_block(std::string_view text) {
    constexpr std::string_view kOpening[] = {"talk ",  "event ", "touch ", "look ", "shared ",
                                             "scene ", "if ",    "else ",  "?"};
    return std::ranges::any_of(kOpening, [&](std::string_view w) { return text.starts_with(w); });
}

/// Returns the end of a condition such as "4 < 120: Brr." (while the story's value 4 is below 120),
/// or npos if the line has none. The text behind it becomes a line below the condition, which is
/// spoken by the person that the party talks to. In "4 < 120: ：Cold water." the narrator speaks,
/// in "4 < 120: Tammy：Brr." it is Tammy.
std::size_t end_of_question(const ScriptLine& line) {
    const std::string_view text = line.text;
    const std::size_t colon = text.find(": ");
    if (text.starts_with('@') || text.starts_with(':') || text.find("：") < colon) return text.npos;
    // Labels in programs end with a colon as well.
    return colon == text.npos && line.indent > 0 && text.ends_with(':') ? text.size() - 1 : colon;
}

bool names_speaker(std::string_view said) {
    const std::size_t colon = said.find("：");
    return colon != said.npos && colon < std::min(said.find("「"), said.find("。"));
}

void add_statement(ScriptLines& lines, ScriptLine line) {
    const std::size_t end = end_of_question(line);
    if (end == std::string::npos) return lines.push_back(std::move(line));
    ScriptLine said{line.number, line.indent + 1, line.text.substr(end)};
    if (names_speaker(said.text)) said.text.erase(0, 2);
    line.text.resize(end);
    if (!opens_block(line.text + " ")) line.text = "case " + line.text;
    lines.push_back(std::move(line));
    if (said.text.size() > 1) lines.push_back(std::move(said));
}

/// Splits "a · b · c" into three lines. If `a` can have lines below it, `b` and `c` belong to it.
void add_line(ScriptLines& lines, const ScriptLine& line) {
    std::string_view rest = line.text;
    int indent = line.indent;
    // Reads several people in one line: "person A at 1 1 · B at 2 2".
    const std::string_view people = rest.starts_with("person ")  ? "person "
                                    : rest.starts_with("thing ") ? "thing "
                                    : rest.starts_with("cast ")  ? "cast "
                                                                 : "";
    const int below =
        indent + (opens_block(line.text + " ") || end_of_question(line) != std::string::npos);
    while (true) {
        const std::size_t end = std::min(rest.find(kAnd), rest.size());
        std::string piece(rest.substr(0, end));
        const std::size_t at = piece.find(" at ");
        if (at != piece.npos && at == piece.find(' ')) piece.insert(0, people);
        add_statement(lines, {line.number, indent, std::move(piece)});
        if (end == rest.size()) return;
        rest.remove_prefix(end + kAnd.size());
        indent = below;
    }
}

/// Whether a word is a position such as "12" or "7.5", optionally followed by a comma.
bool is_cell(std::string_view word) {
    return !word.empty() && word[0] >= '0' && word[0] <= '9' &&
           word.find_first_not_of("0123456789.,") == word.npos;
}

std::string moved(std::string_view cell, int by) {
    const std::size_t whole = std::min(cell.find_first_not_of("0123456789"), cell.size());
    return std::to_string(std::stoi(std::string(cell.substr(0, whole))) + by) +
           std::string(cell.substr(whole));
}

}  // namespace

void count_from_corners(ScriptLine& line, const Corners& corners) {
    // A position is counted from the corner of a room if the name of the room is between one of
    // these words and the position. This only works for rooms of the script's own map.
    constexpr std::string_view kBefore[] = {"at", "to", "here", "touch", "way"};
    const auto word_at = [&](std::size_t at) {
        return std::string_view(line.text).substr(at, line.text.find(' ', at) - at);
    };
    for (std::size_t at = 0, next = 0; next != line.text.npos; at = next + 1) {
        next = line.text.find(' ', at);
        if (next == line.text.npos || std::ranges::find(kBefore, word_at(at)) == std::end(kBefore))
            continue;
        const std::string_view name = word_at(next + 1);
        const auto corner = corners.find(name);
        const std::size_t x = next + 1 + name.size() + 1;
        if (corner == corners.end() || x >= line.text.size()) continue;
        const std::size_t y = x + word_at(x).size() + 1;
        if (y >= line.text.size() || !is_cell(word_at(x)) || !is_cell(word_at(y))) continue;
        const std::string place = moved(word_at(x), corner->second.first) + " " +
                                  moved(word_at(y), corner->second.second);
        line.text.replace(next + 1, y + word_at(y).size() - next - 1, place);
    }
}

void script_error(const ScriptLine& line, const std::string& what) {
    throw std::runtime_error("line " + std::to_string(line.number) + ": " + what);
}

bool is_number(std::string_view word) {
    return !word.empty() && word.find_first_not_of("0123456789") == word.npos;
}

std::string did_you_mean(std::string_view word, const std::vector<std::string>& known) {
    const std::string meant = tables::closest_to(word, known);
    return meant.empty() ? "" : "; did you mean " + meant + "?";
}

ScriptLines read_script(std::string_view source) {
    ScriptLines lines;
    for (int number = 1; !source.empty(); ++number) {
        const std::size_t end = std::min(source.find('\n'), source.size());
        std::string_view text = source.substr(0, end);
        source.remove_prefix(std::min(end + 1, source.size()));
        const std::size_t indent = std::min(text.find_first_not_of(' '), text.size());
        text.remove_prefix(indent);
        if (text.starts_with('#')) continue;
        if (const std::size_t remark = text.find(" # "); remark != text.npos)
            text = text.substr(0, remark);
        text = text.substr(0, text.find_last_not_of(" \r") + 1);
        add_line(lines, {number, static_cast<int>(indent), std::string(text)});
    }
    return lines;
}

Words::Words(const ScriptLine& line, std::string_view text) : line_(line) {
    while (!text.empty()) {
        const std::size_t end = std::min(text.find(' '), text.size());
        std::string_view word = text.substr(0, end);
        text.remove_prefix(std::min(end + 1, text.size()));
        // A comma at the end of a word is a separate word. Within a word it belongs to the word.
        const bool comma = word.size() > 1 && word.ends_with(',');
        if (comma) word.remove_suffix(1);
        if (!word.empty()) words_.emplace_back(word);
        if (comma) words_.emplace_back(",");
    }
}

std::string_view Words::peek(std::size_t ahead) const {
    return at_ + ahead < words_.size() ? std::string_view(words_[at_ + ahead]) : "";
}

bool Words::take(std::string_view word) {
    if (done() || words_[at_] != word) return false;
    ++at_;
    return true;
}

std::string Words::next(std::string_view what) {
    if (done()) wrong("this line ends too early; expected " + std::string(what));
    return words_[at_++];
}

int Words::number(std::string_view what) {
    const std::string word = next(what);
    std::size_t end = 0;
    int number = 0;
    try {
        number = std::stoi(word, &end, 0);
    } catch (const std::exception&) {
    }
    if (end != word.size()) wrong("expected " + std::string(what) + ", not '" + word + "'");
    return number;
}

std::string Words::cell() {
    const std::string word = next("a coordinate, such as 12 or 7.5");
    const bool sound = word.find_first_not_of("0123456789.") == word.npos;
    if (!sound)
        wrong("'" + word + "' is neither a coordinate, such as 12 or 7.5, nor a room of this map");
    return word;
}

std::string Words::meaning(const Names& names, Named kind) {
    const std::string name = next("a name");
    if (std::string found = names.find(kind, name); !found.empty()) return found;
    if (name.find_first_not_of("-0123456789") == name.npos) return name;
    wrong("unknown name '" + name + "'" + did_you_mean(name, names.all(kind)));
}

int Words::number_of(const Names& names, Named kind) { return std::stoi(meaning(names, kind)); }

std::string Words::rest() {
    std::string text;
    for (; !done(); ++at_) text += (text.empty() || words_[at_] == "," ? "" : " ") + words_[at_];
    return text;
}

void Words::end() const {
    if (!done()) wrong("unexpected '" + words_[at_] + "'");
}

}  // namespace bake
