#include <algorithm>
#include <optional>
#include <stdexcept>

#include "bake/scripts.h"
#include "runtime/text/utf8.h"

namespace bake {
namespace {

constexpr std::string_view kSeparator = " · ";

/// Whether the lines below this one may belong to it.
bool can_open_block(std::string_view text) {
    constexpr std::string_view kOpening[] = {"talk ",  "event ", "touch ", "look ", "shared ",
                                             "scene ", "if ",    "else ",  "?"};
    return std::ranges::any_of(kOpening, [&](std::string_view w) { return text.starts_with(w); });
}

/// Returns the position of the colon that ends a condition, such as "4 < 120: Brr." (while the
/// story's value 4 is below 120), or nothing if the line doesn't begin with a condition.
std::optional<std::size_t> condition_colon(const ScriptLine& line) {
    const std::string_view text = line.text;
    const std::size_t colon = text.find(": ");
    const bool is_speech = text.starts_with(':') || text.find(kSpeakerColon) < colon;
    if (is_speech || text.starts_with('@')) return std::nullopt;
    if (colon != text.npos) return colon;
    // A colon at the end of the line ends a condition, too. If such a line isn't indented, it is
    // the label of a program.
    if (line.indent > 0 && text.ends_with(':')) return text.size() - 1;
    return std::nullopt;
}

/// Whether a text names its speaker. A colon behind the first sentence belongs to the text.
bool has_speaker(std::string_view said) {
    const std::size_t colon = said.find(kSpeakerColon);
    return colon != said.npos && colon < std::min(said.find("「"), said.find("。"));
}

/// Adds a line. The text behind a condition, as in "4 < 120: Brr.", becomes a line of its own below
/// the condition. In "4 < 120: ：Cold water." the narrator speaks, in "4 < 120: タミー：Brr." it is
/// タミー, and otherwise the person that the party talks to.
void add_statement(ScriptLines& lines, ScriptLine line) {
    const std::optional<std::size_t> colon = condition_colon(line);
    if (!colon) return lines.push_back(std::move(line));
    ScriptLine speech{line.number, line.indent + 1, line.text.substr(*colon + 1)};
    line.text.resize(*colon);
    if (!can_open_block(line.text + " ")) line.text = "case " + line.text;
    lines.push_back(std::move(line));
    if (speech.text.empty()) return;
    speech.text.erase(0, 1);  // the space behind the colon
    if (!has_speaker(speech.text)) speech.text.insert(0, kTalkPartnerSpeaks);
    lines.push_back(std::move(speech));
}

/// Returns the first word of a line that places people or things, or an empty text for other lines.
std::string_view placing_word(std::string_view text) {
    for (const std::string_view word : {"person ", "thing ", "cast "})
        if (text.starts_with(word)) return word;
    return "";
}

/// Splits "a · b · c" into three lines. If `a` can have lines below it, `b` and `c` belong to it.
void add_line(ScriptLines& lines, const ScriptLine& line) {
    std::string_view remaining = line.text;
    int indent = line.indent;
    const std::string_view first_word = placing_word(remaining);
    const int below = indent + (can_open_block(line.text + " ") || condition_colon(line));
    while (true) {
        const std::size_t end = std::min(remaining.find(kSeparator), remaining.size());
        std::string piece(remaining.substr(0, end));
        // In "person A at 1 1 · B at 2 2", "person" also applies to B.
        const std::size_t at = piece.find(" at ");
        const bool begins_with_name = at != piece.npos && at == piece.find(' ');
        if (begins_with_name) piece.insert(0, first_word);
        add_statement(lines, {line.number, indent, std::move(piece)});
        if (end == remaining.size()) return;
        remaining.remove_prefix(end + kSeparator.size());
        indent = below;
    }
}

/// Whether a line continues the text of a speaker above it.
bool continues_text(const ScriptLines& lines, std::size_t at) {
    const int indent = lines[at].indent;
    while (at-- > 0 && !lines[at].text.empty()) {
        const std::string_view text = lines[at].text;
        if (lines[at].indent < indent)
            return text.starts_with(kTalkPartnerSpeaks) ||
                   (text.find(kSpeakerColon) != text.npos && text[0] != '@');
    }
    return false;
}

/// Makes the first letter wide in lines of text such as "if you like", so that they aren't taken
/// for conditions. Unlike them, a condition has lines below it. The game shows all letters wide.
void distinguish_text_from_conditions(ScriptLines& lines) {
    for (std::size_t at = 0; at < lines.size(); ++at) {
        std::string& text = lines[at].text;
        const bool looks_like_condition =
            text.starts_with("if ") || text.starts_with("case ") || text.starts_with("else");
        if (!looks_like_condition || !continues_text(lines, at)) continue;
        std::size_t next = at + 1;
        while (next < lines.size() && lines[next].text.empty()) ++next;
        if (next < lines.size() && lines[next].indent > lines[at].indent) continue;
        std::string wide_letter;
        rt::append_character(wide_letter, U'ａ' + static_cast<char32_t>(text[0] - 'a'));
        text.replace(0, 1, wide_letter);
    }
}

/// Whether a word is a coordinate such as "12" or "7.5", optionally followed by a comma.
bool is_coordinate(std::string_view word) {
    return !word.empty() && word[0] >= '0' && word[0] <= '9' &&
           word.find_first_not_of("0123456789.,") == word.npos;
}

/// Adds a number of cells to a coordinate: "7.5," plus 10 is "17.5,".
std::string shifted_coordinate(std::string_view coordinate, int cells) {
    const std::size_t digits =
        std::min(coordinate.find_first_not_of("0123456789"), coordinate.size());
    const int whole_cells = std::stoi(std::string(coordinate.substr(0, digits)));
    return std::to_string(whole_cells + cells) + std::string(coordinate.substr(digits));
}

/// A position in a line and the text that replaces it.
struct ResolvedPosition {
    std::size_t length;
    std::string text;
};

/// Resolves a position such as "potter 6 4", which begins at `start`. Returns nothing if there is
/// no position in a room.
std::optional<ResolvedPosition> resolve_position(std::string_view line, std::size_t start,
                                                 const RoomCorners& corners) {
    const auto word_at = [&](std::size_t at) { return line.substr(at, line.find(' ', at) - at); };
    const std::string_view name = word_at(start);
    const auto corner = corners.find(name);
    const std::size_t x_start = start + name.size() + 1;
    if (corner == corners.end() || x_start >= line.size()) return std::nullopt;
    const std::string_view x = word_at(x_start);
    const std::size_t y_start = x_start + x.size() + 1;
    if (y_start >= line.size()) return std::nullopt;
    const std::string_view y = word_at(y_start);
    if (!is_coordinate(x) || !is_coordinate(y)) return std::nullopt;
    const auto& [left, top] = corner->second;
    return ResolvedPosition{y_start + y.size() - start,
                            shifted_coordinate(x, left) + " " + shifted_coordinate(y, top)};
}

}  // namespace

void resolve_room_positions(ScriptLine& line, const RoomCorners& corners) {
    // A position is counted from the corner of a room if the name of the room is between one of
    // these words and the position. This only works for rooms of the script's own map.
    constexpr std::string_view kPositionWords[] = {"at", "to", "here", "touch", "way"};
    std::string& text = line.text;
    for (std::size_t at = 0, space = 0; (space = text.find(' ', at)) != text.npos; at = space + 1) {
        const std::string_view word = std::string_view(text).substr(at, space - at);
        if (std::ranges::count(kPositionWords, word) == 0) continue;
        const std::size_t start = space + 1;
        if (const auto position = resolve_position(text, start, corners))
            text.replace(start, position->length, position->text);
    }
}

void script_error(const ScriptLine& line, const std::string& message) {
    throw std::runtime_error("line " + std::to_string(line.number) + ": " + message);
}

bool is_number(std::string_view word) {
    return !word.empty() && word.find_first_not_of("0123456789") == word.npos;
}

std::string did_you_mean(std::string_view word, const std::vector<std::string>& options) {
    const std::string suggestion = tables::closest_word(word, options);
    return suggestion.empty() ? "" : "; did you mean " + suggestion + "?";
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
    distinguish_text_from_conditions(lines);
    return lines;
}

WordReader::WordReader(const ScriptLine& line, std::string_view text) : line_(line) {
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

std::string_view WordReader::peek(std::size_t ahead) const {
    return next_ + ahead < words_.size() ? std::string_view(words_[next_ + ahead]) : "";
}

bool WordReader::accept(std::string_view word) {
    if (at_end() || words_[next_] != word) return false;
    ++next_;
    return true;
}

std::string WordReader::read_word(std::string_view expected) {
    if (at_end()) fail("this line ends too early; expected " + std::string(expected));
    return words_[next_++];
}

int WordReader::read_number(std::string_view expected) {
    const std::string word = read_word(expected);
    std::size_t end = 0;
    int number = 0;
    try {
        number = std::stoi(word, &end, 0);
    } catch (const std::exception&) {
    }
    if (end != word.size()) fail("expected " + std::string(expected) + ", not '" + word + "'");
    return number;
}

std::string WordReader::read_coordinate() {
    const std::string word = read_word("a coordinate, such as 12 or 7.5");
    const bool is_valid = word.find_first_not_of("0123456789.") == word.npos;
    if (!is_valid)
        fail("'" + word + "' is neither a coordinate, such as 12 or 7.5, nor a room of this map");
    return word;
}

std::string WordReader::read_meaning(const Names& names, NameKind kind) {
    const std::string name = read_word("a name");
    if (std::string meaning = names.find(kind, name); !meaning.empty()) return meaning;
    if (name.find_first_not_of("-0123456789") == name.npos) return name;  // a number means itself
    fail("unknown name '" + name + "'" + did_you_mean(name, names.all(kind)));
}

int WordReader::read_id(const Names& names, NameKind kind) {
    return std::stoi(read_meaning(names, kind));
}

std::string WordReader::read_remaining_words() {
    std::string text;
    for (; !at_end(); ++next_)
        text += (text.empty() || words_[next_] == "," ? "" : " ") + words_[next_];
    return text;
}

void WordReader::expect_end() const {
    if (!at_end()) fail("unexpected '" + words_[next_] + "'");
}

}  // namespace bake
