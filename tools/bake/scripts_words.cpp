// "@" words about the game: possessions, knowledge, progress and travel.

#include <cstdio>

#include "bake/message_commands.h"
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
    do {
        const std::string name(words.peek());
        const auto known_quest =
            page.names().quests.find(words.read_id(page.names(), NameKind::quest));
        if (known_quest == page.names().quests.end()) words.fail("there is no quest " + name);
        const auto& [number, quest] = *known_quest;
        const bool is_done = words.accept("done");
        if (!is_done && !words.accept("begins"))
            words.fail(
                "expected done or begins after the quest, as in \"@quest 13 done, 14 begins\"");
        page.run_with_text(set_command(saved::quest_states[number], is_done ? kDone : kRunning));
        for (const std::string& command : is_done ? quest.ends : quest.begins)
            page.run_with_text(command);
    } while (words.accept(","));
}

/// Reads "right", "up", "left" or "down" and returns its letter in commands.
std::string read_facing(WordReader& words) {
    const std::string facing = words.read_word("right, up, left or down");
    const std::string letter = facing_letter(facing);
    if (letter.empty()) words.fail("expected right, up, left or down, not '" + facing + "'");
    return letter;
}

/// Reads the scene that continues on another map after a warp.
void read_next_scene(MessageWriter& page, WordReader& words, int map) {
    const std::string name = words.read_word("a scene of the destination");
    const auto scene = page.names().scenes.find({map, name});
    if (scene == page.names().scenes.end())
        words.fail("the script of the destination has no scene " + name);
    const bool moves_party = scene->second;
    if (moves_party) page.skip_position_check();
    page.run_with_text(command::set_next_section(scene_id(name)));
}

/// Reads "@warp PLACE X Y FACING [then SCENE]". The banner shows the name of the new place, and a
/// scene may continue there.
void warp_party(MessageWriter& page, WordReader& words) {
    const Destination goal = words.read_destination(page.names());
    const std::string x = words.read_coordinate(), y = words.read_coordinate();
    const std::string facing = read_facing(words);
    page.local_names().check_position(words.line(),
                                      goal.is_current_map ? page.local_names().map : goal.map,
                                      std::stoi(x), std::stoi(y), LocalNames::Footing::open_ground);
    char map_code[8];
    std::snprintf(map_code, sizeof map_code, "0x%02X", goal.code());
    const std::string warp = command::warp(map_code, "X" + x, "Y" + y, facing);
    if (goal.is_current_map) return page.run_and_wait(warp);
    page.run_with_text(set_command(saved::location, goal.location + 1));  // 0 means none
    if (words.accept("then")) read_next_scene(page, words, goal.map);
    page.end_branch(warp);
}

/// Reads "@battle GROUP [on STAGE] [or-lose]". With "or-lose", the story continues after a defeat.
void start_battle(MessageWriter& page, WordReader& words) {
    const int group = words.read_number("the number of a group of monsters");
    if (!page.names().group_ids.contains(group))
        words.fail("groups.txt has no group " + std::to_string(group));
    constexpr int kDefaultStage = -1;
    const int stage =
        words.accept("on") ? words.read_id(page.names(), NameKind::stage) : kDefaultStage;
    page.start_feature(words.accept("or-lose") ? feature::losable_battle : feature::battle,
                       {{group, stage}});
}

/// Reads "@lend わたあめ": adds a doll to the party for its next battle.
void lend_companion(MessageWriter& page, WordReader& words) {
    page.run_with_text(set_command(
        lent_companion, words.read_id(page.names(), NameKind::doll) + 1));  // 0 means none
}

/// Reads "@gone [NAME …]": removes people from the map permanently. Without a name, removes the
/// person that the party talks to.
void remove_people(MessageWriter& page, WordReader& words) {
    LocalNames& names = page.local_names();
    if (words.at_end()) {
        for (const std::string& name : page.speakers())
            page.run_with_text(command::set_map_flag_if_talking_to(
                names.flag_id(words.line(), name), names.person_id(name)));
    }
    while (!words.at_end())
        page.run_with_text(
            command::set_map_flag(names.flag_id(words.line(), words.read_word("a name"))));
}

/// Reads "@scene NAME": continues with a scene from elsewhere in this script.
void continue_scene(MessageWriter& page, WordReader& words) {
    const std::string name = words.read_word("a scene of this map");
    page.local_names().use_scene(words.line(), name);
    page.jump_to_scene(name);
}

