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
constexpr int kMostLines = 3, kLongestLine = 34, kLongestBright = 14;

/// Characters that authors type but that have a different code in the game's character set. Two
/// dashes become one long stroke, because with a gap they would look like 一一.
constexpr std::pair<std::string_view, std::string_view> kSameLook[] = {
    {"〜", "～"}, {"−", "－"}, {"—", "―"}, {"――", "━━"}};

/// Converts numbers, Latin letters and symbols to full width. Commands between two "%" aren't
/// changed.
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

/// Shows text in 【…】 in colour.
std::string with_colours(std::string text) {
    const auto replace = [&text](std::string_view mark, std::string_view code) {
        for (std::size_t at = 0; (at = text.find(mark, at)) != text.npos; at += code.size())
            text.replace(at, mark.size(), code);
    };
    replace("【", "%C6%");
    replace("】", "%C0%");
    return text;
}

/// Returns the number of visible characters, without the commands between two "%".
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

/// Whether a line is a statement, which can't continue the page above it.
bool is_statement(const ScriptLine& line) {
    const std::string_view text = line.text;
    return text.starts_with('@') || text.starts_with('?') || text.starts_with("if ") ||
           text.starts_with("case ") || text.starts_with("else") || text.starts_with(": ") ||
           text.find(kColon) != text.npos;
}

/// Removes the image of the last speaker.
constexpr std::string_view kNoPainting = "%c(PICTURE=0,8)%";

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

/// Converts "{40}" to a pause of 40 frames: "じゃあ、{40}先生だよ。". At the end of a line, the
/// page then turns automatically.
std::string with_pauses(const ScriptLine& line, std::string text) {
    for (std::size_t at = 0; (at = text.find('{', at)) != text.npos;) {
        const std::size_t end = text.find('}', at);
        const std::string frames = text.substr(at + 1, end == text.npos ? end : end - at - 1);
        if (end == text.npos || frames.empty() ||
            frames.find_first_not_of("0123456789") != text.npos)
            script_error(line, "expected a number of frames between { and }, such as {40}");
        text.replace(at, end - at + 1, "%o(" + frames + ")%");
    }
    return text;
}

/// Returns the number of a speaker. "兵士2" is shown as 兵士.
int MessageWriter::speaker(const ScriptLine& line, std::string_view name) const {
    for (std::string_view called = name; !called.empty(); called.remove_suffix(1)) {
        const std::string number = names_.find(Named::speaker, called);
        if (!number.empty()) return std::stoi(number);
        if (called.back() < '0' || called.back() > '9') break;
    }
    script_error(line, "unknown speaker '" + std::string(name) + "'" +
                           did_you_mean(name, names_.all(Named::speaker)) +
                           " (new speakers need a line in content/scripts/people.txt)");
}

/// Replaces the names of party members by codes, because the player may have renamed them.
std::string MessageWriter::with_party_names(std::string text) const {
    constexpr int kParty = 6;
    for (const std::string& name : names_.all(Named::speaker)) {
        const std::string number = names_.find(Named::speaker, name);
        if (std::stoi(number) >= kParty) continue;
        const std::string code = "%n" + number + "%";
        for (std::size_t at = 0; (at = text.find(name, at)) != text.npos; at += code.size())
            text.replace(at, name.size(), code);
    }
    return text;
}

void MessageWriter::end_page(std::string_view how) {
    if (page_open_ || !waiting_.empty()) (bytes_ += std::exchange(waiting_, {})) += how;
    page_open_ = has_text_ = false;
}

void MessageWriter::now(const std::string& code) {
    if (has_text_) end_page("\\K");
    waiting_ += code;
}

void MessageWriter::alone(const std::string& code) {
    end_page("\\K");
    waiting_ = code;
    end_page("\\K");
}

void MessageWriter::at_once(const std::string& code) {
    constexpr std::string_view kEnd = "\\K";
    if (bytes_.size() == at_once_end_ && waiting_.empty() && !page_open_) {
        bytes_.insert(bytes_.size() - kEnd.size(), code);
    } else {
        alone(code);
    }
    at_once_end_ = bytes_.size();
}

void MessageWriter::leave(const std::string& code) {
    end_page("\\K");
    waiting_ = code;
    end_page("\\E");
    left_ = true;
}

