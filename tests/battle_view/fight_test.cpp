/*
 * Plays two whole battles in one complete game and checks that they are drawn, are won, and leave
 * neither running effects nor a changed clock speed. A new party is raised to level 20, and
 * attack_first takes the place of the player's commands. Each round sets the starting phase, waits
 * for the battle phase, checks the models and the picture, and then runs until the phase changes.
 * Both rounds share one game, so remains of the first battle can disturb the second.
 */
#include <gtest/gtest.h>

#include "battle/actions/normal_attack.h"
#include "battle/flow/battlers.h"
#include "battle/flow/targets.h"
#include "effects/shown_effect.h"
#include "party/new_game.h"
#include "party/roster.h"
#include "party/stats.h"
#include "render/models.h"
#include "state/model_slots.h"
#include "state/phase.h"
#include "state/save_layout.h"
#include "support/whole_game.h"

using namespace seirinki;

namespace {

// The saved level counts from 0, so level 20 is stored as 19. It is stored before lvup_dat_set
// runs for that character.
void start_game_at_level(GameLib& app, int level) {
    game_data_init(app);
    for (int c = 0; c < kCharacters; ++c) {
        SetCharaID(app, c, c);
        set(app, saved::level_index[c], level - 1);
        lvup_dat_set(app, c, NextExp::set);
    }
    hen_player_reset(app);
}

void attack_first(GameLib& app) {
    const int target = BtlEmyFastAreaTargetGet(app);
    BtlNormalAttackDataSet(app, acting_battler(app), app.btl_chr_area[target]);
}

}  // namespace

TEST(BattleScene, WholeBattleIsDrawn) {
    constexpr int kLongest = 2000;
    Game game;
    GameLib& app = game.app;
    game.go_to_title();
    start_game_at_level(app, 20);
    set(app, saved::monster_group, 1);
    set(app, saved::option_battle_speed, 2);  // the fastest
    app.sys->BtlPlyCommandCtrl = attack_first;
    for (int battle = 0; battle < 2; ++battle) {
        app.gamPha = kPhaseBattleStart;
        while (app.gamPha != kPhaseBattle) game.run_frames();
        game.run_frames(30);
        for (const int slot : {0, 5, int{model_slot::enemies}, int{model_slot::shadows},
                               int{model_slot::enemy_shadows}, int{model_slot::background}}) {
            const rt::Object* model = model_object(app, slot);
            EXPECT_TRUE(model && model->active_in_scene()) << slot;
        }
        EXPECT_EQ(app.btl_chr_alpha_now[app.btl_ply_max], 1);
        EXPECT_GT(app.btl_emy_max, 0);
        EXPECT_GT(game.lit_fraction(), 0.9);

        int frames = 0;
        // The limit of 2000 frames ends the loop even if the battle never does; the check of the
        // phase below then fails.
        while (app.gamPha == kPhaseBattle && ++frames < kLongest) {
            // Key presses lead through the result screen.
            app.btl_result_flg&& frames % 10 == 0 ? game.press(rt::Key::enter) : game.run_frames();
        }
        EXPECT_TRUE(app.btlWinFlg);
        EXPECT_NE(app.gamPha, kPhaseBattle);
        game.run_frames(5);
        EXPECT_TRUE(game.machine.scene.running_components<EffectPlayer>().empty())
            << "all effects of the battle should have ended";
        EXPECT_EQ(game.machine.scene.clock.scale, 1);
    }
}
