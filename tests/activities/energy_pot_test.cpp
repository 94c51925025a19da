/*
 * Puts random and chosen items into the energy pot and checks that value is only converted, never
 * created or lost. The pot works on a list in `app.sys->wk`: `SetEnaziTuboItemList` builds it,
 * `SetItemSellNum` or the checkboxes select amounts in it, and `ItemComposterProc` turns the
 * selection into energy elements. The fixtures read the same list, so it has to be built before
 * rows are looked up.
 */
#include "activities/energy_pot.h"

#include <gtest/gtest.h>

#include "data/tables/activities.h"
#include "party/gear.h"
#include "party/gold_and_statistics.h"
#include "party/items.h"
#include "state/game_system.h"
#include "state/save_layout.h"
#include "support/test_game.h"
#include "ui/data/item_lists.h"

namespace seirinki {
namespace {

struct EnergyPot : testing::Test {
    TestGame game;
    GameLib& app = game.start_game(3).app;

    int rows() const { return game.app.sys->wk.get_item_list_cnt; }
    int item(int row) const { return game.app.sys->wk.get_item_list[row]; }
    // Returns -1 if the item isn't in the list.
    int row_of(int wanted) const {
        for (int row = 0; row < rows(); ++row)
            if (item(row) == wanted) return row;
        return -1;
    }
    /// Returns the value of the pot, of the party's energy elements and of all items that the party
    /// could put into the pot, in points.
    int total_points() {
        SetEnaziTuboItemList(app);
        // Elements are converted back into points, so filling the pot moves value from one part of
        // the sum to another and the total stays the same.
        int points = GetEnaziTuboPoint(app) + get(app, saved::energy_elements) * kPointsPerElement;
        for (int row = 0; row < rows(); ++row) {
            points += app.sys->wk.get_item_list_price[row] * app.sys->wk.get_item_list_num[row];
        }
        return points;
    }
};

TEST_F(EnergyPot, NothingIsDoubledOrLost) {
    unsigned seed = 5;
    const auto random_below = [&](int end) {
        // The unsigned numbers wrap around as intended. The lowest bits of such a generator repeat
        // quickly, so they are shifted out.
        seed = seed * 1664525u + 1013904223u;
        return static_cast<int>((seed >> 8) % static_cast<unsigned>(end));
    };
    for (int turn = 0; turn < 500; ++turn) {
        AddItem(app, random_below(kFirstWeapon), 1 + random_below(9));
        AddItem(app, kFirstAccessory + random_below(20), 1);
        add_new_gear(app, GearKind::weapon, kFirstWeapon + random_below(10));
        const int locked =
            add_new_gear(app, GearKind::armour, first_item_of(GearKind::armour) + random_below(10));
        if (locked >= 0 && random_below(9) == 0) {
            set_gear_param(app, GearKind::armour,
                           gear_piece_at(app, GearKind::armour, locked).data_id,
                           gear_field::favourite_mark, gear_field::marked_by_player);
        }
        // Counted after all new items and marks, so only the pot can change the total from here
        // on. This also rebuilds the list that is used below.
        const int before = total_points(), equipped = equipped_position(app, GearKind::weapon, 0);
        for (int i = 0; i < 5 && rows() > 0; ++i)
            SetItemSellNum(app, random_below(rows()), random_below(120));
        const bool ready = pot_state(app) == PotState::ready;
        // Called even if the pot isn't ready, since a refusal must keep the total too.
        const int elements = get(app, saved::energy_elements), produced = ItemComposterProc(app);
        ASSERT_EQ(get(app, saved::energy_elements), elements + produced);
        ASSERT_EQ(total_points(), before) << turn << (ready ? " filled" : " refused");
        // Whole elements are paid out at once; only a remainder may stay in the pot.
        ASSERT_LT(GetEnaziTuboPoint(app), kPointsPerElement);
        ASSERT_LE(get(app, saved::energy_elements), kMaxEnergyElements);
        ASSERT_EQ(equipped_position(app, GearKind::weapon, 0), equipped);
    }
}

/// A party with a few supplies, and the checkboxes that select them.
struct PotCheckboxes : EnergyPot {
    static constexpr int kPotion = 0, kMany = 3;
    // The order matters: the values are passed to the game as the numbers of its checkboxes.
    enum Checkbox { all_supplies, all_but_one, all_but_ten, weapons, armour };

    PotCheckboxes() {
        item_set(app, kPotion, 5);
        item_set(app, kMany, 12);
        SetEnaziTuboItemList(app);
    }
    // Ticking alone selects nothing; the second call applies the checkboxes to the list.
    void tick(Checkbox box, bool is_ticked = true) {
        SetKeepCheckBox(app, box, is_ticked);
        SetComposterAllSelect(app);
    }
    int selected_count(int item) const { return GetItemSellNum(app, row_of(item)); }
};

TEST_F(PotCheckboxes, ReserveItemsAndExcludeEachOther) {
    const struct {
        Checkbox box;
        int potions, many;
    } kCases[] = {{all_supplies, 5, 12}, {all_but_one, 4, 11}, {all_but_ten, 0, 2}};
    for (const auto& [box, potions, many] : kCases) {
        tick(box);
        EXPECT_EQ(selected_count(kPotion), potions);
        EXPECT_EQ(selected_count(kMany), many);
    }
    // No box was unticked in the loop, so ticking a later one must have cleared this one.
    EXPECT_FALSE(GetKeepCheckBox(app, all_supplies));
    tick(all_but_ten, false);
    EXPECT_EQ(pot_state(app), PotState::nothing_selected);
}

TEST_F(PotCheckboxes, KeepWhatThePlayerHasChosen) {
    SetItemSellNum(app, row_of(kMany), 7);
    tick(armour);
    EXPECT_EQ(selected_count(kMany), 7)
        << "ticking another checkbox shouldn't change an amount that the player has chosen";

    tick(all_supplies);
    SetItemSellNum(app, row_of(kMany), 0);
    tick(weapons);
    EXPECT_EQ(selected_count(kMany), 0)
        << "ticking another checkbox shouldn't select an item that the player has deselected";
    SetComposterAllSelect(app);
    EXPECT_EQ(selected_count(kMany), 12)
        << "if no checkbox has changed, the whole stock should be selected again";
}

TEST_F(EnergyPot, ItemsAreRefusedWhenEnergyElementsAreFull) {
    constexpr int kDear = 23;  // 600 points
    item_set(app, kDear, 1);
    set(app, saved::energy_elements, kMaxEnergyElements - 1);
    SetEnaziTuboItemList(app);
    SetItemSellNum(app, row_of(kDear), 1);
    EXPECT_EQ(pot_state(app), PotState::too_many_elements);
    EXPECT_EQ(ItemComposterProc(app), 0);
    EXPECT_EQ(item_get(app, kDear), 1);
}

}  // namespace
}  // namespace seirinki
