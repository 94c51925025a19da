/*
 * Checks what happens when a party member is asked for a command: opening lists, going back,
 * choosing targets, repeating, escaping and moving the cursor. The fixture runs a real battle up
 * to that moment. The tests then write a menu choice, a list entry or key bits into the game
 * state, run single frames and look at the phase and the marked targets. Many of them first change
 * HP, areas, ailments or flags by hand, so that the outcome doesn't depend on how the battle went
 * before.
 */
#include <gtest/gtest.h>

#include "battle/actions/companions.h"
#include "battle/actions/skill_use.h"
#include "battle/actions/stat_changes.h"
#include "battle/battle_game.h"
#include "battle/commands/item_skill_lists.h"
#include "battle/commands/menu.h"
#include "battle/commands/phase_history.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemy_areas.h"
#include "battle/flow/field_transition.h"
#include "battle/flow/phases.h"
#include "battle/flow/target_effectiveness.h"
#include "battle/flow/target_selection.h"
#include "battle/flow/targets.h"
#include "battle/keys.h"
#include "input/keys.h"
#include "party/items.h"
#include "party/roster.h"
#include "party/skills.h"
#include "state/battler_flags.h"
#include "state/game_system.h"
#include "state/phase.h"
#include "state/save_layout.h"

using namespace seirinki;

namespace {

// Item 0 is a valid choice, so "nothing chosen" has to be -1 in the tests below.
constexpr int kHeal = 0, kGroupHeal = 13, kRevival = 20, kBomb = 24;

/// A battle in which the first member of the party is asked for a command.
struct Commands : testing::Test {
    Commands() {
        for (const int item : {kHeal, kGroupHeal, kRevival, kBomb}) item_set(app, item, 5);
        game.set_party_level(20);
        game.start_battle(1);
        app.gamPha = kPhaseBattle;
        wait_for_command();
    }
    // Runs no frame if the command is already being asked for. After 2000 frames it returns
    // without an error, so a test that relies on the phase has to check it.
    void wait_for_command() {
        const auto asked = [&] {
            return app.btl_pha == battle_phase::command && IsBtlCommandDraw(app) &&
                   app.command_ini_wait_time == 0;
        };
        for (int i = 0; i < 2000 && !asked(); ++i) PhaBtlMain(app);
    }
    // The keys last for one frame. They are cleared afterwards because wait_for_command runs
    // further frames, which would otherwise see them as pressed again.
    void run_frame(std::int64_t keys = 0) {
        app.joyTrg = app.joyOldOffTrg = keys;
        PhaBtlMain(app);
        app.joyTrg = app.joyOldOffTrg = 0;
    }
    void choose_command(int command) {
        app.BtlComSel = command;
        run_frame();
    }
    // Declared before `app`, which is bound to a part of it.
    BattleGame game{3};
    GameLib& app = game.app;
};

}  // namespace

TEST_F(Commands, EveryRefusalHasAReason) {
    // Even the error code 0 must lead to a message, here the general one, and not to an empty
    // text.
    app.skl_use_err_code = 0;
    EXPECT_EQ(take_refusal_message(app), "使用できません。");
}

TEST_F(Commands, BackKeyReturnsThroughEveryStep) {
    ASSERT_EQ(app.btl_pha, battle_phase::command);
    // The skill case below chooses skill 0, so the acting member has to know it.
    SetCharaSkill(app, GetCharaID(app, acting_battler(app)), 0, true);
    const struct {
        // `list` is the phase expected after the command, and `chosen` the entry picked there.
        // With -1 that step is skipped: attack has no list, and escape asks for confirmation but
        // offers no entries.
        int command, list, chosen;
    } cases[] = {{menu_command::attack, -1, -1},
                 {menu_command::item, battle_phase::item_list, kBomb},
                 {menu_command::item, battle_phase::item_list, kHeal},
                 {menu_command::skill, battle_phase::skill_list, 0},
                 {menu_command::escape, battle_phase::confirm_escape, -1}};
    for (const auto& c : cases) {
        set(app, saved::option_choose_targets, 1);
        choose_command(c.command);
        if (c.list >= 0) {
            EXPECT_EQ(app.btl_pha, c.list) << c.command;
        }
        // A chosen entry leads one step further, so the way back takes two presses: the first
        // returns to the list, the second, below, to the menu.
        if (c.chosen >= 0) {
            app.SelSkillItemNum = c.chosen;
            run_frame();
            EXPECT_TRUE(came_through_phase(app, c.list)) << c.command;
            run_frame(kSoftKey1);
            EXPECT_EQ(app.btl_pha, c.list) << c.command;
        }
        EXPECT_TRUE(can_go_back(app)) << c.command;
        run_frame(kSoftKey1);
        EXPECT_EQ(app.btl_pha, battle_phase::command) << c.command;
        // The menu is the first step. Nothing may be left to go back to, and the next case starts
        // from here.
        EXPECT_FALSE(can_go_back(app));
    }
}

