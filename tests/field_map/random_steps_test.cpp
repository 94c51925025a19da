#include <epoxy/gl.h>
#include <gtest/gtest.h>
#include <malloc.h>

#include <algorithm>
#include <array>
#include <cstdlib>
#include <ctime>
#include <fstream>
#include <iostream>
#include <map>
#include <memory>
#include <optional>
#include <random>
#include <set>
#include <stdexcept>

#include "common/travel.h"
#include "core/field_frame.h"
#include "data/engine/world.h"
#include "devtools/auto_player.h"
#include "devtools/play_pathfinding.h"
#include "devtools/start_point.h"
#include "field/actors/land_types.h"
#include "field/actors/steps.h"
#include "field/map/views.h"
#include "input/keys.h"
#include "script/field_lock.h"
#include "state/save_layout.h"
#include "support/paths.h"
#include "support/whole_game.h"
#include "ui/framework/bridge.h"

using namespace seirinki;

#if defined(__SANITIZE_ADDRESS__)
extern "C" std::size_t __sanitizer_get_current_allocated_bytes();
#endif

namespace {

double used_mib() {
#if defined(__SANITIZE_ADDRESS__)
    const std::size_t bytes = __sanitizer_get_current_allocated_bytes();
#else
    const auto heap = mallinfo2();
    const std::size_t bytes = heap.uordblks + heap.hblkhd;
#endif
    return static_cast<double>(bytes) / (1 << 20);
}

/// A player who walks about at random, taps here and there and talks to everybody, while all
/// scripts run. Only scenes are drawn.
class Wanderer {
  public:
    Wanderer(int quest, unsigned seed) : chance(seed) {
        start_in_story(game.machine, app, {.quest = quest}, baked_files() + "/story/quests.txt");
        until_free();
    }

    int steps_taken = 0;
    /// Map, column and row of each cell that the party has entered.
    std::set<std::array<int, 3>> cells;

    /// Warps to a place. Returns the processor time of the longest frame, which loads the map, and
    /// of drawing the map, in seconds.
    double change_to(const WarpDestination& to) {
        longest_frame = 0;
        travel(to);
        const std::clock_t before = std::clock();
        game.machine.picture();
        glFinish();  // waits for the drawing, as a window does
        return longest_frame + seconds_since(before);
    }

    bool travel(const WarpDestination& to) {
        app.gamPha = kPhaseField;
        travel_to(app, to.map, to.cell, 3, MapEntry::walk_in);
        for (int i = 0; i < 3; ++i) frame();
        return until_free();
    }

    /// Walks about for this many steps. Returns false if a scene has led to the title.
    bool wander(int steps) {
        constexpr std::int64_t kWays[] = {kUp,         kDown,        kLeft,         kRight,
                                          kUp | kLeft, kUp | kRight, kDown | kLeft, kDown | kRight};
        PixelPosition least = here(), most = here();
        int near = 0;
        while (steps > 0) {
            const bool taps = chance() % 3 == 0;
            if (taps) tap();
            const std::int64_t way = taps ? 0 : kWays[chance() % 8];
            for (int i = (taps ? 60 : 5) + chance() % 60; i > 0 && steps > 0; --i, --steps) {
                step(way, i == 1);
                if (!free() && !until_free()) return false;
                if (in_wall()) {
                    ADD_FAILURE() << "the party is in a wall: " << where();
                    return true;
                }
            }
            least = {std::min(least.x, here().x), std::min(least.y, here().y)};
            most = {std::max(most.x, here().x), std::max(most.y, here().y)};
            if (++near < kPatience) continue;
            if (most.x - least.x < kCellSize && most.y - least.y < kCellSize) {
                ADD_FAILURE() << "the party can't get away from this place: " << where();
                return true;
            }
            least = most = here();
            near = 0;
        }
        return true;
    }

    /// Sends random keys, buttons and clicks, also in scenes, screens and battles.
    void press_anything(int frames) {
        while (frames > 0) frames -= press_one();
    }

    /// Returns the memory in use, in MiB, always at the same place of the game; nothing if the game
    /// has ended.
    std::optional<double> memory_at_home() {
        if (!game.frames(1) || !until_free()) return {};
        travel(SYSDAT::map_escape_tbl[0]);
        return used_mib();
    }

    /// Returns the maps behind the open gates of the world map.
    std::set<int> open_maps() {
        std::set<int> open;
        const Position start = SYSDAT::map_escape_tbl[0].cell;
        travel({.map = 0, .cell = start});
        for (int gate = 0; gate < app.worp_chr_cnt; ++gate)
            if (app.worp_flg[gate] != 0) open.insert(app.worp_para[gate][3] >> 2 & 63);
        return open;
    }

