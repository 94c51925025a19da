// Tests the game's baked maps, which are read by the game's own code.

#include <gtest/gtest.h>

#include "data/engine/world.h"
#include "field/actors/character_flags.h"
#include "field/actors/terrain.h"
#include "field/actors/treasure_boxes.h"
#include "field/actors/warps.h"
#include "field/map/layers.h"
#include "field/map/map_file.h"
#include "field/map/tile_terrains.h"
#include "field/map/views.h"
#include "platform/bundles.h"
#include "runtime/resources.h"
#include "state/save_layout.h"
#include "support/paths.h"
#include "support/test_game.h"

using namespace seirinki;

namespace {

// Gives each test its own started game with one baked map loaded. The constructor starts the game
// and its bundles, stores the map number, then loads the map's parts one after another into `app`,
// where the tests look them up.
struct BakedMap {
    explicit BakedMap(int map) {
        game.start_game();
        bundles_init(app, resources);
        set(app, saved::map, map);
        constexpr std::size_t kLandsHead = 140;
        // Skips the first 140 of the remaining bytes, so the terrains are assigned only from what
        // follows them.
        assign_terrains(app, read_terrain_kinds(app, map).remaining_bytes().subspan(kLandsHead));
        gctrl_map_ptn_tbl_get(app, map);
        map_ex_ptn_tbl_get(app, map);
        gctrl_map_height_get(app, map);
        gctrl_map_stop_get(app, map);
        gctrl_map_worp_get(app, map);
    }
    bool can_enter(int x, int y) { return is_passable(app, map_data_get(app, x, y)); }
    // The operand order matters: `can_enter` looks the cell up first, and `map_hit_umi` is read
    // only after that, for a blocked cell. Swapped, the flag would be read before this cell had
    // been checked.
    bool is_sea(int x, int y) { return !can_enter(x, y) && app.map_hit_umi; }

