#include "devtools/auto_player.h"

#include <algorithm>
#include <array>
#include <cstdlib>
#include <limits>
#include <map>
#include <memory>
#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

#include "activities/shop.h"
#include "battle/commands/phase_history.h"
#include "battle/flow/game_over.h"
#include "battle/flow/phases.h"
#include "battle/flow/targets.h"
#include "devtools/contact_sheet.h"
#include "devtools/play_pathfinding.h"
#include "devtools/play_statistics.h"
#include "devtools/simulated_input.h"
#include "devtools/start_point.h"
#include "field/actors/character_flags.h"
#include "field/actors/current_ride.h"
#include "field/actors/floors.h"
#include "party/elements.h"
#include "party/gear.h"
#include "party/item_ids.h"
#include "party/items.h"
#include "party/quest_lists.h"
#include "party/tactics.h"
#include "platform/saves.h"
#include "render/render_state.h"
#include "runtime/files/files.h"
#include "runtime/line_reader.h"
#include "runtime/log.h"
#include "runtime/machine.h"
#include "script/beat_timer.h"
#include "script/choices.h"
#include "script/scene_tint.h"
#include "state/battler_flags.h"
#include "state/game_system.h"
#include "state/phase.h"
#include "state/save_layout.h"
#include "ui/framework/bridge.h"