TEST_F(Commands, UnusableItemKeepsTheListOpen) {
    choose_command(menu_command::item);
    // Revival is expected to be refused this early in the battle. The refusal shows in the kept
    // error code, in the phase, which stays at the list, and in the choice, which is reset to -1.
    app.SelSkillItemNum = kRevival;
    run_frame();
    EXPECT_NE(app.skl_use_err_code_keep, 0);
    EXPECT_EQ(app.btl_pha, battle_phase::item_list);
    EXPECT_EQ(app.SelSkillItemNum, -1) << "the chosen item should have been cleared";
}

TEST_F(Commands, TargetsAreConfirmedWhereThereIsAChoice) {
    // `confirmed` is the value expected in tap_key_select. Items for a single target are confirmed
    // in any case. The group item leaves nothing to choose, so it is confirmed only if it was
    // picked by key or if the option asks for it.
    const struct {
        int item, phase;
        bool by_key, always_choose, confirmed;
    } cases[] = {
        {kHeal, battle_phase::choose_party_target, false, false, true},
        {kBomb, battle_phase::choose_enemy_target, false, false, true},
        {kGroupHeal, battle_phase::choose_party_target, false, false, false},
        {kGroupHeal, battle_phase::choose_party_target, true, false, true},
        {kGroupHeal, battle_phase::choose_party_target, false, true, true},
    };
    for (const auto& c : cases) {
        // btl_use_item is called directly and no frame runs in between, so the phase and the flag
        // left by the previous case must be reset by hand.
        app.btl_pha = battle_phase::item_list;
        app.tap_key_select = false;
        app.joyTrg = c.by_key ? kSelect : 0;
        set(app, saved::option_choose_targets, c.always_choose);
        btl_use_item(app, c.item);
        EXPECT_EQ(app.btl_pha, c.phase) << c.item;
        EXPECT_EQ(app.have_item_list[0], c.item);
        EXPECT_EQ(app.tap_key_select, c.confirmed) << c.item;
    }
}

TEST_F(Commands, RepeatingIsRefusedLikeTheCommandItself) {
    const int actor = acting_battler(app);
    set(app, saved::last_command[GetCharaID(app, actor)], menu_command::item);
    // Seal forbids items, and the last command was an item. Repeating must therefore fail and
    // leave the menu open.
    app.btl_chr_stat[actor] |= ailment::seal;
    choose_command(menu_command::repeat);
    EXPECT_EQ(app.btl_pha, battle_phase::command);
}

TEST_F(Commands, ThornsOutlastTheirOwnersTurn) {
    const int actor = acting_battler(app);
    app.btl_chr_flg[actor] |= battler_flag::thorns;
    run_frame();
    EXPECT_TRUE(app.btl_chr_flg[actor] & battler_flag::thorns);
}

TEST_F(Commands, SealDisablesSkillsAndItems) {
    app.btl_chr_stat[acting_battler(app)] |= ailment::seal;
    for (const int command : {menu_command::skill, menu_command::break_skill, menu_command::item})
        EXPECT_FALSE(unavailable_reason(app, command).empty()) << command;
}

TEST_F(Commands, SupportTargetsWhoNeedsIt) {
    constexpr int kAntidote = 18, kDrink = 32, kFireDance = 1;
    item_set(app, kAntidote, 1);
    const auto works = [&](int what, int idx) {
        return IsBtlOneTargetKoukaEffective(app, what, idx);
    };
    app.btl_chr_stat[2] = ailment::severe_poison;
    // Only member 2 is poisoned, so the cursor should start in that member's area, and the
    // antidote has no effect on member 0.
    btl_use_item(app, kAntidote);
    EXPECT_EQ(app.area_check, app.btl_chr_area[2]);
    EXPECT_FALSE(works(kAntidote, 0));
    // Member 0 is already at the limit, while member 1 is a single step up and can still gain from
    // the drink.
    set_stat_change(app, 0, stat_id::atk, kMaxStatChange);
    set_stat_change(app, 1, stat_id::atk, kStatStep);
    EXPECT_FALSE(works(kDrink, 0));
    EXPECT_TRUE(works(kDrink, 1));
    // Items and skills are both passed as plain numbers. This makes the next checks read 1 as a
    // skill.
    app.btl_com_dat = command::energy_skill;
    EXPECT_FALSE(works(kFireDance, 0));
    EXPECT_TRUE(works(kFireDance, 1));
}

