/*
 * Checks the scripted behaviour of enemies: lines that they speak, skills that wait for their
 * turn, and the choice and prediction of actions. The tests put the battle into a certain state by
 * hand, through the phase, the scripts, HP or the action queue, and then call either the main
 * control for many frames or a single step of it. The first entry of the action queue is the
 * battler whose turn it is, so tests move an enemy there before they let it act.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <vector>

#include "battle/battle_game.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemy_actions.h"
#include "battle/flow/enemy_events.h"
#include "battle/flow/phases.h"
#include "common/random.h"
#include "data/tables/battle_cast.h"
#include "data/tables/enemy_behaviour.h"
#include "state/battler_flags.h"
#include "support/table_override.h"

using namespace seirinki;

namespace {

/// Returns the first script with an entry that `matches` accepts, and the index of that entry.
template <class Matches>
std::pair<int, int> find_line(Matches matches) {
    for (int script = 0; script < GDAT::btl_emy_thk_tbl.size(); ++script) {
        const auto entries = GDAT::btl_emy_thk_tbl[script].entries;
        const auto line = std::ranges::find_if(entries, matches);
        if (line != entries.end()) return {script, static_cast<int>(line - entries.begin())};
    }
    return {-1, -1};
}

TEST(EnemyEvents, EnemiesOfOneKindSpeakALineOnce) {
    BattleGame game;
    GameLib& app = game.app;
    game.start_battle(1);
    // Without a second condition, low HP alone are enough to trigger the line.
    const auto [script, line] = find_line([](const BehaviourEntry& entry) {
        return entry.action == behaviour::speak && entry.condition == behaviour::hp_below &&
               !entry.condition2;
    });
    ASSERT_GE(script, 0);
    const BehaviourEntry event = GDAT::btl_emy_thk_tbl[script].entries.begin()[line];
    ASSERT_GE(app.btl_emy_all_max, 2);
    // Makes the first two enemies the same kind. Both then get the same script and are due to
    // speak at once.
    app.btl_emy_no[1] = app.btl_emy_no[0];
    for (int number = 0; number < 2; ++number) {
        app.btl_emy_thk[number] = static_cast<std::int16_t>(script);
        const int idx = app.btl_ply_max + number;
        // With 200 HP and a parameter of 50, this gives 100. At least 1 HP remains, so that the
        // enemy isn't defeated by rounding down.
        app.btl_chr_hp[idx] = std::max(1, app.btl_chr_hp_max[idx] * event.parameter / 100);
    }
    int lines = 0, frames = 0;
    app.btl_pha = battle_phase::event_check;
    for (bool spoke = false; app.btl_pha != battle_phase::command && frames < 5000; ++frames) {
        btl_main_ctrl(app);
        // Counts the frames in which a line begins, not those in which it stays: off, on, on, off,
        // on makes two.
        lines += app.kaiwa_flg && !spoke;
        spoke = app.kaiwa_flg;
    }
    EXPECT_EQ(lines, 1);
    // Reaching the limit would mean that the battle never got to the command phase.
    EXPECT_LT(frames, 5000);
}

TEST(EnemyEvents, OpeningDialogueIsShownOnce) {
    BattleGame game;
    GameLib& app = game.app;
    for (const BattleSpeech& talk : GDAT::fast_msg_tbl) {
        if (talk.group < 0) continue;
        game.start_battle(talk.group);
        app.btl_all_trun = 1;  // the first turn has begun
        std::vector<int> heard, written;
        // Both ends belong to the dialogue, so speeches 4 to 6 are three lines.
        for (int line = talk.speech1; line <= talk.speech2; ++line) written.push_back(line);
        app.btl_pha = battle_phase::event_check;
        for (int i = 0; i < 5000 && app.btl_pha != battle_phase::command; ++i) {
            btl_main_ctrl(app);
            // A line stays for several frames and is recorded only when it differs from the last
            // one: 4, 4, 5 becomes 4, 5.
            if (app.kaiwa_flg && (heard.empty() || heard.back() != app.speak_tbl_idx))
                heard.push_back(app.speak_tbl_idx);
        }
        EXPECT_EQ(heard, written) << "battle " << talk.group;
    }
}

constexpr List<BehaviourScript> kCastsAtOnce{
    "btl_emy_thk_tbl",
    {{0, {{behaviour::hp_below, 100, behaviour::cast_now, 161}, {behaviour::always, 0, 0}}}}};

/// The condition for a skill in an enemy's script is met from the start: at most 100 % HP. The
/// skill still has to wait for this enemy's turn. Otherwise the battler whose turn it is would cast
/// it, even a party member.
TEST(EnemyEvents, ScriptedSkillWaitsForItsEnemysTurn) {
    BattleGame game;
    GameLib& app = game.app;
    game.start_battle(1);
    // Script 0 is the only one in the replaced table, so every enemy must point to it.
    app.btl_emy_thk.fill(0);
    const TableOverride scripts(GDAT::btl_emy_thk_tbl, kCastsAtOnce);
    const auto phase_in_turn_of = [&](int idx) {
        // Overwriting the first entry is enough here, because just the event check runs and not
        // the rest of the queue.
        app.btl_act_que_tbl[0] = static_cast<std::int16_t>(idx);
        BtlEmyEventChk(app);
        return int{app.btl_pha};
    };
    EXPECT_EQ(phase_in_turn_of(0), battle_phase::status_check);
    EXPECT_EQ(phase_in_turn_of(app.btl_ply_max), battle_phase::event);
}

TEST(EnemyActions, EveryEnemyFindsAnActionInFiftyTurns) {
    BattleGame game;
    GameLib& app = game.app;
    for (int group = 0; group < 320; group += 3) {
        game.start_battle(group);
        for (int turn = 0; turn < 50; ++turn) {
            for (int idx = app.btl_ply_max; idx < app.btl_chr_max; ++idx) {
                // A swap keeps every battler in the queue exactly once, which matters as the
                // battle goes on for fifty turns.
                std::swap(app.btl_act_que_tbl[0], *std::ranges::find(app.btl_act_que_tbl, idx));
                ++app.btl_chr_turn[idx];
                // Serves as a marker: if the phase is still the same after the call, the enemy has
                // found no action.
                app.btl_pha = battle_phase::command;
                BtlEmyCommandCtrl(app);
                ASSERT_NE(app.btl_pha, battle_phase::command) << "group " << group;
                ASSERT_GE(app.Attack_Target, 0) << "group " << group;
                ASSERT_LT(app.Attack_Target, app.btl_chr_max) << "group " << group;
                // Keeps flags set by this action from influencing the enemy's next turn.
                app.btl_chr_flg[idx] = 0;
            }
        }
    }
}

TEST(EnemyActions, PlansPredictActionsWithoutSideEffects) {
    BattleGame game;
    GameLib& app = game.app;
    for (int group = 0; group < 150; group += 7) {
        game.start_battle(group);
        // Planning has to try out the enemies' choices in advance. The random seed and the event
        // counters are compared afterwards, since a change in either would alter the real turn.
        const Seed luck = get_seed(app);
        const auto used = app.btl_emy_ev_cnt;
        plan_enemy_actions(app);
        EXPECT_EQ(get_seed(app), luck) << "group " << group;
        EXPECT_EQ(app.btl_emy_ev_cnt, used) << "group " << group;
        const auto plan = app.btl_emy_act_keep[0];
        const int idx = app.btl_ply_max, target = plan[enemy_plan::target];

        std::swap(app.btl_act_que_tbl[0], *std::ranges::find(app.btl_act_que_tbl, idx));
        // The plan is for the enemy's next turn, so the turn counter must go up before the real
        // choice is made.
        ++app.btl_chr_turn[idx];
        BtlEmyCommandCtrl(app);
        EXPECT_EQ(app.btlAction, plan[enemy_plan::action]) << "group " << group;
        // For other actions, only the kind of action is compared and not the target.
        if (app.btlAction != action::attack) continue;
        EXPECT_EQ(app.Attack_Target, target) << "group " << group;
        EXPECT_TRUE(plans_to_target(app, idx, target)) << "group " << group;
    }
}

}  // namespace
