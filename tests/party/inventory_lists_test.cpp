/*
 * Checks the lists that menus show: equipment to wear, customise or use as material, harvested
 * items, and the texts beside them. FullBag fills the party's gear up to 150 pieces of each kind
 * and compares every gear list with the bag itself, while the smaller tests add just the pieces
 * they need to the plain fixture.
 */
#include "party/inventory_lists.h"
#include "common/text.h"
#include "data/tables/shops.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <set>

#include "data/tables/items.h"
#include "menu/cockpit.h"
#include "party/descriptions.h"
#include "party/equip.h"
#include "party/equipped_gear.h"
#include "party/gear.h"
#include "party/gear_slots.h"
#include "party/items.h"
#include "party/roster.h"
#include "state/save_layout.h"
#include "support/test_game.h"

using namespace seirinki;

struct InventoryLists : testing::Test {
    TestGame game;
    GameLib& app = game.start_game(kCharacters).app;
};

/// The whole party, with 150 weapons and 150 armours of all kinds, worn ones included.
struct FullBag : InventoryLists {
    FullBag() {
        constexpr int kWeaponBoost = 275, kArmourBoost = 276;  // level 5 gives 50 more places
        // Has to come before the loop below, which ends only when the party has kBagSlots pieces;
        // without the extra places it could not get there.
        for (const int boost : {kWeaponBoost, kArmourBoost}) set(app, saved::sys_byte(boost), 5);
        for (const GearKind gear : {GearKind::weapon, GearKind::armour}) {
            // Worn pieces count towards the limit, so 144 go into the bag. The steps of 7 and 13
            // mix items and levels, and each third piece has a filled slot: i = 3 gives level 39
            // with kind 4, i = 8 gives level 4 with none.
            for (int i = 0; get_have_gear_num(app, gear) < kBagSlots; ++i) {
                const int items = gear == GearKind::weapon ? kFirstArmour - kFirstWeapon
                                                           : kFirstAccessory - kFirstArmour;
                add_new_gear(app, gear, first_item_of(gear) + i * 7 % items,
                             std::array{i * 13 % 100, i % 3 ? 0 : 4, 9});
            }
        }
    }

    /// Sort key of the lists: the item, then the number of filled slots, then the level.
    std::array<int, 3> sort_key(GearKind gear, const GearPiece& piece) const {
        // Weapons are ranked by their place in this table, armour by item number. A weapon that is
        // not in the table would get the end index and sort last.
        const auto& order = GDAT::wep_narabi_tbl;
        const auto found = std::ranges::find(order, piece.item);
        return {gear == GearKind::weapon ? static_cast<int>(found - order.begin()) : piece.item,
                filled_slot_count(app, gear, piece.data_id),
                get_gear_param(app, gear, piece.data_id, gear_field::level)};
    }

    /// Checks that the rows are `equipped_count` pieces, and then each fitting piece of the bag,
    /// once and in order.
    void expect_rows(const HaveItems& rows, GearKind gear, std::size_t equipped_count,
                     auto fits) const {
        std::set<int> expected, listed;
        for (int i = 0; i < kBagSlots; ++i)
            if (const GearPiece piece = gear_piece_at(app, gear, i);
                piece.item >= 0 && fits(piece.item))
                expected.insert(i);
        EXPECT_EQ(rows.size(), equipped_count + expected.size());
        // Starts at zero, so the first bag row always passes. Equal keys may follow each other. A
        // repeated position fails at the insert, and a missing one at the final comparison of the
        // sets.
        std::array<int, 3> before{};
        for (std::size_t i = 0; i < rows.size(); ++i) {
            const int position = rows[i].SoubiIndex;
            EXPECT_EQ(position >= kFirstEquippedPosition, i < equipped_count);
            if (i < equipped_count) continue;
            EXPECT_TRUE(listed.insert(position).second) << position;
            const auto now = sort_key(gear, gear_piece_at(app, gear, position));
            EXPECT_LE(before, now) << position;
            before = now;
        }
        EXPECT_EQ(listed, expected);
    }
};