TEST_F(Commands, DefeatedEnemiesDontPreventEscape) {
    constexpr int kFast = 30'000;
    const int actor = acting_battler(app);
    app.btl_chr_agl[actor] = 50;
    // With all present enemies at 0, the battler added below is the only fast one.
    for (int idx = app.btl_ply_max; idx < app.btl_chr_max; ++idx) app.btl_chr_agl[idx] = 0;
    // Uses the slot after the last battler and then raises the count. Only its agility is filled
    // in, as it stands for a defeated enemy. If it counted, the actor's 50 would be compared with
    // 30,000.
    app.btl_chr_agl[app.btl_chr_max++] = kFast;
    app.btl_pha = battle_phase::escape;
    run_frame();
    EXPECT_TRUE(app.btl_chr_flg[actor] & battler_flag::escaped);
}

TEST_F(Commands, UnavailableSkillCannotBeRepeated) {
    constexpr int kDarkness = 85;
    const int character = GetCharaID(app, acting_battler(app));
    set(app, saved::last_command[character], menu_command::skill);
    set(app, saved::last_command_choice[character], kDarkness);
    SetCharaSkill(app, character, kDarkness, true);  // learned, but the ring that it needs is gone
    choose_command(menu_command::repeat);
    // Unlike a sealed command, which stays in the menu, this one opens the list so that another
    // skill can be chosen.
    EXPECT_EQ(app.btl_pha, battle_phase::skill_list);
}

TEST_F(Commands, TheBackKeyEndsTheAutomaticBattle) {
    choose_command(menu_command::auto_battle);
    EXPECT_TRUE(app.btl_auto_flg_keep);
    // This button arrives as a flag of the system and not as a key bit, so the frame runs without
    // keys.
    app.sys->sys_key_back_button = true;
    run_frame();
    EXPECT_FALSE(app.btl_auto_flg_keep);
}

TEST_F(Commands, PhaseHistoryNeverOverflows) {
    // Entering a phase records the one being left. The last call enters 119 and leaves 118, so 118
    // has to be in the last of the eight places.
    for (int i = 0; i < 20; ++i) enter_phase(app, 100 + i);
    EXPECT_EQ(app.ret_btl_pha_idx, 8);
    EXPECT_EQ(app.ret_btl_pha[7], 118);
}

TEST_F(Commands, CursorStartsOnTheLastTarget) {
    set(app, saved::is_using_buttons, 1);
    const auto begins_at = [&] {
        choose_command(menu_command::attack);
        EXPECT_EQ(app.btl_pha, battle_phase::choose_enemy_target);
        return int{BtlEmyAreaIdxGet(app, app.area_check)};
    };
    // Picks an enemy on which the cursor did not start. If the enemies begin at index 3, a first
    // target of 3 gives 4, and 4 gives 3.
    const int first = begins_at(), other = first == app.btl_ply_max ? first + 1 : app.btl_ply_max;
    ASSERT_LT(other, app.btl_chr_max) << "the test needs two enemies";
    // Enough HP to survive the attack, so that the target still exists when the next command is
    // asked for.
    app.btl_chr_hp[other] = app.btl_chr_hp_write[other] = app.btl_chr_hp_max[other] = 99'999;
    app.area_check = static_cast<std::int8_t>(app.btl_chr_area[other]);
    run_frame(kSelect);
    ASSERT_NE(app.btl_pha, battle_phase::choose_enemy_target);
    wait_for_command();
    EXPECT_EQ(begins_at(), other);
}

TEST_F(Commands, DownKeyReachesEveryPartyMember) {
    // Moves the second member by one row, so that the members' order differs from a simple walk
    // along one row.
    app.btl_chr_area[1] += kPartyColumns;
    set(app, lent_companion, 1);
    add_lent_companion(app);
    set(app, saved::option_choose_targets, 1);
    choose_command(menu_command::item);
    app.SelSkillItemNum = kHeal;
    run_frame();
    app.area_check = static_cast<std::int8_t>(app.btl_chr_area[0]);
    // The cursor follows the members' indices, with the companion as 3, and then wraps around to
    // 0. The key goes into joyCnt, which run_frame doesn't clear, so it is reset here.
    for (const int next : {1, 2, 3, 0}) {
        app.joyCnt = kDown;
        run_frame();
        app.joyCnt = 0;
        EXPECT_EQ(BtlAreaChrGet(app, app.area_check), next);
    }
}