namespace seirinki {
namespace {

constexpr int kDetourSlot = 0;  ///< the save slot used to return after a detour

/// How many of each item the party has, by item number, and its gold at `kGoldIndex`.
constexpr std::size_t kGoldIndex = kMaxItemIds;
using Bag = std::array<int, kGoldIndex + 1>;

Bag bag_of(const GameLib& app) {
    Bag bag{};
    for (int item = 0; item < item_count(); ++item) bag[item] = get_have_item_num(app, item);
    bag[kGoldIndex] = get(app, saved::gold);
    return bag;
}

/// Returns the character or object nearest to the party for which `is_wanted` returns true, or -1.
template <class IsWanted>
int find_nearest_character(const GameLib& app, IsWanted is_wanted) {
    int nearest = -1, min_distance = std::numeric_limits<int>::max();
    for (int num = 1; num < app.eveChrCnt; ++num) {
        if (!is_present(app, num) || !is_wanted(num)) continue;
        const int distance = distance_between(position_of(app, app.plyIdx), position_of(app, num));
        if (distance >= min_distance) continue;
        nearest = num;
        min_distance = distance;
    }
    return nearest;
}

/// Fails if saving and loading has changed a flag that the save should have kept.
void check_flags_after_loading(const SavedGame& before, const GameLib& now) {
    // These flags may differ after loading: floor plates react again, the camera returns to the
    // party, the distance to the next encounter is reset, and a running change of light is
    // finished.
    std::vector<int> ignored{saved::switch_pressed.first.index, saved::script_controls_view.index,
                             saved::steps_outside_areas.index};
    if (get(before, tint_fade_target))
        for (const SavedValue light : {saved::tint_mode, saved::tint_opacity, tint_fade_target})
            ignored.push_back(light.index);
    for (std::size_t flag = 0; flag < before.scr_flg.size(); ++flag) {
        if (std::ranges::count(ignored, static_cast<int>(flag))) continue;
        if (before.scr_flg[flag] != now.scr_flg[flag])
            fail("saving and loading has changed flag " + std::to_string(flag));
    }
}

/// Like `check_flags_after_loading`, but for the values of the story.
void check_values_after_loading(const SavedGame& before, const GameLib& now) {
    // These values may differ after loading: a running beat (script/beat_timer.h) starts again,
    // balloons above characters may change with the beat, and collisions with characters are reset.
    constexpr int kStoryValues = 400;
    // A beat belongs to a visit to a map, so its state is stored among the values for that.
    const auto beat_index = [](int i) { return saved::map_visit_values[i].index; };
    const bool has_beat = before.scr_hensu[beat_index(beat_value::frames_per_count)] != 0;
    const auto is_between = [](int value, int first, int last) {
        return value >= first && value <= last;
    };
    for (int value = 0; value < kStoryValues; ++value) {
        if (is_between(value, beat_index(beat_value::current_count),
                       beat_index(beat_value::count_and_sound)))
            continue;
        if (value == saved::event_target.index || value == saved::event_initiator.index) continue;
        const int balloon = value - saved::event_balloons.first.index;
        if (has_beat && is_between(balloon, 0, saved::event_balloons.count - 1)) continue;
        if (before.scr_hensu[value] != now.scr_hensu[value])
            fail("saving and loading has changed value " + std::to_string(value) + " from " +
                 std::to_string(before.scr_hensu[value]) + " to " +
                 std::to_string(now.scr_hensu[value]));
    }
}

/// Columns of quests.txt.
enum QuestColumn : std::size_t { kQuestColumn = 0, kLevelColumn = 1, kMapColumn = 3 };

/// Returns the maps of the two story quests after the current one, except the current map.
std::vector<int> maps_of_next_quests(const GameLib& app, const std::filesystem::path& quests_file) {
    const int map = get(app, saved::map);
    int current = 0;
    while (current < kStoryQuests &&
           get(app, saved::quest_states[current]) != quest_state::under_way)
        ++current;
    std::vector<int> maps;
    const rt::FileContent content = rt::read_file(quests_file);
    rt::for_each_line(rt::as_text(content.bytes), "quests.txt", [&](rt::Words words, int) {
        const int quest = std::stoi(words[kQuestColumn]), quest_map = std::stoi(words[kMapColumn]);
        constexpr int kNextQuests = 2;
        if (quest <= current || quest > current + kNextQuests || quest_map == map) return;
        if (std::ranges::find(maps, quest_map) == maps.end()) maps.push_back(quest_map);
    });
    return maps;
}

}  // namespace

void AutoPlayer::wait_for_start() {
    const auto is_first_turn = [&] {
        return app_.gamPha == kPhaseBattle && app_.btl_pha == battle_phase::command;
    };
    for (int left = kFramesPerMinute;
         left > 0 && !can_act() && !is_page_waiting() && !is_question_open() && !is_first_turn();
         --left)
        run_frame();
    wait_until_ready();
}

void AutoPlayer::save_and_reload() {
    constexpr int kSlot = 0;
    wait_until_ready();
    if (!save_manually(app_, kSlot)) fail("the game can't be saved");
    // This also writes the automatic save. Only that one contains the party's exact position.
    if (game_load(app_, kAutoSlot) != SlotState::saved) fail("the save can't be loaded");
    for (int left = kFramesPerMinute; !can_act(); --left) {
        if (left == 0) fail("the map still hasn't appeared after a minute");
        run_frame();
    }
    wait_until_ready();
}

void AutoPlayer::dump_state(int number) {
    const gameSystem& sys = *app_.sys;
    rt::write_file(sys.mem_path + "state" + std::to_string(number),
                   std::as_bytes(std::span(&sys, 1)));
}

void AutoPlayer::finish_scene() {
    constexpr int kQuietFrames = 60;
    constexpr int kMaxRepeats = 8;  // a question asked more often than this repeats forever
    // The question that was asked last. If the same question is asked again, its first answer only
    // leads back to it, so choose the answer at the bottom.
    std::string question;
    std::map<std::string, int> asked_before;
    for (int left = 10 * kFramesPerMinute, quiet = 0; left > 0 && quiet < kQuietFrames; --left) {
        const bool is_busy = is_question_open() || is_page_waiting() || in_battle();
        quiet = can_act() && !is_busy ? quiet + 1 : 0;
        if (is_question_open()) {
            const std::string last_question = std::exchange(question, message_text());
            const bool is_repeated = question == last_question;
            ++asked_before[question];
            if (asked_before[question] > kMaxRepeats) return;
            answer_question(std::to_string(is_repeated ? answer_count(app_) : 1));
        } else if (is_page_waiting()) {
            read_page();
        } else if (in_battle()) {
            win_battle();
        } else if (is_feature_open()) {
            menu.go_back();
        } else {
            run_frame();
        }
    }
}

void AutoPlayer::film_scene(const std::filesystem::path& file) {
    auto outer_recording = std::exchange(recording_, ContactSheet(file));
    last_recorded_page_.clear();
    finish_scene();
    recording_->add(take_screenshot());
    stop_recording()->write();
    recording_ = std::move(outer_recording);
}

void AutoPlayer::film_frames(const std::filesystem::path& file, int interval, int count) {
    ContactSheet sheet(file);
    set_drawing(true);
    for (int i = 0; i < count; ++i) {
        sheet.add(machine_.capture());
        for (int passed = 0; passed < interval; ++passed) run_frame();
    }
    sheet.write();
    set_drawing(false);
}

void AutoPlayer::film_battle(const std::filesystem::path& file, int interval) {
    constexpr int kColumns = 4, kRows = 6, kMinChange = 12;
    ContactSheet sheet(file, kColumns, kRows);
    int frames = 0;
    set_drawing(true);
    seirinki::set(app_, saved::option_effects_in_auto, 1);  // show effects in automatic battles
    on_frame_ = [&] {
        if (!in_battle()) return;
        ++frames;
        if (frames % interval != 0) return;
        sheet.add_if_new(machine_.capture(), kMinChange);
    };
    const bool forced_victories = std::exchange(forces_victories_, false);
    try {
        win_battle();
    } catch (const std::runtime_error&) {
        on_frame_ = {};
        sheet.write();
        throw;
    }
    forces_victories_ = forced_victories;
    on_frame_ = {};
    sheet.write();
    set_drawing(false);
}

void AutoPlayer::check_story() const {
    int current = -1;
    for (int quest = 0; quest < kStoryQuests; ++quest) {
        const int state = get(app_, saved::quest_states[quest]);
        const auto fail_quest = [&](const std::string& what) {
            fail("quest " + std::to_string(quest) + ' ' + what + "; the party is at " +
                 describe_position());
        };
        if (current < 0 && state == quest_state::under_way)
            current = quest;
        else if (current < 0 && state != quest_state::cleared)
            fail_quest("hasn't started, although all earlier quests are completed");
        else if (current >= 0 && state != quest_state::hidden)
            fail_quest("has started before quest " + std::to_string(current) + " was completed");
    }
}

std::vector<int> AutoPlayer::story_progress() const {
    std::vector<int> steps;
    for (int chapter = 0; chapter < saved::story_progress.count; ++chapter)
        steps.push_back(get(app_, saved::story_progress[chapter]));
    return steps;
}

void AutoPlayer::save_before_detour() {
    save_manually(app_, kDetourSlot);
    // Save twice: the first call records the party's position, and only the second save contains
    // it.
    save_manually(app_, kDetourSlot);
}

void AutoPlayer::export_save(const std::string& file) {
    wait_until_ready();
    if (!can_act())
        fail("the game can't be saved for the next play file, because a scene is still running");
    save_and_export_game(app_, app_.sys->mem_path + file);
}

void AutoPlayer::close_screens() {
    if (is_screen_open()) menu.go_back_to("field");
}

void AutoPlayer::load_after_detour() {
    close_screens();
    if (game_load(app_, kDetourSlot) != SlotState::saved) fail("the save can't be loaded");
    wait_for_map();
}

void AutoPlayer::check_save_and_load() {
    const std::string before = describe_position();
    save_before_detour();
    const auto saved_game = std::make_unique<SavedGame>(app_);
    const Bag bag = bag_of(app_);
    load_after_detour();
    if (describe_position() != before)
        fail("the party was at " + before + ", but is at " + describe_position() +
             " after saving and loading");
    if (bag_of(app_) != bag) fail("saving and loading has changed the party's items or gold");
    check_flags_after_loading(*saved_game, app_);
    check_values_after_loading(*saved_game, app_);
}

void AutoPlayer::talk_twice(int character) {
    const int map = get(app_, saved::map);
    Bag before = bag_of(app_), previous_gains{};
    for (int attempt = 1; attempt <= 2; ++attempt) {
        if (!is_present(app_, character) || get(app_, saved::map) != map) return;
        if (!can_reach_character(app_, character)) return;
        try {
            talk_to(character);
        } catch (const std::runtime_error&) {
            return;  // it is a door, or a character who is asleep or can't be reached
        }
        finish_conversation();
        const Bag after = bag_of(app_);
        for (std::size_t item = 0; item < after.size(); ++item) {
            const int gained = after[item] - before[item];
            if (attempt == 2 && gained > 0 && gained == previous_gains[item])
                fail("talking twice to the same character gives item " + std::to_string(item) +
                     " twice; the party is at " + describe_position());
            previous_gains[item] = gained;
        }
        before = after;
    }
}

void AutoPlayer::talk_to_everybody() {
    wait_until_ready();
    const int map = get(app_, saved::map);
    save_before_detour();
    std::vector<int> people;
    for (int num = 1; num < app_.eveChrCnt; ++num) {
        if (app_.gchr_char_type[num] == character_type::person && is_present(app_, num))
            people.push_back(num);
    }
    for (const int num : people) {
        talk_twice(num);
        check_story();
        if (get(app_, saved::map) != map) load_after_detour();
    }
    load_after_detour();
}

void AutoPlayer::examine_character(int character) {
    const int map = get(app_, saved::map);
    const PlayStatistics before = statistics_;
    last_examined_[{map, character}] = statistics_.quest();
    bool is_story_battle = false;
    try {
        talk_to(character);
        skip_messages();
        is_story_battle = in_story_battle();
        finish_conversation();
    } catch (const std::runtime_error&) {  // the character has nothing to say
    }
    // The story battle will be fought later, so don't count it.
    if (is_story_battle) statistics_ = before;
    if (get(app_, saved::map) != map || !can_act()) load_after_detour();
}

void AutoPlayer::explore_map() {
    if (!statistics_.explores_everything) return;
    wait_until_ready();
    if (!can_act() || on_world_map(app_)) return;
    const int map = get(app_, saved::map);
    save_before_detour();
    statistics_.is_exploring = true;
    std::vector<int> unreachable;  // characters that are currently out of reach
    const auto is_interesting = [&](int character) {
        if (std::ranges::find(unreachable, character) != unreachable.end()) return false;
        const auto examined = last_examined_.find({map, character});
        return examined == last_examined_.end() ||
               statistics_.quest() - examined->second >= kQuestsUntilNewDialogue;
    };
    for (;;) {
        const int next = find_nearest_character(app_, is_interesting);
        if (next < 0) break;
        if (can_reach_character(app_, next))
            examine_character(next);
        else
            unreachable.push_back(next);
    }
    load_after_detour();
    statistics_.is_exploring = false;
}

void AutoPlayer::leave_and_return() {
    wait_until_ready();
    if (on_world_map(app_)) return;
    const int map = get(app_, saved::map);
    const Position cell = cell_at(position_of(app_, app_.plyIdx));
    save_before_detour();
    const std::vector<int> progress_before = story_progress();
    const auto has_story_continued = [&] { return story_progress() != progress_before; };
    try {
        travel_to_map(kWorldMap);
    } catch (const std::runtime_error&) {  // the party can't leave now, but the game isn't stuck
        finish_conversation();
        return load_after_detour();
    }
    finish_conversation();
    check_story();
    if (has_story_continued()) return load_after_detour();
    travel_to_map(map);
    try {
        if (!has_story_continued()) travel_to_cell(map, cell.x, cell.y);
    } catch (const std::runtime_error&) {  // the party can't go straight back over ice
        finish_conversation();
        return load_after_detour();
    }
    finish_conversation();
    check_story();
    if (has_story_continued()) load_after_detour();
}

void AutoPlayer::visit_next_quests() {
    const std::vector<int> maps = maps_of_next_quests(app_, names_folder_ / "quests.txt");
    save_before_detour();
    for (const int target_map : maps) {
        try {
            travel_to_map(target_map);
        } catch (const std::runtime_error&) {
            // The party can't travel there yet. This doesn't mean that the game is stuck.
        }
        close_screens();
        finish_conversation();
        check_story();
        load_after_detour();
    }
}

bool AutoPlayer::test_side_actions() {
    constexpr std::array kFieldPhases{kPhaseMapChange, kPhaseMapLoad, kPhaseField};
    // The player can't do anything on the title screen or during the staff roll.
    if (!in_battle() && !std::ranges::count(kFieldPhases, app_.gamPha)) return false;
    wait_until_ready();
    // Don't save on a ferry: it would be somewhere else after loading.
    const bool is_on_ferry = moving_floor_over_hole(app_, app_.plyIdx) >= 0;
    if (!can_act() || is_on_ferry || get(app_, saved::field_menu_open)) return false;
    last_free_position_ = position_of(app_, app_.plyIdx);
    check_story();
    check_save_and_load();
    if (std::exchange(tested_side_actions_, true)) return true;
    talk_to_everybody();
    visit_next_quests();
    leave_and_return();
    return true;
}

bool AutoPlayer::lose_battle_first() {
    skip_messages();
    wait_for_battle();
    lose_battle();
    if (app_.gamPha != kPhaseGameOver && app_.gamPha != kPhaseGameOverEntry) return false;
    choose_after_defeat(game_over_choice::retry);
    wait_for_battle();
    // Also give up once per play. The player can only do so if there is a save to return to.
    const bool gives_up = tested_side_actions_ && !gave_up_;
    if (!gives_up) return false;
    gave_up_ = true;
    lose_battle();
    choose_after_defeat(game_over_choice::give_up);
    wait_for_map();
    // A battle that starts at a certain position only starts again when the party returns there.
    approach(cell_at(last_free_position_));
    return true;
}

void AutoPlayer::print_goal(std::ostream& out, const std::string& play, int line) {
    if (!can_act()) return;
    const std::string now = describe_goal();
    if (std::exchange(printed_goal_, now) != now)
        out << play << ':' << line << ": " << now << std::endl;
}

bool AutoPlayer::save_recovery_point() {
    if (forces_victories_) return false;  // the party can't be defeated
    constexpr int kWaitFrames = 30;       // a scene may be about to start
    for (int i = 0; i < kWaitFrames; ++i) {
        if (!can_act()) return false;
        run_frame();
    }
    last_free_position_ = position_of(app_, app_.plyIdx);
    save_before_detour();
    return true;
}

void AutoPlayer::recover_from_defeat() {
    // On the way back, the party doesn't train for the next quest.
    const int expected_level = std::exchange(expected_level_, kNoTraining);
    const bool has_trained =
        train_after_defeat(TrainingPlace::this_map) || train_after_defeat(TrainingPlace::world_map);
    if (!has_trained) load_before_defeat();
    expected_level_ = expected_level;
}

void AutoPlayer::load_before_defeat() {
    load_after_detour();  // not the automatic save, which may be from a later point
    statistics_.is_training = skips_next_battle_step_ = false;
}

bool AutoPlayer::train_after_defeat(TrainingPlace place) {
    constexpr int kExtraLevels = 2;
    load_before_defeat();
    const int map = get(app_, saved::map);
    const Position cell = cell_at(last_free_position_);
    try {
        if (place == TrainingPlace::world_map) travel_to_map(kWorldMap);
        train_to_level(party_level() + kExtraLevels);
        travel_to_cell(map, cell.x, cell.y);
        if (can_act()) approach(cell);
        return true;
    } catch (const std::runtime_error& error) {
        // The party has met the same battle again, or there is no path back.
        rt::log(std::string("the party couldn't train for the next attempt: ") + error.what());
        return false;
    }
}

void AutoPlayer::check_quest_start(int quest) {
    wait_until_ready();
    const std::string differences = story_differences(app_, quest, names_folder_ / "quests.txt");
    if (!differences.empty())
        fail("the saved values differ from those that --quest " + std::to_string(quest) +
             " sets: " + differences);
}

int AutoPlayer::expected_level(int quest) const {
    int level = 0;
    const rt::FileContent content = rt::read_file(names_folder_ / "quests.txt");
    rt::for_each_line(rt::as_text(content.bytes), "quests.txt", [&](rt::Words words, int) {
        if (words[kQuestColumn] == std::to_string(quest)) level = std::stoi(words[kLevelColumn]);
    });
    return level;
}

std::string AutoPlayer::summary() const {
    return statistics_.summary() + "; level " + std::to_string(party_level()) + ", " +
           std::to_string(get(app_, saved::gold)) + " gold";
}

}  // namespace seirinki
