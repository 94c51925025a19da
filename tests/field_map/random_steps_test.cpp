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
#include "field/actors/map_change.h"
#include "field/actors/steps.h"
#include "field/actors/terrain.h"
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

double heap_mib() {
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
class RandomWalker {
  public:
    RandomWalker(int quest, unsigned seed) : chance(seed) {
        start_in_story(game.machine, app, {.quest = quest}, assets_folder() + "/story/quests.txt");
        run_until_free();
    }

    int steps_taken = 0;
    /// Map, column and row of each cell that the party has entered.
    std::set<std::array<int, 3>> cells;

    /// Warps to a place. Returns the processor time of the longest frame, which loads the map, and
    /// of drawing the map, in seconds.
    double measure_travel(const WarpDestination& to) {
        longest_frame = 0;
        travel(to);
        const std::clock_t before = std::clock();
        game.machine.framebuffer();
        glFinish();  // waits for the drawing, as a window does
        return longest_frame + seconds_since(before);
    }

    bool travel(const WarpDestination& to) {
        app.gamPha = kPhaseField;
        travel_to(app, to.map, to.cell, 3, MapEntry::walk_in);
        for (int i = 0; i < 3; ++i) frame();
        return run_until_free();
    }

    /// Walks about for this many steps. Returns false if a scene has led to the title.
    bool walk_randomly(int steps) {
        constexpr std::int64_t kDirections[] = {
            kUp, kDown, kLeft, kRight, kUp | kLeft, kUp | kRight, kDown | kLeft, kDown | kRight};
        VisitedArea visited(position());
        int tried_directions = 0;
        while (steps > 0) {
            const bool is_tap = chance() % 3 == 0;
            if (is_tap) tap_randomly();
            const std::int64_t direction = is_tap ? 0 : kDirections[chance() % 8];
            for (int i = (is_tap ? 60 : 5) + chance() % 60; i > 0 && steps > 0; --i, --steps) {
                step(direction, i == 1);
                if (!can_walk() && !run_until_free()) return false;
                if (is_in_wall()) {
                    ADD_FAILURE() << "the party is in a wall: " << describe_position();
                    return true;
                }
            }
            visited.add(position());
            if (++tried_directions < kMaxDirections) continue;
            if (visited.is_within_a_cell()) {
                ADD_FAILURE() << "the party can't get away from this place: "
                              << describe_position();
                return true;
            }
            visited = VisitedArea(position());
            tried_directions = 0;
        }
        return true;
    }

    /// Sends random keys, buttons and clicks, also in scenes, screens and battles.
    void press_randomly(int frames) {
        while (frames > 0) frames -= press_random_input();
    }

    /// Returns the memory in use, in MiB, always at the same place of the game; nothing if the game
    /// has ended.
    std::optional<double> measure_memory() {
        if (!game.run_frames(1) || !run_until_free()) return {};
        travel(SYSDAT::map_escape_tbl[0]);
        return heap_mib();
    }

    /// Returns the maps behind the open gates of the world map.
    std::set<int> find_open_maps() {
        std::set<int> open;
        const Position start = SYSDAT::map_escape_tbl[0].cell;
        travel({.map = 0, .cell = start});
        for (int gate = 0; gate < app.worp_chr_cnt; ++gate)
            if (app.worp_flg[gate] != 0) open.insert(map_from_code(app.worp_para[gate][3]));
        return open;
    }

    /// Returns the people, boxes and exits of this map that the party can't reach from here; empty
    /// if there are none.
    std::string find_unreachable() {
        /// The people and boxes that can't be reached, by the part of the map that `part_of_map`
        /// returns.
        std::map<std::array<int, 4>, std::string> unreachable;
        std::set<std::array<int, 4>> reachable_parts;
        for (int num = 1; num < kFieldCharacters; ++num) {
            if (num == app.plyIdx || !should_be_reachable(num)) continue;
            const PixelPosition at = position_of(app, num);
            const auto part = part_of_map(at);
            if (can_reach_character(app, num)) {
                reachable_parts.insert(part);
                continue;
            }
            unreachable[part] += " " + std::to_string(num) +
                                 (app.gchr_char_type[num] == character_type::box
                                      ? " (box)"
                                      : " (look " + std::to_string(app.gchr_image_num[num]) + ")") +
                                 " at " + std::to_string(at.x / kCellSize) + " " +
                                 std::to_string(at.y / kCellSize) + ",";
        }
        // Some floors can only be reached by scenes, so only parts of the map with a reachable
        // person count.
        reachable_parts.insert(part_of_map(position()));
        std::string all;
        for (const auto& [part, people] : unreachable) {
            if (reachable_parts.contains(part)) all += people;
        }
        constexpr int kFort = 17;  // the party can't be behind its gate before that opens
        if (get(app, saved::map) != kFort && find_exit(app, 0, {}).empty()) all += " the way out";
        return all;
    }

    std::string describe_position() const {
        return "map " + std::to_string(get(app, saved::map)) + " at " +
               std::to_string(position().x / double{kCellSize}) + " " +
               std::to_string(position().y / double{kCellSize});
    }

  private:
    static double seconds_since(std::clock_t before) {
        return static_cast<double>(std::clock() - before) / CLOCKS_PER_SEC;
    }

    /// The area in which the party has walked.
    struct VisitedArea {
        explicit VisitedArea(PixelPosition start) : min(start), max(start) {}
        void add(PixelPosition at) {
            min = {std::min(min.x, at.x), std::min(min.y, at.y)};
            max = {std::max(max.x, at.x), std::max(max.y, at.y)};
        }
        bool is_within_a_cell() const {
            return max.x - min.x < kCellSize && max.y - min.y < kCellSize;
        }
        PixelPosition min, max;
    };
    /// Directions tried before the party counts as locked in.
    static constexpr int kMaxDirections = 60;

    void frame() {
        const std::clock_t before = std::clock();
        game.run_frames(1);
        longest_frame = std::max(longest_frame, seconds_since(before));
    }

    PixelPosition position() const { return {app.gchr_x[0], app.gchr_y[0]}; }

    /// Whether a character is a person or box that the party can reach at this time of the story.
    bool should_be_reachable(int num) const {
        // On these maps, many people and boxes can't be reached at first: in caves and shrines,
        // levers, gates, winds and signals open the paths, and one map contains two separate caves.
        static const std::set<int> puzzle_maps{14, 15, 16, 17, 18, 21, 22, 23, 24, 25, 26, 31};
        // Map, column and row of people and things that can't be reached: one beside the fire of
        // the first night, a lid behind another one that is still closed, two in a lesson that is
        // over, and a hatch high on the wall.
        static const std::set<std::array<int, 3>> unreachable_cells{
            {1, 19, 95}, {2, 27, 78}, {13, 22, 87}, {13, 23, 89}, {2, 15, 65}};
        // Steam, sails, mill wheels and ships are only scenery.
        constexpr int kSteam = 136, kFirstScenery = 140, kLastScenery = 144;

        const int map = get(app, saved::map), type = app.gchr_char_type[num],
                  image = app.gchr_image_num[num];
        const PixelPosition at = position_of(app, num);
        const bool is_person_or_box = type == character_type::person || type == character_type::box;
        const bool is_scenery =
            image == kSteam || (image >= kFirstScenery && image <= kLastScenery);
        return is_present(app, num) && is_person_or_box && !is_scenery &&
               !puzzle_maps.contains(map) &&
               !unreachable_cells.contains({map, at.x / kCellSize, at.y / kCellSize});
    }

    /// Returns the part of the map that the view shows for a party at this place: its limits left,
    /// top, right and bottom.
    std::array<int, 4> part_of_map(const PixelPosition& at) {
        gctrl_map_stop_set(app, at.x, at.y);
        const std::array part{app.scr_min_x, app.scr_min_y, app.scr_max_x, app.scr_max_y};
        gctrl_map_stop_set(app, app.gchr_x[0], app.gchr_y[0]);
        return part;
    }

    bool can_walk() const {
        return app.gamPha == kPhaseField && !is_scene_running(app) &&
               !get(app, saved::map_change_request) && !app.efe_wait_pha && !app.mnuFlg;
    }

    /// Wins a battle. Questions from before the battle may still be open, so it tries again after
    /// some random input.
    bool win_battle() {
        std::string why;
        for (int tries = 0; tries < 5; ++tries) {
            try {
                play.win_battle();
                return true;
            } catch (const std::runtime_error& error) {
                why = error.what();
                press_randomly(600);
            }
            if (can_walk() || app.gamPha == kPhaseTitle) return true;
        }
        ADD_FAILURE() << why << ": " << describe_position();
        return false;
    }

    int press_random_input() {
        using enum rt::Key;
        constexpr std::array kKeys{up,    down,   left,   right, enter, enter,
                                   enter, escape, escape, space, b,     z,
                                   x,     c,      v,      a,     s,     pad_enter};
        const int frames = static_cast<int>(chance() % 3 ? 2 + chance() % 6 : chance() % 60);
        const auto hold = [&](auto press) {
            press(true);
            game.run_frames(frames);
            press(false);
        };
        switch (chance() % 4) {
            case 0: {
                const int x = static_cast<int>(chance() % 1136),
                          y = static_cast<int>(chance() % 640);
                hold([&](bool down) { game.send_mouse(down, x, y); });
                break;
            }
            case 1: {
                const auto button = static_cast<rt::PadButton>(
                    chance() % static_cast<unsigned>(rt::PadButton::count));
                hold([&](bool down) { game.send_pad_button(button, down); });
                break;
            }
            default: {
                const rt::Key key = kKeys[chance() % kKeys.size()];
                hold([&](bool down) { game.send_key(key, down); });
            }
        }
        const int rest = 1 + static_cast<int>(chance() % 8);
        game.run_frames(rest);
        return frames + rest;
    }

    void tap_randomly() {
        const auto random_near = [&](int middle, int size) {
            return middle + static_cast<int>(chance() % static_cast<unsigned>(size)) - size / 2;
        };
        app.sys->all_touch_pos_x = random_near(568, 1000);
        app.sys->all_touch_pos_y = random_near(320, 600);
        app.sys->first_touch_pos_x[0] = app.sys->touch_pos_x[0] = app.sys->all_touch_pos_x;
        app.sys->touch_pos_y[0] = app.sys->all_touch_pos_y;
    }

    void step(std::int64_t way, bool confirms) {
        ++steps_taken;
        cells.insert({get(app, saved::map), position().x / kCellSize, position().y / kCellSize});
        set(app, saved::encounters_off, 1);
        app.joy = way;
        app.joyNowTrg = confirms ? kSelect : 0;
        run_scr(app);
        app.joy = app.joyNowTrg = 0;
        app.sys->first_touch_pos_x[0] = app.sys->touch_pos_x[0] = -1;
    }

    /// Returns a key that continues a scene or screen, depending on how many keys were pressed
    /// before. Together, these keys take what lies in a box, leave shops, and leave notice boards
    /// by their last row.
    rt::Key key_for_press(int press) const {
        const bool is_screen_open = XdGUI::Bridge::IsRunning(app);
        if (is_screen_open && press % 7 != 0) return rt::Key::escape;
        if (press % 8 == 0) return rt::Key::b;
        return press % 3 == 0 ? rt::Key::up : rt::Key::enter;
    }

    bool run_until_free() {
        constexpr int kLongestScene = 12000, kSettles = 4;
        for (int i = 0, quiet = 0; i < kLongestScene; ++i) {
            if (can_walk()) {
                if (++quiet == kSettles) return true;
                frame();
                continue;
            }
            quiet = 0;
            if (app.gamPha == kPhaseTitle) return false;
            if (XdGUI::Bridge::GetPrefab(app, 0) == XdGUI::EPrefab::Btl00_TOP ||
                app.gamPha == kPhaseBattleStart) {
                if (!win_battle()) return false;
                continue;
            }
            // Wait this long between two presses. With faster presses, the last one could start the
            // same conversation again. Also, answers can't be chosen right after they appear: only
            // every second press would count, and perhaps always choose the first answer.
            constexpr int kPress = 24;
            game.send_key(key_for_press(i / kPress), i % kPress < 2);
            frame();
        }
        if (const char* picture = std::getenv("PICTURE"))
            rt::write_png(picture, game.machine.capture());
        ADD_FAILURE() << "a scene never ends: " << describe_position() << ", phase " << app.gamPha
                      << ", waits for " << app.scr_msg_wait << ", screen "
                      << static_cast<int>(XdGUI::Bridge::GetPrefab(app, 0)) << ": "
                      << play.message_text();
        return false;
    }

    bool is_in_wall() {
        if (app.gchr_x[0] != app.gchr_object_x[0] || app.gchr_y[0] != app.gchr_object_y[0])
            return false;
        for (const int facing : kStraightFacings) {
            const int rank = mov_hit_chk(app, 0, position().x, position().y, facing);
            if ((rank & kObstacleFlag) || !is_blocked(app, rank)) return false;
        }
        return true;
    }

    Game game;
    GameLib& app = game.app;
    AutoPlayer play{game.machine, app, assets_folder() + "/story"};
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
    const char* step_count_text = std::getenv("STEPS");
    const int steps = step_count_text ? std::atoi(step_count_text) : 20000;
    RandomWalker wanderer(GetParam(), step_count_text ? std::random_device()() : 1);
    const int places = SYSDAT::map_escape_tbl.size();
    for (const WarpDestination& place : SYSDAT::map_escape_tbl) {
        if (wanderer.travel(place)) wanderer.walk_randomly(steps / places);
    }
    EXPECT_GT(wanderer.steps_taken, steps * 9 / 10) << "on " << wanderer.cells.size() << " cells";
    if (step_count_text)
        std::cout << wanderer.steps_taken << " steps, " << wanderer.cells.size() << " cells\n";
}

/// Random input must not get the game stuck or fill its memory. FRAMES=200000 plays for an hour,
/// with other random input each time. SEED repeats a run, and PICTURE=FILE stores the picture of
/// the place where it got stuck.
TEST_P(RandomSteps, RandomInputNeitherStopsTheGameNorFillsItsMemory) {
    const char *frame_count_text = std::getenv("FRAMES"), *repeated = std::getenv("SEED");
    const int frames = frame_count_text ? std::atoi(frame_count_text) : 6000;
    unsigned seed = repeated           ? static_cast<unsigned>(std::atoi(repeated))
                    : frame_count_text ? std::random_device()() % 1000000
                                       : 1;
    std::unique_ptr<RandomWalker> player;
    constexpr int kRounds = 12, kLate = kRounds / 2;
    int rises = 0;
    double max_mib = 0;
    for (int round = 0; round < kRounds; ++round) {
        if (!player) player = std::make_unique<RandomWalker>(GetParam(), seed);
        SCOPED_TRACE("SEED=" + std::to_string(seed));
        player->press_randomly(frames / kRounds);
        const std::optional<double> used = player->measure_memory();
        if (used) {
            constexpr double kNoticed = 0.2;
            rises += round >= kLate && *used > max_mib + kNoticed;
            max_mib = std::max(max_mib, *used);
            if (frame_count_text) std::cout << *used << " MiB" << std::endl;
        } else {  // the game was left for the title, or closed
            player.reset();
            ++seed;
        }
    }
    // Pictures that are loaded once make the memory rise in steps; a leak makes it rise in every
    // round.
    EXPECT_LT(rises, kRounds - kLate - 1);
}

TEST_P(RandomSteps, CanReachEverybody) {
    RandomWalker wanderer(GetParam(), 1);
    const std::set<int> open = wanderer.find_open_maps();
    EXPECT_GT(open.size(), 2);
    for (const WarpDestination& place : SYSDAT::map_escape_tbl) {
        if (!open.contains(place.map) || !wanderer.travel(place)) continue;
        const std::string missed = wanderer.find_unreachable();
        EXPECT_EQ(missed, "") << "everything should be within reach from "
                              << wanderer.describe_position();
    }
}

INSTANTIATE_TEST_SUITE_P(AfterQuest, RandomSteps, testing::Values(5, 15, 30, 45, 55, 65, 68));

/// Warps to all places take little time, also to the world map, which is the largest, and the
/// program never needs more than 250 MiB of memory.
TEST(Travelling, IsFastAndKeepsMemoryLow) {
    mallopt(M_MMAP_THRESHOLD, 1 << 20);  // the program does the same at its start
    constexpr double kMaxTravelSeconds = .5, kMaxMib = 250;
    RandomWalker wanderer(67, 1);
    constexpr double kTolerance = kSanitized ? 4 : 1;
    const WarpDestination world{.map = 0, .cell = SYSDAT::map_escape_tbl[0].jump_pos};
    // The very first pictures take longer, because they also prepare the drawing.
    for (const WarpDestination& to : {world, SYSDAT::map_escape_tbl[0]})
        wanderer.measure_travel(to);
    double max_mib = 0;
    for (const WarpDestination& place : SYSDAT::map_escape_tbl) {
        double shortest = wanderer.measure_travel(place);
        max_mib = std::max(max_mib, memory_in_mib());
        // A busy machine may report too much time, so that slow changes are measured again.
        for (int again = 0; again < 3 && shortest >= kTolerance * kMaxTravelSeconds; ++again) {
            wanderer.measure_travel(world);
            shortest = std::min(shortest, wanderer.measure_travel(place));
        }
        EXPECT_LT(shortest, kTolerance * kMaxTravelSeconds) << wanderer.describe_position();
    }
    EXPECT_LT(max_mib, kTolerance * kMaxMib);
}
