#include "field/map/ground.h"

#include <gtest/gtest.h>

#include "support/small_map.h"
#include "input/keys.h"
#include "state/save_map.h"

using namespace seirinki;

namespace {

/// A corridor whose cells have patterns of a laboratory or a temple.
struct Ground : testing::Test {
    Ground() { app.map_png_idx = 4; }
    void frames(int count, std::int64_t keys = 0) {
        while (count-- > 0) {
            jidou_yuka_mov_chk(app);
            map.frame(keys);
        }
    }
    SmallMap map{{"#########", "#@......#", "#.......#", "#########"}};
    GameLib& app = map.app;
};

TEST_F(Ground, BeltsCarryToTheirEnd) {
    constexpr int kRight = 28, kDown = 31;
    mov_yuka_chk_init(app);
    for (int mx = 2; mx < 6; ++mx) app.map_data_put[mx][1] = kRight;
    app.map_data_put[6][1] = kDown;
    frames(12, 64);
    EXPECT_TRUE(mov_yuka_chk(app, 0));
    frames(80);
    EXPECT_EQ(map.x(), 6 * 60);
    EXPECT_EQ(map.y(), 2 * 60) << "the last belt turns down";
    EXPECT_FALSE(mov_yuka_chk(app, 0));
}

TEST_F(Ground, HarmsOnceForEachCell) {
    app.map_png_idx = 7;
    app.map_data_put[3][1] = app.map_data_put[4][1] = 30;
    const int full = get(app, place::hp[0]), fifth = full / 5;
    while (map.x() < 3 * 60) frames(1, 64);
    frames(5);
    ASSERT_EQ(map.x() / 60, 3);
    EXPECT_EQ(get(app, place::hp[0]), full - fifth);
    frames(30);
    EXPECT_EQ(get(app, place::hp[0]), full - fifth) << "standing still";
    party_dmg(app, -1, 100);
    EXPECT_EQ(get(app, place::hp[0]), 1) << "nobody falls";
}

}  // namespace
