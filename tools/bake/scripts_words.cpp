// "@" words about the game: possessions, knowledge, progress and travel.

#include <algorithm>
#include <cstdio>

#include "bake/scripts.h"
#include "battle/actions/companions.h"
#include "script/beat_timer.h"
#include "state/features.h"

namespace bake {
namespace {

using namespace seirinki;

/// Reads "@quest 13 done, 14 begins", which ends one quest and starts the next.
void change_quest(MessageWriter& page, WordReader& words) {
    constexpr int kRunning = 1, kDone = 2;
    const auto state = [&](int quest, int value) {
        page.run_with_text(set_command(saved::quest_states[quest], value));
    };
    do {
        const std::string name(words.peek());
        const auto quest = page.names().quests.find(words.read_id(page.names(), NameKind::quest));
        if (quest == page.names().quests.end()) words.fail("there is no quest " + name);
        const bool is_done = words.accept("done");
        if (!is_done && !words.accept("begins"))
            words.fail(
                "expected done or begins after the quest, as in \"@quest 13 done, 14 begins\"");
        state(quest->first, is_done ? kDone : kRunning);
        for (const std::string& command : is_done ? quest->second.ends : quest->second.begins)
            page.run_with_text(command);
    } while (words.accept(","));
}

/// Reads "@warp PLACE X Y FACING [then SCENE]". The banner shows the name of the new place, and a
/// scene may continue there.
void warp_party(MessageWriter& page, WordReader& words) {
    const Destination goal = words.read_destination(page.names());
    const std::string x = words.read_cell(), y = words.read_cell();
    const std::string facing = words.read_word("right, up, left or down");
    constexpr std::pair<std::string_view, char> kFacings[] = {
        {"right", 'R'}, {"up", 'U'}, {"left", 'L'}, {"down", 'D'}};
    const auto* letter =
        std::ranges::find(kFacings, facing, &std::pair<std::string_view, char>::first);
    if (letter == std::end(kFacings))
        words.fail("expected right, up, left or down, not '" + facing + "'");
    char map[8];
    std::snprintf(map, sizeof map, "0x%02X", goal.code());
    const std::string code =
        "%t(" + std::string(map) + ",X" + x + ",Y" + y + "," + letter->second + ")%";
    page.local().check_position(words.line(), goal.is_current_map ? page.local().map : goal.map,
                                std::stoi(x), std::stoi(y), LocalNames::Footing::open_ground);
    if (goal.is_current_map) return page.run_alone(code);
    page.run_with_text(set_command(saved::location, goal.location + 1));
    if (words.accept("then")) {
        const std::string scene = words.read_word("a scene of the destination");
        const auto known_scene = page.names().scenes.find({goal.map, scene});
        if (known_scene == page.names().scenes.end())
            words.fail("the script of the destination has no scene " + scene);
        if (known_scene->second) page.skip_position_check();
        page.run_with_text("%c(NEXT=" + std::to_string(scene_id(scene)) + ")%");
    }
    page.end_branch(code);
}

/// Reads "@battle GROUP [on STAGE] [or-lose]". With "or-lose", the story continues after a defeat.
void start_battle(MessageWriter& page, WordReader& words) {
    const int group = words.read_number("the number of a group of monsters");
    if (!page.names().group_ids.contains(group))
        words.fail("groups.txt has no group " + std::to_string(group));
    constexpr int kDefaultStage = -1;
    const int stage =
        words.accept("on") ? words.read_id(page.names(), NameKind::stage) : kDefaultStage;
    const int kind = words.accept("or-lose") ? feature::losable_battle : feature::battle;
    page.start_feature("G=" + std::to_string(kind) + ",P=" + std::to_string(group) +
                       ",F=" + std::to_string(stage));
}

/// Reads "@lend わたあめ": adds a doll to the party for its next battle.
void lend_companion(MessageWriter& page, WordReader& words) {
    page.run_with_text(set_command(
        lent_companion, words.read_id(page.names(), NameKind::doll) + 1));  // 0 means none
}

/// Reads "@gone [NAME …]": removes people from the map permanently. Without a name, removes the
/// person that the party talks to.
void remove_people(MessageWriter& page, WordReader& words) {
    const auto flag_text = [&](const std::string& name) {
        return std::to_string(page.local().flag_id(words.line(), name));
    };
    if (words.at_end()) {
        for (const std::string& name : page.speakers())
            page.run_with_text("%c(MARK_OF=" + flag_text(name) + "," +
                               std::to_string(page.local().person_id(name)) + ")%");
    }
    while (!words.at_end())
        page.run_with_text("%c(MARK=" + flag_text(words.read_word("a name")) + ")%");
}

/// Reads "@scene NAME": continues with a scene from elsewhere in this script.
void continue_scene(MessageWriter& page, WordReader& words) {
    const std::string name = words.read_word("a scene of this map");
    page.local().use_scene(words.line(), name);
    page.jump_to_scene(scene_id(name));
}

/// Reads "@feature draw": opens a part of the game, see core/feature_requests.cpp.
void open_feature(MessageWriter& page, WordReader& words) {
    constexpr std::pair<std::string_view, int> kFeatures[] = {
        {"battle", feature::battle},       {"shop", feature::shop},
        {"trials", feature::arena},        {"draw", feature::premium_draw},
        {"small-lure", feature::lure},     {"lure", feature::full_lure},
        {"world-map", feature::world_map}, {"thaw-room", feature::thaw_room}};
    const std::string name = words.read_word("a feature");
    std::vector<std::string> options;
    for (const auto& [word, number] : kFeatures) {
        if (word == name) return page.start_feature("G=" + std::to_string(number));
        options.emplace_back(word);
    }
    words.fail("there is no feature '" + name + "'" + did_you_mean(name, options));
}

/// Reads "@who [heals] [or タミー]": shows the faces of the party members, so that the player can
/// choose one, with "heals" also their HP and EP. The condition "chosen タミー" checks the choice.
/// The back key chooses the member after "or", or no member.
void ask_for_member(MessageWriter& page, WordReader& words) {
    const bool shows_hp = words.accept("heals");
    constexpr int kNobody = -1;
    const int back = words.accept("or") ? words.read_id(page.names(), NameKind::member) : kNobody;
    page.ask_with_feature("G=" + std::to_string(feature::member_choice) +
                              ",P=" + (shows_hp ? "1" : "0") + ",F=" + std::to_string(back),
                          words.line());
}

/// Reads "@heal [chosen]": heals the whole party, or the member chosen in "@who".
void heal_party(MessageWriter& page, WordReader& words) {
    page.run_with_text(words.accept("chosen") ? "%c(HEAL=1)%" : "%c(YAD=1)%");
}

/// Reads "@grow 1 4 hours": a plant is ripe after this real time, even if the game isn't running.
/// "@grow 1 off" ends it.
void start_plant_timer(MessageWriter& page, WordReader& words) {
    constexpr int kHour = 60, kDay = 24 * kHour;
    const int clock = read_plant_clock(words);
    int minutes = 0;
    if (!words.accept("off")) {
        minutes = words.read_number("a number of hours or minutes");
        if (words.accept("hours"))
            minutes *= kHour;
        else if (!words.accept("minutes"))
            words.fail("expected hours or minutes, as in \"@grow 1 4 hours\"");
        if (minutes < 1 || minutes >= kDay)
            words.fail("a plant must take at least a minute and less than a day");
    }
    page.run_with_text("%c(GROW=" + std::to_string(clock) + "," + std::to_string(minutes) + ")%");
}

/// Reads "@here NAME N": sets a value that is kept while the party is on the map.
void set_visit_value(MessageWriter& page, WordReader& words) {
    const int element = page.local().read_visit_value(words);
    page.run_with_text(set_command(saved::save16(element), words.read_number()));
}

/// Reads "@add 206 10". The value may also be one that is kept while the party is on the map.
void add_to_value(MessageWriter& page, WordReader& words) {
    const StoryValues& values = page.names().values;
    const bool is_saved_value =
        is_number(words.peek()) || values.find(StoryValues::value, words.peek());
    const int element = is_saved_value ? values.read_id(words, StoryValues::value)
                                       : page.local().read_visit_value(words);
    if (is_saved_value) values.check_write(words, StoryValues::value, element, page.local().map);
    page.run_with_text("%A(" + std::to_string(element) + "," + std::to_string(words.read_number()) +
                       ")%");
}

/// Reads "@beat 140 of 2 [sound bell [then waves]]": the value "beat" alternates between 0 and 1
/// every 140 frames. "@beat off" ends it. See script/beat_timer.h.
void start_beat(MessageWriter& page, WordReader& words) {
    const auto set = [&](int value, int number) {
        page.run_with_text(set_command(saved::map_visit_values[value], number));
    };
    if (words.accept("off")) return set(beat_value::frames_per_count, 0);
    const int length = words.read_number("a number of frames"),
              beats = words.accept("of") ? words.read_number() : 2;
    const int sound = words.accept("sound") ? words.read_id(page.names(), NameKind::sound) : 0;
    set(beat_value::current_count, 0);
    set(beat_value::elapsed_frames, 0);
    set(beat_value::frames_per_count, length);
    set(beat_value::count_and_sound, beats + 256 * sound);
    const int last_sound = words.accept("then") ? words.read_id(page.names(), NameKind::sound) : 0;
    page.run_with_text(set_command(final_count_sound, last_sound));
}

/// For place names, the game stores a value that is one higher than in scripts.
void set_value(MessageWriter& page, WordReader& words) {
    const int element = page.names().values.read_id(words, StoryValues::value),
              number = words.read_number();
    page.names().values.check_write(words, StoryValues::value, element, page.local().map);
    const int offset = element == saved::location.index ? 1 : 0;
    page.run_with_text(set_command(saved::save16(element), number + offset));
}

void set_flag(MessageWriter& page, WordReader& words) {
    const int element = page.names().values.read_id(words, StoryValues::flag);
    page.names().values.check_write(words, StoryValues::flag, element, page.local().map);
    page.run_with_text(set_command(saved::save_byte(element), words.read_number()));
}

void show_notice_question(MessageWriter& page, WordReader&) { page.use_notice_board(); }

constexpr PageCommand kWords[] = {
    {"flag", "", PageCommand::with_text, set_flag},
    {"value", "", PageCommand::with_text, set_value},
    {"add", "", PageCommand::with_text, add_to_value},
    {"gold", "%y({number})%"},
    {"item", "%i({item},{count})%"},
    {"take", "%I({item},{count})%"},
    {"join", "%c(CON={member})%"},
    {"leave", "%c(COF={member})%"},
    {"heal", "", PageCommand::with_text, heal_party},
    {"quest", "", PageCommand::with_text, change_quest},
    {"warp", "", PageCommand::with_text, warp_party},
    {"battle", "", PageCommand::with_text, start_battle},
    {"lend", "", PageCommand::with_text, lend_companion},
    {"feature", "", PageCommand::with_text, open_feature},
    {"who", "", PageCommand::with_text, ask_for_member},
    {"grow", "", PageCommand::with_text, start_plant_timer},
    {"see-passages", "%c(PASSAGES=1)%"},
    {"gone", "", PageCommand::with_text, remove_people},
    {"beat", "", PageCommand::with_text, start_beat},
    {"scene", "", PageCommand::with_text, continue_scene},
    {"here", "", PageCommand::with_text, set_visit_value},
    {"notice", "", PageCommand::with_text, show_notice_question},
    {"news", "", PageCommand::with_text, [](MessageWriter&, WordReader&) {}},  // read by NewsFinder
    {"words", "%c({rest})%"},
    {"code", "%{rest}%"},
};

}  // namespace

std::span<const PageCommand> story_commands() { return kWords; }

}  // namespace bake
