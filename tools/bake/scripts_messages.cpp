/*
 * Compiles the message lines of a script into the game's message codes, collected in `bytes_`.
 * `section` writes a label, has `introduce` scan the section for portraits and lets `body` pick a
 * method by the look of a line; `choice` and `branch` call `body` again for the lines indented
 * below them. These methods share `from`, which moves past the lines that are used up, and a line
 * that isn't indented deeply enough ends a block. `page_open_` and `has_text_` tell the next step
 * whether a page still has to be ended.
 */
#include <iconv.h>

#include <algorithm>

#include "bake/scripts.h"

namespace bake {
namespace {

constexpr std::string_view kColon = "：";
constexpr int kMostLines = 3, kLongestLine = 34;

/// Characters that writers type and that the game's set has under another number.
constexpr std::pair<std::string_view, std::string_view> kSameLook[] = {
    {"〜", "～"}, {"−", "－"}, {"—", "―"}};

/// Commands by name. "{1}" is the first word behind the name, "{2:2}" the second one with two
/// digits, "{*}" everything. People may be given by name.
struct Command {
    std::string_view name, code;
    bool alone = false;  ///< the next page waits for it
};
// Words count from the command's own name at 0, so "{1}" is the first argument; "{2*}" takes the
// second and the rest. "music 7" becomes "%M007%", and "move party a b" becomes "%m0(a b)%" after
// `put_numbers` has replaced "party".
constexpr Command kCommands[] = {
    {"flag", "%F({1},{2})%"},
    {"value", "%H({1},{2})%"},
    {"add", "%A({1},{2})%"},
    {"gold", "%y({1})%"},
    {"item", "%i({1},{2},{3})%"},
    {"take", "%I({1},{2},{3})%"},
    {"music", "%M0{1:2}%"},
    {"sound", "%M1{1:2}%"},
    {"shake", "%V{1:2}%"},
    {"fade-out", "%E(14,{1},0,0,0)%", true},
    {"fade-in", "%E(13,{1},0,0,0)%", true},
    {"white-out", "%E(16,{1},0,0,0)%", true},
    {"white-in", "%E(15,{1},0,0,0)%", true},
    {"join", "%c(CON={1})%"},
    {"leave", "%c(COF={1})%"},
    {"heal", "%c(YAD=1)%"},
    {"move", "%m{1}({2*})%", true},
    {"walk", "%m{1}(X{2},Y{3})%", true},
    {"wait", "%m(w{1})%", true},
    {"warp", "%t({*})%", true},
    {"caption", "%T(568,{1},0,0,1,0,{2},28)%{3}", true},
    {"battle", "\\G(G=0,P={1},F=-1)\\K"},
    {"words", "%c({*})%"},
    {"code", "%{*}%"},
};

/// Puts the words of a command into its code.
std::string filled_in(const ScriptLine& line, std::string_view code,
                      const std::vector<std::string>& words) {
    std::string text;
    while (!code.empty()) {
        const std::size_t open = std::min(code.find('{'), code.size());
        text += code.substr(0, open);
        code.remove_prefix(open);
        if (code.empty()) break;
        // `slot` is the text between the braces, and the 2 added below covers the braces
        // themselves. Index and width are single digits at fixed places: in "2:2" they are
        // `slot[0]` and `slot[2]`.
        const std::string_view slot = code.substr(1, code.find('}') - 1);
        code.remove_prefix(slot.size() + 2);
        const bool all = slot.ends_with('*');
        const auto number = static_cast<std::size_t>(slot[0] == '*' ? 1 : slot[0] - '0');
        for (std::size_t i = number; all && i < words.size(); ++i)
            text += (i > number ? " " : "") + words[i];
        if (all) continue;
        if (number >= words.size()) script_error(line, "'" + words[0] + "' needs more words");
        const std::size_t width = slot.size() > 2 ? static_cast<std::size_t>(slot[2] - '0') : 0;
        const std::string& word = words[number];
        // Pads with zeros but doesn't shorten: with a width of 2, "5" becomes "05" and "123"
        // stays. The sizes are compared first because an unsigned difference would wrap around.
        text += std::string(width > word.size() ? width - word.size() : 0, '0') + word;
    }
    return text;
}

/// 【…】 stands out in colour.
std::string with_colours(std::string text) {
    const auto replace = [&text](std::string_view mark, std::string_view code) {
        for (std::size_t at = 0; (at = text.find(mark, at)) != text.npos; at += code.size())
            text.replace(at, mark.size(), code);
    };
    replace("【", "%C6%");
    replace("】", "%C0%");
    return text;
}

/// Characters that can be read, without the commands between two "%".
int letters_of(std::string_view text) {
    int letters = 0;
    bool inside = false;
    for (const char c : text) {
        // In UTF-8 the bytes after a character's first one have the form 10xxxxxx, so skipping
        // them counts characters instead of bytes. "%C6%鈴" counts as 1.
        const bool begins = (c & 0xc0) != 0x80;
        if (c == '%')
            inside = !inside;
        else if (!inside && begins)
            ++letters;
    }
    return letters;
}

std::string section_label(int number) { return "\\" + std::to_string(number); }

std::string three_digits(int number) {
    const std::string digits = std::to_string(number);
    return std::string(3 - std::min<std::size_t>(3, digits.size()), '0') + digits;
}

}  // namespace

std::string to_sjis(const ScriptLine& line) {
    std::string text = line.text;
    for (const auto& [typed, stored] : kSameLook) {
        for (std::size_t at = 0; (at = text.find(typed, at)) != text.npos; at += stored.size())
            text.replace(at, typed.size(), stored);
    }
    const iconv_t converter = iconv_open("CP932", "UTF-8");
    // A character takes at least one byte in UTF-8 and at most two in CP932, so twice the length
    // is enough.
    std::string bytes(text.size() * 2 + 4, '\0');
    char *in = text.data(), *out = bytes.data();
    std::size_t in_left = text.size(), out_left = bytes.size();
    iconv(converter, &in, &in_left, &out, &out_left);
    iconv_close(converter);
    // `iconv` stops at the first character that it can't convert and leaves `in` pointing at it,
    // so input left over means that the conversion failed.
    if (in_left > 0)
        script_error(line, "the game has no character for '" + std::string(in, 3) + "'");
    bytes.resize(bytes.size() - out_left);
    return bytes;
}

const Speaker& MessageWriter::speaker(const ScriptLine& line, std::string_view name) const {
    const auto found = cast_.find(name);
    if (found == cast_.end()) script_error(line, "nobody is called '" + std::string(name) + "'");
    return found->second;
}

void MessageWriter::end_page(std::string_view how) {
    // Writes the code only if the page is open, so callers can end a page without checking first
    // and without doubling the code.
    if (page_open_) bytes_ += how;
    page_open_ = has_text_ = false;
}

/// Everybody who speaks in a section brings a portrait.
void MessageWriter::introduce(const ScriptLines& lines, std::size_t from, int indent) {
    // `from` is a copy here, so `body` starts at the same line afterwards. The scan covers answers
    // and branches too, because their lines are indented deeper, and skips narrator lines and
    // speakers without a portrait.
    std::vector<int> known;
    for (; from < lines.size() && (lines[from].text.empty() || lines[from].indent > indent);
         ++from) {
        const std::size_t colon = lines[from].text.find(kColon);
        if (colon == std::string::npos || colon == 0) continue;
        const auto found = cast_.find(lines[from].text.substr(0, colon));
        if (found == cast_.end() || !found->second.portrait) continue;
        const auto [name, portrait] = found->second;
        if (std::ranges::find(known, name) != known.end()) continue;
        known.push_back(name);
        // Name 12 with portrait 5 gives "%v%%N012%%lx050000%"; `substr(1)` drops the first of the
        // portrait's three digits.
        line("%v%%N" + three_digits(name) + "%%lx" + three_digits(portrait).substr(1) + "0000%");
        page_open_ = true;
    }
    end_page("\\K");
}

/// A page: the speaker's line and those that follow it.
void MessageWriter::speech(const ScriptLines& lines, std::size_t& from, std::size_t colon) {
    constexpr int kNobody = 999;
    const ScriptLine& first = lines[from];
    // A page with text has to end before the next speaker. After a command the page may be open
    // without text, and then the speech joins it.
    if (has_text_) end_page("\\K");
    const int name = colon == 0 ? kNobody : speaker(first, first.text.substr(0, colon)).name;
    bytes_ += "%N" + three_digits(name) + "%";
    std::string text = first.text.substr(colon + kColon.size());
    for (int count = 1;; ++count) {
        if (count > kMostLines) script_error(lines[from], "a page has three lines");
        if (letters_of(text) > kLongestLine) script_error(lines[from], "the line is too long");
        line(to_sjis({lines[from].number, 0, with_colours(text)}));
        ++from;
        // Indentation alone decides what continues a page, so a deeper line that begins with "@"
        // or "?" is text here. A blank line ends the speech.
        const bool goes_on =
            from < lines.size() && !lines[from].text.empty() && lines[from].indent > first.indent;
        if (!goes_on) break;
        text = lines[from].text;
    }
    page_open_ = has_text_ = true;
}

/// Who walks goes by their place on the map, who joins or speaks by their name.
void MessageWriter::put_numbers(std::vector<std::string>& words, bool moves) const {
    constexpr int kView = 230;
    for (std::string& word : words) {
        const auto person = cast_.find(word);
        const auto character = people_.find(word);
        if (moves && character != people_.end())
            word = std::to_string(character->second);
        else if (moves && word == "party")
            word = "0";
        else if (moves && word == "view")
            word = std::to_string(kView);
        else if (!moves && person != cast_.end())
            word = std::to_string(person->second.name);
    }
}

void MessageWriter::command(const ScriptLine& source) {
    std::vector<std::string> words = words_of(std::string_view(source.text).substr(1));
    const auto* known = words.empty() ? std::end(kCommands)
                                      : std::ranges::find(kCommands, words[0], &Command::name);
    if (known == std::end(kCommands)) script_error(source, "unknown command");
    // This comes after the search in `kCommands`, because it goes through all words, the command's
    // name included.
    put_numbers(words, known->name == "move" || known->name == "walk");
    if (has_text_) end_page("\\K");
    line(to_sjis({source.number, 0, filled_in(source, known->code, words)}));
    page_open_ = true;
    if (known->alone) end_page("\\K");
    // The code of "battle" already ends with "\K", so the page is marked as closed without writing
    // another.
    if (known->name == "battle") page_open_ = false;
}

/// "? ANSWER" lines, each with its own lines below. Afterwards all go on together.
void MessageWriter::choice(const ScriptLines& lines, std::size_t& from, int indent, int depth) {
    constexpr int kFirstAnswer = 98'990, kMostAnswers = 4;
    std::vector<std::size_t> answers;
    std::size_t end = from;
    for (; end < lines.size(); ++end) {
        // Collects the "?" lines at this indent. Deeper and blank lines are passed over, and the
        // first shallower line, or another kind of line at the same indent, ends the choice.
        const bool blank = lines[end].text.empty();
        if (!blank && lines[end].indent < indent) break;
        if (blank || lines[end].indent > indent) continue;
        if (!lines[end].text.starts_with('?')) break;
        answers.push_back(end);
    }
    if (answers.size() > kMostAnswers) script_error(lines[from], "four answers are the most");
    end_page("\\s");
    line("%c(SEL_MSG=1)%");
    for (const std::size_t answer : answers) {
        const ScriptLine& source = lines[answer];
        const std::size_t text = source.text.find_first_not_of("? ");
        if (text == std::string::npos) script_error(source, "an answer without words");
        line("\\P" + to_sjis({source.number, 0, source.text.substr(text)}) + "\\P");
    }
    line(depth == 0 ? "\\U" : "\\U" + std::to_string(depth));
    // Reserved before the answers are written, because choices and branches inside them take
    // numbers from `next_section_` too.
    const int after = next_section_++;
    for (std::size_t i = 0; i < answers.size(); ++i) {
        // The labels depend on the depth, so that a choice inside an answer doesn't reuse those of
        // the outer one: depth 0 has 99000 to 99003, depth 1 starts at 99010.
        line(section_label(kFirstAnswer + 10 * (depth + 1) + static_cast<int>(i)));
        std::size_t at = answers[i] + 1;
        body(lines, at, indent, depth + 1);
        end_page("\\K");
        line("%R(" + std::to_string(after) + ")%\\K");
    }
    line(section_label(after));
    from = end;
}

/// "if CONDITIONS" with its lines, and "else" with others.
void MessageWriter::branch(const ScriptLines& lines, std::size_t& from, int indent, int depth) {
    const ScriptLine& source = lines[from];
    std::string conditions;
    // A flag 12 that must be 1 and a value 40 that must be at least 3 become "FEQ=12,1&HGE=40,3".
    for (const ScriptCondition& c : read_conditions(source, words_of(source.text), 1)) {
        const std::string_view kind = c.comparison == "="    ? "EQ"
                                      : c.comparison == ">=" ? "GE"
                                      : c.comparison == "<=" ? "LE"
                                                             : "";
        if (kind.empty()) script_error(source, "messages know =, <= and >=");
        conditions += (conditions.empty() ? "" : "&") + std::string(c.flag ? "F" : "H");
        (conditions += kind) += "=" + std::to_string(c.element) + "," + std::to_string(c.number);
    }
    // With `next_section_` at 100 the labels are 100, 101 and 102, and an "if" inside starts at
    // 103. They are reserved before the bodies are compiled, which take further numbers.
    const int yes = next_section_, no = next_section_ + 1, after = next_section_ + 2;
    next_section_ += 3;
    end_page("\\K");
    line("%j(" + conditions + ":" + std::to_string(yes) + ":" + std::to_string(no) + ")%\\K");
    line(section_label(yes));
    ++from;
    body(lines, from, indent, depth);
    end_page("\\K");
    line("%R(" + std::to_string(after) + ")%\\K");
    // The label is needed even without an "else", since "%j" names it as a target. `body` has
    // passed blank lines by now and stopped at the "else", which isn't indented deeper than the
    // "if".
    line(section_label(no));
    if (from < lines.size() && lines[from].indent == indent && lines[from].text == "else") {
        ++from;
        body(lines, from, indent, depth);
        end_page("\\K");
    }
    line("%R(" + std::to_string(after) + ")%\\K");
    line(section_label(after));
}

void MessageWriter::body(const ScriptLines& lines, std::size_t& from, int indent, int depth) {
    while (from < lines.size() && (lines[from].text.empty() || lines[from].indent > indent)) {
        const ScriptLine& source = lines[from];
        // The colon is tested last, so a command, answer or condition may contain one. An "else"
        // without its "if" ends in the error at the bottom.
        const std::size_t colon = source.text.find(kColon);
        if (source.text.empty()) {
            ++from;
        } else if (source.text.starts_with('@')) {
            command(source);
            ++from;
        } else if (source.text.starts_with('?')) {
            choice(lines, from, source.indent, depth);
        } else if (source.text.starts_with("if ")) {
            branch(lines, from, source.indent, depth);
        } else if (colon != std::string::npos) {
            speech(lines, from, colon);
        } else {
            script_error(source,
                         "who says this? " + std::string(kColon) + " begins a narrator's line");
        }
    }
}

void MessageWriter::section(int number, const ScriptLines& lines, std::size_t& from) {
    // `from` must already be behind the section's heading, because `body` stops at the first line
    // without indent that isn't blank. It leaves `from` there for the caller.
    line(section_label(number));
    introduce(lines, from, 0);
    body(lines, from, 0, 0);
    line("\\E");
    // The last page ends with "\E" instead of going through `end_page`, so the state is cleared by
    // hand for the next section.
    page_open_ = has_text_ = false;
}

}  // namespace bake