    /// Returns the people, boxes and exits of this map that the party can't reach from here; empty
    /// if there are none.
    std::string out_of_reach() {
        // On these maps, many people and boxes can't be reached at first: in caves and shrines,
        // levers, gates, winds and signals open the paths, and one map contains two separate caves.
        const std::set<int> riddles{14, 15, 16, 17, 18, 21, 22, 23, 24, 25, 26, 31};
        const bool of_riddles = riddles.contains(get(app, saved::map));
        /// The people and boxes that can't be reached, by the part of the map that `part_of_map`
        /// returns.
        std::map<std::array<int, 4>, std::string> missed;
        std::set<std::array<int, 4>> walked;
        for (int num = 1; num < kFieldCharacters; ++num) {
            const int type = app.gchr_char_type[num];
            if (!is_present(app, num) || num == app.plyIdx) continue;
            if (of_riddles || (type != character_type::person && type != character_type::box))
                continue;
            // Steam, sails, mill wheels and ships are only scenery.
            constexpr int kSteam = 136, kFirstScenery = 140, kLastScenery = 144;
            const int image = app.gchr_image_num[num];
            if (image == kSteam || (image >= kFirstScenery && image <= kLastScenery)) continue;
            const PixelPosition at = position_of(app, num);
            // These people and things can't be reached at this time: one beside the fire of the
            // first night, a lid behind another one that is still closed, two in a lesson that is
            // over, and a hatch high on the wall.
            const std::set<std::array<int, 3>> elsewhere{
                {1, 19, 95}, {2, 27, 78}, {13, 22, 87}, {13, 23, 89}, {2, 15, 65}};
            if (elsewhere.contains({get(app, saved::map), at.x / kCellSize, at.y / kCellSize}))
                continue;
            const auto part = part_of_map(at);
            if (find_doors_to(app, at, num)) {
                walked.insert(part);
                continue;
            }
            missed[part] +=
                " " + std::to_string(num) +
                (type == character_type::box ? " (box)" : " (look " + std::to_string(image) + ")") +
                " at " + std::to_string(at.x / kCellSize) + " " + std::to_string(at.y / kCellSize) +
                ",";
        }
        // Some floors can only be reached by scenes, so only parts of the map with a reachable
        // person count.
        walked.insert(part_of_map(here()));
        std::string all;
        for (const auto& [part, people] : missed) {
            if (walked.contains(part)) all += people;
        }
        constexpr int kFort = 17;  // the party can't be behind its gate before that opens
        if (get(app, saved::map) != kFort && find_exit(app, 0, {}).empty()) all += " the way out";
        return all;
    }

    std::string where() const {
        return "map " + std::to_string(get(app, saved::map)) + " at " +
               std::to_string(here().x / double{kCellSize}) + " " +
               std::to_string(here().y / double{kCellSize});
    }

  private:
    static double seconds_since(std::clock_t before) {
        return static_cast<double>(std::clock() - before) / CLOCKS_PER_SEC;
    }

    static constexpr int kPatience = 60;  ///< directions tried before the party counts as locked in

    void frame() {
        const std::clock_t before = std::clock();
        game.frames(1);
        longest_frame = std::max(longest_frame, seconds_since(before));
    }

    PixelPosition here() const { return {app.gchr_x[0], app.gchr_y[0]}; }

    /// Returns the part of the map that the view shows for a party at this place: its limits left,
    /// top, right and bottom.
    std::array<int, 4> part_of_map(const PixelPosition& at) {
        gctrl_map_stop_set(app, at.x, at.y);
        const std::array part{app.scr_min_x, app.scr_min_y, app.scr_max_x, app.scr_max_y};
        gctrl_map_stop_set(app, app.gchr_x[0], app.gchr_y[0]);
        return part;
    }

    bool free() const {
        return app.gamPha == kPhaseField && !is_scene_running(app) &&
               !get(app, saved::map_change_request) && !app.efe_wait_pha && !app.mnuFlg;
    }

    /// Wins a battle. Questions from before the battle may still be open, so it tries again after
    /// some random input.
    bool win() {
        std::string why;
        for (int tries = 0; tries < 5; ++tries) {
            try {
                play.win_battle();
                return true;
            } catch (const std::runtime_error& error) {
                why = error.what();
                press_anything(600);
            }
            if (free() || app.gamPha == kPhaseTitle) return true;
        }
        ADD_FAILURE() << why << ": " << where();
        return false;
    }

