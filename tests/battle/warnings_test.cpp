#include "battle/flow/warnings.h"

#include <gtest/gtest.h>

#include <map>

#include "battle/auto/auto_battle.h"
#include "battle/battle_game.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemy_actions.h"
#include "battle/flow/phases.h"
#include "battle/flow/set_up.h"
#include "state/battler_marks.h"
#include "state/phase.h"

using namespace seirinki;

namespace {

/// What stood to be read when a member was asked, and what the enemy it is about had planned.
struct Told {
    int line, action, skill;
};

/// Nobody falls, and everybody braces. After a while all enemies are badly hurt at once: whatever
/// belongs to half and to a third of their HP is due together then.
class Watched {
    static inline std::map<int, Told> told_;
    static inline int asked_ = 0, group_ = 0;

    static Told plan(const GameLib& app, int idx) {
        const auto& plan = app.btl_emy_act_keep[idx - app.btl_ply_max];
        return {standing_warning(app), plan[enemy_plan::action], plan[enemy_plan::skill]};
    }

    static void ask(GameLib& app) {
        constexpr int kUnhurt = 60;
        ++asked_;
        for (int idx = 0; idx < app.btl_chr_max; ++idx) {
            const bool hurt = idx >= app.btl_ply_max && asked_ > kUnhurt;
            app.btl_chr_hp[idx] = app.btl_chr_hp_write[idx] =
                hurt ? app.btl_chr_hp_max[idx] / 5 : app.btl_chr_hp_max[idx];
        }
        for (int idx = app.btl_ply_max; idx < app.btl_chr_max; ++idx) {
            if (!app.btl_emy_act_keep[idx - app.btl_ply_max][enemy_plan::told]) continue;
            const Told now = plan(app, idx);
            EXPECT_GE(now.line, 0) << "group " << group_;
            const auto [first, is_new] = told_.try_emplace(idx, now);
            EXPECT_TRUE(is_new || now.line == first->second.line) << "group " << group_;
        }
        BtlActionDefense(app);
        app.btl_pha = battle_phase::turn_over;
        app.btlPhaEndChk = 0;
    }

  public:
    /// Fights for a while; how many warnings came true.
    static int fight(BattleGame& game, int group) {
        constexpr int kFrames = 60'000, kAsked = 120;
        GameLib& app = game.app;
        told_.clear();
        asked_ = 0;
        group_ = group;
        game.sys.BtlPlyCommandCtrl = ask;
        game.meet(group);
        game.raise_party(app.btl_chr_lv[app.btl_ply_max]);
        game.meet(group);
        app.gamPha = kPhaseBattle;
        int came = 0;
        for (int i = 0; i < kFrames && asked_ < kAsked && app.gamPha == kPhaseBattle; ++i) {
            app.joyTrg = 0x800;  // read on
            PhaBtlMain(app);
            const int actor = acting_battler(app);
            if (!told_.contains(actor) ||
                app.btl_emy_act_keep[actor - app.btl_ply_max][enemy_plan::told])
                continue;
            const Told told = told_.at(actor);
            EXPECT_EQ(app.btlAction, told.action) << "group " << group;
            EXPECT_TRUE(told.action == action::attack || app.selectSkillIdx == told.skill);
            told_.erase(actor);
            ++came;
        }
        return came;
    }
};

TEST(Warnings, WhatIsToldComesNextAndNothingIsSaidBefore) {
    BattleGame game;
    int came = 0;
    for (int group = 150; group < 190; ++group) came += Watched::fight(game, group);
    EXPECT_GT(came, 12);
    // One burst for each of its two lines, though both were due at once.
    EXPECT_EQ(Watched::fight(game, 156), 2);
}

}  // namespace
