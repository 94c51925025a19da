#include <gtest/gtest.h>

#include <vector>

#include "common/travel.h"
#include "devtools/auto_player.h"
#include "devtools/play_pathfinding.h"
#include "devtools/start_point.h"
#include "field/actors/route.h"
#include "field/actors/terrain.h"
#include "script/field_lock.h"
#include "state/save_layout.h"
#include "support/paths.h"
#include "support/whole_game.h"
#include "ui/framework/bridge.h"

using namespace seirinki;

namespace {

constexpr int kVillage = 1, kArrivalFrames = 40;

/// Visits the village again and again, each time at another cell.
class Visitor {
  public:
    Visitor() {
        start_in_story(game.machine, app, {.cell = {{kVillage, 20, 20}}, .quest = 20},
                       assets_folder() + "/story/quests.txt");
        game.run_frames(kArrivalFrames);
    }

    std::vector<int> people() const {
        std::vector<int> all;
        for (int num = 1; num < app.eveChrCnt; ++num) {
            if (is_present(app, num) && app.gchr_char_type[num] == character_type::person)
                all.push_back(num);
        }
        return all;
    }

    /// Puts the party on a cell. Returns false if the party can't stand there, or if no path leads
    /// from there to the person.
    bool stand_near(PixelPosition cell, int person) {
        if (!is_passable(app, map_hit_get(app, 0, cell.x, cell.y))) return false;
        travel_to(app, kVillage, {cell.x, cell.y}, 3);
        game.run_frames(kArrivalFrames);
        app.sys->route_key_wait = 0;
        const PixelPosition there = position_of(app, person);
        return next_map_posi_get(app, {there.x + kCellSize / 2, there.y + kCellSize / 2},
                                 {.character = person});
    }

    /// Returns a key that continues a talk or closes a screen, depending on how many keys were
    /// pressed before.
    rt::Key key_for_press(int press) const {
        if (XdGUI::Bridge::IsRunning(app) && press % 3 != 0) return rt::Key::escape;
        return press % 8 > 1 ? rt::Key::enter : rt::Key::b;
    }

    /// Reads on, answers all questions and closes all screens until the party can walk.
    void finish_talk() {
        constexpr int kPressInterval = 20, kQuietFrames = 6;
        for (int i = 0, quiet = 0; quiet < kQuietFrames; ++i) {
            ASSERT_LT(i, 4000) << "a talk never ends: " << play.message_text();
            const bool busy = is_scene_running(app) || XdGUI::Bridge::IsActive(app);
            quiet = busy ? 0 : quiet + 1;
            game.send_key(key_for_press(i / kPressInterval), busy && i % kPressInterval < 2);
            game.run_frames(1);
        }
    }

    Game game;
    GameLib& app = game.app;
    AutoPlayer play{game.machine, app, assets_folder() + "/story"};
};

}  // namespace

/// Talks begin from every side, also with people who stand between two cells or behind counters,
/// and at notice boards.
TEST(Talks, BeginFromEverySide) {
    Visitor visitor;
    int talks = 0;
    for (const int person : visitor.people()) {
        const PixelPosition at = position_of(visitor.app, person);
        const PixelPosition cell{(at.x + kCellSize / 2) / kCellSize,
                                 (at.y + kCellSize / 2) / kCellSize};
        for (const PixelPosition from :
             {PixelPosition{-1, 0}, {1, 0}, {0, 1}, {0, -1}, {2, 1}, {-3, 0}}) {
            if (!visitor.stand_near({cell.x + from.x, cell.y + from.y}, person)) continue;
            ++talks;
            EXPECT_NO_THROW(visitor.play.talk_to_character_at(cell.x, cell.y))
                << cell.x << " " << cell.y;
            visitor.finish_talk();
        }
    }
    EXPECT_GT(talks, 40);
}