    int press_one() {
        using enum rt::Key;
        constexpr std::array kKeys{up,    down,   left,   right, enter, enter,
                                   enter, escape, escape, space, b,     z,
                                   x,     c,      v,      a,     s,     pad_enter};
        const int frames = static_cast<int>(chance() % 3 ? 2 + chance() % 6 : chance() % 60);
        const auto hold = [&](auto press) {
            press(true);
            game.frames(frames);
            press(false);
        };
        switch (chance() % 4) {
            case 0: {
                const int x = static_cast<int>(chance() % 1136),
                          y = static_cast<int>(chance() % 640);
                hold([&](bool down) { game.mouse(down, x, y); });
                break;
            }
            case 1: {
                const auto button = static_cast<rt::PadButton>(
                    chance() % static_cast<unsigned>(rt::PadButton::count));
                hold([&](bool down) { game.pad(button, down); });
                break;
            }
            default: {
                const rt::Key key = kKeys[chance() % kKeys.size()];
                hold([&](bool down) { game.key(key, down); });
            }
        }
        const int rest = 1 + static_cast<int>(chance() % 8);
        game.frames(rest);
        return frames + rest;
    }

    void tap() {
        const auto anywhere = [&](int middle, int size) {
            return middle + static_cast<int>(chance() % static_cast<unsigned>(size)) - size / 2;
        };
        app.sys->all_touch_pos_x = anywhere(568, 1000);
        app.sys->all_touch_pos_y = anywhere(320, 600);
        app.sys->first_touch_pos_x[0] = app.sys->touch_pos_x[0] = app.sys->all_touch_pos_x;
        app.sys->touch_pos_y[0] = app.sys->all_touch_pos_y;
    }

    void step(std::int64_t way, bool asks) {
        ++steps_taken;
        cells.insert({get(app, saved::map), here().x / kCellSize, here().y / kCellSize});
        set(app, saved::encounters_off, 1);
        app.joy = way;
        app.joyNowTrg = asks ? kSelect : 0;
        run_scr(app);
        app.joy = app.joyNowTrg = 0;
        app.sys->first_touch_pos_x[0] = app.sys->touch_pos_x[0] = -1;
    }

    bool until_free() {
        constexpr int kLongestScene = 12000, kSettles = 4;
        for (int i = 0, quiet = 0; i < kLongestScene; ++i) {
            if (free()) {
                if (++quiet == kSettles) return true;
                frame();
                continue;
            }
            quiet = 0;
            if (app.gamPha == kPhaseTitle) return false;
            if (XdGUI::Bridge::GetPrefab(app, 0) == XdGUI::EPrefab::Btl00_TOP ||
                app.gamPha == kPhaseBattleStart) {
                if (!win()) return false;
                continue;
            }
            // Wait this long between two presses. With faster presses, the last one could start the
            // same conversation again. Also, answers can't be chosen right after they appear: only
            // every second press would count, and perhaps always choose the first answer.
            constexpr int kPress = 24;
            const bool screen = XdGUI::Bridge::IsRunning(app);  // a shop, say
            // Takes what lies in a box, leaves shops, and leaves notice boards by their last row.
            const int press = i / kPress;
            const rt::Key key = screen && press % 7 ? rt::Key::escape
                                : press % 8 == 0    ? rt::Key::b
                                : press % 3 == 0    ? rt::Key::up
                                                    : rt::Key::enter;
            game.key(key, i % kPress < 2);
            frame();
        }
        if (const char* picture = std::getenv("PICTURE"))
            rt::write_png(picture, game.machine.capture());
        ADD_FAILURE() << "a scene never ends: " << where() << ", phase " << app.gamPha
                      << ", waits for " << app.scr_msg_wait << ", screen "
                      << static_cast<int>(XdGUI::Bridge::GetPrefab(app, 0)) << ": "
                      << play.message_text();
        return false;
    }

    bool in_wall() {
        if (app.gchr_x[0] != app.gchr_object_x[0] || app.gchr_y[0] != app.gchr_object_y[0])
            return false;
        for (int facing = 0; facing < 4; ++facing) {
            const int rank = mov_hit_chk(app, 0, here().x, here().y, facing);
            if ((rank & kObstacleFlag) || !is_blocked(app, rank)) return false;
        }
        return true;
    }

    Game game;
    GameLib& app = game.app;
    AutoPlayer play{game.machine, app, baked_files() + "/story"};
    std::mt19937 chance;
    double longest_frame = 0;  ///< processor time in seconds
};

#if defined(__SANITIZE_ADDRESS__)
constexpr bool kSanitized = true;  // sanitizers make the game slower and use more memory
#else
constexpr bool kSanitized = false;
#endif

double memory_in_mib() {
    std::ifstream pages("/proc/self/statm");
    long whole = 0, resident = 0;
    pages >> whole >> resident;
    return static_cast<double>(resident) / 256;
}

/// The number of the quest up to which the story has been played. There is one for each chapter in
/// which towns change.
class RandomSteps : public testing::TestWithParam<int> {};

}  // namespace

