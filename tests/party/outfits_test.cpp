/*
 * Checks that a character can switch between three sets of equipment, and that gear needed by a
 * set which isn't worn is kept for it. Switching goes round from the last outfit to the first, and
 * what a character puts on belongs to the current outfit. The tests build outfits through the
 * helpers of the fixture, switch on, and then look at worn pieces, marks and reserved items.
 * Pieces are tracked by data id, because their positions change when they are put on or taken off.
 */
#include "party/outfits.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <array>

#include "party/equip.h"
#include "party/equipped_gear.h"
#include "party/gear.h"
#include "party/items.h"
#include "party/roster.h"
#include "state/game_lib.h"
#include "support/test_game.h"

namespace seirinki {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

constexpr int kHero = 0, kFriend = 1;
constexpr int kVest = 254, kOtherVest = 255, kRing = 290, kOrnament = 300;

struct Outfits : testing::Test {
    TestGame game;
    GameLib& app = game.start_game(kCharacters).app;

    /// Gives a character a new piece, which is put on at once, and returns its data id.
    int equip(int item, int level, int character = kHero) {
        const GearKind gear = gear_kind(item);
        const GearPiece piece =
            gear_piece_at(app, gear, add_new_gear(app, gear, item, std::array{level}));
        EXPECT_TRUE(item_soubi_sub(app, static_cast<int>(gear),
                                   packed_gear(piece.item, piece.data_id), character));
        return piece.data_id;
    }
    // Worn pieces have fixed positions, one per character, counted from the first equipped
    // position.
    int equipped_id(GearKind gear, int character = kHero) {
        return gear_piece_at(app, gear, kFirstEquippedPosition + character).data_id;
    }
    bool is_marked(GearKind gear, int record) {
        return get_gear_param(app, gear, record, gear_field::favourite_mark) != 0;
    }
    // The returned list holds items that couldn't be put on, so this helper suits only changes in
    // which all gear is available.
    void expect_next(int number) {
        EXPECT_THAT(equip_next_outfit(app, kHero), IsEmpty());
        EXPECT_EQ(current_outfit_index(app, kHero), number);
    }
};

TEST_F(Outfits, AreRestoredWhenSelectedAgain) {
    AddItem(app, kRing, 1);
    AddItem(app, kOrnament, 1);
    const int first = equip(kFirstWeapon, 10), armour = equipped_id(GearKind::armour);
    expect_next(1);
    EXPECT_EQ(equipped_id(GearKind::weapon), first)
        << "a new outfit should begin as a copy of the previous outfit";
    const int second = equip(kFirstWeapon, 20);
    ASSERT_TRUE(item_soubi_sub(app, equip_slot::accessory1, kRing, kHero));
    // Outfit 0 still needs the first weapon, although it now lies in the bag.
    EXPECT_TRUE(is_marked(GearKind::weapon, first));
    expect_next(2);
    expect_next(0);
    EXPECT_EQ(equipped_id(GearKind::weapon), first);
    EXPECT_EQ(GetCharaAce(app, kHero), -1);
    EXPECT_EQ(reserved_count_for_outfits(app, kRing), 1)
        << "the ring should be reserved for the other outfit";
    EXPECT_FALSE(is_marked(GearKind::weapon, first));
    EXPECT_TRUE(is_marked(GearKind::weapon, second));

    expect_next(1);
    EXPECT_EQ(equipped_id(GearKind::weapon), second);
    EXPECT_EQ(GetCharaAce(app, kHero), kRing);
    // The ring is worn again, so no copy in the bag has to be held back for outfit 1.
    EXPECT_EQ(reserved_count_for_outfits(app, kRing), 0);
    const int better = equip(kFirstWeapon, 30);
    EXPECT_FALSE(is_marked(GearKind::weapon, second))
        << "a weapon that no outfit needs shouldn't be marked as in use";
    expect_next(2);
    EXPECT_EQ(equipped_id(GearKind::weapon), better)
        << "an outfit that was never changed should still copy the previous outfit";
    EXPECT_EQ(equipped_id(GearKind::armour), armour);
}

TEST_F(Outfits, UnavailableGearIsNotChanged) {
    AddItem(app, kOrnament, 1);
    const int sword = equip(kFirstWeapon, 10);
    equip(kVest, 0);
    ASSERT_TRUE(item_soubi_sub(app, equip_slot::accessory2, kOrnament, kHero));
    expect_next(1);
    const int other = equip(kFirstWeapon, 20);
    const int plain = equip(kFirstArmour, 0);
    ASSERT_TRUE(item_soubi_sub(app, equip_slot::accessory2, kUnequip, kHero));
    // Outfit 2 starts as a copy of outfit 1, and the next switch goes back to outfit 0, which has
    // the sword, the vest and the ornament.
    expect_next(2);

    // Three pieces of the old outfit aren't available:
    // - The sword was sold, and a new sword of the same kind uses its data id.
    // - The ornament is worn by a friend.
    // - The vest prevents random battles. It can't be worn while a friend wears the vest that
    //   causes them.
    discard_gear(app, GearKind::weapon, std::array{find_gear_in_bag(app, GearKind::weapon, sword)});
    // Makes sure the data id really is reused. Otherwise the test would cover only a missing
    // piece, not a different one under the same id.
    ASSERT_EQ(
        gear_piece_at(app, GearKind::weapon, add_new_gear(app, GearKind::weapon, kFirstWeapon))
            .data_id,
        sword);
    ASSERT_TRUE(item_soubi_sub(app, equip_slot::accessory2, kOrnament, kFriend));
    equip(kOtherVest, 0, kFriend);
    EXPECT_THAT(equip_next_outfit(app, kHero), ElementsAre(kFirstWeapon, kVest, kOrnament));
    // Each slot whose piece is unavailable keeps what was worn before the switch.
    EXPECT_EQ(equipped_id(GearKind::weapon), other);
    EXPECT_EQ(equipped_id(GearKind::armour), plain);
    EXPECT_EQ(GetCharaAce2(app, kHero), -1);
    EXPECT_EQ(GetCharaAce2(app, kFriend), kOrnament);
}

TEST_F(Outfits, UnequippedGearFitsIntoAFullBag) {
    // Outfit 0 is now without armour, so going back to it takes off a piece and puts none on in
    // exchange.
    for (int who = 0; who < kCharacters; ++who)
        ASSERT_TRUE(item_soubi_sub(app, equip_slot::armour, kUnequip, who));
    expect_next(1);
    const int armour = equip(kFirstArmour, 0);
    while (add_new_gear(app, GearKind::armour, kFirstArmour, {}, WhenFull::exceed_limit) >= 0)
        continue;
    expect_next(2);
    expect_next(0);
    // Data id 0 means that nothing is worn.
    EXPECT_EQ(equipped_id(GearKind::armour), 0);
    EXPECT_EQ(find_gear_in_bag(app, GearKind::armour, armour), kBagSlots - 1);
}

}  // namespace
}  // namespace seirinki
