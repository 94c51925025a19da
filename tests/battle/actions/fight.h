#pragma once

#include <gtest/gtest.h>

#include <algorithm>

#include "battle/actions/damage_commit.h"
#include "battle/battle_game.h"
#include "battle/flow/battlers.h"
#include "battle/flow/phases.h"
#include "state/battler_flags.h"
#include "state/game_lib.h"
#include "state/save_layout.h"

/// A battle in which tests choose who acts. Effects are off, so nothing has to be waited for.
struct BattleTest : testing::Test {
    BattleGame game;
    seirinki::GameLib& app = game.app;
    int enemy = 0;  ///< slot of the first enemy

    void SetUp() override { start_battle(5); }

    void start_battle(int group) {
        game.start_battle(group);
        enemy = app.btl_ply_max;
        app.battle_flg = true;
        set(app, seirinki::saved::option_battle_effects, 0);
    }

    /// Puts a battler at the head of the queue.
    void set_actor(int idx) {
        auto& queue = app.btl_act_que_tbl;
        std::iter_swap(queue.begin(), std::find(queue.begin(), queue.end(), idx));
        app.other_flg = 0;
        app.act_chr_idx = static_cast<std::int16_t>(idx);
    }

    /// Applies the pending damage and returns how many HP the battler lost.
    int apply_damage(int idx) {
        const int before = app.btl_chr_hp[idx];
        seirinki::BtlDamageCommit(app);
        return before - app.btl_chr_hp[idx];
    }
};
