// "@" words about the game: possessions, knowledge, progress and travel.

#include <algorithm>
#include <cstdio>

#include "bake/scripts.h"
#include "battle/actions/companions.h"
#include "script/beat.h"

namespace bake {
namespace {

using namespace seirinki;

/// Reads "@quest 13 done, 14 begins", which ends one quest and starts the next.
void quest(MessageWriter& page, Words& words) {
    constexpr int kUnderWay = 1, kDone = 2;
    const auto state = [&](int quest, int value) {
        page.now(written(place::quest_states[quest], value));
    };
    do {
        const std::string name(words.peek());
        const auto quest = page.names().quests.find(words.number_of(page.names(), Named::quest));
        if (quest == page.names().quests.end()) words.wrong("there is no quest " + name);
        const bool done = words.take("done");
        if (!done && !words.take("begins"))
            words.wrong(
                "expected done or begins after the quest, as in \"@quest 13 done, 14 begins\"");
        state(quest->first, done ? kDone : kUnderWay);
        for (const std::string& command : done ? quest->second.ends : quest->second.begins)
            page.now(command);
    } while (words.take(","));
}

/// Reads "@warp PLACE X Y FACING [then SCENE]". The banner shows the name of the new place, and a
/// scene may continue there.
void warp(MessageWriter& page, Words& words) {
    const Goal goal = words.goal(page.names());
    const std::string x = words.cell(), y = words.cell();
    const std::string facing = words.next("right, up, left or down");
    constexpr std::pair<std::string_view, char> kFacings[] = {
        {"right", 'R'}, {"up", 'U'}, {"left", 'L'}, {"down", 'D'}};
    const auto* letter =
        std::ranges::find(kFacings, facing, &std::pair<std::string_view, char>::first);
    if (letter == std::end(kFacings))
        words.wrong("expected right, up, left or down, not '" + facing + "'");
    char map[8];
    std::snprintf(map, sizeof map, "0x%02X", goal.code());
    const std::string code =
        "%t(" + std::string(map) + ",X" + x + ",Y" + y + "," + letter->second + ")%";
    page.local().check_place(words.line(), goal.here ? page.local().map : goal.map, std::stoi(x),
                             std::stoi(y), true);
    if (goal.here) return page.alone(code);
    page.now(written(place::place_name, goal.place + 1));
    if (words.take("then")) {
        const std::string scene = words.next("a scene of the destination");
        const auto known = page.names().scenes.find({goal.map, scene});
        if (known == page.names().scenes.end())
            words.wrong("the script of the destination has no scene " + scene);
        if (known->second) page.takes_party_on();
        page.now("%c(NEXT=" + std::to_string(scene_number(scene)) + ")%");
    }
    page.leave(code);
}

/// Reads "@battle GROUP [on STAGE] [or-lose]". With "or-lose", the story continues after a defeat.
void battle(MessageWriter& page, Words& words) {
    const int group = words.number("the number of a group of monsters");
    if (!page.names().groups.contains(group))
        words.wrong("groups.txt has no group " + std::to_string(group));
    const int stage = words.take("on") ? words.number_of(page.names(), Named::stage) : -1;
    const char* kind = words.take("or-lose") ? "G=2,P=" : "G=0,P=";
    page.feature(kind + std::to_string(group) + ",F=" + std::to_string(stage));
}

/// Reads "@lend わたあめ": adds a doll to the party for its next battle.
void lend(MessageWriter& page, Words& words) {
    page.now(written(lent_companion, words.number_of(page.names(), Named::doll) + 1));
}

/// Reads "@gone [NAME …]": removes people from the map permanently. Without a name, removes the
/// person that the party talks to.
void gone(MessageWriter& page, Words& words) {
    const auto mark = [&](const std::string& name) {
        return std::to_string(page.local().mark(words.line(), name, false));
    };
    if (words.done()) {
        for (const std::string& name : page.talkers())
            page.now("%c(MARK_OF=" + mark(name) + "," + std::to_string(page.local().person(name)) +
                     ")%");
    }
    while (!words.done()) page.now("%c(MARK=" + mark(words.next("a name")) + ")%");
}

/// Reads "@scene NAME": continues with a scene from elsewhere in this script.
void scene(MessageWriter& page, Words& words) {
    const std::string name = words.next("a scene of this map");
    page.local().mark(words.line(), "scene " + name, false);
    page.leave_for(scene_number(name));
}

/// Reads "@feature draw": opens a part of the game, see core/feature_requests.cpp.
void feature(MessageWriter& page, Words& words) {
    constexpr std::pair<std::string_view, int> kFeatures[] = {
        {"battle", 0},      {"shop", 1},  {"trials", 5},     {"draw", 10},
        {"small-lure", 11}, {"lure", 12}, {"world-map", 13}, {"thaw-room", 14}};
    const std::string name = words.next("a feature");
    std::vector<std::string> known;
    for (const auto& [feature, number] : kFeatures) {
        if (feature == name) return page.feature("G=" + std::to_string(number));
        known.emplace_back(feature);
    }
    words.wrong("there is no feature '" + name + "'" + did_you_mean(name, known));
}

/// Reads "@who [heals] [or タミー]": shows the faces of the party members, so that the player can
/// choose one. The condition "chosen タミー" checks the choice. The back key chooses the member
/// after "or", or no member.
void who(MessageWriter& page, Words& words) {
    const std::string points = words.take("heals") ? "1" : "0";
    const int back = words.take("or") ? words.number_of(page.names(), Named::member) : -1;
    page.ask_with("G=8,P=" + points + ",F=" + std::to_string(back), words.line());
}

/// Reads "@heal [chosen]": heals the whole party, or the member chosen in "@who".
void heal(MessageWriter& page, Words& words) {
    page.now(words.take("chosen") ? "%c(HEAL=1)%" : "%c(YAD=1)%");
}

/// Reads "@grow 1 4 hours": a plant is ripe after this real time, even if the game isn't running.
/// "@grow 1 off" ends it.
void grow(MessageWriter& page, Words& words) {
    constexpr int kHour = 60, kDay = 24 * kHour;
    const int clock = plant_clock(words);
    int minutes = 0;
    if (!words.take("off")) {
        minutes = words.number("a number of hours or minutes");
        if (words.take("hours"))
            minutes *= kHour;
        else if (!words.take("minutes"))
            words.wrong("expected hours or minutes, as in \"@grow 1 4 hours\"");
        if (minutes < 1 || minutes >= kDay)
            words.wrong("a plant must take at least a minute and less than a day");
    }
    page.now("%c(GROW=" + std::to_string(clock) + "," + std::to_string(minutes) + ")%");
}

/// Reads "@here NAME N": sets a value that is kept while the party is on the map.
void here(MessageWriter& page, Words& words) {
    const int element = page.local().visit_value(words);
    page.now(written(place::save16(element), words.number()));
}

/// Reads "@add 206 10". The value may also be one that is kept while the party is on the map.
void add(MessageWriter& page, Words& words) {
    const StoryValues& values = page.names().values;
    const bool kept = is_number(words.peek()) || values.find(false, words.peek());
    const int element = kept ? values.read(words, false) : page.local().visit_value(words);
    if (kept) values.check_write(words, false, element, page.local().map);
    page.now("%A(" + std::to_string(element) + "," + std::to_string(words.number()) + ")%");
}

/// Reads "@beat 140 of 2 [sound bell [then waves]]": the value "beat" alternates between 0 and 1
/// every 140 frames. "@beat off" ends it. See script/beat.h.
void beat(MessageWriter& page, Words& words) {
    const auto set = [&](int value, int number) {
        page.now(written(place::map_visit[value], number));
    };
    if (words.take("off")) return set(beat_value::length, 0);
    const int length = words.number("a number of frames"),
              beats = words.take("of") ? words.number() : 2;
    const int sound = words.take("sound") ? words.number_of(page.names(), Named::sound) : 0;
    set(beat_value::now, 0);
    set(beat_value::frames, 0);
    set(beat_value::length, length);
    set(beat_value::beats, beats + 256 * sound);
    const int last = words.take("then") ? words.number_of(page.names(), Named::sound) : 0;
    page.now(written(last_beat_sound, last));
}

/// For place names, the game stores a value that is one higher than in scripts.
void value(MessageWriter& page, Words& words) {
    const int element = page.names().values.read(words, false), number = words.number();
    page.names().values.check_write(words, false, element, page.local().map);
    page.now(written(place::save16(element), number + (element == place::place_name.at)));
}

void flag(MessageWriter& page, Words& words) {
    const int element = page.names().values.read(words, true);
    page.names().values.check_write(words, true, element, page.local().map);
    page.now(written(place::save_byte(element), words.number()));
}

void notice(MessageWriter& page, Words&) { page.ask_on_notice(); }

constexpr PageWord kWords[] = {
    {"flag", "", PageWord::together, flag},
    {"value", "", PageWord::together, value},
    {"add", "", PageWord::together, add},
    {"gold", "%y({number})%"},
    {"item", "%i({item},{count})%"},
    {"take", "%I({item},{count})%"},
    {"join", "%c(CON={member})%"},
    {"leave", "%c(COF={member})%"},
    {"heal", "", PageWord::together, heal},
    {"quest", "", PageWord::together, quest},
    {"warp", "", PageWord::together, warp},
    {"battle", "", PageWord::together, battle},
    {"lend", "", PageWord::together, lend},
    {"feature", "", PageWord::together, feature},
    {"who", "", PageWord::together, who},
    {"grow", "", PageWord::together, grow},
    {"see-passages", "%c(PASSAGES=1)%"},
    {"gone", "", PageWord::together, gone},
    {"beat", "", PageWord::together, beat},
    {"scene", "", PageWord::together, scene},
    {"here", "", PageWord::together, here},
    {"notice", "", PageWord::together, notice},
    {"news", "", PageWord::together, [](MessageWriter&, Words&) {}},  // read by NewsFinder
    {"words", "%c({rest})%"},
    {"code", "%{rest}%"},
};

}  // namespace

std::span<const PageWord> story_words() { return kWords; }

}  // namespace bake
