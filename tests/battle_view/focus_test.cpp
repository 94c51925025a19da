/*
 * Checks that a fade stands still while the game has no focus and then continues from the same
 * opacity. After 20 of its 40 frames the fade is about halfway, and 30 further frames with focus
 * complete it.
 */
#include <gtest/gtest.h>

#include "battle/view/model_tweens.h"
#include "battle_view/arena.h"
#include "party/new_game.h"
#include "party/roster.h"
#include "support/whole_game.h"

using namespace seirinki;

TEST(BattleScene, LosingFocusPausesFades) {
    Game game;
    GameLib& app = game.app;
    game_data_init(app);
    for (int i = 0; i < 6; ++i) SetCharaID(app, i, i);
    place_battlers(app);
    load_stage_images(app);
    game.override_phase([&] { app.sys->stage.draw_frame(app); });
    BtlObjAlphaChangeReq(app, RenderedBattle::kFirstEnemy, 0, 40, 0);
    game.run_frames(20);
    const auto models = app.sys->gsys.isCobj3dLoad;
    const float opacity = app.btl_chr_alpha_now[RenderedBattle::kFirstEnemy];
    EXPECT_NEAR(opacity, 0.5f, 0.05f);

    game.machine.host.on_focus(false);
    game.run_frames(90);
    // The 90 frames are more than the rest of the fade needs, so a fade that kept running would be
    // over by now.
    EXPECT_EQ(app.btl_chr_alpha_now[RenderedBattle::kFirstEnemy], opacity);
    game.machine.host.on_focus(true);
    game.run_frames(30);
    EXPECT_EQ(app.btl_chr_alpha_now[RenderedBattle::kFirstEnemy], 0);
    EXPECT_EQ(app.sys->gsys.isCobj3dLoad, models);
    EXPECT_GT(game.lit_fraction(), 0.9);
}
