#include "battle/flow/dialogue.h"

#include <gtest/gtest.h>

#include <map>
#include <set>
#include <utility>
#include <vector>

#include "battle/auto/auto_battle.h"
#include "battle/battle_game.h"
#include "battle/flow/after_action_phase.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemy_actions.h"
#include "battle/flow/field_transition.h"
#include "battle/flow/phases.h"
#include "input/keys.h"
#include "state/battler_flags.h"
#include "state/phase.h"

using namespace seirinki;

namespace {

/// The warning on the screen when a member is asked for a command, and the enemy's plan that it
/// refers to.
struct AnnouncedPlan {
    int line, action, skill;
};

/// Battles in which no battler is defeated and all members defend. After a while, all enemies lose
/// four fifths of their HP at once, so that the warnings for half and for a third of their HP are
/// due at the same time.
class WarningChecker {
    static inline std::map<int, AnnouncedPlan> announced_plans_;
    static inline int command_count_ = 0, group_ = 0;

    static AnnouncedPlan read_plan(const GameLib& app, int idx) {
        const auto& plan = app.btl_emy_act_keep[idx - app.btl_ply_max];
        return {active_warning(app), plan[enemy_plan::action], plan[enemy_plan::skill]};
    }

    static void on_command(GameLib& app) {
        constexpr int kUnhurtCommands = 60;
        ++command_count_;
        for (int idx = 0; idx < app.btl_chr_max; ++idx) {
            const bool hurt = idx >= app.btl_ply_max && command_count_ > kUnhurtCommands;
            app.btl_chr_hp[idx] = app.btl_chr_hp_write[idx] =
                hurt ? app.btl_chr_hp_max[idx] / 5 : app.btl_chr_hp_max[idx];
        }
        for (int idx = app.btl_ply_max; idx < app.btl_chr_max; ++idx) {
            if (!app.btl_emy_act_keep[idx - app.btl_ply_max][enemy_plan::is_announced]) continue;
            const AnnouncedPlan now = read_plan(app, idx);
            EXPECT_GE(now.line, 0) << "group " << group_;
            const auto [first, is_new] = announced_plans_.try_emplace(idx, now);
            EXPECT_TRUE(is_new || now.line == first->second.line) << "group " << group_;
        }
        BtlActionDefense(app);
        app.btl_pha = battle_phase::after_action;
        app.btlPhaEndChk = after_action_step::begin;
    }

  public:
    /// Fights for a while and returns how many warnings came true.
    static int fight(BattleGame& game, int group) {
        constexpr int kFrames = 60'000, kMaxCommands = 120;
        GameLib& app = game.app;
        announced_plans_.clear();
        command_count_ = 0;
        group_ = group;
        game.sys.BtlPlyCommandCtrl = on_command;
        game.start_battle(group);
        game.set_party_level(app.btl_chr_lv[app.btl_ply_max]);
        game.start_battle(group);
        app.gamPha = kPhaseBattle;
        int fulfilled_count = 0;
        for (int i = 0; i < kFrames && command_count_ < kMaxCommands && app.gamPha == kPhaseBattle;
             ++i) {
            app.joyTrg = kSelect;
            PhaBtlMain(app);
            const int actor = acting_battler(app);
            if (!announced_plans_.contains(actor) ||
                app.btl_emy_act_keep[actor - app.btl_ply_max][enemy_plan::is_announced])
                continue;
            const AnnouncedPlan announced = announced_plans_.at(actor);
            EXPECT_EQ(app.btlAction, announced.action) << "group " << group;
            EXPECT_TRUE(announced.action == action::attack ||
                        app.selectSkillIdx == announced.skill);
            announced_plans_.erase(actor);
            ++fulfilled_count;
        }
        return fulfilled_count;
    }
};

TEST(Dialogue, AnnouncedActionsComeNext) {
    BattleGame game;
    int fulfilled_count = 0;
    for (int group = 150; group < 190; ++group)
        fulfilled_count += WarningChecker::fight(game, group);
    EXPECT_GT(fulfilled_count, 12);
    // Each of the enemy's two warnings comes true, though both were due at once.
    EXPECT_EQ(WarningChecker::fight(game, 156), 2);
}

/// The line on the screen each time a member is asked for a command. All members defend.
std::vector<int> displayed_lines;
/// The line on the screen while a warning is shown, if the enemy who says it has been defeated.
std::vector<int> lines_without_speaker;

void record_line_and_guard(GameLib& app) {
    displayed_lines.push_back(displayed_line(app));
    if (active_warning(app) >= 0) {
        const int hp = std::exchange(app.btl_chr_hp[app.btl_ply_max], 0);
        lines_without_speaker.push_back(displayed_line(app));
        app.btl_chr_hp[app.btl_ply_max] = hp;
    }
    BtlActionDefense(app);
    app.btl_pha = battle_phase::after_effects;
}

TEST(Dialogue, LineLastsForOneCommandAndNeedsALivingSpeaker) {
    constexpr int kOfficer = 154, kFrames = 20'000;
    constexpr std::size_t kCommandCount = 40, kWarningCommand = 10;
    BattleGame game;
    GameLib& app = game.app;
    game.start_battle(kOfficer);
    game.set_party_level(app.btl_chr_lv[app.btl_ply_max] * 2);
    game.sys.BtlPlyCommandCtrl = record_line_and_guard;
    game.start_battle(kOfficer);
    app.gamPha = kPhaseBattle;
    for (int i = 0; i < kFrames && displayed_lines.size() < kCommandCount; ++i) {
        int& hp = app.btl_chr_hp[app.btl_ply_max];
        if (displayed_lines.size() == kWarningCommand)
            hp = app.btl_chr_hp_max[app.btl_ply_max] / 2;  // at half HP, the enemy calls for help
        app.joyTrg = kSelect;
        PhaBtlMain(app);
    }
    ASSERT_EQ(displayed_lines.size(), kCommandCount);
    ASSERT_FALSE(lines_without_speaker.empty());
    for (const int line : lines_without_speaker) EXPECT_EQ(line, -1);
    // Each line disappears after a while, and none appears twice.
    std::vector<int> said;
    for (std::size_t i = 0; i < kCommandCount; ++i) {
        if (displayed_lines[i] >= 0 && (i == 0 || displayed_lines[i] != displayed_lines[i - 1]))
            said.push_back(displayed_lines[i]);
    }
    EXPECT_GE(said.size(), 2U);
    EXPECT_EQ(std::set<int>(said.begin(), said.end()).size(), said.size());
    EXPECT_EQ(displayed_lines.back(), -1);
}

/// Returns how many frames the first line of a battle pauses it.
int first_line_frames(float speed) {
    constexpr int kGuards = 150, kMaxFrames = 2'000;
    BattleGame game;
    GameLib& app = game.app;
    game.start_battle(kGuards);
    app.gamPha = kPhaseBattle;
    game.sys.ply_speed = game.sys.old_ply_speed = speed;
    int frames = 0;
    for (int i = 0; i < kMaxFrames && (frames == 0 || app.kaiwa_flg); ++i) {
        PhaBtlMain(app);
        frames += app.kaiwa_flg;
    }
    return frames;
}

TEST(Dialogue, LinesStayAsLongInFastBattles) {
    EXPECT_GT(first_line_frames(1), 60);
    EXPECT_EQ(first_line_frames(3), first_line_frames(1));
}

}  // namespace