    // Members are initialised in declaration order: `resources` and `game` exist before the
    // constructor body uses them, and `app` refers into `game`, so it has to come after it.
    rt::Resources resources{assets_folder()};
    TestGame game;
    GameLib& app = game.app;
};

TEST(Village, HousesBlockThePartyExceptAtTheirDoors) {
    BakedMap village(1);
    EXPECT_TRUE(village.can_enter(8, 6))
        << "the party must be able to stand in the door of the inn";
    EXPECT_TRUE(village.can_enter(8, 7)) << "the party must be able to stand where it arrives";
    EXPECT_FALSE(village.can_enter(9, 5)) << "the wall of the inn must block the party";
    EXPECT_TRUE(village.can_enter(8, 2)) << "the party must be able to stand behind the roof";
    // The house ends in the middle of this cell: its left half is wall, its right half is free.
    const int corner = map_data_get(village.app, 10, 5);
    EXPECT_EQ(map_hit_grp_chk(village.app, corner), 2);
    EXPECT_FALSE(village.can_enter(26, 22)) << "the pond must block the party";
    EXPECT_TRUE(village.can_enter(28, 9))
        << "the party must be able to use the stairs through the cliff";
    EXPECT_EQ(village.app.map_worp_cnt, 16);
    EXPECT_EQ(village.app.scr_stop_cnt, 10);
}

// For every pair of areas, takes the door proposed from `shown` towards `room` and checks that it
// lies in `shown`. It must then lead to `room` itself or to an area that has a door towards
// `room`.
TEST(Doors, LeadToRoomsBehindOtherRooms) {
    constexpr int kCastle = 30;
    BakedMap castle(kCastle);
    GameLib& app = castle.app;
    worp_make_ctrl(app);
    int further = 0;
    for (int shown = 0; shown < app.scr_stop_cnt; ++shown) {
        app.scr_stop_idx = shown;
        const std::vector<int> doors = doors_to_areas(app);
        for (int room = 0; room < app.scr_stop_cnt; ++room) {
            const int door = doors[room];
            // A negative entry means that no door is proposed for this room; `shown` itself is
            // such a case, as checked after the loop.
            if (door < 0) continue;
            EXPECT_EQ(map_stop_area_chk2(app, app.worp_x[door], app.worp_y[door]), shown);
            const auto& to = app.worp_para[door];
            const int next = map_stop_area_chk2(app, to[0], to[1]);
            if (next == room) continue;
            ++further;
            // Moves the search to the area behind the door. `doors` was computed earlier and stays
            // valid for the other rooms, and the outer loop sets the index again for the next
            // area.
            app.scr_stop_idx = next;
            EXPECT_GE(doors_to_areas(app)[room], 0)
                << "the room behind the first door must have a door towards the destination";
        }
        EXPECT_EQ(doors[shown], -1);
    }
    // Without this, the test would also pass if every door led straight to its room and no longer
    // route was ever tried.
    EXPECT_GT(further, 0);
}

TEST(Doors, AvoidALockedDoor) {
    constexpr int kWatchPost = 15, kLeaf = 1;
    BakedMap post(kWatchPost);
    GameLib& app = post.app;
    worp_make_ctrl(app);
    const auto area_at = [&](int x, int y) {
        // Turns cells into the units of the area lookup, so cell 5 becomes 5 * kCellSize.
        return map_stop_area_chk2(app, x * kCellSize, y * kCellSize);
    };
    app.scr_stop_idx = area_at(5, 53);  // the party is at the cages
    // The first route is taken before any character stands in the way; `captain` is initialised
    // first because it serves as the index.
    const int captain = area_at(15, 71), through_barracks = doors_to_areas(app)[captain];
    // Makes the count 2, so that it includes the character at index 1, which is then put on cell
    // (19, 43) with the size of one cell.
    app.eveChrCnt = kLeaf + 1;
    app.gchr_flg[kLeaf] = character_flag::in_use;
    app.gchr_x[kLeaf] = app.gchr_object_x[kLeaf] = 19 * kCellSize;
    app.gchr_y[kLeaf] = app.gchr_object_y[kLeaf] = 43 * kCellSize;
    app.gchr_atr_size_x[kLeaf] = app.gchr_atr_size_y[kLeaf] = kCellSize;
    const int through_drain = doors_to_areas(app)[captain];
    EXPECT_LT(app.worp_x[through_barracks], 4 * kCellSize);
    EXPECT_GT(app.worp_x[through_drain], 30 * kCellSize);
}

TEST(WorldMapFrame, ArrivalPointsSuitTheVehicle) {
    BakedMap world(0);
    constexpr int kCorner = 12;  // cells for arrivals on foot are relative to this column and row
    constexpr int kCastle = 36, kAirship = 42;
    // Covers places 0 to 41. Their own points must be enterable, and so must the arrivals on foot
    // and by airship, while ships must arrive on sea cells.
    for (int place = 0; place < kAirship; ++place) {
        SCOPED_TRACE(place);
        const WorldPointData point = SYSDAT::world_point_table[place];
        const WarpDestination to = SYSDAT::map_escape_tbl[place];
        EXPECT_TRUE(world.can_enter(point.PosX, point.PosY));
        if (place == kCastle) continue;  // no warp leads there
        // Only this position is shifted: a stored x of 5 means column 17. The airship and ship
        // positions are used as they are.
        EXPECT_TRUE(world.can_enter(to.jump_pos.x + kCorner, to.jump_pos.y + kCorner));
        EXPECT_TRUE(world.can_enter(to.air_ship_jump_pos.x, to.air_ship_jump_pos.y));
        EXPECT_TRUE(world.is_sea(to.ship_jump_pos.x, to.ship_jump_pos.y));
    }
}

TEST(WorldMapFrame, WrapsAroundAtItsEdges) {
    BakedMap world(0);
    constexpr int kShared = 18;
    const auto& tiles = world.app.map_data_put;
    const int width = world.app.map_size_x, height = world.app.map_size_y;
    for (int i = 0; i < kShared; ++i) {
        // Compares the first 18 columns with the last 18: column 0 with width - 18, and column 17
        // with width - 1. The next loop does the same for rows.
        for (int y = 0; y < height; ++y) ASSERT_EQ(tiles[i][y], tiles[width - kShared + i][y]);
        for (int x = 0; x < width; ++x) ASSERT_EQ(tiles[x][i], tiles[x][height - kShared + i]);
    }
}

TEST(Boxes, ArePlacedAsInTheMapFile) {
    BakedMap village(1);
    read_box_cells(village.app, 1);
    EXPECT_EQ(village.game.sys.box_cells.size(), 10u);
    EXPECT_EQ(GetTboxPos(village.app, 0), (Position{3, 4}));
    EXPECT_EQ(GetTboxPos(village.app, 9), (Position{5, 56}));
}

TEST(Boxes, AllHaveAPosition) {
    constexpr int kMaps = 35;
    for (int map = 1; map < kMaps; ++map) {
        // A fresh game for each map keeps the boxes of the previous one out of the count.
        BakedMap drawn(map);
        read_box_cells(drawn.app, map);
        EXPECT_EQ(drawn.game.sys.box_cells.size(), get_map_item_cnt(map)) << "map " << map;
    }
}

}  // namespace