/// Reads "@feature draw": opens the screen of one of the game's activities. docs/activities.md
/// describes them.
void open_feature(MessageWriter& page, WordReader& words) {
    constexpr std::pair<std::string_view, int> kFeatures[] = {
        {"battle", feature::battle},       {"shop", feature::shop},
        {"trials", feature::arena},        {"draw", feature::premium_draw},
        {"small-lure", feature::lure},     {"lure", feature::full_lure},
        {"world-map", feature::world_map}, {"thaw-room", feature::thaw_room}};
    const std::string name = words.read_word("a feature");
    std::vector<std::string> options;
    for (const auto& [word, number] : kFeatures) {
        if (word == name) return page.start_feature(number);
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
    const int choice_of_back_key =
        words.accept("or") ? words.read_id(page.names(), NameKind::member) : kNobody;
    page.end_question(words.line());
    page.start_feature(feature::member_choice, {{shows_hp, choice_of_back_key}});
}

/// Reads "@heal [chosen]": heals the whole party, or the member chosen in "@who".
void heal_party(MessageWriter& page, WordReader& words) {
    page.run_with_text(words.accept("chosen") ? "%c(HEAL=1)%" : "%c(YAD=1)%");
}

/// Reads "@grow 1 4 hours": a plant is ripe after this real time, even if the game isn't running.
/// "@grow 1 off" ends it.
void start_plant_timer(MessageWriter& page, WordReader& words) {
    constexpr int kHour = 60, kDay = 24 * kHour;
    const int clock = read_plant_timer(words);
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
    page.run_with_text(command::start_plant_timer(clock, minutes));
}

/// Reads "@here NAME N": sets a value that is kept while the party is on the map.
void set_visit_value(MessageWriter& page, WordReader& words) {
    const int value = page.local_names().read_visit_value(words);
    page.run_with_text(set_command(saved::save16(value), words.read_number()));
}

/// Reads "@add 206 10". The value may also be one that is kept while the party is on the map.
void add_to_value(MessageWriter& page, WordReader& words) {
    const StoryValues& values = page.names().values;
    const bool is_saved_value =
        is_number(words.peek()) || values.find(StoryValues::value, words.peek());
    const int value = is_saved_value ? values.read_id(words, StoryValues::value)
                                     : page.local_names().read_visit_value(words);
    if (is_saved_value)
        values.check_write(words, StoryValues::value, value, page.local_names().map);
    page.run_with_text(command::add_to_value(value, words.read_number()));
}

/// Reads "@beat 140 of 2 [sound bell [then waves]]": the value "beat" alternates between 0 and 1
/// every 140 frames. "@beat off" ends it. See script/beat_timer.h.
void start_beat(MessageWriter& page, WordReader& words) {
    const auto set = [&](int value, int number) {
        page.run_with_text(set_command(saved::map_visit_values[value], number));
    };
    constexpr int kSoundUnit = 256;  // the sound is stored in the upper byte of `count_and_sound`
    if (words.accept("off")) return set(beat_value::frames_per_count, 0);
    const int length = words.read_number("a number of frames"),
              count = words.accept("of") ? words.read_number() : 2;
    const int sound = words.accept("sound") ? words.read_id(page.names(), NameKind::sound) : 0;
    set(beat_value::current_count, 0);
    set(beat_value::elapsed_frames, 0);
    set(beat_value::frames_per_count, length);
    set(beat_value::count_and_sound, count + kSoundUnit * sound);
    const int last_sound = words.accept("then") ? words.read_id(page.names(), NameKind::sound) : 0;
    page.run_with_text(set_command(final_count_sound, last_sound));
}

/// Reads "@value fern 80".
void set_value(MessageWriter& page, WordReader& words) {
    const int value = page.names().values.read_id(words, StoryValues::value);
    int number = words.read_number();
    page.names().values.check_write(words, StoryValues::value, value, page.local_names().map);
    if (value == saved::location.index) ++number;  // the game counts places from 1, scripts from 0
    page.run_with_text(set_command(saved::save16(value), number));
}

/// Reads "@flag fish-name 1".
void set_flag(MessageWriter& page, WordReader& words) {
    const int flag = page.names().values.read_id(words, StoryValues::flag);
    page.names().values.check_write(words, StoryValues::flag, flag, page.local_names().map);
    page.run_with_text(set_command(saved::save_byte(flag), words.read_number()));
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
    {"news", "", PageCommand::with_text, [](MessageWriter&, WordReader&) {}},  // see NewsBalloons
    {"words", "%c({rest})%"},
    {"code", "%{rest}%"},
};

}  // namespace

std::span<const PageCommand> story_commands() { return kWords; }

}  // namespace bake
