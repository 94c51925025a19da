/*
 * Checks the rules for the party and what it owns: new games, saves, names, formations, item
 * counts, gear, prices, missions and story progress. Most tests start a game, write saved
 * variables directly or call the game functions, and read the result back from the same state.
 * Characters and party slots are different numbers: a slot follows the column in the formation,
 * and the character in it can change. Many expected values are limits, such as 99 of an item or a
 * full bag, where the functions cut the amount or report a status.
 */
#include "party/party.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "activities/missions.h"
#include "activities/sub_quests.h"
#include "party/equip.h"
#include "party/equipped_gear.h"
#include "party/formations.h"
#include "party/gear.h"
#include "party/gear_names.h"
#include "party/gold_and_statistics.h"
#include "party/items.h"
#include "party/names.h"
#include "party/new_game.h"
#include "party/prices.h"
#include "party/quest_lists.h"
#include "party/roster.h"
#include "party/skills.h"
#include "party/stats.h"
#include "party/story_points.h"
#include "platform/saves.h"
#include "script/party_changes.h"
#include "state/battler_flags.h"
#include "state/game_system.h"
#include "state/save_layout.h"
#include "support/test_game.h"

using namespace seirinki;

namespace {
constexpr int kErne = 3;  ///< エルネ, whom the story calls １４０１ at first
constexpr int kSword = 70, kMail = 200, kBangle = 300, kKeyItem = 330;
}  // namespace

