#include <gtest/gtest.h>

#include <set>

#include "data/engine/boosts.h"
#include "data/engine/maps.h"
#include "data/engine/tiles.h"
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
    const auto check = [](Cells<MovingTile> tiles, int first, int set) {
        std::set<int> moving;
        for (const MovingTile& tile : tiles) {
            EXPECT_TRUE(moving.insert(tile.pattern).second)
                << "set " << set << ", " << tile.pattern;
            for (int picture : tile.pictures) {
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

TEST(Boosts, EachKeepsItsLevelsInBytesOfItsOwn) {
    std::set<int> bytes;
    for (const Boost& boost : himitu_tbl) {
        EXPECT_TRUE(bytes.insert(boost.chosen).second) << boost.name;
        EXPECT_TRUE(bytes.insert(boost.bought).second) << boost.name;
    }
}

}  // namespace
}  // namespace seirinki::SYSDAT
