#include <iconv.h>

#include <algorithm>
#include <iterator>
#include <set>
#include <utility>

#include "bake/message_commands.h"
#include "bake/scripts.h"
#include "runtime/text/utf8.h"
#include "script/portraits.h"

namespace bake {
namespace {

constexpr int kMaxLines = 3, kMaxLineLength = 34;
/// Answers up to this length fit beside the speaker, so that the scene behind them stays bright.
constexpr int kMaxShortAnswerLength = 14;

// Codes in messages, see script/message_feed.cpp.
constexpr const char* kPageEnd = "\\K";
constexpr const char* kAutomaticPageEnd = "\\s";  ///< the page turns without a key
/// Ends a page that only has commands. The next page doesn't wait until movements are finished.
constexpr const char* kPageEndWithoutWaiting = "\\k";
constexpr const char* kMessageEnd = "\\E";
constexpr const char* kAnswerMark = "\\P";  ///< before and after each answer
constexpr const char* kBackKeyAnswer = "\\C";
constexpr const char* kInitialAnswer = "\\S";  ///< the cursor starts on this answer
constexpr const char* kShuffleAnswers = "\\R";
constexpr const char* kShowNoticeBoard = "\\Q";
constexpr const char* kWaitForAnswer = "\\U";

constexpr int kNoScene = 0;  ///< value of `kCurrentScene`: only the people of the map are there

/// Characters that authors type but that have a different code in the game's character set. Two
/// dashes become one long stroke, because with a gap they would look like 一一.
constexpr std::pair<std::string_view, std::string_view> kReplacedCharacters[] = {
    {"〜", "～"}, {"−", "－"}, {"—", "―"}, {"――", "━━"}};

/// Converts numbers, Latin letters and symbols to full width. Commands between two "%" aren't
/// changed.
std::string to_full_width(std::string_view text) {
    std::string result;
    bool is_command = false;
    for (const char c : text) {
        const bool is_ascii = c >= ' ' && c <= '~';  // other bytes belong to Japanese characters
        if (c == '%') is_command = !is_command;
        if (is_command || c == '%' || !is_ascii)
            result += c;
        else
            rt::append_character(result, c == ' ' ? U'　' : U'！' + static_cast<char32_t>(c - '!'));
    }
    return result;
}

/// Shows text in 【…】 in colour.
std::string with_colour_codes(std::string text) {
    const auto replace = [&text](std::string_view sign, std::string_view code) {
        for (std::size_t at = 0; (at = text.find(sign, at)) != text.npos; at += code.size())
            text.replace(at, sign.size(), code);
    };
    replace("【", "%C6%");
    replace("】", "%C0%");
    return text;
}

/// Fails if a "%" doesn't begin a code that changes the text or inserts something, such as "%b0%".
void check_text_codes(const ScriptLine& line, std::string_view text) {
    constexpr std::string_view kLetters = "BCGWYbw";  // see script/text_commands.cpp
    for (std::size_t at = text.find('%'); at != text.npos; at = text.find('%', at)) {
        const std::size_t end = text.find('%', at + 1);
        const std::string_view code = text.substr(at + 1, end - at - 1);
        if (end == text.npos || code.empty() || kLetters.find(code[0]) == kLetters.npos ||
            (code.size() > 1 && !is_number(code.substr(1))))
            script_error(line,
                         "write a percent sign as ％, because \"%\" begins a code such as %b0%");
        at = end + 1;
    }
}

/// Returns the number of visible characters, without the commands between two "%".
int visible_length(std::string_view text) {
    int visible_count = 0;
    bool is_inside_command = false;
    for (const char c : text) {
        const bool begins_character = (c & 0xc0) != 0x80;  // in UTF-8
        if (c == '%')
            is_inside_command = !is_inside_command;
        else if (!is_inside_command && begins_character)
            ++visible_count;
    }
    return visible_count;
}

/// Whether a line is a statement, which can't continue the page above it.
bool is_statement(const ScriptLine& line) {
    const std::string_view text = line.text;
    return text.starts_with('@') || text.starts_with('?') || text.starts_with("if ") ||
           text.starts_with("case ") || text.starts_with("else") ||
           text.starts_with(kTalkPartnerSpeaks) || text.find(kSpeakerColon) != text.npos;
}

std::string section_label(int number) { return "\\" + std::to_string(number); }

std::string speaker_command(int speaker) { return "%N" + zero_padded(speaker, 3) + "%"; }

/// Returns the commands that assign a portrait to a speaker, without showing it yet.
std::string assign_portrait_commands(int speaker, int portrait) {
    constexpr std::string_view kShowLater = "%v%", kAnyPlace = "x", kDefaultFace = "0000";
    return std::string(kShowLater) + speaker_command(speaker) + "%l" + std::string(kAnyPlace) +
           zero_padded(portrait, 2) + std::string(kDefaultFace) + "%";
}

/// Returns the command that shows a full-size image, or removes it if `image` is `kNoImage`.
constexpr int kNoImage = 0;
std::string full_size_image_command(int image) {
    constexpr int kFadeFrames = 8;
    return command::show_picture(image, kFadeFrames);
}

}  // namespace

std::string to_sjis(const ScriptLine& line, std::string text) {
    for (const auto& [typed, stored] : kReplacedCharacters) {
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
        script_error(line, "the game has no character for '" +
                               rt::to_utf8(rt::to_utf32({in, in_left}).substr(0, 1)) +
                               "'; write a similar one, such as e instead of é");
    bytes.resize(bytes.size() - out_left);
    return bytes;
}

/// Converts "{40}" to a pause of 40 frames: "じゃあ、{40}先生だよ。". At the end of a line, the
/// page then turns automatically.
std::string with_pause_codes(const ScriptLine& line, std::string text) {
    for (std::size_t at = 0; (at = text.find('{', at)) != text.npos;) {
        const std::size_t end = text.find('}', at);
        const std::string frames = text.substr(at + 1, end == text.npos ? end : end - at - 1);
        if (end == text.npos || frames.empty() ||
            frames.find_first_not_of("0123456789") != text.npos)
            script_error(line, "expected a number of frames between { and }, such as {40}");
        text.replace(at, end - at + 1, command::pause_text(frames));
    }
    return text;
}

/// Returns the number of a speaker. "兵士2" is shown as 兵士.
int MessageWriter::speaker_id(const ScriptLine& line, std::string_view name) const {
    for (std::string_view speaker_name = name; !speaker_name.empty();
         speaker_name.remove_suffix(1)) {
        const std::string number = names_.find(NameKind::speaker, speaker_name);
        if (!number.empty()) return std::stoi(number);
        if (speaker_name.back() < '0' || speaker_name.back() > '9') break;
    }
    script_error(line, "unknown speaker '" + std::string(name) + "'" +
                           did_you_mean(name, names_.all(NameKind::speaker)) +
                           " (new speakers need a line in content/scripts/people.txt; write a "
                           "colon inside a text as :)");
}

/// Replaces the names of party members by codes, because the player may have renamed them.
std::string MessageWriter::with_name_codes(std::string text) const {
    for (const std::string& name : names_.all(NameKind::member)) {
        const std::string code = "%n" + names_.find(NameKind::member, name) + "%";
        for (std::size_t at = 0; (at = text.find(name, at)) != text.npos; at += code.size())
            text.replace(at, name.size(), code);
    }
    return text;
}

void MessageWriter::end_page(std::string_view ending) {
    if (is_page_open_ || !pending_code_.empty()) {
        bytes_ += pending_code_;
        bytes_ += ending;
        pending_code_.clear();
    }
    is_page_open_ = has_text_ = false;
}

void MessageWriter::run_with_text(const std::string& code) {
    if (has_text_) end_page(kPageEnd);
    pending_code_ += code;
}

void MessageWriter::run_and_wait(const std::string& code) {
    end_page(kPageEnd);
    pending_code_ = code;
    end_page(kPageEnd);
}

void MessageWriter::run_in_same_frame(const std::string& code) {
    const bool can_extend_page = bytes_.size() == same_frame_page_end_ && pending_code_.empty();
    if (can_extend_page)
        bytes_.insert(bytes_.size() - std::string_view(kPageEnd).size(), code);
    else
        run_and_wait(code);
    same_frame_page_end_ = bytes_.size();
}

void MessageWriter::end_branch(const std::string& code) {
    end_page(kPageEnd);
    pending_code_ = code;
    end_page(kMessageEnd);
    is_unreachable_ = true;
}

void MessageWriter::hide_full_size_image() {
    if (shows_full_size_image_) run_with_text(full_size_image_command(kNoImage));
    shows_full_size_image_ = false;
}

void MessageWriter::jump_to_scene(const std::string& name) {
    const int section = scene_id(name);
    hide_full_size_image();
    jump_to_section(section);
    party_.continue_with(section);
    is_unreachable_ = true;
}

void MessageWriter::run_in_background(const std::string& code) {
    end_page(kPageEnd);
    pending_code_ = code;
    end_page(kPageEndWithoutWaiting);
}

void MessageWriter::start_feature(int feature, std::optional<FeatureParameters> parameters) {
    end_page(kPageEnd);
    std::string request = "G=" + std::to_string(feature);
    if (parameters)
        request +=
            ",P=" + std::to_string(parameters->first) + ",F=" + std::to_string(parameters->second);
    bytes_ += "\\G(" + request + ")" + kPageEnd;
}

void MessageWriter::end_question(const ScriptLine& line) {
    if (!has_text_)
        script_error(line, "the question is missing: \"@who\" must follow a line of dialogue");
    end_page(kAutomaticPageEnd);
}

/// Assigns portraits to all speakers in a section, before the section begins.
void MessageWriter::write_portraits(const ScriptLines& lines, std::size_t from, int indent) {
    std::set<int> introduced;
    for (; from < lines.size() && (lines[from].text.empty() || lines[from].indent > indent);
         ++from) {
        const std::optional<Speech> speech = find_speech(lines[from]);
        if (!speech) continue;
        const auto portrait = names_.portraits.find(speech->speaker);
        if (portrait == names_.portraits.end() || !introduced.insert(speech->speaker).second)
            continue;
        if (portrait->second >= Names::kFirstFullSizeImage) continue;
        add_line(assign_portrait_commands(speech->speaker, portrait->second));
        is_page_open_ = true;
    }
    end_page(kPageEnd);
}

/// Returns the speaker and text of a line of dialogue, or nothing for other lines.
std::optional<MessageWriter::Speech> MessageWriter::find_speech(const ScriptLine& line) const {
    const std::string_view text = line.text;
    if (text.starts_with(kTalkPartnerSpeaks))
        return parse_speech(line, speakers_.empty() ? "" : speakers_[0],
                            text.substr(kTalkPartnerSpeaks.size()));
    const std::size_t colon = text.find(kSpeakerColon);
    if (text.starts_with('@') || text.starts_with('?') || colon == text.npos) return std::nullopt;
    return parse_speech(line, text.substr(0, colon), text.substr(colon + kSpeakerColon.size()));
}

/// Removes the last option from a list such as "笑って、雪、右" (a smile, snow on the hair, on the
/// right) if it is one of `words`, and returns its number.
std::optional<int> take_last_option(std::string_view& options,
                                    std::span<const std::pair<std::string_view, int>> words) {
    constexpr std::string_view kComma = "、";
    for (const auto& [word, number] : words) {
        if (!options.ends_with(word)) continue;
        std::string_view remaining = options.substr(0, options.size() - word.size());
        if (!remaining.empty() && !remaining.ends_with(kComma)) continue;
        if (!remaining.empty()) remaining.remove_suffix(kComma.size());
        options = remaining;
        return number;
    }
    return std::nullopt;
}

/// Removes the face and its options from a speaker such as "タミー（笑って、右）" and returns them.
MessageWriter::Face MessageWriter::take_face(const ScriptLine& line,
                                             std::string_view& speaker) const {
    constexpr std::string_view kCalm = "静かに", kOpen = "（", kClose = "）";
    constexpr std::pair<std::string_view, int> kSides[] = {{"左", seirinki::kLeftPlace},
                                                           {"右", seirinki::kRightPlace}};
    constexpr std::pair<std::string_view, int> kAccessories[] = {{"雪", 1}, {"絆創膏", 2}};
    const std::size_t open = speaker.find(kOpen);
    if (open == speaker.npos || !speaker.ends_with(kClose)) return {};
    std::string_view name = speaker.substr(open + kOpen.size());
    name.remove_suffix(kClose.size());
    speaker = speaker.substr(0, open);
    Face face;
    face.side = take_last_option(name, kSides);
    face.accessory = take_last_option(name, kAccessories);
    face.name = name.empty() ? kCalm : name;
    face.eyes_and_mouth = names_.find(NameKind::face, face.name);
    if (face.eyes_and_mouth.empty())
        script_error(line, "there is no face '" + face.name + "'" +
                               did_you_mean(face.name, names_.all(NameKind::face)));
    return face;
}

/// Reads the speaker of a line. "タミー（笑って）" shows a portrait, "タミー、遠く" only a name.
/// Without a portrait the scene stays visible, as it does for the narrator.
MessageWriter::Speech MessageWriter::parse_speech(const ScriptLine& line, std::string_view speaker,
                                                  std::string_view text) const {
    constexpr int kNobody = 999;
    constexpr std::string_view kFarAway = "、遠く";
    constexpr const char* kHidePortraits = "%l3000000%";
    if (speaker.empty()) return {kNobody, text, kHidePortraits};  // the narrator
    const bool is_far = speaker.ends_with(kFarAway);
    if (is_far) speaker.remove_suffix(kFarAway.size());
    const Face face = take_face(line, speaker);
    Speech speech{speaker_id(line, speaker), text};
    if (is_far)
        speech.portrait_commands = kHidePortraits;
    else
        add_portrait(speech, face, line.text.starts_with(kTalkPartnerSpeaks));
    return speech;
}

/// Adds the portrait of a speaker with this face, if the speaker has one.
void MessageWriter::add_portrait(Speech& speech, const Face& face, bool is_talk_partner) const {
    const auto portrait = names_.portraits.find(speech.speaker);
    if (portrait == names_.portraits.end()) return;
    if (portrait->second < Names::kFirstFullSizeImage) {
        if (face.side) speech.portrait_commands = command::set_portrait_side(*face.side);
        speech.portrait_commands += face.accessory
                                        ? command::set_face(face.eyes_and_mouth, *face.accessory)
                                        : command::set_face(face.eyes_and_mouth);
        return;
    }
    // Full-size images would hide the scene, so in the middle of a scene they are only shown if the
    // line names a face.
    if (face.name.empty() && !is_talk_partner) return;
    const auto painted = names_.full_size_faces.find({speech.speaker, face.name});
    const int image = painted == names_.full_size_faces.end() ? portrait->second : painted->second;
    speech.portrait_commands = full_size_image_command(image);
    speech.is_full_size = true;
}

/// Compiles a page: the speaker's line and the lines that continue it.
void MessageWriter::write_page(const ScriptLines& lines, std::size_t& from) {
    const ScriptLine& first = lines[from];
    const Speech speech = *find_speech(first);
    if (has_text_) end_page(kPageEnd);
    if (!speech.is_full_size) hide_full_size_image();
    shows_full_size_image_ = speech.is_full_size;
    bytes_ += std::exchange(pending_code_, {}) + speech.portrait_commands +
              speaker_command(speech.speaker);
    std::string text(speech.text);
    for (int count = 1;; ++count) {
        if (count > kMaxLines)
            script_error(
                lines[from],
                "a page has room for only three lines; begin a new page with a blank line");
        if (const int letters = visible_length(text); letters > kMaxLineLength)
            script_error(lines[from], "this line exceeds the limit of " +
                                          std::to_string(kMaxLineLength) + " characters by " +
                                          std::to_string(letters - kMaxLineLength));
        check_text_codes(lines[from], text);
        const std::string full_width = to_full_width(with_pause_codes(lines[from], text));
        add_line(to_sjis(lines[from], with_colour_codes(with_name_codes(full_width))));
        ++from;
        const bool continues = from < lines.size() && !lines[from].text.empty() &&
                               lines[from].indent > first.indent && !is_statement(lines[from]);
        if (!continues) break;
        text = lines[from].text;
    }
    is_page_open_ = has_text_ = true;
}

/// Replaces `word` everywhere in the text. The new text may contain the word itself.
static void replace_all(std::string& text, std::string_view word, std::string_view replacement) {
    for (std::size_t at = text.find(word); at != text.npos;
         at = text.find(word, at + replacement.size()))
        text.replace(at, word.size(), replacement);
}

/// Compiles the lines of a recipe in place of the word that calls it.
void MessageWriter::expand_recipe(const Names::Recipe& recipe, WordReader& words, int depth) {
    ScriptLines lines = recipe.lines;
    for (ScriptLine& line : lines) line.number = words.line().number;
    for (const std::string& parameter : recipe.parameters) {
        const std::string value = words.read_word(parameter);
        for (ScriptLine& line : lines) replace_all(line.text, parameter, value);
    }
    words.expect_end();
    std::size_t from = 0;
    write_body(lines, from, 0, depth);
}

/// Returns the "@" word with this name, or null if there is none.
static const PageCommand* find_command(std::string_view name) {
    for (const std::span<const PageCommand> table : {story_commands(), stage_commands()}) {
        for (const PageCommand& command : table) {
            if (command.name == name) return &command;
        }
    }
    return nullptr;
}

void MessageWriter::write_command(const ScriptLine& source, int depth) {
    WordReader words(source, std::string_view(source.text).substr(1));
    const std::string name = words.read_word("a word after the @");
    if (const auto recipe = names_.recipes.find(name); recipe != names_.recipes.end())
        return expand_recipe(recipe->second, words, depth);
    const PageCommand* const command = find_command(name);
    const std::size_t before = bytes_.size();
    if (!command && !local_.find_characters(name).empty()) {
        WordReader action_words(source, std::string_view(source.text).substr(1));
        run_and_wait(read_actions(*this, action_words));
        return party_.follow_commands(std::string_view(bytes_).substr(before), source.number);
    }
    if (!command) {
        std::vector<std::string> options;
        for (const auto& [recipe, lines] : names_.recipes) options.push_back(recipe);
        for (const std::span<const PageCommand> table : {story_commands(), stage_commands()}) {
            for (const PageCommand& known : table) options.emplace_back(known.name);
        }
        words.fail("there is no @" + name + did_you_mean(name, options));
    }
    if (name == "picture") shows_full_size_image_ = false;  // replaces the speaker's image
    if (command->write)
        command->write(*this, words);
    else if (command->timing == PageCommand::and_wait)
        run_and_wait(fill_template(*this, command->code, words));
    else
        run_with_text(fill_template(*this, command->code, words));
    words.expect_end();
    party_.follow_commands(std::string_view(bytes_).substr(before), source.number);
}

/// Reads an answer such as "?~*3 いいえ": the signs after the "?", and the text.
MessageWriter::Answer MessageWriter::read_answer(const ScriptLine& line) {
    const std::string_view source = line.text;
    const std::size_t signs_end = std::min(source.find(' '), source.size());
    std::string_view signs = source.substr(1, signs_end - 1);
    const auto take_sign = [&signs](std::string_view sign) {
        const bool is_present = signs.starts_with(sign);
        if (is_present) signs.remove_prefix(sign.size());
        return is_present;
    };
    Answer answer;
    answer.is_shuffled = take_sign("~");
    answer.must_be_short = take_sign("*");
    answer.has_cursor = take_sign("<<");
    answer.is_for_back_key = answer.has_cursor || take_sign("<");
    if (is_number(signs)) {
        answer.seconds = std::stoi(std::string(signs));
        answer.is_for_back_key = true;
        signs = {};
    }
    const std::size_t text = source.find_first_not_of(' ', signs_end);
    if (text == source.npos || !signs.empty())
        script_error(line, "write the answer after the \"?\" and a space");
    answer.text = source.substr(text);
    if (visible_length(answer.text) >
        (answer.must_be_short ? kMaxShortAnswerLength : kMaxLineLength))
        script_error(line, "the answer is too long for its row");
    return answer;
}

/// Writes the texts of the answers, and the code that waits for the player's choice.
void MessageWriter::write_answers(const ScriptLines& lines, const std::vector<std::size_t>& answers,
                                  int depth, bool is_on_notice) {
    constexpr std::size_t kMaxShuffled = 4;
    constexpr int kFramesPerSecond = 60;
    std::string codes;
    bool has_back_answer = false, is_shuffled = false;
    for (std::size_t i = 0; i < answers.size(); ++i) {
        const ScriptLine& line = lines[answers[i]];
        const Answer answer = read_answer(line);
        is_shuffled |= answer.is_shuffled;
        if (answer.is_for_back_key && has_back_answer)
            script_error(
                line, "only one answer can be marked with \"<\" or a time limit, such as \"?3\"");
        const std::string number = std::to_string(i);
        has_back_answer |= answer.is_for_back_key;
        if (answer.is_for_back_key) codes += kBackKeyAnswer + number;
        if (answer.has_cursor) codes += kInitialAnswer + number;
        if (answer.seconds) add_line(command::limit_answer_time(kFramesPerSecond * answer.seconds));
        check_text_codes(line, answer.text);
        const std::string text = to_sjis(line, with_name_codes(to_full_width(answer.text)));
        add_line(kAnswerMark + text + kAnswerMark);
    }
    if (is_shuffled && answers.size() > kMaxShuffled)
        script_error(lines[answers[0]], "\"?~\" can shuffle only four answers");
    if (is_shuffled) codes += kShuffleAnswers;
    if (is_on_notice) codes += kShowNoticeBoard;
    codes += kWaitForAnswer;
    if (depth > 0) codes += std::to_string(depth);
    add_line(codes);
}

/// Returns the section with which the game continues after an answer. Questions within the answers
/// of another question have their own sections (see `answer_section` in script/choices.cpp).
static int answer_section(int depth, int answer) {
    constexpr int kFirstSection = 99'000, kSectionsPerDepth = 10;
    return kFirstSection + kSectionsPerDepth * depth + answer;
}

/// Compiles the answers to a question: "? ANSWER" lines, each with its own lines below. "?<" is the
/// answer for the back key. So is "?3", which the game also chooses after 3 seconds. "?~" shuffles
/// the answers. After any answer, the scene continues with the same lines.
void MessageWriter::write_choice(const ScriptLines& lines, std::size_t& from, int indent,
                                 int depth) {
    constexpr int kMaxAnswers = 5;
    const auto is_answer = [&](const ScriptLine& line) {
        return line.indent == indent && line.text.starts_with('?');
    };
    std::vector<std::size_t> answers;
    std::size_t end = from;
    for (; end < lines.size(); ++end) {
        const ScriptLine& line = lines[end];
        if (is_answer(line))
            answers.push_back(end);
        else if (!line.text.empty() && line.indent <= indent)
            break;
    }
    if (answers.size() > kMaxAnswers)
        script_error(lines[from], "a question can have only five answers");
    const bool is_on_notice = std::exchange(is_on_notice_board_, false);
    if (!has_text_ && !is_on_notice)
        script_error(lines[from],
                     "the question is missing: answers must follow a line of dialogue");
    end_page(kAutomaticPageEnd);
    add_line(command::keep_question_visible(1));
    const bool are_all_short = std::ranges::all_of(answers, [&](std::size_t answer) {
        return visible_length(read_answer(lines[answer]).text) <= kMaxShortAnswerLength;
    });
    if (are_all_short && !is_on_notice) add_line(command::keep_scene_bright(1));
    write_answers(lines, answers, depth, is_on_notice);

    const int section_after = next_section_++;
    const SceneState before = scene_state();
    SceneState after;
    for (std::size_t i = 0; i < answers.size(); ++i) {
        add_line(section_label(answer_section(depth, static_cast<int>(i))));
        std::size_t at = answers[i] + 1;
        set_scene_state(before);
        write_body(lines, at, indent, depth + 1);
        after.add(scene_state());
        jump_to_section(section_after);
    }
    set_scene_state(after);
    add_line(section_label(section_after));
    from = end;
}

void MessageWriter::jump_to_section(int section) {
    end_page(kPageEnd);
    add_line(command::jump(section) + kPageEnd);
}

/// Reads "once": the following lines run only once per save.
std::optional<int> MessageWriter::read_once_flag(WordReader& words) {
    if (!words.accept("once")) return std::nullopt;
    const std::string name = name_ + " once " + std::to_string(++once_count_);
    return local_.define_flag(words.line(), name);
}

/// Whether a line is an "else" or "case" that belongs to the branch above it.
static bool is_next_branch(const ScriptLines& lines, std::size_t at, int indent, bool is_case) {
    if (at == lines.size() || lines[at].indent != indent) return false;
    const std::string_view text = lines[at].text;
    return text == "else" || text.starts_with("else if ") || (is_case && text.starts_with("case "));
}

/// Compiles the condition of a branch: if it is true, the scene continues with the lines that are
/// written next, else with the section whose number is returned.
int MessageWriter::write_condition(WordReader& words) {
    const int true_section = next_section_++;
    const int false_section = next_section_++;
    if (!words.accept("if")) words.accept("case");
    const std::optional<int> once = read_once_flag(words);
    const Conditions conditions =
        once ? Conditions{unset_flag_condition(*once)} : read_conditions(words, local_);
    const std::string condition_code = encode_for_messages(conditions);
    words.expect_end();
    end_page(kPageEnd);
    add_line(command::jump_if(condition_code + ":" + std::to_string(true_section) + ":" +
                              std::to_string(false_section)) +
             kPageEnd);
    add_line(section_label(true_section));
    if (once) run_with_text(command::set_map_flag(*once));
    return false_section;
}

/// Compiles "if …", "else if …" and "else" with their lines. Of several "case" lines, only the
/// first one whose condition is true runs.
void MessageWriter::write_branch(const ScriptLines& lines, std::size_t& from, int depth) {
    const int indent = lines[from].indent;
    const int section_after = next_section_++;
    const bool is_case = lines[from].text.starts_with("case ");
    const SceneState before = scene_state();
    SceneState after;
    bool has_else = false;
    do {
        WordReader words(lines[from++]);
        has_else = words.accept("else") && words.at_end();
        std::optional<int> false_section;
        if (!has_else) false_section = write_condition(words);
        set_scene_state(before);
        write_body(lines, from, indent, depth);
        after.add(scene_state());
        jump_to_section(section_after);
        if (false_section) add_line(section_label(*false_section));
    } while (!has_else && is_next_branch(lines, from, indent, is_case));
    if (!has_else) {  // no branch may run
        jump_to_section(section_after);
        after.add(before);
    }
    set_scene_state(after);
    add_line(section_label(section_after));
}

/// Returns an entry of the table of waiting scenes: the section starts when the conditions are
/// true. See script/waiting_scenes.cpp.
static std::string waiting_section_entry(const Conditions& conditions, int section) {
    constexpr char kEndOfConditions = '\xff';
    constexpr int kBase = 200;  // higher bytes would begin something else
    return encode_for_people(conditions) + kEndOfConditions + static_cast<char>(section % kBase) +
           static_cast<char>(section / kBase);
}

/// Compiles "@until …": the scene pauses and the player can move. It continues as soon as the
/// condition is true and the party isn't busy. A flag stores that the scene is waiting.
void MessageWriter::write_until(const ScriptLines& lines, std::size_t at) {
    WordReader words(lines[at]);
    words.read_word("@until");
    const int waiting_flag =
        local_.define_flag(words.line(), name_ + " until " + std::to_string(++until_count_));
    Conditions conditions = read_conditions(words, local_);
    words.expect_end();
    conditions.insert(conditions.begin(),
                      {.subject = Condition::map_flag, .id = waiting_flag, .number = 1});
    const int next_section = next_section_++;
    waiting_sections_ += waiting_section_entry(conditions, next_section);

    hide_full_size_image();
    remove_actors();
    end_branch(command::set_map_flag(waiting_flag));
    party_.release_party();

    is_unreachable_ = false;
    add_line(section_label(next_section));
    run_with_text(command::clear_map_flag(waiting_flag));
    write_portraits(lines, at + 1, 0);
}

/// Whether the scene ends with this fade-in. Its people are then removed while the screen is still
/// dark, so that they don't visibly vanish.
static bool ends_with_fade_in(const ScriptLines& lines, std::size_t at) {
    constexpr std::string_view kInvisibleCommands[] = {"add",   "advice", "flag", "gold",  "heal",
                                                       "here",  "item",   "join", "leave", "music",
                                                       "quest", "sound",  "take", "tint",  "value"};
    const auto word = [&] {
        const std::string_view text = lines[at].text;
        return text.starts_with('@') ? text.substr(1, text.find(' ') - 1) : std::string_view();
    };
    if (word() != "fade-in" && word() != "white-in") return false;
    while (++at < lines.size() && (lines[at].text.empty() || lines[at].indent > 0)) {
        if (!lines[at].text.empty() &&
            std::ranges::find(kInvisibleCommands, word()) == std::end(kInvisibleCommands))
            return false;
    }
    return true;
}

/// Returns the fade-out with which a scene begins after its "cast" lines, or none. Its people are
/// then added while the screen is dark, because otherwise they would pop up just before the
/// fade-out.
static std::optional<std::size_t> opening_fade_out(const ScriptLines& lines, std::size_t cast) {
    constexpr std::string_view kInvisibleCommands[] = {"@add ", "@flag ", "@here ", "@value ",
                                                       "@quest "};
    for (std::size_t at = cast; at < lines.size(); ++at) {
        const std::string_view text = lines[at].text;
        if (text.empty() || text.starts_with("cast ")) continue;
        if (lines[at].indent != lines[cast].indent) break;
        if (text.starts_with("@fade-out")) return at;
        const bool is_invisible =
            text.starts_with('@') &&
            (text.ends_with(" hides") || std::ranges::any_of(kInvisibleCommands, [&](auto word) {
                 return text.starts_with(word);
             }));
        if (!is_invisible) break;
    }
    return std::nullopt;
}

/// Makes the people of the scene's "cast" lines appear.
void MessageWriter::show_actors() {
    has_actors_ = true;
    run_and_wait(set_command(kCurrentScene, local_.scene()));
}

/// Removes the people of the scene, and those that an earlier scene may have left on the map.
void MessageWriter::remove_actors() {
    if (has_actors_ || inherits_actors_) run_with_text(set_command(kCurrentScene, kNoScene));
}

void MessageWriter::write_body(const ScriptLines& lines, std::size_t& from, int indent, int depth) {
    std::optional<std::size_t> moved_line;  // a fade-out that was written before the "cast" lines
    while (from < lines.size() && (lines[from].text.empty() || lines[from].indent > indent)) {
        const ScriptLine& source = lines[from];
        const std::string_view text = source.text;
        if (is_unreachable_ && !text.empty())
            script_error(source,
                         "this line is never reached; after a warp, the story continues in a scene "
                         "of the other map: @warp PLACE X Y FACING then NAME");
        if (text.empty() || from == moved_line) {
            ++from;
        } else if (text.starts_with("cast ")) {
            // The first "cast" line makes all people of the scene appear.
            if (!has_actors_) {
                moved_line = opening_fade_out(lines, from);
                if (moved_line) write_command(lines[*moved_line], depth);
                show_actors();
            }
            ++from;
        } else if (text.starts_with("@until ")) {
            write_until(lines, from++);
        } else if (text.starts_with('@')) {
            if (has_actors_ && indent == 0 && ends_with_fade_in(lines, from))
                run_and_wait(set_command(kCurrentScene, kNoScene));
            write_command(source, depth);
            ++from;
        } else if (text.starts_with('?')) {
            write_choice(lines, from, source.indent, depth);
        } else if (text.starts_with("if ") || text.starts_with("case ")) {
            write_branch(lines, from, depth);
        } else if (text.starts_with("else")) {
            script_error(source, "this \"else\" has no \"if\" above it with the same indentation");
        } else if (find_speech(source)) {
            write_page(lines, from);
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

void MessageWriter::write_section(const std::vector<int>& numbers, const std::string& name,
                                  const ScriptLines& lines, std::size_t& from,
                                  const std::vector<std::string>& speakers) {
    shows_full_size_image_ = false;
    speakers_ = speakers;
    name_ = name;
    once_count_ = until_count_ = 0;  // the names of their flags begin with that of the section
    for (const int number : numbers) add_line(section_label(number));
    party_.begin_section(numbers[0]);
    const int indent = from > 0 ? lines[from - 1].indent : 0;
    write_portraits(lines, from, indent);
    write_body(lines, from, indent, 0);
    remove_actors();
    has_actors_ = inherits_actors_ = false;
    add_line(std::exchange(pending_code_, {}) + kMessageEnd);
    party_.release_party();  // the player can move the party again
    is_page_open_ = has_text_ = is_unreachable_ = false;
}

}  // namespace bake
