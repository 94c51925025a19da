#include <gtest/gtest.h>

#include <map>
#include <set>

#include "data/engine/boosts.h"
#include "data/engine/maps.h"
#include "data/engine/tiles.h"
#include "data/engine/treasure.h"
#include "data/engine/world.h"

namespace seirinki::SYSDAT {
namespace {

TEST(WorldTables, EveryWarpLeadsToAMapAndIsListedOnce) {
    std::set<int> listed;
    for (int point : mini_map_draw_narabi_tbl) {
        if (point < 0) continue;
        EXPECT_TRUE(listed.insert(point).second) << point;
    }
    ASSERT_EQ(map_escape_tbl.size(), world_point_table.size());
    for (int point : listed) {
        EXPECT_GE(map_escape_tbl[point].map, 1) << point;
        EXPECT_LT(map_escape_tbl[point].map, map_bgm_tbl.size()) << point;
    }
}

TEST(TileTables, MovingTilesStayOnTheirSheet) {
    const auto check = [](Cells<AnimatedTile> tiles, int first, int set) {
        std::set<int> moving;
        for (const AnimatedTile& tile : tiles) {
            EXPECT_TRUE(moving.insert(tile.pattern).second)
                << "set " << set << ", " << tile.pattern;
            for (int picture : tile.images) {
                EXPECT_GE(picture, first) << "set " << set;
                EXPECT_LT(picture, first + 34 * 34) << "set " << set;
            }
        }
    };
    for (int set = 0; set < map_ani_ofs_tbl.size(); ++set) {
        check(map_ani_ofs_tbl[set].lower, map_layer_ptn_ofs_tbl[0], set);
        check(map_ani_ofs_tbl[set].upper, map_layer_ptn_ofs_tbl[1], set);
    }
}

TEST(Boosts, StoreTheirLevelsInSeparateBytes) {
    std::set<int> bytes;
    for (const Boost& boost : himitu_tbl) {
        EXPECT_TRUE(bytes.insert(boost.level_byte).second) << boost.name;
        EXPECT_TRUE(bytes.insert(boost.max_level_byte).second) << boost.name;
    }
}

TEST(TreasureBoxes, KeepTheirSavedFlags) {
    // The 16-bit values 481 to 510 of the save have room for a bit for every box. The bits of a map
    // start at a multiple of 8. The boxes in `tboxHensuChgTbl` store their bits in other values.
    constexpr int kFlags = (510 - 481 + 1) * 16;
    std::map<int, int> first;
    std::map<int, int> boxes;
    int number = 0;
    for (const TreasureBox& box : tbox_data) {
        if (!first.contains(box.map)) first[box.map] = number = (number + 7) / 8 * 8;
        EXPECT_EQ(number, first[box.map] + boxes[box.map])
            << "the boxes of a map must be next to each other in the table";
        ++boxes[box.map];
        ++number;
    }
    EXPECT_LE(number, kFlags);
    EXPECT_EQ(first[2], 16);
    EXPECT_EQ(first[6], 72);
    for (const BoxFlags& more : tboxHensuChgTbl) {
        EXPECT_LE(boxes[more.map], more.first + 16) << "map " << more.map;
    }
}

}  // namespace
}  // namespace seirinki::SYSDAT
