#include "workshop/play_game.h"

#include <algorithm>
#include <array>
#include <cstdlib>
#include <map>
#include <memory>
#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

#include "battle/commands/way.h"
#include "battle/flow/game_over.h"
#include "battle/flow/phases.h"
#include "battle/flow/targets.h"
#include "features/shop.h"
#include "field/actors/bodies.h"
#include "field/actors/floors.h"
#include "party/elements.h"
#include "party/gear.h"
#include "party/item_ids.h"
#include "party/items.h"
#include "party/quest_lists.h"
#include "party/tactics.h"
#include "platform/saves.h"
#include "render/draw_work.h"
#include "runtime/files/files.h"
#include "runtime/lines.h"
#include "runtime/log.h"
#include "runtime/machine.h"
#include "script/choices.h"
#include "script/scene_tint.h"
#include "state/battler_marks.h"
#include "state/game_system.h"
#include "state/phase.h"
#include "state/save_map.h"
#include "ui/framework/bridge.h"
#include "workshop/contact_sheet.h"
#include "workshop/play_diary.h"
#include "workshop/play_hands.h"
#include "workshop/play_start.h"
#include "workshop/play_way.h"

namespace seirinki {
namespace {

constexpr int kKept = 0;  ///< the save slot used to return after a detour

/// How many of each item the party has. The last element is the party's gold.
using Bag = std::array<int, kItemRoom + 1>;

Bag bag_of(const GameLib& app) {
    Bag bag{};
    for (int item = 0; item < item_count(); ++item) bag[item] = get_have_item_num(app, item);
    bag.back() = get(app, place::gold);
    return bag;
}

}  // namespace

void PlayGame::arrive_at_start() {
    const auto fights = [&] {
        return app_.gamPha == kPhaseBattle && app_.btl_pha == battle_phase::command;
    };
    for (int left = kMinute; left > 0 && !free() && !page_stands() && !asked() && !fights(); --left)
        frame();
    settle();
}

void PlayGame::reload() {
    constexpr int kSlot = 0;
    settle();
    if (!save_by_hand(app_, kSlot)) fail("the game can't be saved");
    // Only the automatic save contains the party's exact position.
    if (game_load(app_, kAutoSlot) != SlotState::saved) fail("the save can't be loaded");
    for (int left = kMinute; !free(); --left) {
        if (left == 0) fail("the map still hasn't appeared after a minute");
        frame();
    }
    settle();
}

void PlayGame::keep_state(int number) {
    const gameSystem& sys = *app_.sys;
    rt::write_file(sys.mem_path + "state" + std::to_string(number),
                   std::as_bytes(std::span(&sys, 1)));
}

void PlayGame::see_out() {
    constexpr int kOver = 60;
    constexpr int kOften = 8;  // a question asked more often than this repeats forever
    // The question that was asked last. If the same question is asked again, its first answer only
    // leads back to it, so choose the answer at the bottom.
    std::string question;
    std::map<std::string, int> asked_before;
    for (int left = 10 * kMinute, over = 0; left > 0 && over < kOver; --left) {
        const bool goes_on = asked() || page_stands() || battle();
        over = free() && !goes_on ? over + 1 : 0;
        if (asked()) {
            const bool again = std::exchange(question, text()) == question;
            if (++asked_before[question] > kOften) return;
            answer(std::to_string(again ? answer_count(app_) : 1));
        } else if (page_stands()) {
            read_page();
        } else if (battle()) {
            win();
        } else if (in_feature()) {
            menu.back();
        } else {
            frame();
        }
    }
}

void PlayGame::film(const std::filesystem::path& file) {
    auto whole = std::exchange(reel_, ContactSheet(file));
    reeled_.clear();
    see_out();
    reel_->add(picture());
    end_reel()->write();
    reel_ = std::move(whole);
}

void PlayGame::film(const std::filesystem::path& file, int every, int pictures) {
    ContactSheet sheet(file);
    look(true);
    for (int i = 0; i < pictures; ++i) {
        sheet.add(machine_.capture());
        for (int passed = 0; passed < every; ++passed) frame();
    }
    sheet.write();
    look(false);
}

void PlayGame::film_battle(const std::filesystem::path& file, int every) {
    constexpr int kColumns = 4, kRows = 6, kMoved = 12;
    ContactSheet sheet(file, kColumns, kRows);
    int passed = 0;
    look(true);
    seirinki::set(app_, place::option_effects_in_auto, 1);
    each_frame_ = [&] {
        if (!battle() || ++passed % every != 0) return;
        sheet.add_if_new(machine_.capture(), kMoved);
    };
    const bool before = std::exchange(fair_, true);
    try {
        win();
    } catch (const std::runtime_error&) {
        each_frame_ = {};
        sheet.write();
        throw;
    }
    fair_ = before;
    each_frame_ = {};
    sheet.write();
    look(false);
}

void PlayGame::check_story() const {
    int runs = -1;
    for (int quest = 0; quest < kStoryQuests; ++quest) {
        const int state = get(app_, place::quest_states[quest]);
        const auto tell = [&](const std::string& what) {
            fail("quest " + std::to_string(quest) + ' ' + what + "; the party is at " + cell());
        };
        if (runs < 0 && state == quest_state::under_way)
            runs = quest;
        else if (runs < 0 && state != quest_state::cleared)
            tell("hasn't started, although all earlier quests are completed");
        else if (runs >= 0 && state != quest_state::hidden)
            tell("has started before quest " + std::to_string(runs) + " was completed");
    }
}

std::vector<int> PlayGame::story() const {
    std::vector<int> steps;
    for (int chapter = 0; chapter < place::story_progress.count; ++chapter)
        steps.push_back(get(app_, place::story_progress[chapter]));
    return steps;
}

void PlayGame::keep() {
    save_by_hand(app_, kKept);
    // Save twice: the first call records the party's position, and only the second save contains
    // it.
    save_by_hand(app_, kKept);
}

void PlayGame::keep_for_others(const std::string& file) {
    settle();
    if (!free())
        fail("the game can't be saved for the next play file, because a scene is still running");
    keep_game(app_, app_.sys->mem_path + file);
}

void PlayGame::go_back_to_kept() {
    if (XdGUI::Bridge::IsActive(app_)) menu.back_to("field");
    if (game_load(app_, kKept) != SlotState::saved) fail("the save can't be loaded");
    arrive();
}

void PlayGame::save_and_load() {
    const std::string before = cell();
    keep();
    const auto kept = std::make_unique<SavedGame>(app_);
    const Bag bag = bag_of(app_);
    go_back_to_kept();
    if (cell() != before)
        fail("the party was at " + before + ", but is at " + cell() + " after saving and loading");
    if (bag_of(app_) != bag) fail("saving and loading has changed the party's items or gold");
    // These flags may differ after loading: floor plates react again, the camera returns to the
    // party, the distance to the next encounter is reset, and a running change of light is
    // finished.
    constexpr int kOnPlate = 6, kViewHeld = 13, kSinceMonsters = 28;
    std::vector<int> others{kOnPlate, kViewHeld, kSinceMonsters};
    if (get(*kept, tint_fades_to))
        for (const Place light : {place::tint_mode, place::tint_opacity, tint_fades_to})
            others.push_back(light.at);
    for (std::size_t flag = 0; flag < kept->scr_flg.size(); ++flag) {
        if (std::ranges::count(others, static_cast<int>(flag))) continue;
        if (kept->scr_flg[flag] != app_.scr_flg[flag])
            fail("saving and loading has changed flag " + std::to_string(flag));
    }
    // These values may differ after loading: a running beat (script/beat.h) starts again, balloons
    // above characters may change with the beat, and collisions with characters are reset.
    constexpr int kStoryValues = 400, kBeat = 48, kBeatLength = 50, kBeatEnds = 52;
    constexpr int kWalkedInto = 261, kWhoWalks = 262, kBalloons = 272, kBalloonsEnd = 371;
    const bool rings = kept->scr_hensu[kBeatLength] != 0;
    for (int value = 0; value < kStoryValues; ++value) {
        if (value >= kBeat && value < kBeatEnds) continue;
        if (value == kWalkedInto || value == kWhoWalks) continue;
        if (rings && value >= kBalloons && value < kBalloonsEnd) continue;
        const int before = kept->scr_hensu[value], now = app_.scr_hensu[value];
        if (before != now)
            fail("saving and loading has changed value " + std::to_string(value) + " from " +
                 std::to_string(before) + " to " + std::to_string(now));
    }
}

void PlayGame::talk_twice(int character) {
    const int map = get(app_, place::map);
    Bag before = bag_of(app_), given{};
    for (int time = 1; time <= 2; ++time) {
        if (!is_there(app_, character) || get(app_, place::map) != map) return;
        if (!doors_to(app_, place_of(app_, character), character)) return;
        try {
            speak_to(character);
        } catch (const std::runtime_error&) {
            return;  // it is a door, or a character who is asleep or can't be reached
        }
        hear_out();
        const Bag after = bag_of(app_);
        for (std::size_t thing = 0; thing < after.size(); ++thing) {
            const int more = after[thing] - before[thing];
            if (time == 2 && more > 0 && more == given[thing])
                fail("talking twice to the same character gives item " + std::to_string(thing) +
                     " twice; the party is at " + cell());
            given[thing] = more;
        }
        before = after;
    }
}

void PlayGame::talk_to_everybody() {
    settle();
    const int map = get(app_, place::map);
    keep();
    std::vector<int> people;
    for (int num = 1; num < app_.eveChrCnt; ++num) {
        if (app_.gchr_char_type[num] == kind::somebody && is_there(app_, num))
            people.push_back(num);
    }
    for (const int num : people) {
        talk_twice(num);
        check_story();
        if (get(app_, place::map) != map) go_back_to_kept();
    }
    go_back_to_kept();
}

void PlayGame::look_around() {
    if (!diary_.curious) return;
    settle();
    const int map = get(app_, place::map);
    if (!free() || map == 0) return;
    keep();
    diary_.looks_around = true;
    std::vector<int> far;  // characters that are currently out of reach
    const auto is_new = [&](int num) {
        if (std::ranges::find(far, num) != far.end()) return false;
        const auto seen = looked_at_.find({map, num});
        return seen == looked_at_.end() || diary_.quest() - seen->second >= kNewThingsToSay;
    };
    for (;;) {
        // Find the nearest character that hasn't been examined yet.
        int next = -1, least = 0;
        for (int num = 1; num < app_.eveChrCnt; ++num) {
            if (!is_there(app_, num) || !is_new(num)) continue;
            const int way = between(place_of(app_, app_.plyIdx), place_of(app_, num));
            if (next >= 0 && way >= least) continue;
            next = num;
            least = way;
        }
        if (next < 0) break;
        const PlayDiary before = diary_;
        const auto doors = doors_to(app_, place_of(app_, next), next);
        if (!doors) {
            far.push_back(next);
            continue;
        }
        looked_at_[{map, next}] = diary_.quest();
        bool story = false;
        try {
            speak_to(next);
            skip();
            story = battle() && get(app_, place::feature_state) != 0;
            hear_out();
        } catch (const std::runtime_error&) {  // the character has nothing to say
        }
        if (story) diary_ = before;  // the story battle will be fought later, so don't count it
        if (get(app_, place::map) != map || !free()) {
            if (XdGUI::Bridge::IsActive(app_)) menu.back_to("field");
            go_back_to_kept();
        }
    }
    if (XdGUI::Bridge::IsActive(app_)) menu.back_to("field");
    go_back_to_kept();
    diary_.looks_around = false;
}

void PlayGame::turn_back() {
    settle();
    const int map = get(app_, place::map);
    const Dot at = place_of(app_, app_.plyIdx);
    if (map == 0) return;
    keep();
    const std::vector<int> before = story();
    try {
        travel(0);
    } catch (const std::runtime_error&) {  // the party can't leave now, but the game isn't stuck
        hear_out();
        return go_back_to_kept();
    }
    hear_out();
    check_story();
    if (story() == before) travel(map);
    try {
        if (story() == before) visit(map, at.x / kCell, at.y / kCell);
    } catch (const std::runtime_error&) {  // the party can't go straight back over ice
        hear_out();
        return go_back_to_kept();
    }
    hear_out();
    check_story();
    if (story() != before) go_back_to_kept();  // the story has progressed during the walk
}

void PlayGame::look_ahead() {
    const int map = get(app_, place::map);
    int now = 0;
    while (now < kStoryQuests && get(app_, place::quest_states[now]) != quest_state::under_way)
        ++now;
    std::vector<int> maps;
    const rt::FileContent content = rt::read_file(names_ / "quests.txt");
    rt::each_line(rt::as_text(content.bytes), "quests.txt", [&](rt::Words words, int) {
        const int quest = std::stoi(words[0]), there = std::stoi(words[3]);
        if (quest <= now || quest > now + 2 || there == map) return;
        if (std::ranges::find(maps, there) == maps.end()) maps.push_back(there);
    });
    keep();
    for (const int there : maps) {
        try {
            travel(there);
        } catch (const std::runtime_error&) {
            // The party can't travel there yet. This doesn't mean that the game is stuck.
        }
        if (XdGUI::Bridge::IsActive(app_)) menu.back_to("field");
        hear_out();
        check_story();
        go_back_to_kept();
    }
}

bool PlayGame::stray() {
    constexpr std::array kStory{kPhaseMapChange, kPhaseMapLoad, kPhaseField};
    // The player can't do anything on the title screen or during the staff roll.
    if (!battle() && !std::ranges::count(kStory, app_.gamPha)) return false;
    settle();
    // Don't save on a ferry: it would be somewhere else after loading.
    const bool rides = ferry_under(app_, app_.plyIdx) >= 0;
    if (!free() || rides || get(app_, place::field_menu_open)) return false;
    before_ = place_of(app_, app_.plyIdx);
    check_story();
    save_and_load();
    if (std::exchange(strayed_, true)) return true;
    talk_to_everybody();
    look_ahead();
    turn_back();
    return true;
}

bool PlayGame::lose_first() {
    skip();
    await_battle();
    lose();
    if (app_.gamPha != kPhaseGameOver && app_.gamPha != kPhaseGameOverEntry) return false;
    choose_after_defeat(after_defeat::retry);
    await_battle();
    // The player can only give up if there is a save to return to. Try this once per play.
    if (!strayed_ || std::exchange(gave_up_, true)) return false;
    lose();
    choose_after_defeat(after_defeat::give_up);
    arrive();
    // A battle that starts at a certain position only starts again when the party returns there.
    approach(before_.x / kCell, before_.y / kCell);
    return true;
}

void PlayGame::tell_goal(std::ostream& out, const std::string& play, int line) {
    if (!free()) return;
    const std::string now = goal();
    if (std::exchange(told_goal_, now) != now)
        out << play << ':' << line << ": " << now << std::endl;
}

bool PlayGame::note_place() {
    constexpr int kMoment = 30;  // frames to wait, because a scene may be about to start
    if (!fair_) return false;
    for (int i = 0; i < kMoment; ++i) {
        if (!free()) return false;
        frame();
    }
    before_ = place_of(app_, app_.plyIdx);
    keep();
    return true;
}

void PlayGame::recover() {
    constexpr int kMoreLevels = 2;
    const int wanted = std::exchange(expected_, 0);
    const auto go_back = [&] {
        if (XdGUI::Bridge::IsActive(app_)) menu.back_to("field");
        go_back_to_kept();  // not to the automatic save, which may be from a later point
        diary_.trains = ahead_ = false;
    };
    bool grown = false;
    for (const bool outside : {false, true}) {
        go_back();
        const int map = get(app_, place::map);
        const Dot at = before_;
        try {
            if (outside) travel(0);
            train(level() + kMoreLevels);
            visit(map, at.x / kCell, at.y / kCell);
            if (free()) approach(at.x / kCell, at.y / kCell);
            grown = true;
            break;
        } catch (const std::runtime_error& error) {
            // The party has met the same battle again, or there is no path back.
            rt::log(std::string("the party couldn't train for the next attempt: ") + error.what());
        }
    }
    if (!grown) go_back();
    expected_ = wanted;
}

void PlayGame::expect_quest(int quest) {
    settle();
    const std::string differences = story_differs(app_, quest, names_ / "quests.txt");
    if (!differences.empty())
        fail("the saved values differ from those that --quest " + std::to_string(quest) +
             " sets: " + differences);
}

int PlayGame::expected_level(int quest) const {
    int level = 0;
    const rt::FileContent content = rt::read_file(names_ / "quests.txt");
    rt::each_line(rt::as_text(content.bytes), "quests.txt", [&](rt::Words words, int) {
        if (words[0] == std::to_string(quest)) level = std::stoi(words[1]);
    });
    return level;
}

std::string PlayGame::diary() const {
    return diary_.total() + "; level " + std::to_string(level()) + ", " +
           std::to_string(get(app_, place::gold)) + " gold";
}

}  // namespace seirinki