/// The party never gets stuck in a wall or locked in. STEPS=100000 tests longer, with other random
/// steps each time.
TEST_P(RandomSteps, LeadNobodyIntoAWall) {
    const char* asked = std::getenv("STEPS");
    const int steps = asked ? std::atoi(asked) : 20000;
    Wanderer wanderer(GetParam(), asked ? std::random_device()() : 1);
    const int places = SYSDAT::map_escape_tbl.size();
    for (const WarpDestination& place : SYSDAT::map_escape_tbl) {
        if (wanderer.travel(place)) wanderer.wander(steps / places);
    }
    EXPECT_GT(wanderer.steps_taken, steps * 9 / 10) << "on " << wanderer.cells.size() << " cells";
    if (asked)
        std::cout << wanderer.steps_taken << " steps, " << wanderer.cells.size() << " cells\n";
}

/// Random input must not get the game stuck or fill its memory. FRAMES=200000 plays for an hour,
/// with other random input each time. SEED repeats a run, and PICTURE=FILE stores the picture of
/// the place where it got stuck.
TEST_P(RandomSteps, AndRandomInputNeitherStopNorFillTheGame) {
    const char *asked = std::getenv("FRAMES"), *repeated = std::getenv("SEED");
    const int frames = asked ? std::atoi(asked) : 6000;
    unsigned seed = repeated ? static_cast<unsigned>(std::atoi(repeated))
                    : asked  ? std::random_device()() % 1000000
                             : 1;
    std::unique_ptr<Wanderer> player;
    constexpr int kRounds = 12, kLate = kRounds / 2;
    int rises = 0;
    double most = 0;
    for (int round = 0; round < kRounds; ++round) {
        if (!player) player = std::make_unique<Wanderer>(GetParam(), seed);
        SCOPED_TRACE("SEED=" + std::to_string(seed));
        player->press_anything(frames / kRounds);
        const std::optional<double> used = player->memory_at_home();
        if (used) {
            constexpr double kNoticed = 0.2;
            rises += round >= kLate && *used > most + kNoticed;
            most = std::max(most, *used);
            if (asked) std::cout << *used << " MiB" << std::endl;
        } else {  // the game was left for the title, or closed
            player.reset();
            ++seed;
        }
    }
    // Pictures that are loaded once make the memory rise in steps; a leak makes it rise in every
    // round.
    EXPECT_LT(rises, kRounds - kLate - 1);
}

TEST_P(RandomSteps, CouldReachEverybody) {
    Wanderer wanderer(GetParam(), 1);
    const std::set<int> open = wanderer.open_maps();
    EXPECT_GT(open.size(), 2);
    for (const WarpDestination& place : SYSDAT::map_escape_tbl) {
        if (!open.contains(place.map) || !wanderer.travel(place)) continue;
        const std::string missed = wanderer.out_of_reach();
        EXPECT_EQ(missed, "") << "everything should be within reach from " << wanderer.where();
    }
}

INSTANTIATE_TEST_SUITE_P(AfterQuest, RandomSteps, testing::Values(5, 15, 30, 45, 55, 65, 68));

/// Warps to all places take little time, also to the world map, which is the largest, and the
/// program never needs more than 250 MiB of memory.
TEST(Travelling, TakesNoTimeAndNoMemory) {
    mallopt(M_MMAP_THRESHOLD, 1 << 20);  // the program does the same at its start
    constexpr double kLongestChange = .5, kMostMemory = 250;
    Wanderer wanderer(67, 1);
    constexpr double kRoom = kSanitized ? 4 : 1;
    const WarpDestination world{.map = 0, .cell = SYSDAT::map_escape_tbl[0].jump_pos};
    // The very first pictures take longer, because they also prepare the drawing.
    for (const WarpDestination& to : {world, SYSDAT::map_escape_tbl[0]}) wanderer.change_to(to);
    double most = 0;
    for (const WarpDestination& place : SYSDAT::map_escape_tbl) {
        double shortest = wanderer.change_to(place);
        most = std::max(most, memory_in_mib());
        // A busy machine may report too much time, so that slow changes are measured again.
        for (int again = 0; again < 3 && shortest >= kRoom * kLongestChange; ++again) {
            wanderer.change_to(world);
            shortest = std::min(shortest, wanderer.change_to(place));
        }
        EXPECT_LT(shortest, kRoom * kLongestChange) << wanderer.where();
    }
    EXPECT_LT(most, kRoom * kMostMemory);
}
