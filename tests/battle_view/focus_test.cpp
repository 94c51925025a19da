#include <gtest/gtest.h>

#include "battle/view/model_tweens.h"
#include "battle_view/arena.h"
#include "party/new_game.h"
#include "party/roster.h"
#include "support/whole_game.h"

using namespace seirinki;

TEST(BattleScene, ALostFocusChangesNothing) {
    Game game;
    GameLib& app = game.app;
    game_data_init(app);
    for (int i = 0; i < 6; ++i) SetCharaID(app, i, i);
    stand_fighters(app);
    dress_stage(app);
    game.play([&] { app.sys->stage.draw_frame(app); });
    BtlObjAlphaChangeReq(app, Arena::kFirstEnemy, 0, 40, 0);
    game.frames(20);
    const auto models = app.sys->gsys.isCobj3dLoad;
    const float opacity = app.btl_chr_alpha_now[Arena::kFirstEnemy];
    EXPECT_NEAR(opacity, 0.5f, 0.05f);

    game.machine.host.on_focus(false);
    game.frames(90);
    EXPECT_EQ(app.btl_chr_alpha_now[Arena::kFirstEnemy], opacity);
    game.machine.host.on_focus(true);
    game.frames(30);
    EXPECT_EQ(app.btl_chr_alpha_now[Arena::kFirstEnemy], 0);
    EXPECT_EQ(app.sys->gsys.isCobj3dLoad, models);
    EXPECT_GT(game.light(), 0.9);
}
