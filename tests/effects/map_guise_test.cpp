/*
 * Checks that a secret way displays other cells of the map, except for the cells on which the
 * party stands.
 */
#include "effects/map_guise.h"

#include <gtest/gtest.h>

#include "effects/screen_effects.h"
#include "support/screen.h"

using namespace seirinki;

TEST(MapGuise, WhoWalksASecretWaySeesTheFloorBelow) {
    Screen screen;
    GameLib& app = screen.app;
    screen_effects_init(app);
    MapGuise::add(app, {MapGuise::Guise::secret, {0, 10, 10, 4, 1}, 20, 20});
    // 11 * 60 + 30 = 690 lies halfway between columns 11 and 12, so both keep their own floor.
    app.gchr_x[app.plyIdx] = 11 * 60 + 30;  // the party stands between two cells
    app.gchr_y[app.plyIdx] = 10 * 60;
    EXPECT_EQ(MapGuise::seen(app, 11, 10).x, 11);
    EXPECT_EQ(MapGuise::seen(app, 12, 10).x, 12);
    EXPECT_EQ(MapGuise::seen(app, 10, 10).x, 20);
    // The way covers columns 10 to 13 and its replacement begins at column 20, so column 13 shows
    // 20 + 3 = 23.
    EXPECT_EQ(MapGuise::seen(app, 13, 10).x, 23);
    MapGuise::clear(app);
}
