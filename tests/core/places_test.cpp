#include "core/play_start.h"
#include "data/engine/world.h"
#include "state/save_map.h"
#include "support/whole_game.h"

using namespace seirinki;

/// Where warps lead one stands on a map that is there, in the evening of the story when all is open.
TEST(Places, EveryPlaceCanBeEntered) {
    constexpr int kLastQuest = 68, kRoads = 43;
    for (int place = 0; place < kRoads; ++place) {
        const WarpDestination& row = SYSDAT::map_escape_tbl[place];
        SCOPED_TRACE("place " + std::to_string(place) + " on map " + std::to_string(row.map));
        Game game;
        start_in_story(game.machine, game.app,
                       {.at = {{row.map, row.cell.x, row.cell.y}}, .quest = kLastQuest},
                       SEIRINKI_ASSETS "/story/quests.txt");
        for (int i = 0; i < 300 && game.app.gamPha != kPhaseField; ++i) game.frames();
        game.frames(30);
        EXPECT_EQ(game.app.gamPha, kPhaseField);
        EXPECT_EQ(get(game.app, place::map), row.map);
    }
}
