#include <iconv.h>

#include <algorithm>
#include <iterator>
#include <set>
#include <utility>

#include "bake/scripts.h"
#include "runtime/text/utf8.h"

namespace bake {
namespace {

constexpr std::string_view kColon = "：";
constexpr int kMostLines = 3, kLongestLine = 34;

/// Characters that writers type and that the game's set has under another number.
constexpr std::pair<std::string_view, std::string_view> kSameLook[] = {
    {"〜", "～"}, {"−", "－"}, {"—", "―"}};

/// Commands of a page that the game runs once only; of all others there is room for many.
int most_on_a_page(std::string_view family) {
    constexpr std::string_view kSingle[] = {"y", "K", "V", "T", "M0", "M1"};
    return std::ranges::find(kSingle, family) == std::end(kSingle) ? 20 : 1;
}

/// The letter behind "%"; sounds and music share theirs.
std::string family_of(const std::string& code) { return code.substr(1, code[1] == 'M' ? 2 : 1); }

/// Numbers, Latin letters and signs are wide in texts; commands between two "%" stay.
std::string widened(std::string_view text) {
    std::string wide;
    bool inside = false;
    for (const char c : text) {
        inside ^= c == '%';
        if (inside || c == '%' || c < ' ')
            wide += c;
        else
            rt::append_character(wide, c == ' ' ? U'　' : U'！' + static_cast<char32_t>(c - '!'));
    }
    return wide;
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
        const bool begins = (c & 0xc0) != 0x80;
        if (c == '%')
            inside = !inside;
        else if (!inside && begins)
            ++letters;
    }
    return letters;
}

/// What can't be the second line of a page.
bool is_statement(const ScriptLine& line) {
    const std::string_view text = line.text;
    return text.starts_with('@') || text.starts_with('?') || text.starts_with("if ") ||
           text.starts_with("case ") || text.starts_with("else") || text.starts_with(": ") ||
           text.find(kColon) != text.npos;
}

std::string section_label(int number) { return "\\" + std::to_string(number); }

std::string three_digits(int number) {
    const std::string digits = std::to_string(number);
    return std::string(3 - std::min<std::size_t>(3, digits.size()), '0') + digits;
}

}  // namespace

std::string to_sjis(const ScriptLine& line, std::string text) {
    for (const auto& [typed, stored] : kSameLook) {
        for (std::size_t at = 0; (at = text.find(typed, at)) != text.npos; at += stored.size())
            text.replace(at, typed.size(), stored);
    }
    const iconv_t converter = iconv_open("CP932", "UTF-8");
    std::string bytes(text.size() * 2 + 4, '\0');
    char *in = text.data(), *out = bytes.data();
    std::size_t in_left = text.size(), out_left = bytes.size();
    iconv(converter, &in, &in_left, &out, &out_left);
    iconv_close(converter);
    if (in_left > 0)
        script_error(line, "the game has no character for '" + std::string(in, 3) + "'");
    bytes.resize(bytes.size() - out_left);
    return bytes;
}

/// The number of a name. "兵士2" speaks as 兵士.
int MessageWriter::speaker(const ScriptLine& line, std::string_view name) const {
    for (std::string_view called = name; !called.empty(); called.remove_suffix(1)) {
        const std::string number = names_.find(Named::speaker, called);
        if (!number.empty()) return std::stoi(number);
        if (called.back() < '0' || called.back() > '9') break;
    }
    script_error(line, "nobody is called '" + std::string(name) + "'" +
                           did_you_mean(name, names_.all(Named::speaker)) +
                           " Names stand in chr_name_tbl, src/data/texts/names.cpp");
}

void MessageWriter::end_page(std::string_view how) {
    if (page_open_ || !waiting_.empty()) (bytes_ += std::exchange(waiting_, {})) += how;
    page_open_ = has_text_ = false;
    on_page_.clear();
}

void MessageWriter::now(const std::string& code) {
    const std::string family = family_of(code);
    if (has_text_ || on_page_[family] == most_on_a_page(family)) end_page("\\K");
    ++on_page_[family];
    waiting_ += code;
}

void MessageWriter::alone(const std::string& code) {
    end_page("\\K");
    waiting_ = code;
    end_page("\\K");
}

void MessageWriter::go_on(const std::string& code) {
    end_page("\\K");
    waiting_ = code;
    end_page("\\k");
}

void MessageWriter::feature(const std::string& request) {
    end_page("\\K");
    bytes_ += "\\G(" + request + ")\\K";
}

