// Actions of people in a scene, written as a sentence: "@タミー left 2 slowly, waits 40, looks
// フォルク".

#include <algorithm>
#include <optional>

#include "bake/message_commands.h"
#include "bake/scripts.h"

namespace bake {
namespace {

/// A part of a sentence, up to its comma: actions that follow each other. Their codes are described
/// in script/text_moves.cpp.
struct SentencePart {
    std::vector<std::string> steps;
    std::optional<std::string> speed;  ///< also applies to the following parts

    void add_step(const std::string& codes) { steps.push_back(codes); }
    /// Adds codes to the last step, so that they run at the same time.
    void add_to_last_step(const std::string& codes) {
        if (steps.empty()) steps.emplace_back();
        steps.back() += (steps.back().empty() ? "" : ",") + codes;
    }
};

constexpr const char *kImmediately = "S99", *kBalloon = "f", *kFaceCharacter = "MCM=";

bool is_part_end(const WordReader& words) {
    return words.at_end() || words.peek() == "," || words.peek() == "&";
}
bool is_number_next(const WordReader& words) {
    return !is_part_end(words) &&
           words.peek().find_first_not_of("0123456789.") == std::string::npos;
}
/// Reads an optional number.
std::string read_count(WordReader& words, std::string_view fallback) {
    return is_number_next(words) ? words.read_coordinate() : std::string(fallback);
}

/// A verb, and the function that reads the words behind it and adds its codes.
struct Verb {
    std::string_view word;
    void (*read)(const Verb& verb, MessageWriter& page, WordReader& words, SentencePart& part);
    const char* codes = "";
    const char* default_count = "";  ///< the number behind the codes if the script has none
};

void add_step(const Verb& verb, MessageWriter&, WordReader&, SentencePart& part) {
    part.add_step(verb.codes);
}
void add_to_last_step(const Verb& verb, MessageWriter&, WordReader&, SentencePart& part) {
    part.add_to_last_step(verb.codes);
}
void add_step_with_count(const Verb& verb, MessageWriter&, WordReader& words, SentencePart& part) {
    part.add_step(verb.codes + read_count(words, verb.default_count));
}

/// Reads the number of repetitions, for which the code has only one digit.
void add_repeated_step(const Verb& verb, MessageWriter&, WordReader& words, SentencePart& part) {
    const std::string repetitions = read_count(words, "1");
    if (repetitions.size() > 1)
        words.fail("an action can be repeated 1 to 9 times, not " + repetitions);
    part.add_step(verb.codes + repetitions);
}

void set_speed(const Verb& verb, MessageWriter&, WordReader&, SentencePart& part) {
    part.speed = verb.codes;
}

void wait(const Verb&, MessageWriter&, WordReader& words, SentencePart& part) {
    part.add_step("W" + words.read_coordinate());
}

/// Moves horizontally first, then vertically.
void walk_to(const Verb&, MessageWriter&, WordReader& words, SentencePart& part) {
    part.add_step("X" + words.read_coordinate());
    part.add_step("Y" + words.read_coordinate());
}

void place_at(const Verb&, MessageWriter&, WordReader& words, SentencePart& part) {
    const std::string x = words.read_coordinate();
    part.add_step("X" + x + ",Y" + words.read_coordinate() + "," + kImmediately);
}

/// Turns towards a direction or a character.
void turn_towards(const Verb&, MessageWriter& page, WordReader& words, SentencePart& part) {
    words.accept("at");
    if (const std::string letter = facing_letter(words.peek()); !letter.empty()) {
        words.read_word("a direction");
        return part.add_step(letter);
    }
    part.add_step(kFaceCharacter + std::to_string(page.local_names().read_character(words)));
}

/// Sits down. Behind a table, which hides the legs, the character is drawn lower than on a chair
/// that is completely visible.
void sit_down(const Verb&, MessageWriter&, WordReader& words, SentencePart& part) {
    part.add_to_last_step(words.accept("high") ? "S99,o-8" : "S99,o10");
}

void show_balloon(const Verb&, MessageWriter& page, WordReader& words, SentencePart& part) {
    const std::string kind = words.read_meaning(page.names(), NameKind::balloon);
    part.add_step(kBalloon + kind + "," + read_count(words, "60"));
}

/// Returns the number of a thing's look. "nothing" is 0.
std::string read_object_look(MessageWriter& page, WordReader& words) {
    return words.accept("nothing") ? "0" : words.read_meaning(page.names(), NameKind::look);
}

void set_look(const Verb& verb, MessageWriter& page, WordReader& words, SentencePart& part) {
    part.add_to_last_step(verb.codes + read_object_look(page, words));
}

/// Reads "throws snowball at タミー", "throws loaf to 12 10" or "throws gull away".
void throw_object(const Verb&, MessageWriter& page, WordReader& words, SentencePart& part) {
    std::string code = "IT(" + read_object_look(page, words);
    if (words.accept("at")) {
        code += "," + std::to_string(page.local_names().read_character(words));
    } else if (words.accept("to")) {
        const std::string x = words.read_coordinate();
        code += "," + x + "," + words.read_coordinate();
    } else if (!words.accept("away")) {
        words.fail("expected \"at NAME\", \"to X Y\" or \"away\" after the thing that is thrown");
    }
    part.add_step(code + ")");
}

void tie_to(const Verb& verb, MessageWriter& page, WordReader& words, SentencePart& part) {
    part.add_to_last_step(verb.codes + std::to_string(page.local_names().read_character(words)));
}

/// Makes the character fall head over heels, as アルベ does.
void tumble_over(const Verb&, MessageWriter&, WordReader& words, SentencePart& part) {
    part.add_step("PT1,PTS4,W" + read_count(words, "32"));
    part.add_step("PT0");
}

constexpr Verb kVerbs[] = {
    // Without a number of cells, the character turns on the spot.
    {"right", add_step_with_count, "R"},
    {"up", add_step_with_count, "U"},
    {"left", add_step_with_count, "L"},
    {"down", add_step_with_count, "D"},
    {"ahead", add_step_with_count, "AH", "1"},
    {"to", walk_to},
    {"at", place_at},
    {"looks", turn_towards},
    {"sits", sit_down},
    {"stands", add_to_last_step, "S99,IP0"},
    {"kneels", add_to_last_step, "IP182"},
    {"becomes", set_look, "IP"},
    {"wears", set_look, "IW"},
    {"dresses", set_look, "IS"},
    {"carries", set_look, "IC"},
    {"throws", throw_object},
    {"ties", tie_to, "IR"},
    {"unties", add_to_last_step, "IR"},
    {"tumbles", tumble_over},
    {"lies", add_to_last_step, "S99,GR"},
    {"waits", wait},
    {"hops", add_repeated_step, "P11"},
    {"jumps", add_repeated_step, "P14"},
    {"nods", add_step_with_count, "BU", "1"},
    {"shakes", add_step_with_count, "KO", "1"},
    {"trembles", add_step_with_count, "PR", "20"},
    {"spins", add_repeated_step, "K1"},
    {"fades", add_step_with_count, "AL0,AS", "30"},
    {"appears", add_step_with_count, "C0,AL100,AS", "30"},
    {"hides", add_step, "AL0,C1"},
    {"shows", show_balloon},
    {"slowly", set_speed, "S3"},
    {"fast", set_speed, "S10"},
};

/// Whether a word is a code of script/text_moves.cpp, such as "P12" or "Z70,70,1". These may be
/// used between the verbs.
bool is_move_code(std::string_view word) {
    return word.size() > 1 && ((word[0] >= 'A' && word[0] <= 'Z') || word[0] == '*');
}

SentencePart read_sentence_part(MessageWriter& page, WordReader& words) {
    SentencePart part;
    while (!is_part_end(words)) {
        const auto* verb = std::ranges::find(kVerbs, words.peek(), &Verb::word);
        if (verb != std::end(kVerbs)) {
            words.read_word("a verb");
            verb->read(*verb, page, words, part);
        } else if (is_move_code(words.peek())) {
            part.add_to_last_step(words.read_word("a code"));
        } else {
            std::vector<std::string> options;
            for (const Verb& candidate : kVerbs) options.emplace_back(candidate.word);
            words.fail("unknown action '" + std::string(words.peek()) + "'" +
                       did_you_mean(words.peek(), options));
        }
    }
    return part;
}

/// Returns the path for a character's actions, such as "(R2,S6)+(W40)".
std::string read_character_actions(MessageWriter& page, WordReader& words) {
    std::string path, speed = "S6";  // walking speed
    do {
        const SentencePart part = read_sentence_part(page, words);
        speed = part.speed.value_or(speed);
        for (const std::string& step : part.steps) {
            const bool needs_speed =
                step.find(kImmediately) == step.npos && !step.starts_with(kBalloon);
            path += (path.empty() ? "(" : "+(") + step + (needs_speed ? "," + speed : "") + ")";
        }
    } while (words.accept(","));
    if (path.empty())
        words.fail("expected an action, as in \"@タミー left 2, waits 40, looks フォルク\"");
    return path;
}

}  // namespace

std::string read_actions(MessageWriter& page, WordReader& words, std::string_view suffix) {
    std::string commands;
    do {
        const std::string names = words.read_word("the name of a person");
        const std::vector<int> characters = page.local_names().find_characters(names);
        if (characters.empty()) words.fail("nobody on this map is called '" + names + "'");
        const std::string path = read_character_actions(page, words) + std::string(suffix);
        for (const int character : characters) commands += move_command(character, path);
    } while (words.accept("&"));
    return commands;
}

}  // namespace bake