void MessageWriter::leave_for(int section) {
    if (std::exchange(painted_, false)) now(std::string(kNoPainting));
    go_to(section);
    party_.goes_on(section);
    left_ = true;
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

void MessageWriter::ask_with(const std::string& request, const ScriptLine& line) {
    if (!has_text_)
        script_error(line, "the question is missing: \"@who\" must follow a line of dialogue");
    end_page("\\s");
    feature(request);
}

/// Writes the portraits of all speakers in a section, before the section begins.
void MessageWriter::introduce(const ScriptLines& lines, std::size_t from, int indent) {
    std::set<int> known;
    for (; from < lines.size() && (lines[from].text.empty() || lines[from].indent > indent);
         ++from) {
        const std::optional<Speech> said = speech_of(lines[from]);
        if (!said) continue;
        const auto portrait = names_.portraits.find(said->speaker);
        if (portrait == names_.portraits.end() || !known.insert(said->speaker).second) continue;
        if (portrait->second >= Names::kFirstPainted) continue;
        line("%v%%N" + three_digits(said->speaker) + "%%lx" +
             three_digits(portrait->second).substr(1) + "0000%");
        page_open_ = true;
    }
    end_page("\\K");
}

/// Returns the speaker and text of a line of dialogue, or nothing for other lines. ": …" is spoken
/// by the person that the party talks to.
std::optional<MessageWriter::Speech> MessageWriter::speech_of(const ScriptLine& line) const {
    const std::string_view text = line.text;
    if (text.starts_with(": "))
        return spoken(line, talkers_.empty() ? "" : talkers_[0], text.substr(2));
    const std::size_t colon = text.find(kColon);
    if (text.starts_with('@') || text.starts_with('?') || colon == text.npos) return std::nullopt;
    return spoken(line, text.substr(0, colon), text.substr(colon + kColon.size()));
}

/// Removes the last option from a list such as "笑って、雪、右" (a smile, snow on the hair, on the
/// right) if it is one of `words`, and returns its code.
std::string take_last(std::string_view& manner,
                      std::span<const std::pair<std::string_view, const char*>> words) {
    constexpr std::string_view kComma = "、";
    for (const auto& [word, code] : words) {
        if (!manner.ends_with(word)) continue;
        std::string_view rest = manner.substr(0, manner.size() - word.size());
        if (!rest.empty() && !rest.ends_with(kComma)) continue;
        if (!rest.empty()) rest.remove_suffix(kComma.size());
        manner = rest;
        return code;
    }
    return "";
}

/// Reads the speaker of a line. "タミー（笑って）" shows a portrait, "タミー、遠く" only a name.
/// Without a portrait the scene stays visible, as it does for the narrator.
MessageWriter::Speech MessageWriter::spoken(const ScriptLine& line, std::string_view who,
                                            std::string_view text) const {
    constexpr int kNobody = 999;
    constexpr std::string_view kCalm = "静かに", kFar = "、遠く", kOpen = "（", kClose = "）";
    constexpr std::string_view kNoPortraits = "%l3000000%";
    if (who.empty()) return {kNobody, text, std::string(kNoPortraits)};
    const bool far = who.ends_with(kFar);
    if (far) who.remove_suffix(kFar.size());
    std::string face = "0,0", face_name, side, worn;
    if (const std::size_t open = who.find(kOpen); open != who.npos && who.ends_with(kClose)) {
        std::string_view name = who.substr(open + kOpen.size());
        name.remove_suffix(kClose.size());
        constexpr std::pair<std::string_view, const char*> kSides[] = {{"左", "%c(SIDE=1)%"},
                                                                       {"右", "%c(SIDE=2)%"}};
        constexpr std::pair<std::string_view, const char*> kWorn[] = {{"雪", ",1"},
                                                                      {"絆創膏", ",2"}};
        side = take_last(name, kSides);
        worn = take_last(name, kWorn);
        if (name.empty()) name = kCalm;
        face = names_.find(Named::face, name);
        face_name = name;
        if (face.empty())
            script_error(line, "there is no face '" + std::string(name) + "'" +
                                   did_you_mean(name, names_.all(Named::face)));
        who = who.substr(0, open);
    }
    const int number = speaker(line, who);
    if (far) return {number, text, std::string(kNoPortraits)};
    const auto portrait = names_.portraits.find(number);
    const bool seen = portrait != names_.portraits.end();
    if (seen && portrait->second >= Names::kFirstPainted) {
        // Full-size images would hide the scene, so in the middle of a scene they are only shown if
        // the line names a face.
        if (face_name.empty() && !line.text.starts_with(": ")) return {number, text};
        const auto painted = names_.painted_faces.find({number, face_name});
        const bool known = painted != names_.painted_faces.end();
        return {number, text,
                "%c(PICTURE=" + std::to_string(known ? painted->second : portrait->second) + ",8)%",
                true};
    }
    return {number, text, seen ? side + "%c(FACE=" + face + worn + ")%" : ""};
}

/// Compiles a page: the speaker's line and the lines that continue it.
void MessageWriter::speech(const ScriptLines& lines, std::size_t& from) {
    const ScriptLine& first = lines[from];
    const Speech said = *speech_of(first);
    if (has_text_) end_page("\\K");
    if (std::exchange(painted_, said.painted) && !said.painted) waiting_ += kNoPainting;
    bytes_ += std::exchange(waiting_, {}) + said.manner + "%N" + three_digits(said.speaker) + "%";
    std::string text(said.text);
    for (int count = 1;; ++count) {
        if (count > kMostLines)
            script_error(
                lines[from],
                "a page has room for only three lines; begin a new page with a blank line");
        if (const int letters = letters_of(text); letters > kLongestLine)
            script_error(lines[from], "this line exceeds the limit of " +
                                          std::to_string(kLongestLine) + " characters by " +
                                          std::to_string(letters - kLongestLine));
        const std::string wide = widened(with_pauses(lines[from], text));
        line(to_sjis(lines[from], with_colours(with_party_names(wide))));
        ++from;
        const bool goes_on = from < lines.size() && !lines[from].text.empty() &&
                             lines[from].indent > first.indent && !is_statement(lines[from]);
        if (!goes_on) break;
        text = lines[from].text;
    }
    page_open_ = has_text_ = true;
}

/// Compiles the lines of a recipe in place of the word that calls it.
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
    const std::string name = words.next("a word after the @");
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
    const std::size_t before = bytes_.size();
    if (!word && !local_.characters(name).empty()) {
        Words deeds(source, std::string_view(source.text).substr(1));
        alone(read_deeds(*this, deeds));
        return party_.follow(std::string_view(bytes_).substr(before), source.number);
    }
    if (!word) words.wrong("there is no @" + name + did_you_mean(name, known));
    if (name == "picture") painted_ = false;  // replaces the speaker's image
    if (word->write)
        word->write(*this, words);
    else if (word->how == PageWord::waits)
        alone(fill_in(*this, word->code, words));
    else
        now(fill_in(*this, word->code, words));
    words.end();
    party_.follow(std::string_view(bytes_).substr(before), source.number);
}