/// Everybody who speaks in a section brings a portrait.
void MessageWriter::introduce(const ScriptLines& lines, std::size_t from, int indent) {
    std::set<int> known;
    for (; from < lines.size() && (lines[from].text.empty() || lines[from].indent > indent);
         ++from) {
        const std::optional<Speech> said = speech_of(lines[from]);
        if (!said) continue;
        const auto portrait = names_.portraits.find(said->speaker);
        if (portrait == names_.portraits.end() || !known.insert(said->speaker).second) continue;
        line("%v%%N" + three_digits(said->speaker) + "%%lx" +
             three_digits(portrait->second).substr(1) + "0000%");
        page_open_ = true;
    }
    end_page("\\K");
}

/// What is said and by whom, when this is a line of speech. ": …" is whoever is spoken to.
std::optional<MessageWriter::Speech> MessageWriter::speech_of(const ScriptLine& line) const {
    constexpr int kNobody = 999;
    const std::string_view text = line.text;
    if (text.starts_with(": "))
        return Speech{talkers_.empty() ? kNobody : speaker(line, talkers_[0]), text.substr(2)};
    const std::size_t colon = text.find(kColon);
    if (text.starts_with('@') || text.starts_with('?') || colon == text.npos) return std::nullopt;
    return Speech{colon == 0 ? kNobody : speaker(line, text.substr(0, colon)),
                  text.substr(colon + kColon.size())};
}

/// A page: the speaker's line and those that follow it.
void MessageWriter::speech(const ScriptLines& lines, std::size_t& from) {
    const ScriptLine& first = lines[from];
    const Speech said = *speech_of(first);
    if (has_text_) end_page("\\K");
    bytes_ += "%N" + three_digits(said.speaker) + "%" + std::exchange(waiting_, {});
    std::string text(said.text);
    for (int count = 1;; ++count) {
        if (count > kMostLines)
            script_error(lines[from], "a page has three lines; begin a new one with a blank line");
        if (const int letters = letters_of(text); letters > kLongestLine)
            script_error(lines[from], "the line is " + std::to_string(letters - kLongestLine) +
                                          " letters too long for the window");
        line(to_sjis(lines[from], with_colours(widened(text))));
        ++from;
        const bool goes_on = from < lines.size() && !lines[from].text.empty() &&
                             lines[from].indent > first.indent && !is_statement(lines[from]);
        if (!goes_on) break;
        text = lines[from].text;
    }
    page_open_ = has_text_ = true;
}

/// Writes the lines of a recipe as if they stood here.
void MessageWriter::cook(const Names::Recipe& recipe, Words& words, int depth) {
    ScriptLines lines = recipe.lines;
    for (const std::string& parameter : recipe.parameters) {
        const std::string value = words.next(parameter);
        for (ScriptLine& line : lines) {
            line.number = words.line().number;
            for (std::size_t at = 0; (at = line.text.find(parameter, at)) != std::string::npos;)
                line.text.replace(at, parameter.size(), value);
        }
    }
    words.end();
    std::size_t from = 0;
    body(lines, from, 0, depth);
}

void MessageWriter::command(const ScriptLine& source, int depth) {
    Words words(source, std::string_view(source.text).substr(1));
    const std::string name = words.next("a word behind the @");
    if (const auto recipe = names_.recipes.find(name); recipe != names_.recipes.end())
        return cook(recipe->second, words, depth);
    std::vector<std::string> known;
    for (const auto& [recipe, lines] : names_.recipes) known.push_back(recipe);
    const PageWord* word = nullptr;
    for (const std::span<const PageWord> table : {story_words(), stage_words()}) {
        for (const PageWord& one : table) {
            if (one.name == name) word = &one;
            known.emplace_back(one.name);
        }
    }
    if (!word) words.wrong("there is no @" + name + did_you_mean(name, known));
    if (word->write)
        word->write(*this, words);
    else if (word->how == PageWord::waits)
        alone(fill_in(*this, word->code, words));
    else
        now(fill_in(*this, word->code, words));
    words.end();
}

