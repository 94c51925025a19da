/*
 * Checks that a secret passage displays other cells of the map, except for those under the party.
 */
#include "effects/map_overrides.h"

#include <gtest/gtest.h>

#include "effects/screen_effects.h"
#include "state/cell_size.h"
#include "support/screen.h"

using namespace seirinki;

TEST(MapOverrides, SecretPassageShowsTheFloorAroundTheParty) {
    RenderedGame screen;
    GameLib& app = screen.app;
    screen_effects_init(app);
    MapOverrides::add(app, {MapOverrides::Override::secret_passage, {0, 10, 10, 4, 1}, 20, 20});
    // Half a cell past column 11 the party touches columns 11 and 12, so these two are displayed
    // unchanged.
    app.gchr_x[app.plyIdx] = 11 * kCellSize + kCellSize / 2;  // between two cells
    app.gchr_y[app.plyIdx] = 10 * kCellSize;
    EXPECT_EQ(MapOverrides::displayed_cell(app, 11, 10).x, 11);
    EXPECT_EQ(MapOverrides::displayed_cell(app, 12, 10).x, 12);
    // The passage begins at column 10 and its replacement at 20, so column 10 shows 20 and column
    // 13 shows 23.
    EXPECT_EQ(MapOverrides::displayed_cell(app, 10, 10).x, 20);
    EXPECT_EQ(MapOverrides::displayed_cell(app, 13, 10).x, 23);
    MapOverrides::clear(app);
}