/// Compiles the answers to a question: "? ANSWER" lines, each with its own lines below. "?<" is the
/// answer for the back key. So is "?3", which the game also chooses after 3 seconds. "?~" shuffles
/// the answers. After any answer, the scene continues with the same lines.
void MessageWriter::choice(const ScriptLines& lines, std::size_t& from, int indent, int depth) {
    constexpr int kFirstAnswer = 98'990, kMostAnswers = 5;
    std::vector<std::size_t> answers;
    std::size_t end = from;
    for (; end < lines.size(); ++end) {
        const bool blank = lines[end].text.empty();
        if (!blank && lines[end].indent < indent) break;
        if (blank || lines[end].indent > indent) continue;
        if (!lines[end].text.starts_with('?')) break;
        answers.push_back(end);
    }
    if (answers.size() > kMostAnswers)
        script_error(lines[from], "a question can have only five answers");
    const bool on_notice = std::exchange(on_notice_, false);
    if (!has_text_ && !on_notice)
        script_error(lines[from],
                     "the question is missing: answers must follow a line of dialogue");
    end_page("\\s");
    line("%c(SEL_MSG=1)%");
    const bool short_enough = std::all_of(answers.begin(), answers.end(), [&](std::size_t answer) {
        const std::string_view text = lines[answer].text;
        return letters_of(text.substr(std::min(text.find(' '), text.size() - 1) + 1)) <=
               kLongestBright;
    });
    if (short_enough && !on_notice) line("%c(BRIGHT=1)%");
    std::string back;  // the answer for the back key
    bool mixed = false;
    for (const std::size_t& answer : answers) {
        const ScriptLine& source = lines[answer];
        const std::size_t mark = std::min(source.text.find(' '), source.text.size());
        std::string how = source.text.substr(1, mark - 1);
        if (how.starts_with('~')) {
            mixed = true;
            how.erase(0, 1);
        }
        const bool bright = how.starts_with('*');
        if (bright) how.erase(0, 1);
        const bool late = !how.empty() && how.find_first_not_of("0123456789") == how.npos;
        if (late) line("%c(HURRY=" + std::to_string(60 * std::stoi(how)) + ")%");
        const std::string number = std::to_string(&answer - answers.data());
        const bool goes_back = how.starts_with('<');
        if ((late || goes_back) && !back.empty())
            script_error(
                source, "only one answer can be marked with \"<\" or a time limit, such as \"?3\"");
        if (late || goes_back) back = "\\C" + number;
        if (how == "<<") back += "\\S" + number;
        const std::size_t text = source.text.find_first_not_of(' ', mark);
        if (text == std::string::npos)
            script_error(source, "the answer is missing; write it after the \"?\" and a space");
        if (letters_of(source.text.substr(text)) > (bright ? kLongestBright : kLongestLine))
            script_error(source, "the answer is too long for its row");
        const std::string answer_text = with_party_names(widened(source.text.substr(text)));
        line("\\P" + to_sjis(source, answer_text) + "\\P");
    }
    if (mixed && answers.size() > 4)
        script_error(lines[answers[0]], "\"?~\" can shuffle only four answers");
    if (mixed) back += "\\R";
    if (on_notice) back += "\\Q";
    line(back + (depth == 0 ? "\\U" : "\\U" + std::to_string(depth)));
    const int after = next_section_++;
    const bool painted = painted_;
    bool stays_painted = false;
    const Whereabouts::Stands before = party_.now;
    Whereabouts::Stands then;
    for (std::size_t i = 0; i < answers.size(); ++i) {
        line(section_label(kFirstAnswer + 10 * (depth + 1) + static_cast<int>(i)));
        std::size_t at = answers[i] + 1;
        painted_ = painted;
        party_.now = before;
        body(lines, at, indent, depth + 1);
        stays_painted |= painted_;
        then.merge(party_.now);
        go_to(after);
    }
    painted_ = stays_painted;
    party_.now = then;
    line(section_label(after));
    from = end;
}