/// "? ANSWER" lines, "?<" for the one that the key for back gives, each with its own lines below.
/// Afterwards all go on together.
void MessageWriter::choice(const ScriptLines& lines, std::size_t& from, int indent, int depth) {
    constexpr int kFirstAnswer = 98'990, kMostAnswers = 4;
    std::vector<std::size_t> answers;
    std::size_t end = from;
    for (; end < lines.size(); ++end) {
        const bool blank = lines[end].text.empty();
        if (!blank && lines[end].indent < indent) break;
        if (blank || lines[end].indent > indent) continue;
        if (!lines[end].text.starts_with('?')) break;
        answers.push_back(end);
    }
    if (answers.size() > kMostAnswers) script_error(lines[from], "four answers are the most");
    if (!has_text_) script_error(lines[from], "somebody has to ask before there are answers");
    end_page("\\s");
    line("%c(SEL_MSG=1)%");
    std::string back;  // what the key for it answers
    for (const std::size_t& answer : answers) {
        const ScriptLine& source = lines[answer];
        if (source.text.starts_with("?<")) back = "\\C" + std::to_string(&answer - answers.data());
        const std::size_t text = source.text.find_first_not_of("?< ");
        if (text == std::string::npos) script_error(source, "an answer without words");
        line("\\P" + to_sjis(source, widened(source.text.substr(text))) + "\\P");
    }
    line(back + (depth == 0 ? "\\U" : "\\U" + std::to_string(depth)));
    const int after = next_section_++;
    for (std::size_t i = 0; i < answers.size(); ++i) {
        line(section_label(kFirstAnswer + 10 * (depth + 1) + static_cast<int>(i)));
        std::size_t at = answers[i] + 1;
        body(lines, at, indent, depth + 1);
        go_to(after);
    }
    line(section_label(after));
    from = end;
}

void MessageWriter::go_to(int section) {
    end_page("\\K");
    line("%R(" + std::to_string(section) + ")%\\K");
}

/// "once": what follows happens a single time in the whole game.
std::optional<int> MessageWriter::mark_of_once(Words& words) {
    if (!words.take("once")) return std::nullopt;
    const std::string name = name_ + " once " + std::to_string(++onces_);
    return local_.mark(words.line(), name, true);
}

/// "if …", "else if …" and "else" with their lines; "case" is one of several questions of which
/// only the first that holds counts.
void MessageWriter::branch(const ScriptLines& lines, std::size_t& from, int depth) {
    const int indent = lines[from].indent, after = next_section_++;
    const bool cases = lines[from].text.starts_with("case ");
    const auto goes_on = [&] {
        std::size_t next = from;
        while (next < lines.size() && lines[next].text.empty()) ++next;
        if (next == lines.size() || lines[next].indent != indent) return false;
        const std::string_view text = lines[next].text;
        if (text != "else" && !text.starts_with("else if ") &&
            !(cases && text.starts_with("case ")))
            return false;
        from = next;
        return true;
    };
    bool last = false;
    do {
        Words words(lines[from]);
        last = words.take("else") && words.done();
        const int yes = next_section_, no = next_section_ + 1;
        if (!last) {
            next_section_ += 2;
            if (!words.take("if")) words.take("case");
            const std::optional<int> once = mark_of_once(words);
            const Conditions conditions =
                once ? Conditions{{Condition::mark, Condition::equal, *once, 0}}
                     : read_conditions(words, local_);
            const std::string question = for_messages(conditions);
            words.end();
            end_page("\\K");
            line("%j(" + question + ":" + std::to_string(yes) + ":" + std::to_string(no) + ")%\\K");
            line(section_label(yes));
            if (once) now("%c(MARK=" + std::to_string(*once) + ")%");
        }
        ++from;
        body(lines, from, indent, depth);
        go_to(after);
        if (!last) line(section_label(no));
    } while (!last && goes_on());
    if (!last) go_to(after);
    line(section_label(after));
}

void MessageWriter::body(const ScriptLines& lines, std::size_t& from, int indent, int depth) {
    while (from < lines.size() && (lines[from].text.empty() || lines[from].indent > indent)) {
        const ScriptLine& source = lines[from];
        const std::string_view text = source.text;
        if (text.empty()) {
            ++from;
        } else if (text.starts_with('@')) {
            command(source, depth);
            ++from;
        } else if (text.starts_with('?')) {
            choice(lines, from, source.indent, depth);
        } else if (text.starts_with("if ") || text.starts_with("case ")) {
            branch(lines, from, depth);
        } else if (text.starts_with("else")) {
            script_error(source, "there is no \"if\" at the same place before this \"else\"");
        } else if (speech_of(source)) {
            speech(lines, from);
        } else {
            script_error(source, "who says this? タミー：… speaks, ：… is told by the narrator");
        }
    }
}

void MessageWriter::section(const std::vector<int>& numbers, const ScriptLines& lines,
                            std::size_t& from, const std::vector<std::string>& talkers) {
    talkers_ = talkers;
    name_ = talkers.empty() ? std::to_string(numbers[0]) : talkers[0];
    onces_ = 0;
    for (const int number : numbers) line(section_label(number));
    const int indent = from > 0 ? lines[from - 1].indent : 0;
    introduce(lines, from, indent);
    body(lines, from, indent, 0);
    line(std::exchange(waiting_, {}) + "\\E");
    page_open_ = has_text_ = false;
    on_page_.clear();
}

}  // namespace bake