TEST(NewGame, StartsWithOneOfSixPreparedCharacters) {
    constexpr int kCure = 19, kBookOfPlans = 311;
    TestGame game;
    GameLib& app = game.start_game().app;
    // Only one member is in the party, but the loop below shows that all six characters already
    // have stats and gear.
    EXPECT_EQ(player_num_get(app), 1);
    EXPECT_EQ(get(app, saved::gold), 1'000);
    EXPECT_EQ(get(app, saved::owned_item_count), 4);
    EXPECT_EQ(get(app, saved::owned_items[2]), kCure);
    for (int c = 0; c < kCharacters; ++c) {
        EXPECT_GT(chr_para_get(app, c, StatValue::max_hp), 0);
        EXPECT_EQ(chr_para_get(app, c, StatValue::hp), chr_para_get(app, c, StatValue::max_hp));
        for (const GearKind gear : {GearKind::weapon, GearKind::armour}) {
            const GearPiece worn = gear_piece_at(app, gear, kFirstEquippedPosition + c);
            EXPECT_TRUE(CanSoubiChara(c, worn.item)) << worn.item;
            // A data id of 0 would mean an empty slot.
            EXPECT_GT(worn.data_id, 0);
        }
    }
    EXPECT_EQ(GetCharaAce2(app, 5), kBookOfPlans);
}

TEST(NewGame, GivesSkillsThatCanBeUsed) {
    TestGame game;
    GameLib& app = game.start_game().app;
    constexpr int kTabs = 8, kShadow = 85, kDark = 5;
    for (int c = 0; c < kCharacters; ++c) {
        for (int tab = 0; tab < kTabs; ++tab) {
            // With true as the last argument the list holds only skills that can be used. It
            // equals the list of learned skills, so no character starts with a skill that is
            // locked.
            EXPECT_EQ(GetHaveSkillList(app, c, tab, true),
                      learned_active_skills(app, c, GetCharaSkillListStart(c, tab),
                                            GetCharaSkillListLength(c, tab)));
        }
    }
    // Skills of a foreign element need a ring, even those already learned.
    SetCharaSkill(app, 0, kShadow, true);
    // With false the whole tab is listed, usable or not.
    EXPECT_EQ(GetHaveSkillList(app, 0, kDark, false).size(), 17u);
    EXPECT_TRUE(GetHaveSkillList(app, 0, kDark, true).empty());
}

TEST(EnergyElements, AreCountedSeparately) {
    TestGame game;
    GameLib& app = game.start_game().app;
    AddItem(app, item_id::energy_element, 3);   // energy elements as a gift
    item_add(app, item_id::energy_element, 1);  // as a stolen item
    // Both ways of adding must lead to the separate counter, 3 + 1 = 4, and leave the ordinary
    // item count at 0.
    EXPECT_EQ(get(app, saved::energy_elements), 4);
    EXPECT_EQ(item_get(app, item_id::energy_element), 0);
}

TEST(NewGame, IsIdenticalAfterARestart) {
    // The second game stands for the program after a restart. It shares no memory with the first,
    // so whatever matches at the end came through the save.
    TestGame game, later;
    game.start_game(3);
    AddItem(game.app, 7, 3);
    hen_gold_add(game.app, -300);
    game.sys.running_time = 100'000;
    set(game.app, saved::quest_states[5], quest_state::under_way);
    EXPECT_TRUE(save_manually(game.app, 2));
    EXPECT_EQ(get(game.app, saved::save_list_quest), 5);

    // Only the save path and the system save are handed over. Without them the second game
    // couldn't find the slots.
    later.sys.mem_path = game.sys.mem_path;
    later.app.sys_save = game.app.sys_save;
    // The game was saved by hand into slot 2 but is loaded from the automatic slot, so a manual
    // save has to write both.
    ASSERT_EQ(game_load(later.app, kAutoSlot), SlotState::saved);
    EXPECT_EQ(later.app.scr_hensu, game.app.scr_hensu);
    EXPECT_EQ(later.app.scr_flg, game.app.scr_flg);
}

TEST(SavedGames, ShowTheCurrentChapter) {
    constexpr int kSlot = 2;
    TestGame game;
    GameLib& app = game.start_game().app;
    set(app, saved::quest_states[5], quest_state::under_way);
    ASSERT_TRUE(save_manually(app, kSlot));
    set(app, saved::quest_states[5], quest_state::cleared);
    set(app, saved::quest_states[6], quest_state::under_way);
    // This second way of saving must also refresh the quest number in the slot's entry, or the
    // list would still show quest 5.
    ASSERT_TRUE(requestSaveKakinShop(app, kSlot));
    // Rebuilds the temporary slot entries that are read below.
    save_item_make(app);
    EXPECT_EQ(app.sav_tmp_dat[kSlot][slot_entry::quest], 6);
}

TEST(Names, AreSavedWithTheGame) {
    TestGame game;
    GameLib& app = game.start_game().app;
    EXPECT_FALSE(set_chr_name(app, 0, ""));
    // Six characters are too many for a name, and an empty name is refused too.
    EXPECT_FALSE(set_chr_name(app, 0, "アルベルトさ"));
    EXPECT_TRUE(set_chr_name(app, 0, "アル"));
    ASSERT_TRUE(save_manually(app, 1));
    // Renamed after saving, so that the running game and slot 1 hold different names and the two
    // text functions can be told apart.
    EXPECT_TRUE(set_chr_name(app, 0, "ベ"));
    save_item_make(app);
    EXPECT_EQ(get_pname_chg(app, "%P0とタミー"), "ベとタミー");
    EXPECT_EQ(get_sav_pname_chg(app, "%P0と%P1", 1), "アルとタミー");
    ASSERT_EQ(game_load(app, 1), SlotState::saved);
    EXPECT_EQ(get_chr_name(app, 0), "アル");
    game_data_init(app);
    // Starting over brings back the default name, not the one that was loaded.
    EXPECT_EQ(get_chr_name(app, 0), "アルベ");
}

TEST(Party, NewMemberStandsAsInTheFormation) {
    constexpr int kEverybodyInFront = 1;
    TestGame game;
    GameLib& app = game.start_game(kCharacters).app;
    SetJinkeiState(app, kEverybodyInFront);
    leave_party(app, 2);
    // After a member has left, formation 0 holds the current cell of member 3 as well.
    EXPECT_EQ(GetJinkeiChrPos(app, 0, 3), grid_cell(app, 3));
    join_party(app, 2);
    for (int c = 0; c < kCharacters; ++c) {
        EXPECT_EQ(grid_cell(app, c), GetJinkeiChrPos(app, kEverybodyInFront, c)) << c;
        // A cell is row times 6 plus column, so the remainder is the column, which is also the
        // party slot.
        EXPECT_EQ(GetCharaID(app, grid_cell(app, c) % 6), c);
    }
}

TEST(Party, SixMembersUseTheRowsOfTheFreeFormation) {
    TestGame game;
    GameLib& app = game.start_game(5).app;
    join_party(app, 5);
    // Even slots stand in the first row and odd slots in the second. Slot 3, for example, gets
    // cell 1 * 6 + 3 = 9.
    for (int slot = 0; slot < kCharacters; ++slot)
        EXPECT_EQ(grid_cell(app, GetCharaID(app, slot)), slot % 2 * 6 + slot);
    // Member 1 would stand in cell 7 by the rule above. The move to cell 1 is written both to the
    // current position and to formation 0, as a choice by the player would be.
    SetNarabiPos(app, 1, 1);
    SetJinkeiChrPos(app, 0, 1, 1);
    init_standard_formation(app);
    EXPECT_EQ(grid_cell(app, 1), 1)
        << "the member should stay at the position that the player has chosen";
}

TEST(Party, IsRestoredAfterASoloPart) {
    TestGame game;
    GameLib& app = game.start_game(kCharacters).app;
    store_party(app);
    for (int c = 1; c < kCharacters; ++c) leave_party(app, c);
    restore_party(app);
    // Applying a formation sets the party slots again. If one of the returned members lacked a
    // valid position, a slot would stay at -1.
    SetJinkeiBtlPos(app, GetJinkeiState(app));  // as when the player chooses a formation
    for (int slot = 0; slot < kCharacters; ++slot) EXPECT_GE(GetCharaID(app, slot), 0) << slot;
}

TEST(Party, CannotWearBothVests) {
    constexpr int kNoMonsters = 254, kAllMonsters = 255;
    TestGame game;
    GameLib& app = game.start_game(2).app;
    equip_new_item(app, equip_slot::armour, kNoMonsters, 0);
    // Character 3 isn't in the party yet, so both vests can be worn at this point. The conflict
    // arises only when 3 joins, and then the newcomer loses the vest.
    equip_new_item(app, equip_slot::armour, kAllMonsters, 3);
    join_party(app, 3);
    EXPECT_EQ(GetCharaArmorItemID(app, 0), kNoMonsters);
    EXPECT_EQ(GetCharaArmorItemID(app, 3), -1);
    EXPECT_EQ(item_get(app, kAllMonsters), 1) << "the armour should have gone into the bag";
}

// All six characters are in the party, so a test that needs an absent member has to clear the
// party slots itself.
struct PartyRules : testing::Test {
    TestGame game;
    GameLib& app = game.start_game(kCharacters).app;
};

TEST_F(PartyRules, ItemChecksReturnStatusAndCount) {
    constexpr int kNone = 0, kSome = 1, kNoRoom = 2;
    // The result is what the call returns, the status is what it stores for scripts, and the last
    // number is the count owned afterwards.
    struct Case {
        int held, amount;
        ItemAction action;
        int result, status, left;
    };
    // Adding 10 to 95 stops at 99 and reports no room, yet the call returns 1. Removing 3 from 2
    // stops at 0 and returns 0. The two checks leave the count alone: 95 + 5 is more than 99 and
    // gives the status for no room, while 94 + 5 just fits.
    const Case cases[] = {
        {95, 10, ItemAction::add, 1, kNoRoom, 99},
        {2, 3, ItemAction::remove, 0, kNone, 0},
        {2, 3, ItemAction::check_amount, 0, kSome, 2},
        {3, 3, ItemAction::check_amount, 1, kSome, 3},
        {95, 5, ItemAction::check_room, 1, kNoRoom, 95},
        {94, 5, ItemAction::check_room, 1, kSome, 94},
    };
    for (const Case& c : cases) {
        item_set(app, kKeyItem, c.held);
        // The amount is passed through this variable, not as an argument. Each call sets it back
        // to 1, so it has to be written again before the next one.
        app.item_chk_cnt = c.amount;
        EXPECT_EQ(item_chk(app, kKeyItem, c.action), c.result) << c.held << ", " << c.amount;
        EXPECT_EQ(get(app, saved::item_status), c.status) << c.held << ", " << c.amount;
        EXPECT_EQ(item_get(app, kKeyItem), c.left);
        EXPECT_EQ(app.item_chk_cnt, 1);
    }
}

TEST_F(PartyRules, LastItemIsStoredWithItsCategory) {
    constexpr int kAccessories = 4;
    AddItem(app, kBangle, 1);
    // The category is stored in the high byte and the item's place within that category in the low
    // byte.
    EXPECT_EQ(get(app, saved::last_item), kAccessories * 256 + kBangle - kFirstAccessory);
}

TEST_F(PartyRules, OwnedItemListFollowsItemCounts) {
    constexpr int kBomb = 24;
    // The length of the list is a variable of its own, so only the entries below it are searched.
    const auto listed = [&](int item) {
        for (int i = 0; i < get(app, saved::owned_item_count); ++i)
            if (get(app, saved::owned_items[i]) == item) return true;
        return false;
    };
    item_add(app, kBomb, 1);  // as drops of enemies are added
    EXPECT_TRUE(listed(kBomb));
    // The count falls to 0, which must also take the bomb out of the list.
    item_add(app, kBomb, -1);  // as battles use things up
    EXPECT_FALSE(listed(kBomb));
}

TEST_F(PartyRules, TreasureIsBetterWhenTheGameIsHard) {
    set(app, saved::last_victory_difficulty, 3);
    // The second value is the level, the third the kind of slot and the fourth its value. With
    // this difficulty level 10 becomes 14 and slot value 99 becomes 100, while the kind stays 4.
    app.tbox_wep_param = app.tbox_amr_param = {1, 10, 4, 99, 0, 0};
    AddItem(app, kSword, 1);
    // The index left by AddItem is one higher than the position of the new piece, so 1 is
    // subtracted here and below.
    const int weapon = gear_piece_at(app, GearKind::weapon, app.tbox_wep_idx - 1).data_id;
    EXPECT_EQ(get_gear_param(app, GearKind::weapon, weapon, gear_field::slot_kind), 4);
    EXPECT_EQ(get_gear_param(app, GearKind::weapon, weapon, gear_field::slot_value), 100);
    AddItem(app, kMail, 1);
    const GearPiece piece = gear_piece_at(app, GearKind::armour, app.tbox_amr_idx - 1);
    EXPECT_EQ(get_gear_param(app, GearKind::armour, piece.data_id, gear_field::level), 14);
    EXPECT_EQ(get_gear_param(app, GearKind::armour, piece.data_id, gear_field::slot_value), 100);
    // Names in messages carry colour codes and the level in full-width digits.
    EXPECT_EQ(gear_name(app, GearKind::armour, app.tbox_amr_idx - 1, NameMarkup::message),
              "%C9" + std::string(GetItemName(kMail)) + "＋１４%C0");
    // The message queued last must show the same name, including the raised level.
    EXPECT_EQ(app.sys->m_SMINC_Name[app.sys->m_SMINC_Count - 1],
              gear_name(app, GearKind::armour, app.tbox_amr_idx - 1, NameMarkup::message));
}

TEST_F(PartyRules, TextsContainPartyNames) {
    app.ply_name_tbl[1] = "ポチ9";
    // A percent sign right after a number, as in 50%, isn't the start of a placeholder, and
    // neither is %P without a digit. The 9 at the end of the name mustn't have that effect on what
    // follows it.
    EXPECT_EQ(get_pname_chg(app, "%P1と%P0%P1、50%P1%P"), "ポチ9とアルベポチ9、50%P1%P");
    EXPECT_EQ(get_chr_name(app, 1), "ポチ9");
    // The table of names goes on after the six party members.
    EXPECT_EQ(get_chr_name(app, 9), "クラウゼ");
}

TEST_F(PartyRules, GirlIsCalledByNumberUntilTheStoryNamesHer) {
    constexpr int kNamingQuest = 29;
    set(app, saved::quest_states[1], quest_state::under_way);
    load_party_names(app);
    EXPECT_EQ(get_chr_name(app, kErne), "１４０１");
    // The player opened the dialog and left the name as it was.
    EXPECT_TRUE(set_chr_name(app, kErne, "１４０１"));
    EXPECT_TRUE(set_chr_name(app, kErne, "1401"));  // the same name typed on a keyboard
    set(app, saved::quest_states[kNamingQuest], quest_state::cleared);
    // Typing her number in either width didn't count as a name chosen by the player, so the real
    // name replaces it here.
    quest_clear_reset(app);
    EXPECT_EQ(get_chr_name(app, kErne), "エルネ");

    set_chr_name(app, kErne, "ハル");
    set(app, saved::quest_states[kNamingQuest], quest_state::under_way);
    quest_clear_reset(app);
    // A name that the player did choose survives the same reset.
    EXPECT_EQ(get_chr_name(app, kErne), "ハル");

    // If players call her by her real name before the story tells it, that doesn't count as a name
    // of their own.
    set_chr_name(app, kErne, "エルネ");
    // Until the quest is cleared, the real name is stored like any chosen name. Loading the names
    // after that removes it again, because it then equals the default.
    EXPECT_NE(get(app, saved::custom_party_names(kErne, 0)), 0);
    set(app, saved::quest_states[kNamingQuest], quest_state::cleared);
    load_party_names(app);
    EXPECT_EQ(get_chr_name(app, kErne), "エルネ");
    EXPECT_EQ(get(app, saved::custom_party_names(kErne, 0)), 0);
}

TEST_F(PartyRules, PricesRiseWithTheLevel) {
    constexpr int kNotForSale = 76;
    // Level 12 doubles the price of this weapon, while armour needs only level 6 for that.
    EXPECT_EQ(gear_price(kSword, 12), 2 * GetItemPrice(kSword));
    EXPECT_EQ(gear_price(kMail, 6), 2 * GetItemPrice(kMail));
    // An item that can't be sold keeps the price -1, which mustn't be scaled with the level.
    EXPECT_EQ(gear_price(kNotForSale, 50), -1);
}

TEST_F(PartyRules, AFullBagTakesOnlyWhatFits) {
    constexpr int kNoRoom = 2;
    // With the six worn pieces this makes 98 of 100, so only two of the three mails below find
    // room.
    for (int i = 0; i < 92; ++i) add_new_gear(app, GearKind::armour, kFirstArmour);
    AddItem(app, kMail, 3);
    EXPECT_EQ(get_have_gear_num(app, GearKind::armour, kMail, CountedGear::in_bag), 2);
    EXPECT_EQ(get(app, saved::item_status), kNoRoom);
}

TEST_F(PartyRules, EquippedItemsCountInEveryPartySlot) {
    ChangeJinkeiNarabiPos(app, 0, 0, 3);  // characters 0 and 3 change columns
    ASSERT_EQ(GetCharaID(app, 0), 3);
    AddItem(app, kBangle, 2);
    item_soubi_sub(app, equip_slot::accessory2, kBangle, 3);
    // The 0 is a party slot here, and character 3 now stands in it. The calls that equip and
    // compare accessories take the character instead.
    EXPECT_EQ(chr_soubi_chk(app, 0, kBangle), 1);
    // One bangle is worn and one is left in the bag, and only this function adds them together.
    EXPECT_EQ(get_have_item_num(app, kBangle), 2);
    EXPECT_EQ(item_get(app, kBangle), 1);
    // Character 3 already wears a bangle, so a second is refused although the bag still holds one.
    EXPECT_FALSE(CanAceSoubiTwo(app, 3, kBangle));

    // An absent member still wears the item, so it takes up room.
    set(app, saved::party_slots[0], -1);
    // The free room already allows for the worn bangle, so adding exactly that many must succeed
    // in full.
    const int room = ItemGetEmpty(app, kBangle), held = item_get(app, kBangle);
    AddItem(app, kBangle, room);
    EXPECT_EQ(item_get(app, kBangle), held + room);
}

TEST_F(PartyRules, GiftIsEquippedEvenWithAFullBag) {
    while (add_new_gear(app, GearKind::weapon, kFirstWeapon) >= 0) continue;
    // The data id is noted because the old weapon gets another position when it is replaced.
    const int old = gear_piece_at(app, GearKind::weapon, kFirstEquippedPosition).data_id;
    EXPECT_TRUE(equip_new_item(app, equip_slot::weapon, kSword, 0));
    EXPECT_EQ(GetCharaWeaponItemID(app, 0), kSword);
    EXPECT_GE(find_gear_in_bag(app, GearKind::weapon, old), 0);

    while (create_gear_data(app, GearKind::weapon) > 0) continue;  // no data id is left
    // Without a free data id no piece can be made. The call must fail before it touches the weapon
    // that is worn.
    EXPECT_FALSE(equip_new_item(app, equip_slot::weapon, kSword + 1, 0));
    EXPECT_EQ(GetCharaWeaponItemID(app, 0), kSword);
}

TEST_F(PartyRules, SingleMemberMovesToTheFirstSlot) {
    // Character 5 stands alone in slot 2, with empty slots before and after.
    for (int i = 0; i < 6; ++i) set(app, saved::party_slots[i], i == 2 ? 5 : -1);
    tairetu_tandoku_chk(app);
    EXPECT_EQ(GetCharaID(app, 0), 5);
    EXPECT_EQ(GetCharaID(app, 2), -1);
}

TEST_F(PartyRules, TheLineUpFollowsThePartySlots) {
    for (int i = 0; i < 6; ++i) set(app, saved::party_slots[i], -1);
    set(app, saved::party_slots[0], 2);
    set(app, saved::party_slots[2], 4);
    hen_player_reset(app);
    // The line-up closes the gap at slot 1: characters 2 and 4 follow each other, and -1 marks the
    // end. The first of them becomes the leader.
    EXPECT_EQ(get(app, saved::line_up[1]), 4);
    EXPECT_EQ(get(app, saved::line_up[2]), -1);
    EXPECT_EQ(get(app, saved::leader), 2);

    set(app, saved::story_field_characters[3], 17);
    // Figure 17 was just assigned to character 3, who therefore comes first, with the others in
    // ascending order. 0 puts the leader first, 99 gives the plain order, and 55 belongs to
    // nobody, so all entries become 99.
    const struct {
        int top;
        std::array<int, 6> order;
    } cases[] = {{0, {2, 0, 1, 3, 4, 5}},
                 {17, {3, 0, 1, 2, 4, 5}},
                 {99, {0, 1, 2, 3, 4, 5}},
                 {55, {99, 99, 99, 99, 99, 99}}};
    for (const auto& [top, order] : cases) {
        set_party_work(app, top);
        for (int i = 0; i < 6; ++i)
            EXPECT_EQ(get(app, saved::script_party_order[i]), order[i]) << top;
    }
}

TEST_F(PartyRules, FormationsAreArrangedAndLearned) {
    // With false only the formations already known are listed, with true all 21.
    EXPECT_EQ(GetHaveJinkeiList(app, false), (std::vector{0, 1, 2, 3}));
    EXPECT_EQ(GetHaveJinkeiList(app, true).size(), 21u);
    set(app, saved::formation_battles[0], 7);
    EXPECT_THAT(GetJinkeiDesc(app, 11), testing::Contains(testing::HasSubstr("13")));

    // Character 0 stands alone in the first row, in cell 0, and the others are in the second row.
    // Moving 0 to cell 6 would thus leave the first row empty, but moving to cell 1 wouldn't.
    for (int c = 0; c < kCharacters; ++c) SetJinkeiChrPos(app, 0, c, c == 0 ? 0 : 6 + c);
    EXPECT_TRUE(IsJinkeiFowardChrNone(app, 0, 0, 6));
    EXPECT_FALSE(IsJinkeiFowardChrNone(app, 0, 0, 1));
    // Moves character 0 to column 1. Each column has room for one character, so character 1 takes
    // the cell that becomes free.
    ChangeJinkeiNarabiPos(app, 0, 1, 0);
    EXPECT_EQ(GetJinkeiPosChr(app, 0, 1), 0);
    // Character 1 comes from cell 7 and takes over cell 0 itself, so the row changes along with
    // the column.
    EXPECT_EQ(GetJinkeiPosChr(app, 0, 0), 1);
    EXPECT_EQ(GetCharaID(app, 1), 0);
}

TEST_F(PartyRules, BattleFlagsDontChangeSkillCostsInTheMenu) {
    constexpr int kHeal = 68, kSong = 135;
    set(app, saved::formation, static_cast<int>(Formation::energy_ecology));
    // The costs are read before the flags are set. No battle is running, so flags left over from
    // one must not change them.
    const int heals = skill_cost(app, 1, kHeal), sings = skill_cost(app, 1, kSong);
    app.btl_chr_flg3[1] = battler_flag3::formation_bonus_up;
    app.btl_chr_flg2[1] = battler_flag2::critical_up;
    EXPECT_EQ(skill_cost(app, 1, kHeal), heals);
    EXPECT_EQ(skill_cost(app, 1, kSong), sings);
}

TEST_F(PartyRules, StoryChecksFollowProgress) {
    EXPECT_EQ(StoryShopRankGet(app), 1);
    EXPECT_FALSE(StoryHensuChk(app, 24));
    set(app, saved::prisoner_rescue_progress, 10);
    // A progress of 10 is enough for check 24 but not for check 30.
    EXPECT_TRUE(StoryHensuChk(app, 24));
    EXPECT_FALSE(StoryHensuChk(app, 30));
    for (int i = 0; i < saved::story_progress.count; ++i) set(app, saved::story_progress[i], 150);
    EXPECT_EQ(StoryShopRankGet(app), 4096);
}

TEST_F(PartyRules, MissionsCountOnceAndOpenTheNextTab) {
    PanelMissionCounterAdd(app, mission::energy_skills, 20);
    PanelMissionCounterAdd(app, mission::energy_skills, 1);
    // The counter stops at 15 although 21 were added.
    EXPECT_EQ(get(app, saved::mission_progress[mission::energy_skills]), 15);
    // Mission 9 advances once when the other is completed, and the later addition mustn't count
    // again.
    EXPECT_EQ(get(app, saved::mission_progress[9]), 1);
    for (int i = 0; i < 9; ++i) PanelMissionCounterAdd(app, i, 99);
    EXPECT_EQ(GetMissionTabMax(app), 2);
}

TEST_F(PartyRules, ItemQuestEventStartsAfterABattleWithDrops) {
    set(app, saved::quest_states[70], quest_state::under_way);
    for (const int requested : {329, 330}) AddItem(app, requested, 99);
    // The requested items are there, but the last argument says that the battle had no drops, so
    // no event is prepared.
    sub_quest_event_chk(app, true, false);
    EXPECT_FALSE(sub_quest_event_set(app));
    sub_quest_event_chk(app, true, true);
    EXPECT_TRUE(sub_quest_event_set(app));
    // The first call uses up the waiting event, so it can't start twice.
    EXPECT_FALSE(sub_quest_event_set(app));
}