// Lists for the whole party begin with all six worn pieces, lists for one character with that
// character's own. The Kyouka lists have no worn pieces at all.
TEST_F(FullBag, EveryListHasEachPieceOnceAndInOrder) {
    const auto all = [](int) { return true; };
    EXPECT_EQ(GetItemWepList(app).size(), 150u);
    expect_rows(GetItemWepList(app), GearKind::weapon, 6, all);
    expect_rows(GetItemAmrList(app), GearKind::armour, 6, all);
    expect_rows(GetCustomArmList(app), GearKind::armour, 6, all);
    expect_rows(GetKyoukaArmList(app), GearKind::armour, 0, all);
    for (int c = 0; c < kCharacters; ++c) {
        const auto wearable = [&](int item) { return CanSoubiChara(c, item); };
        expect_rows(GetEquipWeaList(app, c), GearKind::weapon, 1, wearable);
        expect_rows(GetEquipArmList(app, c), GearKind::armour, 1, wearable);
        expect_rows(GetCustomWepList(app, c), GearKind::weapon, 1, wearable);
        expect_rows(GetKyoukaWepList(app, c), GearKind::weapon, 0, wearable);
    }
}

TEST_F(InventoryLists, EquippedGearComesFirstAndVestsExcludeEachOther) {
    constexpr int kVest = 254, kOtherVest = 255;
    add_new_gear(app, GearKind::armour, kOtherVest);
    const int vest = add_new_gear(app, GearKind::armour, kVest);
    EXPECT_EQ(GetEquipArmList(app, 1).front().ItemIndex, kEquippedItemIndex);
    // The worn armour and the two vests.
    EXPECT_EQ(GetEquipArmList(app, 1).size(), 3u);
    item_soubi_sub(app, equip_slot::armour,
                   packed_gear(kVest, gear_piece_at(app, GearKind::armour, vest).data_id), 0);
    // Once character 0 wears one vest, the other is no longer offered to character 1.
    for (const HaveItem& row : GetEquipArmList(app, 1)) EXPECT_NE(row.ItemId, kOtherVest);
    // Position 0 holds the other vest, which was added first. Even level 99 must not make the
    // automatic choice take it.
    set_gear_param(app, GearKind::armour, gear_piece_at(app, GearKind::armour, 0).data_id,
                   gear_field::level, 99);
    saikyou_soubi_set(app, std::array{1});
    EXPECT_NE(GetCharaArmorItemID(app, 1), kOtherVest);
}

TEST_F(InventoryLists, FavouriteGearIsNotListedAsMaterial) {
    const int position = add_new_gear(app, GearKind::armour, kFirstArmour);
    EXPECT_EQ(GetKyoukaArmList(app).size(), 1u);
    set_gear_param(app, GearKind::armour, gear_piece_at(app, GearKind::armour, position).data_id,
                   gear_field::favourite_mark, gear_field::marked_by_player);
    EXPECT_TRUE(GetKyoukaArmList(app).empty());
}

// The two entries of item 5 become one row with 2 + 3 = 5. The weapon and the entry with count 0
// were not received, so a single row remains.
TEST_F(InventoryLists, EqualHarvestedItemsAreCombined) {
    app.get_item_cnt = 4;
    app.getItem = {5, 70, 5, 6};
    app.getItemCount = {2, 1, 3, 0};  // there was no room for the last item …
    app.getWepSetIdx[1] = -1;         // … nor for this weapon
    EXPECT_EQ(GetHatakeItemList(app, true, received_category::all).size(), 1u);
    EXPECT_EQ(GetHatakeItemList(app, true, received_category::supplies)[0].Amount, 5);
}

// Prices and item counts use full-width digits, skill counts plain ones. Key items have no price,
// and item 59 shows no count, so their texts are empty.
TEST_F(InventoryLists, TextsMatchTheirValues) {
    EXPECT_EQ(GetItemPriceText(0), "価格：" + full_width(GDAT::item_price_tbl[0]) + "ＧＯＬＤ");
    EXPECT_EQ(GetItemPriceText(kFirstKeyItem), "");
    EXPECT_EQ(GetItemUseCountText(app, 59), "");
    EXPECT_EQ(GetItemUseCountText(app, 0), "使用回数：０回");
    EXPECT_EQ(GetSPSkillLevelTextChr(133, 1), "習得SP1スキルレベル：６");
    EXPECT_EQ(GetSkillUseCountText(app, 0, 0, false), "0回");
}

// The groups have 2, 3 and 4 options. Number 5, counted from 0, passes the first 2 + 3 and lands
// on group 2 at place 0. The 9 equals the distance from 101 to that group's 110.
TEST_F(InventoryLists, OptionIsFoundByItsRunningNumber) {
    selOpt_selOptNum_set(app, 5, 101, std::array{2, 3, 4}, std::array{101, 105, 110});
    EXPECT_EQ(app.selOptIdx, 2);
    EXPECT_EQ(app.selOptNum, 0);
    EXPECT_EQ(app.selOpt, 9);
}