/// Three enemies, two of them in the front row.
struct EnemyTargeting : Commands {
    // A row has three areas. Offsets 0 and 2 are therefore the ends of the front row, and 4 is the
    // middle of the second row.
    static constexpr int kAreas[] = {kPartyAreas, kPartyAreas + 4, kPartyAreas + 2};
    EnemyTargeting() {
        // The battle is already running with its own enemies. Their areas must be emptied, or the
        // cursor could still find them there.
        app.area_emy_idx_tbl.fill(-1);
        app.btl_chr_max = static_cast<std::int16_t>(app.btl_ply_max + 3);
        for (int i = 0; i < 3; ++i) {
            const int idx = app.btl_ply_max + i;
            app.btl_chr_hp[idx] = app.btl_chr_hp_write[idx] = app.btl_chr_hp_max[idx] = 99'999;
            app.btl_chr_area[idx] = static_cast<std::int16_t>(kAreas[i]);
            app.btl_chr_size[idx] = enemy_size::single;
            // The table from areas to battlers has to agree with btl_chr_area, which holds the
            // opposite direction.
            BtlEmyAreaDataSet(app, kAreas[i], idx, enemy_size::single);
        }
    }
};

TEST_F(EnemyTargeting, DownKeyReachesEveryEnemy) {
    set(app, saved::is_using_buttons, 1);
    choose_command(menu_command::attack);
    app.area_check = kPartyAreas;
    // The order is that of the enemies and not of the areas: from offset 0 to 4, then 2, then back
    // to 0.
    for (const int next : {1, 2, 0}) {
        app.joyCnt = kDown;
        run_frame();
        EXPECT_EQ(app.area_check, kAreas[next]);
    }
}

TEST_F(EnemyTargeting, FirstTapMarksAndSecondTapConfirms) {
    for (const int enemy : {0, 1}) {  // the cursor starts on one of them
        choose_command(menu_command::attack);
        const std::int64_t tap =
            key_bits(battle_key::first_enemy_area + kAreas[enemy] - kPartyAreas);
        // A frame without keys shows what is marked before the tap.
        run_frame();
        EXPECT_EQ(app.tag_set_idx_max, 0) << "no target should be marked before the first tap";
        run_frame(tap);
        EXPECT_EQ(app.btl_pha, battle_phase::choose_enemy_target);
        EXPECT_TRUE(IsBtlTargetSetChr(app, app.btl_ply_max + enemy));
        // The first enemy is only marked and then taken back, because confirming would end the
        // command that the second pass needs.
        if (enemy == 0) {
            run_frame(kSoftKey1);
            continue;
        }
        run_frame(tap);
        EXPECT_NE(app.btl_pha, battle_phase::choose_enemy_target);
    }
}

TEST_F(Commands, TappingALineTargetsAllOfIt) {
    // kHead and kMiddle are area numbers, but kBack is an offset within the enemy areas, since it
    // is added to the number of a key. All three lie in one column: offsets 1, 4 and 7.
    constexpr int kFireInALine = 3, kHead = kPartyAreas + 1, kMiddle = kPartyAreas + 4, kBack = 7;
    const int enemy = app.btl_ply_max, actor = acting_battler(app);
    // There is only one enemy. The skill hits the column of areas in which it stands, and the front
    // area of this column is empty.
    app.area_emy_idx_tbl.fill(-1);
    BtlEmyAreaDataSet(app, kMiddle, enemy, enemy_size::single);
    app.btl_chr_area[enemy] = kMiddle;
    app.btl_chr_hp[enemy] = app.btl_chr_hp_write[enemy] = app.btl_chr_hp_max[enemy] = 99'999;
    set(app, saved::option_choose_targets, 1);
    BtlSkillUseInit(app, kFireInALine);
    // Taps an empty area behind the enemy, at most twice: once to mark the line and once to
    // confirm it.
    for (int tap = 0; tap < 2 && app.btl_pha == battle_phase::choose_enemy_target; ++tap)
        run_frame(key_bits(battle_key::first_enemy_area + kBack));
    // The stored target is the front area of the column, neither the tapped area nor the one with
    // the enemy.
    EXPECT_EQ(app.btl_chr_skill_tag[actor], kHead);
    wait_for_command();
    choose_command(menu_command::attack);
    // The last target was an empty area, yet the cursor for a plain attack must start on the
    // enemy.
    EXPECT_EQ(BtlEmyAreaIdxGet(app, app.area_check), enemy);
}
