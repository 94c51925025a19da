#include "party/outfits.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <array>

#include "party/equip.h"
#include "party/equipped_gear.h"
#include "party/gear.h"
#include "party/items.h"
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
    GameLib& app = game.begin(6).app;

    /// Gives a character a new piece, which is put on at once, and returns its record.
    int wear(int item, int level, int who = kHero) {
        const GearKind gear = gear_kind(item);
        const GearPiece piece =
            gear_piece_at(app, gear, add_new_gear(app, gear, item, std::array{level}));
        EXPECT_TRUE(item_soubi_sub(app, static_cast<int>(gear),
                                   packed_gear(piece.item, piece.record), who));
        return piece.record;
    }
    int worn(GearKind gear, int who = kHero) {
        return gear_piece_at(app, gear, kFirstEquippedPosition + who).record;
    }
    bool is_marked(GearKind gear, int record) {
        return get_gear_param(app, gear, record, gear_field::lock) != 0;
    }
    void expect_next(int number) {
        EXPECT_THAT(equip_next_outfit(app, kHero), IsEmpty());
        EXPECT_EQ(current_outfit(app, kHero), number);
    }
};

TEST_F(Outfits, EachComesBackAsItWasLeft) {
    AddItem(app, kRing, 1);
    AddItem(app, kOrnament, 1);
    const int first = wear(kFirstWeapon, 10), armour = worn(GearKind::armour);
    expect_next(1);
    EXPECT_EQ(worn(GearKind::weapon), first)
        << "a new outfit should begin as a copy of the previous outfit";
    const int second = wear(kFirstWeapon, 20);
    ASSERT_TRUE(item_soubi_sub(app, 2, kRing, kHero));
    EXPECT_TRUE(is_marked(GearKind::weapon, first));
    expect_next(2);
    expect_next(0);
    EXPECT_EQ(worn(GearKind::weapon), first);
    EXPECT_EQ(GetCharaAce(app, kHero), -1);
    EXPECT_EQ(reserved_for_outfits(app, kRing), 1)
        << "the ring should be reserved for the other outfit";
    EXPECT_FALSE(is_marked(GearKind::weapon, first));
    EXPECT_TRUE(is_marked(GearKind::weapon, second));

    expect_next(1);
    EXPECT_EQ(worn(GearKind::weapon), second);
    EXPECT_EQ(GetCharaAce(app, kHero), kRing);
    EXPECT_EQ(reserved_for_outfits(app, kRing), 0);
    const int better = wear(kFirstWeapon, 30);
    EXPECT_FALSE(is_marked(GearKind::weapon, second))
        << "a weapon that no outfit needs shouldn't be marked as in use";
    expect_next(2);
    EXPECT_EQ(worn(GearKind::weapon), better)
        << "an outfit that was never changed should still copy the previous outfit";
    EXPECT_EQ(worn(GearKind::armour), armour);
}

TEST_F(Outfits, WhatCannotBeHadStaysAsItWas) {
    AddItem(app, kOrnament, 1);
    const int sword = wear(kFirstWeapon, 10);
    wear(kVest, 0);
    ASSERT_TRUE(item_soubi_sub(app, 3, kOrnament, kHero));
    expect_next(1);
    const int other = wear(kFirstWeapon, 20);
    const int plain = wear(kFirstArmour, 0);
    ASSERT_TRUE(item_soubi_sub(app, 3, kUnequip, kHero));
    expect_next(2);

    // Three pieces of the old outfit aren't available:
    // - The sword was sold, and a new sword of the same kind uses its record.
    // - The ornament is worn by a friend.
    // - The vest prevents random battles. It can't be worn while a friend wears the vest that
    //   causes them.
    discard_gear(app, GearKind::weapon, std::array{find_gear_in_bag(app, GearKind::weapon, sword)});
    ASSERT_EQ(
        gear_piece_at(app, GearKind::weapon, add_new_gear(app, GearKind::weapon, kFirstWeapon))
            .record,
        sword);
    ASSERT_TRUE(item_soubi_sub(app, 3, kOrnament, kFriend));
    wear(kOtherVest, 0, kFriend);
    EXPECT_THAT(equip_next_outfit(app, kHero), ElementsAre(kFirstWeapon, kVest, kOrnament));
    EXPECT_EQ(worn(GearKind::weapon), other);
    EXPECT_EQ(worn(GearKind::armour), plain);
    EXPECT_EQ(GetCharaAce2(app, kHero), -1);
    EXPECT_EQ(GetCharaAce2(app, kFriend), kOrnament);
}

TEST_F(Outfits, WhatComesOffFindsAPlaceInTheFullestBag) {
    for (int who = 0; who < 6; ++who) ASSERT_TRUE(item_soubi_sub(app, 1, kUnequip, who));
    expect_next(1);
    const int armour = wear(kFirstArmour, 0);
    while (add_new_gear(app, GearKind::armour, kFirstArmour, {}, WhenFull::exceed_limit) >= 0)
        continue;
    expect_next(2);
    expect_next(0);
    EXPECT_EQ(worn(GearKind::armour), 0);
    EXPECT_EQ(find_gear_in_bag(app, GearKind::armour, armour), kBagSlots - 1);
}

}  // namespace
}  // namespace seirinki
