// Actions of people in a scene, written as a sentence: "@タミー left 2 slowly, waits 40, looks
// フォルク".

#include <algorithm>

#include "bake/scripts.h"

namespace bake {
namespace {

/// A part of a sentence, up to its comma: movements that follow each other at the same speed.
struct Part {
    std::vector<std::string> legs;
    std::string speed;  ///< also applies to the following parts

    void add(const std::string& code) { legs.push_back(code); }
    /// Adds a command that runs at the same time as the previous one.
    void join(const std::string& code) {
        if (legs.empty()) legs.emplace_back();
        legs.back() += (legs.back().empty() ? "" : ",") + code;
    }
};

bool part_ends(const Words& words) {
    return words.done() || words.peek() == "," || words.peek() == "&";
}
bool number_next(const Words& words) {
    return !part_ends(words) && words.peek().find_first_not_of("0123456789.") == std::string::npos;
}
/// Reads an optional number.
std::string count(Words& words, std::string_view otherwise) {
    return number_next(words) ? words.cell() : std::string(otherwise);
}

/// Reads the number of repetitions, for which the command has only one digit.
std::string times(Words& words) {
    const std::string often = count(words, "1");
    if (often.size() > 1) words.wrong("an action can be repeated 1 to 9 times, not " + often);
    return often;
}

/// Reads the number of cells to walk. Without a number, the character turns on the spot.
template <char Letter>
void go(MessageWriter&, Words& words, Part& part) {
    part.add(Letter + count(words, ""));
}

/// Moves horizontally first, then vertically.
void go_to(MessageWriter&, Words& words, Part& part) {
    part.add("X" + words.cell());
    part.add("Y" + words.cell());
}

void be_at(MessageWriter&, Words& words, Part& part) {
    const std::string x = words.cell();
    part.add("X" + x + ",Y" + words.cell() + ",S99");
}

std::string letter_of(std::string_view facing) {
    constexpr std::pair<std::string_view, std::string_view> kFacings[] = {
        {"right", "R"}, {"up", "U"}, {"left", "L"}, {"down", "D"}};
    for (const auto& [word, letter] : kFacings) {
        if (facing == word) return std::string(letter);
    }
    return "";
}

/// Turns towards a direction or a character.
void look(MessageWriter& page, Words& words, Part& part) {
    words.take("at");
    if (const std::string letter = letter_of(words.peek()); !letter.empty()) {
        words.next("a direction");
        return part.add(letter);
    }
    part.add("MCM=" + std::to_string(page.local().character(words)));
}

/// Sits down. Behind a table, which hides the legs, the character is drawn lower than on a chair
/// that is completely visible.
void sit(MessageWriter&, Words& words, Part& part) {
    part.join(words.take("high") ? "S99,o-8" : "S99,o10");
}

void show(MessageWriter& page, Words& words, Part& part) {
    const std::string kind = words.meaning(page.names(), Named::balloon);
    part.add("f" + kind + "," + count(words, "60"));
}

/// Returns the number of a thing's look. "nothing" is 0.
std::string thing(MessageWriter& page, Words& words) {
    return words.take("nothing") ? "0" : words.meaning(page.names(), Named::look);
}

template <char Letter>
void have(MessageWriter& page, Words& words, Part& part) {
    part.join(std::string("I") + Letter + thing(page, words));
}

/// Reads "throws snowball at タミー", "throws loaf to 12 10" or "throws gull away".
void throw_thing(MessageWriter& page, Words& words, Part& part) {
    std::string code = "IT(" + thing(page, words);
    if (words.take("at")) {
        code += "," + std::to_string(page.local().character(words));
    } else if (words.take("to")) {
        const std::string x = words.cell();
        code += "," + x + "," + words.cell();
    } else if (!words.take("away")) {
        words.wrong("expected \"at NAME\", \"to X Y\" or \"away\" after the thing that is thrown");
    }
    part.add(code + ")");
}

void tie(MessageWriter& page, Words& words, Part& part) {
    part.join("IR" + std::to_string(page.local().character(words)));
}

/// Makes the character fall head over heels, as アルベ does.
void tumble(MessageWriter&, Words& words, Part& part) {
    part.add("PT1,PTS4,W" + count(words, "32"));
    part.add("PT0");
}

struct Verb {
    std::string_view word;
    void (*read)(MessageWriter& page, Words& words, Part& part);
};
constexpr Verb kVerbs[] = {
    {"right", go<'R'>},
    {"up", go<'U'>},
    {"left", go<'L'>},
    {"down", go<'D'>},
    {"ahead", [](MessageWriter&, Words& w, Part& p) { p.add("AH" + count(w, "1")); }},
    {"to", go_to},
    {"at", be_at},
    {"looks", look},
    {"sits", sit},
    {"stands", [](MessageWriter&, Words&, Part& p) { p.join("S99,IP0"); }},
    {"kneels", [](MessageWriter&, Words&, Part& p) { p.join("IP182"); }},
    {"becomes", have<'P'>},
    {"wears", have<'W'>},
    {"dresses", have<'S'>},
    {"carries", have<'C'>},
    {"throws", throw_thing},
    {"ties", tie},
    {"unties", [](MessageWriter&, Words&, Part& p) { p.join("IR"); }},
    {"tumbles", tumble},
    {"lies", [](MessageWriter&, Words&, Part& p) { p.join("S99,GR"); }},
    {"waits", [](MessageWriter&, Words& w, Part& p) { p.add("W" + w.cell()); }},
    {"hops", [](MessageWriter&, Words& w, Part& p) { p.add("P11" + times(w)); }},
    {"jumps", [](MessageWriter&, Words& w, Part& p) { p.add("P14" + times(w)); }},
    {"nods", [](MessageWriter&, Words& w, Part& p) { p.add("BU" + count(w, "1")); }},
    {"shakes", [](MessageWriter&, Words& w, Part& p) { p.add("KO" + count(w, "1")); }},
    {"trembles", [](MessageWriter&, Words& w, Part& p) { p.add("PR" + count(w, "20")); }},
    {"spins", [](MessageWriter&, Words& w, Part& p) { p.add("K1" + times(w)); }},
    {"fades", [](MessageWriter&, Words& w, Part& p) { p.add("AL0,AS" + count(w, "30")); }},
    {"appears", [](MessageWriter&, Words& w, Part& p) { p.add("C0,AL100,AS" + count(w, "30")); }},
    {"hides", [](MessageWriter&, Words&, Part& p) { p.add("AL0,C1"); }},
    {"shows", show},
    {"slowly", [](MessageWriter&, Words&, Part& p) { p.speed = "S3"; }},
    {"fast", [](MessageWriter&, Words&, Part& p) { p.speed = "S10"; }},
};

/// Whether a word is a command of `text_moves.cpp`, such as "P12" or "Z70,70,1". These may be used
/// between the verbs.
bool is_code(std::string_view word) {
    return word.size() > 1 && ((word[0] >= 'A' && word[0] <= 'Z') || word[0] == '*');
}

void read_part(MessageWriter& page, Words& words, Part& part) {
    while (!part_ends(words)) {
        const auto* verb = std::ranges::find(kVerbs, words.peek(), &Verb::word);
        if (verb != std::end(kVerbs)) {
            words.next("a verb");
            verb->read(page, words, part);
        } else if (is_code(words.peek())) {
            part.join(words.next("a code"));
        } else {
            std::vector<std::string> known;
            for (const Verb& one : kVerbs) known.emplace_back(one.word);
            words.wrong("unknown action '" + std::string(words.peek()) + "'" +
                        did_you_mean(words.peek(), known));
        }
    }
}

/// Returns the commands for a character's actions, such as "(R2,S6)+(W40)".
std::string read_way(MessageWriter& page, Words& words) {
    constexpr std::string_view kWalking = "S6";
    std::string way, speed(kWalking);
    do {
        Part part{.speed = speed};
        read_part(page, words, part);
        speed = part.speed;
        for (const std::string& leg : part.legs) {
            const bool has_speed = leg.find("S99") != leg.npos || leg.starts_with('f');
            way += (way.empty() ? "(" : "+(") + leg + (has_speed ? "" : "," + speed) + ")";
        }
    } while (words.take(","));
    if (way.empty())
        words.wrong("expected an action, as in \"@タミー left 2, waits 40, looks フォルク\"");
    return way;
}

}  // namespace

std::string read_deeds(MessageWriter& page, Words& words, std::string_view how) {
    std::string code;
    do {
        const std::string names = words.next("the name of a person");
        const std::vector<int> who = page.local().characters(names);
        if (who.empty()) words.wrong("nobody on this map is called '" + names + "'");
        const std::string way = read_way(page, words) + std::string(how);
        for (const int one : who) code += "%m" + std::to_string(one) + way + "%";
    } while (words.take("&"));
    return code;
}

}  // namespace bake
