/*
 * Steps the map name's control function by hand, one call for each frame, and watches its phase,
 * its counter, the banner's text and the mini map's alpha. A change of the saved location starts a
 * name. The tests then cover its normal end, the things that shorten, delay or suppress it, and
 * the choice of the name by floor.
 */
#include "field/map/map_names.h"

#include <gtest/gtest.h>

#include "field/map/map_entry.h"
#include "state/game_system.h"
#include "state/save_layout.h"
#include "support/test_game.h"

using namespace seirinki;

namespace {

struct MapNames : testing::Test {
    MapNames() {
        game.start_game(1);
        app.eveChrCnt = 1;
        app.map_name_idx = 0;
        MapNameReset(app);
    }
    /// Returns the number of frames until the map's name is gone.
    int run_until_hidden() {
        // Returns 0 if the first call already finds no name. A result of 1000 means that the name
        // didn't go away.
        for (int frame = 0; frame < 1000; ++frame) {
            map_name_ctrl(app);
            if (app.map_name_pha == 0) return frame;
        }
        return 1000;
    }

    TestGame game;
    GameLib& app = game.app;
};

TEST_F(MapNames, NameIsShownOnceInsteadOfTheMiniMap) {
    set(app, saved::location, 1);
    // The first call notices the new place and the second starts the count at 180.
    map_name_ctrl(app);
    map_name_ctrl(app);
    EXPECT_EQ(game.sys.location_banner.text, GetPlaceName(app, 1, 0));
    EXPECT_FALSE(game.sys.location_banner.text.empty());
    EXPECT_EQ(app.mini_map_alpha, 0);
    // The 180th further call ends the name, and the frame numbers start at 0, hence 179.
    EXPECT_EQ(run_until_hidden(), 179);
    EXPECT_EQ(app.mini_map_alpha, 255);
    EXPECT_EQ(game.sys.location_banner.text, "");
    // The location hasn't changed, so the name doesn't start again.
    EXPECT_EQ(run_until_hidden(), 0);
}

TEST_F(MapNames, NameDisappearsWhenSomebodySpeaks) {
    set(app, saved::location, 1);
    for (int i = 0; i < 40; ++i) {
        map_name_ctrl(app);
        ++app.sys->location_banner.age;
    }
    EXPECT_NE(game.sys.location_banner.text, "");
    app.scr_msg_wait = 1;
    app.bupNum[0] = 1;
    // About 140 of the 180 frames would still be left without the speech, so fewer than 12 shows
    // that the name was cut short.
    EXPECT_LT(run_until_hidden(), 12);
    EXPECT_EQ(game.sys.location_banner.text, "");
}

TEST_F(MapNames, NameCanBeSkippedOnce) {
    set(app, saved::location, 1);
    set(app, saved::skip_map_name, 1);
    EXPECT_EQ(run_until_hidden(), 0);
    EXPECT_EQ(app.mini_map_alpha, 255);
    set(app, saved::location, 2);
    // The flag isn't cleared by the test, so this also shows that it is used up by one arrival.
    EXPECT_GT(run_until_hidden(), 0);
}

TEST_F(MapNames, ScriptsCanHideTheName) {
    for (const bool by_door : {false, true}) {
        set(app, saved::map_entry_kind[1], static_cast<int>(EMapInEveTyp::FadeOutHideName));
        // The two rounds need different places, since a name doesn't start again for the same
        // location.
        const int next = by_door ? 1 : 2;
        if (by_door) {
            app.worp_name_bk = static_cast<std::int8_t>(next);
        } else {
            // The name appears before the party has left the old map.
            set(app, saved::location, next);
            map_name_ctrl(app);
        }
        checkMapInEveTyp(app, 1);
        set(app, saved::location, next);
        EXPECT_EQ(run_until_hidden(), 0) << by_door;
    }
    set(app, saved::location, 3);
    // The entry kind hides one name, so the next place shows its own again.
    EXPECT_GT(run_until_hidden(), 0);
}

TEST_F(MapNames, NameWaitsForItsDelay) {
    set(app, saved::location, 1);
    map_name_ctrl(app);
    set(app, saved::map_name_delay, 45);
    // These 45 calls use up the delay while the phase stays 1. The 46th starts the count.
    for (int i = 0; i < 45; ++i) map_name_ctrl(app);
    EXPECT_EQ(app.map_name_pha, 1);
    map_name_ctrl(app);
    EXPECT_EQ(app.map_name_cnt, 180);
}

TEST_F(MapNames, AnotherFloorHasItsOwnName) {
    set(app, saved::location, 39);
    EXPECT_GT(run_until_hidden(), 0);
    app.scr_stop_cnt = 7;
    // Area 6 belongs to floor 1 of place 39. The count must be 7 to include it. The location stays
    // the same, so the new floor alone has to bring up the name.
    app.scr_stop[6] = {0, 0, 600, 600};
    map_name_ctrl(app);
    map_name_ctrl(app);
    EXPECT_EQ(game.sys.location_banner.text, "クロムの研究室");
}

TEST_F(MapNames, FloorsAreFoundByScrollArea) {
    EXPECT_EQ(GetMapScrollStopKaisou(39, 6), 1);
    EXPECT_EQ(GetMapScrollStopKaisou(39, 2), 0);
    EXPECT_EQ(GetMapScrollStopKaisou(39, 9), 0);
    // The result -1 stands for a place without separate floors, unlike 0, which is a floor.
    EXPECT_EQ(GetMapScrollStopKaisou(2, 0), -1);
    EXPECT_EQ(GetPlaceName(app, 1, GetMapScrollStopKaisou(1, 0)), "セレナ村");
    EXPECT_EQ(GetPlaceName(app, 1, GetMapScrollStopKaisou(1, 9)), "街道の野営地");
}

}  // namespace
