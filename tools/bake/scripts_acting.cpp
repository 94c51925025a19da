// Actions of people in a scene, written as a sentence: "@タミー left 2 slowly, waits 40, looks
// フォルク".

#include <algorithm>

#include "bake/scripts.h"

namespace bake {
namespace {

/// A part of a sentence, up to its comma: movements that follow each other at the same speed.
struct ActionStep {
    std::vector<std::string> steps;
    std::string speed;  ///< also applies to the following parts

    void add_step(const std::string& code) { steps.push_back(code); }
    /// Adds a command that runs at the same time as the previous one.
    void add_parallel(const std::string& code) {
        if (steps.empty()) steps.emplace_back();
        steps.back() += (steps.back().empty() ? "" : ",") + code;
    }
};

bool is_step_end(const WordReader& words) {
    return words.at_end() || words.peek() == "," || words.peek() == "&";
}
bool is_number_next(const WordReader& words) {
    return !is_step_end(words) &&
           words.peek().find_first_not_of("0123456789.") == std::string::npos;
}
/// Reads an optional number.
std::string read_count(WordReader& words, std::string_view fallback) {
    return is_number_next(words) ? words.read_cell() : std::string(fallback);
}

/// Reads the number of repetitions, for which the command has only one digit.
std::string read_repetitions(WordReader& words) {
    const std::string repetitions = read_count(words, "1");
    if (repetitions.size() > 1)
        words.fail("an action can be repeated 1 to 9 times, not " + repetitions);
    return repetitions;
}

/// Reads the number of cells to walk. Without a number, the character turns on the spot.
template <char Letter>
void walk(MessageWriter&, WordReader& words, ActionStep& part) {
    part.add_step(Letter + read_count(words, ""));
}

constexpr const char* kInstantSpeed = "S99";

/// Moves horizontally first, then vertically.
void walk_to(MessageWriter&, WordReader& words, ActionStep& part) {
    part.add_step("X" + words.read_cell());
    part.add_step("Y" + words.read_cell());
}

void place_at(MessageWriter&, WordReader& words, ActionStep& part) {
    const std::string x = words.read_cell();
    part.add_step("X" + x + ",Y" + words.read_cell() + "," + kInstantSpeed);
}

std::string facing_letter(std::string_view facing) {
    constexpr std::pair<std::string_view, std::string_view> kFacings[] = {
        {"right", "R"}, {"up", "U"}, {"left", "L"}, {"down", "D"}};
    for (const auto& [word, letter] : kFacings) {
        if (facing == word) return std::string(letter);
    }
    return "";
}

/// Turns towards a direction or a character.
void turn_towards(MessageWriter& page, WordReader& words, ActionStep& part) {
    words.accept("at");
    if (const std::string letter = facing_letter(words.peek()); !letter.empty()) {
        words.read_word("a direction");
        return part.add_step(letter);
    }
    part.add_step("MCM=" + std::to_string(page.local().read_character(words)));
}

/// Sits down. Behind a table, which hides the legs, the character is drawn lower than on a chair
/// that is completely visible.
void sit_down(MessageWriter&, WordReader& words, ActionStep& part) {
    part.add_parallel(words.accept("high") ? "S99,o-8" : "S99,o10");
}

void show_balloon(MessageWriter& page, WordReader& words, ActionStep& part) {
    const std::string kind = words.read_meaning(page.names(), NameKind::balloon);
    part.add_step("f" + kind + "," + read_count(words, "60"));
}

/// Returns the number of a thing's look. "nothing" is 0.
std::string read_object_look(MessageWriter& page, WordReader& words) {
    return words.accept("nothing") ? "0" : words.read_meaning(page.names(), NameKind::look);
}

template <char Letter>
void set_look(MessageWriter& page, WordReader& words, ActionStep& part) {
    part.add_parallel(std::string("I") + Letter + read_object_look(page, words));
}

/// Reads "throws snowball at タミー", "throws loaf to 12 10" or "throws gull away".
void throw_object(MessageWriter& page, WordReader& words, ActionStep& part) {
    std::string code = "IT(" + read_object_look(page, words);
    if (words.accept("at")) {
        code += "," + std::to_string(page.local().read_character(words));
    } else if (words.accept("to")) {
        const std::string x = words.read_cell();
        code += "," + x + "," + words.read_cell();
    } else if (!words.accept("away")) {
        words.fail("expected \"at NAME\", \"to X Y\" or \"away\" after the thing that is thrown");
    }
    part.add_step(code + ")");
}

void tie_to(MessageWriter& page, WordReader& words, ActionStep& part) {
    part.add_parallel("IR" + std::to_string(page.local().read_character(words)));
}

/// Makes the character fall head over heels, as アルベ does.
void tumble_over(MessageWriter&, WordReader& words, ActionStep& part) {
    part.add_step("PT1,PTS4,W" + read_count(words, "32"));
    part.add_step("PT0");
}

/// A verb and the function that adds its codes, which script/text_moves.cpp reads.
struct Verb {
    std::string_view word;
    void (*read)(MessageWriter& page, WordReader& words, ActionStep& part);
};
constexpr Verb kVerbs[] = {
    {"right", walk<'R'>},
    {"up", walk<'U'>},
    {"left", walk<'L'>},
    {"down", walk<'D'>},
    {"ahead",
     [](MessageWriter&, WordReader& w, ActionStep& p) { p.add_step("AH" + read_count(w, "1")); }},
    {"to", walk_to},
    {"at", place_at},
    {"looks", turn_towards},
    {"sits", sit_down},
    {"stands", [](MessageWriter&, WordReader&, ActionStep& p) { p.add_parallel("S99,IP0"); }},
    {"kneels", [](MessageWriter&, WordReader&, ActionStep& p) { p.add_parallel("IP182"); }},
    {"becomes", set_look<'P'>},
    {"wears", set_look<'W'>},
    {"dresses", set_look<'S'>},
    {"carries", set_look<'C'>},
    {"throws", throw_object},
    {"ties", tie_to},
    {"unties", [](MessageWriter&, WordReader&, ActionStep& p) { p.add_parallel("IR"); }},
    {"tumbles", tumble_over},
    {"lies", [](MessageWriter&, WordReader&, ActionStep& p) { p.add_parallel("S99,GR"); }},
    {"waits",
     [](MessageWriter&, WordReader& w, ActionStep& p) { p.add_step("W" + w.read_cell()); }},
    {"hops",
     [](MessageWriter&, WordReader& w, ActionStep& p) { p.add_step("P11" + read_repetitions(w)); }},
    {"jumps",
     [](MessageWriter&, WordReader& w, ActionStep& p) { p.add_step("P14" + read_repetitions(w)); }},
    {"nods",
     [](MessageWriter&, WordReader& w, ActionStep& p) { p.add_step("BU" + read_count(w, "1")); }},
    {"shakes",
     [](MessageWriter&, WordReader& w, ActionStep& p) { p.add_step("KO" + read_count(w, "1")); }},
    {"trembles",
     [](MessageWriter&, WordReader& w, ActionStep& p) { p.add_step("PR" + read_count(w, "20")); }},
    {"spins",
     [](MessageWriter&, WordReader& w, ActionStep& p) { p.add_step("K1" + read_repetitions(w)); }},
    {"fades", [](MessageWriter&, WordReader& w,
                 ActionStep& p) { p.add_step("AL0,AS" + read_count(w, "30")); }},
    {"appears", [](MessageWriter&, WordReader& w,
                   ActionStep& p) { p.add_step("C0,AL100,AS" + read_count(w, "30")); }},
    {"hides", [](MessageWriter&, WordReader&, ActionStep& p) { p.add_step("AL0,C1"); }},
    {"shows", show_balloon},
    {"slowly", [](MessageWriter&, WordReader&, ActionStep& p) { p.speed = "S3"; }},
    {"fast", [](MessageWriter&, WordReader&, ActionStep& p) { p.speed = "S10"; }},
};

/// Whether a word is a command of `text_moves.cpp`, such as "P12" or "Z70,70,1". These may be used
/// between the verbs.
bool is_move_code(std::string_view word) {
    return word.size() > 1 && ((word[0] >= 'A' && word[0] <= 'Z') || word[0] == '*');
}

void read_action_step(MessageWriter& page, WordReader& words, ActionStep& part) {
    while (!is_step_end(words)) {
        const auto* verb = std::ranges::find(kVerbs, words.peek(), &Verb::word);
        if (verb != std::end(kVerbs)) {
            words.read_word("a verb");
            verb->read(page, words, part);
        } else if (is_move_code(words.peek())) {
            part.add_parallel(words.read_word("a code"));
        } else {
            std::vector<std::string> options;
            for (const Verb& candidate : kVerbs) options.emplace_back(candidate.word);
            words.fail("unknown action '" + std::string(words.peek()) + "'" +
                       did_you_mean(words.peek(), options));
        }
    }
}

/// Returns the commands for a character's actions, such as "(R2,S6)+(W40)".
std::string read_character_actions(MessageWriter& page, WordReader& words) {
    constexpr std::string_view kWalkingSpeed = "S6";
    std::string code, speed(kWalkingSpeed);
    do {
        ActionStep part{.speed = speed};
        read_action_step(page, words, part);
        speed = part.speed;
        for (const std::string& step : part.steps) {
            const bool has_speed = step.find(kInstantSpeed) != step.npos;
            const bool is_balloon = step.starts_with('f');
            code += (code.empty() ? "(" : "+(") + step +
                    (has_speed || is_balloon ? "" : "," + speed) + ")";
        }
    } while (words.accept(","));
    if (code.empty())
        words.fail("expected an action, as in \"@タミー left 2, waits 40, looks フォルク\"");
    return code;
}

}  // namespace

std::string read_actions(MessageWriter& page, WordReader& words, std::string_view suffix) {
    std::string code;
    do {
        const std::string names = words.read_word("the name of a person");
        const std::vector<int> characters = page.local().find_characters(names);
        if (characters.empty()) words.fail("nobody on this map is called '" + names + "'");
        const std::string actions = read_character_actions(page, words) + std::string(suffix);
        for (const int character : characters)
            code += "%m" + std::to_string(character) + actions + "%";
    } while (words.accept("&"));
    return code;
}

}  // namespace bake