void MessageWriter::go_to(int section) {
    left_ = false;
    end_page("\\K");
    line("%R(" + std::to_string(section) + ")%\\K");
}

/// Reads "once": the following lines run only once per save.
std::optional<int> MessageWriter::mark_of_once(Words& words) {
    if (!words.take("once")) return std::nullopt;
    const std::string name = name_ + " once " + std::to_string(++onces_);
    return local_.mark(words.line(), name, true);
}

/// Compiles "if …", "else if …" and "else" with their lines. Of several "case" lines, only the
/// first one whose condition is true runs.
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
    const bool painted = painted_;
    bool last = false, stays_painted = false;
    const Whereabouts::Stands before = party_.now;
    Whereabouts::Stands then;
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
        painted_ = painted;
        party_.now = before;
        body(lines, from, indent, depth);
        stays_painted |= painted_;
        then.merge(party_.now);
        go_to(after);
        if (!last) line(section_label(no));
    } while (!last && goes_on());
    if (!last) go_to(after);
    painted_ = stays_painted || (!last && painted);
    if (!last) then.insert(before.begin(), before.end());
    party_.now = then;
    line(section_label(after));
}

/// Compiles "@until …": the scene pauses and the player can move. It continues as soon as the
/// condition is true and the party isn't busy.
void MessageWriter::wait_until(const ScriptLines& lines, std::size_t at) {
    constexpr int kDigit = 200;
    constexpr char kEntryEnds = '\xff';
    Words words(lines[at], lines[at].text);
    words.next("@until");
    const int mark = local_.mark(words.line(), name_ + " until " + std::to_string(++untils_), true);
    Conditions conditions = read_conditions(words, local_);
    words.end();
    conditions.insert(conditions.begin(), {Condition::mark, Condition::equal, mark, 1});
    for (const Condition& condition : conditions) waits_ += for_people(condition);
    const int section = next_section_++;
    waits_ +=
        {kEntryEnds, static_cast<char>(section % kDigit), static_cast<char>(section / kDigit)};
    if (std::exchange(painted_, false)) now(std::string(kNoPainting));
    if (staged_ || takes_over_) now(written(kScene, 0));
    leave("%c(MARK=" + std::to_string(mark) + ")%");
    party_.is_free();
    left_ = false;
    line(section_label(section));
    now("%c(UNMARK=" + std::to_string(mark) + ")%");
    introduce(lines, at + 1, 0);
}

