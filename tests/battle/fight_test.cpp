/*
 * Plays battles by calling PhaBtlMain once per frame and checks their outcome, the automatic mode,
 * enemy plans, double actions and sound. A function in BtlPlyCommandCtrl stands in for the player
 * and gives the party's commands. The usual order is start_battle, then changes to single
 * battlers, then gamPha set to kPhaseBattle, after which frames run until the phase changes or a
 * limit is reached. What the callbacks record lies in variables of the namespace, which outlive a
 * test and have to be reset before each use.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <utility>
#include <vector>

#include "battle/actions/normal_attack.h"
#include "battle/actions/skill_properties.h"
#include "battle/actions/status_counters.h"
#include "battle/auto/auto_battle.h"
#include "battle/battle_game.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemy_actions.h"
#include "battle/flow/field_transition.h"
#include "battle/flow/phases.h"
#include "battle/flow/targets.h"
#include "battle/motions.h"
#include "common/random.h"
#include "input/keys.h"
#include "party/formations.h"
#include "platform/sound.h"
#include "runtime/audio/audio.h"
#include "runtime/resources.h"
#include "state/battler_flags.h"
#include "state/features.h"
#include "state/phase.h"
#include "state/save_layout.h"
#include "support/by_tactics.h"
#include "support/paths.h"
#include "ui/data/options.h"

using namespace seirinki;

namespace {

// Stops a battle that would never end. A result of fight() equal to this limit therefore means
// failure, which is why callers expect less.
constexpr int kMaxBattleFrames = 200'000;

/// Lets the party member whose turn it is attack the first enemy in front.
void attack_first(GameLib& app) {
    const int target = BtlEmyFastAreaTargetGet(app);
    // An attack is aimed at an area, not at a battler, so the index has to be translated first.
    BtlNormalAttackDataSet(app, acting_battler(app), app.btl_chr_area[target]);
}

/// Fights from the first turn until the battle is left, and returns the number of frames.
int fight(BattleGame& game, int group, void (*command)(GameLib&) = attack_first) {
    GameLib& app = game.app;
    // The command stays installed in this game after fight() returns, until another one replaces
    // it.
    game.sys.BtlPlyCommandCtrl = command;
    game.start_battle(group);
    app.gamPha = kPhaseBattle;
    int frames = 0;
    // PhaBtlMain itself changes gamPha when the battle is over, to kPhaseBattleEnd after a victory
    // or kPhaseGameOverEntry after a defeat.
    while (app.gamPha == kPhaseBattle && frames < kMaxBattleFrames) {
        // A key press, to continue after a message. During an automatic battle it would end the
        // automatic mode.
        app.joyTrg = app.btl_auto_flg_keep && !app.battle_end_flg ? 0 : kSelect;
        PhaBtlMain(app);
        ++frames;
    }
    return frames;
}

TEST(Fight, AStrongPartyWinsAndAWeakOneLoses) {
    BattleGame game;
    GameLib& app = game.app;
    game.set_party_level(60);
    EXPECT_LT(fight(game, 1), kMaxBattleFrames);
    EXPECT_EQ(app.gamPha, kPhaseBattleEnd);
    EXPECT_TRUE(app.btlWinFlg);
    EXPECT_GT(app.btl_get_gold, 0);

    // The combo count outlives the victory, and it is the next start_battle that sets it back to
    // 0.
    EXPECT_GT(app.skl_combo_num, 0);
    game.start_battle(1);
    EXPECT_EQ(app.skl_combo_num, 0);

    game.set_party_level(1);
    EXPECT_LT(fight(game, 200), kMaxBattleFrames);
    EXPECT_EQ(app.gamPha, kPhaseGameOverEntry);
    EXPECT_FALSE(app.btlWinFlg);
}

TEST(Fight, StrengthenedFormationPaysMoreGold) {
    const auto win = [](void (*command)(GameLib&)) {
        BattleGame game;
        // Both calls of win() build a new game in the same way, so the two battles take the same
        // course and differ only in the bonus.
        game.set_party_level(60);
        fight(game, 1, command);
        return std::pair(game.app.btl_get_gold, game.app.btl_get_gold_bonus);
    };
    const auto [gold, bonus] = win([](GameLib& app) {
        // fight() starts the battle itself, so the command is the first chance to change the
        // formation after the set-up.
        app.btl_jinkei_type = static_cast<std::int16_t>(Formation::gold_chain);
        attack_first(app);
    });
    const auto [same, more] = win([](GameLib& app) {
        app.btl_jinkei_type = static_cast<std::int16_t>(Formation::gold_chain);
        app.btl_chr_flg3[0] |= battler_flag3::formation_bonus_up;
        attack_first(app);
    });
    EXPECT_EQ(same, gold);
    // The strengthened formation pays 66 % instead of 50 %. Each share is rounded down separately,
    // so the difference isn't simply 16 %: for 47 gold it is 31 - 23 = 8, whereas 16 % would give
    // 7.
    EXPECT_EQ(more - bonus, gold * 66 / 100 - gold * 50 / 100);
}

TEST(Fight, AutoBattleContinuesIfEnabledButNotInStoryBattles) {
    constexpr int kAutoStays = 33;
    BattleGame game;
    GameLib& app = game.app;
    game.set_party_level(300);
    // The order matters: the pass with the option enabled comes last and leaves the automatic mode
    // on, which the change of the option below needs as its starting point.
    for (const bool likes : {false, true}) {
        set(app, saved::option_keep_auto_battle, likes);
        // With the option disabled, a start of a battle drops this flag. With it enabled, the flag
        // outlasts the fight and the next start.
        app.btl_auto_flg_keep = true;
        fight(game, 1);
        ASSERT_TRUE(app.btlWinFlg);
        game.start_battle(1);
        EXPECT_EQ(app.btl_auto_flg_keep, likes);
    }
    XdGUI::Bridge::Option::SetOptionDat(app, kAutoStays, 0);  // changed between two battles
    game.start_battle(1);
    EXPECT_FALSE(app.btl_auto_flg_keep);

    app.btl_auto_flg_keep = true;
    set(app, saved::feature_request_state, feature_state::finished);
    set(app, saved::requested_feature, feature::final_battle);
    game.start_battle(1);
    EXPECT_FALSE(app.btl_auto_flg_keep);

    set(app, saved::feature_request_state, feature_state::none);
    game.set_party_level(1);
    app.btl_auto_flg_keep = true;
    fight(game, 200);
    ASSERT_FALSE(app.btlWinFlg);
    EXPECT_FALSE(app.btl_auto_flg_keep);
}

// Counters at namespace level, so that the stage callbacks can reach them without a capture.
int cheering_count = 0, fading_frames = 0;

TEST(Fight, PartyDoesNotCheerAfterSadVictories) {
    constexpr int kUsual = 1, kPupil = 186;
    BattleGame game;
    game.set_party_level(300);
    game.sys.stage.animate_party = [](GameLib&, int, int motion) {
        // The comparison adds 1 for each member that starts the victory motion, so a full party
        // gives 6.
        cheering_count += motion == party_motion::win;
    };
    // An opacity below 1 shows that something is being faded out, as happens after the usual
    // victory but not after the sad one.
    game.sys.stage.set_opacity = [](GameLib&, int, float opacity) { fading_frames += opacity < 1; };
    const auto win_against = [&](int group) {
        // Both fights share the counters, so the second would otherwise include the first one's
        // cheers.
        cheering_count = fading_frames = 0;
        fight(game, group);
        return game.app.btlWinFlg;
    };
    EXPECT_TRUE(win_against(kUsual));
    EXPECT_EQ(cheering_count, 6);
    EXPECT_GT(fading_frames, 0);
    EXPECT_TRUE(win_against(kPupil));
    EXPECT_EQ(cheering_count, 0);
    EXPECT_EQ(fading_frames, 0);
}

/// The plan that each enemy has shown above its head since its last turn.
decltype(GameLib::btl_emy_act_keep) displayed_plans;

void record_plans_and_act(GameLib& app) {
    // A seed other than 0 marks a plan that still waits for its comparison. It is kept, so that a
    // newer plan can't replace it before the enemy's turn has been checked.
    for (std::size_t i = 0; i < displayed_plans.size(); ++i)
        if (!displayed_plans[i][enemy_plan::seed]) displayed_plans[i] = app.btl_emy_act_keep[i];
    choose_by_tactics(app);
}

TEST(Fight, EnemiesFollowTheirDisplayedPlans) {
    constexpr int kFrames = 6000, kFirstEnemy = 6;
    BattleGame game;
    GameLib& app = game.app;
    game.sys.BtlPlyCommandCtrl = record_plans_and_act;
    int checked_actions = 0;
    for (int group = 0; group < 260; group += 2) {
        game.set_party_level(60);
        game.start_battle(group);
        // Plans left over from the previous group would otherwise be compared with the wrong
        // enemies.
        displayed_plans = {};
        app.gamPha = kPhaseBattle;
        // A battle needn't end here. After 6000 frames the test just goes on to the next group.
        for (int frame = 0; app.gamPha == kPhaseBattle && frame < kFrames; ++frame) {
            PhaBtlMain(app);
            const int number = acting_battler(app) - kFirstEnemy;
            // Skips party members, whose number is negative, and enemies whose plan still has its
            // seed, because they haven't begun to carry it out.
            if (number < 0 || app.btl_emy_act_keep[number][enemy_plan::seed]) continue;
            auto& plan = displayed_plans[number];
            // This plan was compared before.
            if (!std::exchange(plan[enemy_plan::seed], 0)) continue;
            // Counted so that the test can't pass without having compared a good number of plans.
            ++checked_actions;
            // An enemy that planned to support a friend may do something else if no friend needs it
            // any more.
            const int skill = plan[enemy_plan::skill];
            if (plan[enemy_plan::action] == action::skill && IsSupportTypeSkill(skill)) continue;
            ASSERT_EQ(app.btlAction, plan[enemy_plan::action]) << "group " << group;
            if (app.btlAction != action::skill) continue;
            // Only a skill has a number to compare, hence the exit above for other actions.
            ASSERT_EQ(app.selectSkillIdx, skill) << "group " << group;
        }
    }
    EXPECT_GT(checked_actions, 500);
}

TEST(Fight, EnemiesPreferMarkedTargets) {
    constexpr int kOfficer = 163, kPlans = 1000;
    BattleGame game;
    GameLib& app = game.app;
    game.start_battle(kOfficer);
    app.btl_chr_turn[kPartyBattlers] = 1;  // in its first turn an enemy uses another skill
    app.btl_chr_stat[0] = ailment::mark;
    // A reference, so clearing it in the loop clears the enemy's plan in the game.
    auto& plan = app.btl_emy_act_keep[0];
    int skills = 0, at_marked = 0;
    for (int i = 0; i < kPlans; ++i) {
        plan = {};
        // Moves the random sequence on between two plans.
        srnd(app);
        plan_enemy_actions(app);
        if (plan[enemy_plan::action] != action::skill) continue;
        ++skills;
        // Four tenths plus a sixth of the other six tenths is 0.4 + 0.1 = 0.5, so half of the
        // skills should hit member 0. With 800 skills that means 400, give or take 100.
        at_marked += plan[enemy_plan::target] == 0;
    }
    // The marked member is the target in four of ten cases, and in a sixth of the others.
    EXPECT_NEAR(at_marked, skills / 2, skills / 8);
}

/// The battlers that were asked for a command, in order.
std::vector<int> commanded_battlers;

void record_and_guard(GameLib& app) {
    commanded_battlers.push_back(acting_battler(app));
    // The party only guards, so it does nothing to end the battle while the test counts turns.
    BtlActionDefense(app);
    // Goes straight on to the effects after an action, as guarding leaves nothing to carry out.
    app.btl_pha = battle_phase::after_effects;
}

TEST(Fight, DoubleActionWorksEveryTurn) {
    constexpr int kFrames = 3000, kQuick = 2, kTurns = 4;
    BattleGame game;
    GameLib& app = game.app;
    game.set_party_level(60);
    game.start_battle(1);
    game.sys.BtlPlyCommandCtrl = record_and_guard;
    app.btl_chr_flg2[kQuick] |= battler_flag2::two_actions;
    app.gamPha = kPhaseBattle;
    commanded_battlers.clear();
    for (int frame = 0; frame < kFrames; ++frame) PhaBtlMain(app);
    int turns = 0;
    // Stops one entry early, because the last turn may have been cut off after its first action.
    for (std::size_t i = 0; i + 1 < commanded_battlers.size(); ++i) {
        if (commanded_battlers[i] != kQuick) continue;
        // Steps over the second action while checking it. For the order 0, 1, 2, 2, 3 the loop
        // finds the first 2 at position 2, compares position 3 and continues with the 3.
        EXPECT_EQ(commanded_battlers[++i], kQuick) << "turn " << turns;
        ++turns;
    }
    EXPECT_GE(turns, kTurns);
}

TEST(Fight, SleepSkipsBothActionsOfADoubleTurn) {
    constexpr int kFrames = 1500, kAsleep = 2, kLong = 100;
    BattleGame game;
    GameLib& app = game.app;
    game.set_party_level(60);
    game.start_battle(1);
    game.sys.BtlPlyCommandCtrl = record_and_guard;
    app.btl_chr_flg2[kAsleep] |= battler_flag2::two_actions;
    app.btl_chr_stat[kAsleep] |= ailment::sleep;
    // Both counters are set high, so that the sleep doesn't wear off by itself during the test.
    app.btl_stat_chk_start_cnt[kAsleep][counter::sleep] = kLong;
    app.btl_stat_chk_max_cnt[kAsleep][counter::sleep] = kLong;
    app.gamPha = kPhaseBattle;
    commanded_battlers.clear();
    for (int frame = 0; frame < kFrames; ++frame) {
        // Puts the member to sleep again if a blow has ended it.
        app.btl_chr_stat[kAsleep] |= ailment::sleep;
        PhaBtlMain(app);
    }
    // Shows that the others did get their turns. Otherwise an empty list would satisfy the check
    // for the sleeper.
    EXPECT_GT(commanded_battlers.size(), 10u);
    EXPECT_EQ(std::ranges::count(commanded_battlers, kAsleep), 0);
}

TEST(Fight, ActionSeriesEndsWithItsBattle) {
    constexpr int kReleased = 2, kAlwaysTwice = 3;
    BattleGame game;
    GameLib& app = game.app;
    game.start_battle(1);
    // Together with action_series, the double action is only borrowed and ends with the battle.
    // The next member has two_actions alone and keeps it, but its progress within the turn is
    // cleared.
    app.btl_chr_flg2[kReleased] |= battler_flag2::two_actions | battler_flag2::action_series;
    app.btl_chr_flg2[kAlwaysTwice] |= battler_flag2::two_actions;
    app.action_two_flg[kReleased] = app.action_two_flg[kAlwaysTwice] = true;
    app.renzoku_koudou_cnt = 2;
    app.btl_mayose_next_btl_flg = true;
    game.start_battle(1);
    EXPECT_FALSE(app.btl_chr_flg2[kReleased] &
                 (battler_flag2::two_actions | battler_flag2::action_series));
    EXPECT_TRUE(app.btl_chr_flg2[kAlwaysTwice] & battler_flag2::two_actions);
    EXPECT_FALSE(app.action_two_flg[kAlwaysTwice]);
}

TEST(Fight, StartsBattleMusicAndStopsJingles) {
    constexpr int kFound = 14, kUsual = 1;
    struct Heard {
        int music, effects;
        bool sounds;
    };
    // In the first case only music can be heard, so sound proves that the battle music plays. In
    // the second only effects can be heard, so silence proves that the jingle has stopped.
    for (const Heard& volumes : {Heard{100, 0, true}, Heard{0, 100, false}}) {
        BattleGame game;
        GameLib& app = game.app;
        rt::Mixer mixer;
        const rt::Resources files(assets_folder());
        SndDrv::snd_init(app, mixer, files);
        set(app, saved::option_music_volume, volumes.music);
        set(app, saved::option_effect_volume, 100);
        SndDrv::vol_set(app, volumes.music / 100.0F, volumes.effects / 100.0F);
        snd_req_sub(app, kFound, kChannelJingle);
        // Lets the jingle begin, so that there is something for the battle to stop.
        mixer.advance(0.2);
        game.start_battle(kUsual);
        PhaBtlInitData2(app);
        mixer.advance(0.2);
        // Recording starts only now, so the jingle before the battle and the change of music
        // aren't part of it.
        mixer.record();
        mixer.advance(0.2);
        // The distance between the extremes measures loudness, and a constant level counts as
        // silence.
        const auto [low, high] = std::ranges::minmax(mixer.recording());
        EXPECT_EQ(high - low > 0.01F, volumes.sounds) << "music at " << volumes.music;
    }
}

TEST(Fight, AmbientSoundReturnsAfterTheBattle) {
    constexpr int kCaveThatDrips = 14, kFighting = 2;
    BattleGame game;
    GameLib& app = game.app;
    rt::Mixer mixer;
    const rt::Resources files(assets_folder());
    SndDrv::snd_init(app, mixer, files);
    set(app, saved::map, kCaveThatDrips);
    game.start_battle(1);
    PhaBtlInitData2(app);
    set(app, saved::feature_request_state, kFighting);
    PhaBtlEndCtrl(app);
    mixer.advance(2);  // the battle's music has faded out
    mixer.record();
    mixer.advance(2);
    // With the battle music gone, whatever exceeds this low limit has to be the cave.
    EXPECT_GT(std::ranges::max(mixer.recording()), 0.001F);
}

TEST(Fight, BattlesAgainstAllGroupsEnd) {
    BattleGame game;
    game.set_party_level(40);
    // Takes 22 groups, from 0 to 147. They share one game, so each battle also starts with what
    // the previous one left behind, and it doesn't matter who wins.
    for (int group = 0; group < 150; group += 7) {
        EXPECT_LT(fight(game, group), kMaxBattleFrames) << "group " << group;
    }
}

}  // namespace
