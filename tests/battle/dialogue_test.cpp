#include "battle/flow/dialogue.h"

#include <gtest/gtest.h>

#include <map>
#include <set>
#include <utility>
#include <vector>

#include "battle/auto/auto_battle.h"
#include "battle/battle_game.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemy_actions.h"
#include "battle/flow/field_transition.h"
#include "battle/flow/phases.h"
#include "state/battler_flags.h"
#include "state/phase.h"

using namespace seirinki;

namespace {

/// The warning on the screen when a member is asked for a command, and the enemy's plan that it
/// refers to.
struct Told {
    int line, action, skill;
};

/// Battles in which no battler is defeated and all members defend. After a while, all enemies lose
/// four fifths of their HP at once, so that the warnings for half and for a third of their HP are
/// due at the same time.
class Watched {
    static inline std::map<int, Told> told_;
    static inline int asked_ = 0, group_ = 0;

    static Told plan(const GameLib& app, int idx) {
        const auto& plan = app.btl_emy_act_keep[idx - app.btl_ply_max];
        return {active_warning(app), plan[enemy_plan::action], plan[enemy_plan::skill]};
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
            if (!app.btl_emy_act_keep[idx - app.btl_ply_max][enemy_plan::is_announced]) continue;
            const Told now = plan(app, idx);
            EXPECT_GE(now.line, 0) << "group " << group_;
            const auto [first, is_new] = told_.try_emplace(idx, now);
            EXPECT_TRUE(is_new || now.line == first->second.line) << "group " << group_;
        }
        BtlActionDefense(app);
        app.btl_pha = battle_phase::after_action;
        app.btlPhaEndChk = 0;
    }

  public:
    /// Fights for a while and returns how many warnings came true.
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
            app.joyTrg = 0x800;  // a key press, to continue
            PhaBtlMain(app);
            const int actor = acting_battler(app);
            if (!told_.contains(actor) ||
                app.btl_emy_act_keep[actor - app.btl_ply_max][enemy_plan::is_announced])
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
    // Each of the enemy's two warnings comes true, though both were due at once.
    EXPECT_EQ(Watched::fight(game, 156), 2);
}

/// The line on the screen each time a member is asked for a command. All members defend.
std::vector<int> read_lines;
/// The line on the screen while a warning is shown, if the enemy who says it has been defeated.
std::vector<int> read_without_speaker;

void read_and_brace(GameLib& app) {
    read_lines.push_back(displayed_line(app));
    if (active_warning(app) >= 0) {
        const int hp = std::exchange(app.btl_chr_hp[app.btl_ply_max], 0);
        read_without_speaker.push_back(displayed_line(app));
        app.btl_chr_hp[app.btl_ply_max] = hp;
    }
    BtlActionDefense(app);
    app.btl_pha = battle_phase::after_effects;
}

TEST(Warnings, ALineStandsForOneCommandAndGoesWithWhoeverSaidIt) {
    constexpr int kOfficer = 154, kFrames = 20'000;
    constexpr std::size_t kAsked = 40, kWarned = 10;
    BattleGame game;
    GameLib& app = game.app;
    game.meet(kOfficer);
    game.raise_party(app.btl_chr_lv[app.btl_ply_max] * 2);
    game.sys.BtlPlyCommandCtrl = read_and_brace;
    game.meet(kOfficer);
    app.gamPha = kPhaseBattle;
    for (int i = 0; i < kFrames && read_lines.size() < kAsked; ++i) {
        int& hp = app.btl_chr_hp[app.btl_ply_max];
        if (read_lines.size() == kWarned)
            hp = app.btl_chr_hp_max[app.btl_ply_max] / 2;  // at half HP, the enemy calls for help
        app.joyTrg = 0x800;                                // a key press, to continue
        PhaBtlMain(app);
    }
    ASSERT_EQ(read_lines.size(), kAsked);
    ASSERT_FALSE(read_without_speaker.empty());
    for (const int line : read_without_speaker) EXPECT_EQ(line, -1);
    // Each line disappears after a while, and none appears twice.
    std::vector<int> said;
    for (std::size_t i = 0; i < kAsked; ++i) {
        if (read_lines[i] >= 0 && (i == 0 || read_lines[i] != read_lines[i - 1]))
            said.push_back(read_lines[i]);
    }
    EXPECT_GE(said.size(), 2U);
    EXPECT_EQ(std::set<int>(said.begin(), said.end()).size(), said.size());
    EXPECT_EQ(read_lines.back(), -1);
}

/// Returns how many frames the first line of a battle pauses it.
int frames_to_read(float speed) {
    constexpr int kGuards = 150, kMost = 2'000;
    BattleGame game;
    GameLib& app = game.app;
    game.meet(kGuards);
    app.gamPha = kPhaseBattle;
    game.sys.ply_speed = game.sys.old_ply_speed = speed;
    int frames = 0;
    for (int i = 0; i < kMost && (frames == 0 || app.kaiwa_flg); ++i) {
        PhaBtlMain(app);
        frames += app.kaiwa_flg;
    }
    return frames;
}

TEST(Warnings, StandAsLongInAQuickBattle) {
    EXPECT_GT(frames_to_read(1), 60);
    EXPECT_EQ(frames_to_read(3), frames_to_read(1));
}

}  // namespace