/// Whether the scene ends with this fade-in. Its people are then removed while the screen is still
/// dark, so that they don't visibly vanish.
static bool only_light_follows(const ScriptLines& lines, std::size_t at) {
    constexpr std::string_view kUnseen[] = {"add",   "advice", "flag", "gold",  "heal",
                                            "here",  "item",   "join", "leave", "music",
                                            "quest", "sound",  "take", "tint",  "value"};
    const auto word = [&] {
        const std::string_view text = lines[at].text;
        return text.starts_with('@') ? text.substr(1, text.find(' ') - 1) : std::string_view();
    };
    if (word() != "fade-in" && word() != "white-in") return false;
    while (++at < lines.size() && (lines[at].text.empty() || lines[at].indent > 0)) {
        if (!lines[at].text.empty() && std::ranges::find(kUnseen, word()) == std::end(kUnseen))
            return false;
    }
    return true;
}

/// Returns the fade-out with which a scene begins after its "cast" lines, or none. Its people are
/// then added while the screen is dark, because otherwise they would pop up just before the
/// fade-out.
static std::size_t first_dark(const ScriptLines& lines, std::size_t cast) {
    constexpr std::string_view kUnseen[] = {"@add ", "@flag ", "@here ", "@value ", "@quest "};
    for (std::size_t at = cast; at < lines.size(); ++at) {
        const std::string_view text = lines[at].text;
        if (text.empty() || text.starts_with("cast ")) continue;
        if (lines[at].indent != lines[cast].indent) break;
        if (text.starts_with("@fade-out")) return at;
        const bool unseen =
            text.starts_with('@') &&
            (text.ends_with(" hides") ||
             std::ranges::any_of(kUnseen, [&](auto word) { return text.starts_with(word); }));
        if (!unseen) break;
    }
    return lines.size();
}

void MessageWriter::body(const ScriptLines& lines, std::size_t& from, int indent, int depth) {
    std::size_t dark = lines.size();
    while (from < lines.size() && (lines[from].text.empty() || lines[from].indent > indent)) {
        const ScriptLine& source = lines[from];
        const std::string_view text = source.text;
        if (left_ && !text.empty())
            script_error(source,
                         "this line is never reached; after a warp, the story continues in a scene "
                         "of the other map: @warp PLACE X Y FACING then NAME");
        if (text.empty()) {
            ++from;
        } else if (text.starts_with("cast ")) {
            // The people of a scene appear with its first page and disappear with its last.
            if (!std::exchange(staged_, true)) {
                dark = first_dark(lines, from);
                if (dark < lines.size()) command(lines[dark], depth);
                alone(written(kScene, local_.scene()));
            }
            ++from;
        } else if (from == dark) {
            ++from;
        } else if (text.starts_with("@until ")) {
            wait_until(lines, from++);
        } else if (text.starts_with('@')) {
            if (staged_ && indent == 0 && only_light_follows(lines, from))
                alone(written(kScene, 0));
            command(source, depth);
            ++from;
        } else if (text.starts_with('?')) {
            choice(lines, from, source.indent, depth);
        } else if (text.starts_with("if ") || text.starts_with("case ")) {
            branch(lines, from, depth);
        } else if (text.starts_with("else")) {
            script_error(source, "this \"else\" has no \"if\" above it with the same indentation");
        } else if (speech_of(source)) {
            speech(lines, from);
        } else if (text.starts_with("＠") || text.starts_with("？")) {
            script_error(source,
                         "begin this line with a half-width @ or ?, not with a full-width one");
        } else {
            script_error(
                source,
                "this line has no speaker; begin it with タミー： or, for the narrator, with ：");
        }
    }
}

void MessageWriter::section(const std::vector<int>& numbers, const ScriptLines& lines,
                            std::size_t& from, const std::vector<std::string>& talkers,
                            const std::string& name) {
    painted_ = false;
    talkers_ = talkers;
    name_ = name.empty() ? std::to_string(numbers[0]) : name;
    onces_ = untils_ = 0;
    for (const int number : numbers) line(section_label(number));
    party_.begin(numbers[0]);
    const int indent = from > 0 ? lines[from - 1].indent : 0;
    introduce(lines, from, indent);
    body(lines, from, indent, 0);
    const bool guests = std::exchange(takes_over_, false);
    if (std::exchange(staged_, false) || guests) now(written(kScene, 0));
    line(std::exchange(waiting_, {}) + "\\E");
    party_.is_free();
    page_open_ = has_text_ = left_ = false;
}

}  // namespace bake
