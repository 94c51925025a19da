/*
 * Checks the menu after a defeat: which choices are available, what retry, revival and giving up
 * do, and which hints appear. The fixture beats a party of three and opens the menu, then choose()
 * picks an entry and runs BtlGameOverCtrl until the phase changes. After a revival the tests
 * continue with PhaBtlMain, because the battle goes on from where it was. The last test repeats
 * defeat and revival in random battles and compares the turn order with the living battlers.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <set>
#include <utility>
#include <vector>

#include "activities/arena.h"
#include "battle/actions/living_battlers.h"
#include "battle/actions/normal_attack.h"
#include "battle/actions/skill_properties.h"
#include "battle/battle_game.h"
#include "battle/flow/battlers.h"
#include "battle/flow/defeat.h"
#include "battle/flow/field_transition.h"
#include "battle/flow/game_over.h"
#include "battle/flow/phases.h"
#include "battle/flow/timeline.h"
#include "common/random.h"
#include "data/tables/skills.h"
#include "data/texts/premium.h"
#include "input/keys.h"
#include "messages/battle.h"
#include "party/items.h"
#include "party/skills.h"
#include "platform/purse.h"
#include "script/transitions.h"
#include "state/battler_flags.h"
#include "state/phase.h"
#include "state/save_layout.h"
#include "ui/data/help_charts.h"

using namespace seirinki;

namespace {

constexpr int kRevivalStone = 376, kPrice = 120;

void finish_effect(GameLib& app) {
    // Ends early once a choice has led to another phase. An opened menu stays in kPhaseGameOver,
    // so there all 200 frames pass, which gives its opening effect time to finish.
    for (int i = 0; i < 200 && app.gamPha == kPhaseGameOver; ++i) BtlGameOverCtrl(app);
}

void open_game_over_menu(GameLib& app) {
    PhaBtlGameOverInit(app);
    finish_effect(app);
}

void choose(GameLib& app, int choice) {
    // The returned text isn't needed. The call makes the choice known to the game, so it has to
    // come before the fade-out that carries it out.
    GetGameOverSelectText(app, choice);
    SetGameOverFadeOut(app);
    finish_effect(app);
}

/// A party that has just been beaten.
struct GameOver : testing::Test {
    GameOver() {
        game.start_battle(5);
        // Defeats all three members, since the game is only over when nobody is left standing.
        for (int idx = 0; idx < 3; ++idx) BtlDeathSet(app, idx, DefeatReason::defeated);
        open_game_over_menu(app);
    }
    // Has to be declared before app, which refers to a part of it, as members are initialised in
    // this order.
    BattleGame game{3};
    GameLib& app = game.app;
};

/// Attacks or uses any skill that can be learned, on a random target.
void choose_random_action(GameLib& app) {
    const int actor = acting_battler(app);
    // The target can be a friend, the actor or somebody already defeated, which leads to many
    // unusual situations.
    int target = srnd(app) % app.btl_chr_max, skill = srnd(app) % kPartySkills;
    while (app.btl_chr_area[target] < 0) target = srnd(app) % app.btl_chr_max;
    // A passive skill can't be used as an action, so it becomes an attack too, in addition to the
    // third of the turns that attack anyway.
    if (srnd(app) % 3 == 0 || skill_row(skill).type == skill_type::passive) {
        return BtlNormalAttackDataSet(app, actor, app.btl_chr_area[target]);
    }
    app.btl_com_dat = BtlSkillModeGet(skill);
    app.btl_chr_skill[actor] = static_cast<std::int16_t>(skill);
    app.btl_chr_skill_tag[actor] = static_cast<std::int8_t>(app.btl_chr_area[target]);
    // Fills up the SP, so that no skill fails for lack of them.
    app.btl_chr_sp[actor] = app.btl_chr_sp_write[actor] = app.btl_chr_sp_max[actor];
    app.btl_chr_flg[actor] |= battler_flag::skill_prepared;
}

/// Checks that each living battler is in the turn order once, and that the number of defeated
/// battlers is correct.
void check_turn_order(const GameLib& app) {
    std::vector<int> living;
    int defeated_count = 0;
    for (int idx = 0; idx < app.btl_chr_max; ++idx) {
        // Indices are collected in rising order, so only the copy of the queue needs sorting
        // before the two are compared.
        if (IsBtlAliveChr(app, idx)) living.push_back(idx);
        defeated_count += IsBtlChr(app, idx) && !IsBtlAliveChr(app, idx);
    }
    const auto queue = app.btl_act_que_tbl.begin();
    // Only the first queue_length entries are valid. What follows them in the table isn't part of
    // the order.
    std::vector<int> waiting(queue, queue + queue_length(app));
    std::ranges::sort(waiting);
    // Comparing the sorted lists finds a missing battler as well as one that is queued twice or
    // already defeated.
    ASSERT_EQ(waiting, living);
    ASSERT_EQ(app.btl_ply_death, defeated_count);
    ASSERT_LT(defeated_count, app.btl_ply_max)
        << "a completely defeated party shouldn't get a turn";
}

}  // namespace

TEST_F(GameOver, RetryButtonNamesTheFirstTeamOfATrial) {
    set(app, saved::arena_battle, 1);
    EXPECT_EQ(GetGameOverButtonText(app)[game_over_choice::retry], "最初の敵チームから再挑戦");
    const int level = trial_enemy_level(app);
    set(app, saved::arena_battle, 3);
    EXPECT_EQ(GetGameOverButtonText(app)[game_over_choice::retry], GDAT::retry_str[1]);
    // The enemies' level belongs to the trial and doesn't change between its first and third
    // battle.
    EXPECT_EQ(trial_enemy_level(app), level);
}

TEST_F(GameOver, RevivalNeedsAStoneOrPoints) {
    // One point below the price is too little and the exact price is enough, while a stone works
    // without any points. Group 999 rules out a revival even if both are there.
    const struct {
        int stones, points, group;
        bool grey;
        std::string_view reason;
    } cases[] = {{0, kPrice - 1, 5, true, "星晶石が足りないため復活できません。"},
                 {0, kPrice, 5, false, ""},
                 {1, 0, 5, false, ""},
                 {1, kPrice, 999, true, "この戦闘は復活できません。"}};
    for (const auto& c : cases) {
        item_set(app, kRevivalStone, c.stones);
        kakin_dat_set(app, c.points, false);
        set(app, saved::monster_group, c.group);
        EXPECT_EQ(IsGameOverGrayDown(app, game_over_choice::revive), c.grey) << c.points;
        EXPECT_EQ(GetGrayDownDialog(app), c.reason);
        // Retrying costs nothing, so it stays available in all of these cases.
        EXPECT_FALSE(IsGameOverGrayDown(app, game_over_choice::retry));
    }
}

TEST_F(GameOver, RevivalRestoresThePartyAndContinuesTheBattle) {
    kakin_dat_set(app, 2 * kPrice, false);
    choose(app, game_over_choice::revive);
    EXPECT_EQ(app.gamPha, kPhaseBattle);
    EXPECT_EQ(app.btl_shouhi_agp_num, -kPrice)
        << "the game should note the price, so that the player pays it after the battle";
    // The purse still holds 240 points, as the price of 120 is only noted so far.
    EXPECT_EQ(kakin_dat_get(app), 2 * kPrice);
    // Three slots of six are empty and always count as defeated, so the revival is complete when
    // the count has fallen to 3.
    for (int i = 0; i < 2000 && app.btl_ply_death > kPartyBattlers - 3; ++i) PhaBtlMain(app);
    for (int idx = 0; idx < 3; ++idx) EXPECT_EQ(app.btl_chr_hp[idx], app.btl_chr_hp_max[idx]);
}

TEST_F(GameOver, DoubleActionSurvivesARevival) {
    constexpr int kFrames = 3000;
    const int enemy = app.btl_ply_max;
    // Puts the enemy at the front of the queue, as if the party had been defeated during its turn.
    // The enemy must be in the queue, or find() would return the end.
    std::swap(app.btl_act_que_tbl[0], *std::ranges::find(app.btl_act_que_tbl, enemy));
    app.other_flg = 0;  // the enemy that acted is still standing
    app.btl_chr_flg2[enemy] |= battler_flag2::two_actions;
    kakin_dat_set(app, kPrice, false);
    choose(app, game_over_choice::revive);
    // First lets the interrupted turn pass, so that only a later turn can satisfy the check below.
    for (int i = 0; i < kFrames && acting_battler(app) == enemy; ++i) PhaBtlMain(app);
    bool twice = false;
    for (int i = 0; i < kFrames && !twice; ++i) {
        // Repeated in each frame together with the HP below, so that the party keeps acting
        // without commands and nobody falls before the enemy's next turn.
        app.btl_auto_flg_keep = true;
        for (const int idx : {0, 1, 2, enemy})
            app.btl_chr_hp[idx] = app.btl_chr_hp_write[idx] = 99'999;
        PhaBtlMain(app);
        // True only while the enemy is in the second action of its turn.
        twice = acting_battler(app) == enemy && app.chr_act_two_chk_flg[enemy];
    }
    EXPECT_TRUE(twice);
}

TEST_F(GameOver, RevivalUsesAStoneBeforePoints) {
    item_set(app, kRevivalStone, 1);
    kakin_dat_set(app, kPrice, false);
    choose(app, game_over_choice::revive);
    EXPECT_EQ(item_get(app, kRevivalStone), 0);
    // No price is noted, because the stone has paid for the revival.
    EXPECT_EQ(app.btl_shouhi_agp_num, 0);
}

TEST_F(GameOver, RetryAndGiveUpLeadToTheBattleOrTheTitle) {
    set(app, saved::tutorials_seen[XdGUI::Info::Chart::CHART_BTL_START], 1);
    choose(app, game_over_choice::retry);
    EXPECT_EQ(app.gamPha, kPhaseBattleRetry);
    EXPECT_EQ(get(app, saved::tutorials_seen[XdGUI::Info::Chart::CHART_BTL_START]), 1)
        << "help that was already read shouldn't appear again";
    // The retry has changed the phase, and finish_effect() does nothing outside kPhaseGameOver.
    app.gamPha = kPhaseGameOver;
    choose(app, game_over_choice::give_up);
    EXPECT_EQ(app.gamPha, kPhaseTitleSetUp);
}

TEST_F(GameOver, StoryBattleHintsRepeatItsWarnings) {
    constexpr int kFirstPhantom = 151;
    game.start_battle(kFirstPhantom);
    app.normalBtlMode = false;
    // The warning comes first among the hints, but only in a battle of the story, for which
    // normalBtlMode is false.
    EXPECT_NE(GetBtlGameOverHintText(app).front().find("次の一撃は、防ごう"), std::string::npos);
    app.normalBtlMode = true;
    EXPECT_EQ(GetBtlGameOverHintText(app).front().find("次の一撃は、防ごう"), std::string::npos);
}

TEST_F(GameOver, DifficultyHintNeedsAnUnlockedMenu) {
    constexpr int kHardest = 3;
    set(app, saved::difficulty, kHardest);
    EXPECT_EQ(GetBtlGameOverHintText(app).back(), message::difficulty_can_be_changed);
    set(app, saved::menu_locked, 1);
    // With the menu locked, the player couldn't follow this advice, so another hint takes its
    // place.
    EXPECT_NE(GetBtlGameOverHintText(app).back(), message::difficulty_can_be_changed);
}

TEST_F(GameOver, HintsDifferAndIncreaseWithProgress) {
    constexpr int kCentria = 5;
    const auto told = [&] {
        std::set<std::string> all;
        // Each call draws its hints at random. After 200 calls it is practically certain that each
        // possible hint has appeared, so the size of the set is the number of available hints.
        for (int i = 0; i < 200; ++i) {
            const auto hints = GetBtlGameOverHintText(app);
            // A set drops duplicates, so a size of 3 means three different hints.
            EXPECT_EQ(std::set(hints.begin(), hints.end()).size(), 3u);
            all.insert(hints.begin(), hints.end());
        }
        return all.size();
    };
    EXPECT_EQ(told(), 10u);
    set(app, saved::save16(kCentria), 5);
    EXPECT_EQ(told(), 14u);
}

/// Regardless of how the party was defeated, all members are revived, including those who were
/// isolated.
TEST(AfterRevivals, EverybodyGetsTurnsAndTheBattleEnds) {
    constexpr int kIsolates = 274, kBattles = 24, kRevivals = 10, kLongest = 20'000;
    for (int battle = 0; battle < kBattles; ++battle) {
        // Party sizes run from two to six and then start again: battle 4 has six members, battle 5
        // two.
        BattleGame game(2 + battle % 5, battle + 1);
        GameLib& app = game.app;
        game.set_party_level(60);
        game.sys.BtlPlyCommandCtrl = choose_random_action;
        set(app, saved::option_battle_effects, 0);
        // Pays for ten revivals, 1200 points in all, so even a hopeless battle ends at some time.
        kakin_dat_set(app, kRevivals * kPrice, false);
        // Odd battles use the group that isolates members, even ones the groups 150, 152 and so on
        // up to 172.
        game.start_battle(battle % 2 ? kIsolates : 150 + battle);
        SCOPED_TRACE("battle " + std::to_string(battle));
        app.gamPha = kPhaseBattle;
        for (int frames = 0; app.gamPha == kPhaseBattle; ++frames) {
            ASSERT_LT(frames, kLongest) << "phase " << app.btl_pha;
            const int before = app.btl_pha;
            app.joyTrg = kSelect;
            PhaBtlMain(app);
            // The order is only compared when one turn has just given way to the next. In the
            // middle of an action, a battler may have fallen without having left the queue yet.
            if (before == battle_phase::after_action && app.btl_pha == battle_phase::turn_start) {
                ASSERT_NO_FATAL_FAILURE(check_turn_order(app));
            }
            if (app.gamPha != kPhaseGameOverEntry) continue;
            open_game_over_menu(app);
            // If the button is grey, the phase stays at game over and the outer loop ends. After a
            // revival it is kPhaseBattle again and the same battle goes on.
            if (!IsGameOverGrayDown(app, game_over_choice::revive))
                choose(app, game_over_choice::revive);
        }
    }
}
