#include "field/map/view_moves.h"

#include <gtest/gtest.h>

#include "field/actors/move_slots.h"
#include "field/map/views.h"
#include "state/game_system.h"
#include "state/save_layout.h"
#include "support/test_game.h"

using namespace seirinki;

namespace {

/// A large map on which an event moves the view.
struct ViewMoves : testing::Test {
    ViewMoves() {
        game.start_game(1);
        move_chr_init(app);
        app.scr_max_x = app.scr_max_y = 6000;
        app.scr_put_dot_size_x = 1136;
        app.scr_put_dot_size_y = 640;
        app.gchr_x[0] = app.gchr_y[0] = 3000;
        app.scr_msg_wait = 3;
    }
    void add_step(int view, int x, int y, int speed) {
        move_chr_make_idx_get(app, view, -1)
            ->steps.push_back({.pos_x = x, .pos_y = y, .spd = speed});
    }
    int run_until_finished(int view) {
        int count = 0;
        while (move_chr_chk(app, view) && count < 1000) {
            view_scrl_ctrl(app);
            ++count;
        }
        return count;
    }

    TestGame game;
    GameLib& app = game.app;
};

TEST_F(ViewMoves, AreEvenBetweenPositions) {
    add_step(kEventViewId, 100, 0, 10);
    add_step(kEventViewId, 100, 50, 5);
    // Two frames to read the steps, ten for each of the two moves, and one to notice the end.
    EXPECT_NEAR(run_until_finished(kEventViewId), 22, 2);
    EXPECT_EQ(app.view_x, 100);
    EXPECT_EQ(app.view_y, 50);
    EXPECT_TRUE(IsViewMove(app));
}

TEST_F(ViewMoves, EaseBetweenCells) {
    app.map_size_x = app.map_size_y = 100;
    set(app, saved::eased_view_moves, 1);
    add_step(kCellViewId, 2000, 2000, 20);
    run_until_finished(kCellViewId);
    EXPECT_EQ(app.view_x, 2000 + 30 - 568);
    EXPECT_EQ(app.view_y, 2000 + 30 - 320);
}

TEST_F(ViewMoves, JumpWhenTheTextIsSkipped) {
    set(app, saved::is_skipping_text, 1);
    add_step(kEventViewId, 900, 800, 1);
    add_step(kEventViewId, 1900, 1800, 1);
    EXPECT_LE(run_until_finished(kEventViewId), 3);
    EXPECT_EQ(app.view_x, 1900);
}

TEST_F(ViewMoves, GlideBackToTheParty) {
    add_step(kEventViewId, 300, 200, 50);
    run_until_finished(kEventViewId);
    app.scr_now_x = app.view_x;
    app.scr_now_y = app.view_y;
    app.scr_msg_wait = 0;
    CreateResetEventViewMove(app);
    EXPECT_EQ(app.scr_msg_wait, 3);
    EXPECT_LT(run_until_finished(kEventViewId), 100);
    EXPECT_EQ(app.view_x, 3000 + 30 - 568);
    EXPECT_EQ(game.sys.m_ViewMoveX, 0);
    EXPECT_EQ(game.sys.m_ViewMoveY, 0);
}

/// When the party is further away than about a screen, the view jumps back: flying that far makes
/// some people feel sick.
TEST_F(ViewMoves, GlideBackOnlyOverShortDistances) {
    app.map_size_x = app.map_size_y = 100;
    for (const auto& [away, glides] : {std::pair(1000, true), {2500, false}}) {
        set(app, saved::script_controls_view, 1);
        app.scr_now_x = app.view_x = 3000 + 30 - 568 - away;
        app.scr_now_y = app.view_y = 3000 + 30 - 320;
        EXPECT_EQ(return_view(app), glides) << away;
    }
}

/// Some scenes show a place next to a wall with such a high zoom that the usual view ends at the
/// wall. Wide windows must not show what is behind it.
TEST_F(ViewMoves, ShowNothingBehindAWallInWideWindows) {
    constexpr int kRight = 3600, kWide = 1386, kMiddle = kRight - 380;
    app.map_size_x = app.map_size_y = 100;
    app.scr_stop_cnt = 1;
    app.scr_stop[0] = {0, 0, kRight, 3000};
    game.sys.layer_zoom[1] = 1.5F;
    set(app, saved::script_controls_view, 1);
    set(app, saved::free_scroll, 1);
    for (const int width : {kCanvasWidth, kWide}) {
        app.scr_put_dot_size_x = width;
        app.view_x = kMiddle - width / 2;
        gctrl_scroll_map(app, 0, 0, 0, 0);
        const int middle = app.scr_now_x + width / 2;
        EXPECT_EQ(middle, width == kWide ? kRight - kWide / 3 : kMiddle);
    }
}

/// Each room has its own zoom. A room that is shown while the party is in another one must not have
/// the zoom of the party's room. Lamps and darkness are drawn after the ground and must have the
/// same zoom.
TEST_F(ViewMoves, UseTheZoomOfTheVisibleRoom) {
    app.map_size_x = app.map_size_y = 100;
    app.scr_stop_cnt = 2;
    app.scr_stop[0] = {0, 0, 2900, 2900};
    app.scr_stop[1] = {2900, 2900, 3800, 3400};
    game.sys.screen_width = 1136;
    game.sys.screen_height = 640;
    game.sys.layer_zoom[1] = 1;
    show_views(app, 0, -1);
    EXPECT_GT(game.sys.layer_zoom[1], 1.2F)
        << "the visible room is small, so it should be enlarged";
    set(app, saved::script_controls_view, 1);
    v2_scr_push(app, 0);
    EXPECT_EQ(game.sys.layer_zoom[1], 1);
}

}  // namespace
