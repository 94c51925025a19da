#include "features/pot.h"

#include <algorithm>
#include <array>
#include <vector>

#include "common/deeds.h"
#include "data/tables/pastimes.h"
#include "party/counters.h"
#include "party/gear.h"
#include "party/items.h"
#include "party/lists.h"
#include "party/outfits.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

/// The pot has four kinds of items: 0 = ordinary items, 3 = weapons, 4 = armour, 5 = accessories.
/// `kind_of_box` returns the kind that a checkbox selects, `kind_of_item` the kind of an item.
int kind_of_box(int box) { return box < 3 ? 0 : box < 5 ? box : 5; }
int kind_of_item(int item) {
    return item < kFirstWeapon ? 0 : IsWeapon(item) ? 3 : IsArmor(item) ? 4 : 5;
}

std::vector<int>& choices(GameLib& app) { return app.sys->wk.get_item_list_shop_hensu_idx; }

int rows(const GameLib& app) { return app.sys->wk.get_item_list_cnt; }

/// The saved state of a checkbox: whether it is ticked, and whether its items are currently
/// selected.
enum BoxBit : int { kTicked = 1, kApplied = 2 };

void set_bit(GameLib& app, int box, BoxBit bit, bool on) {
    const Place kept = place::pot_boxes[box];
    set(app, kept, on ? get(app, kept) | bit : get(app, kept) & ~bit);
}

/// Adds the items from `first` to `end` that the party has, that aren't needed for an outfit, and
/// that are worth something.
template <class Worth>
void add_items(const GameLib& app, HaveItems& entries, int first, int end, Worth worth) {
    for (int item = first; item < end; ++item) {
        const int count = get_have_item_num(app, item, true) - kept_for_outfits(app, item);
        const int price = worth(item);
        if (count > 0 && price > 0)
            entries.push_back({.ItemId = item, .Amount = count, .Price = price});
    }
}

/// Adds the weapons or armour in the bag that aren't locked and that are worth something.
template <class Worth>
void add_bag(const GameLib& app, HaveItems& entries, Gear gear, Worth worth) {
    for (const int position : sorted_bag(app, gear)) {
        const Piece piece = piece_at(app, gear, position);
        const int price = worth(piece.item);
        if (price <= 0 || get_gear_param(app, gear, piece.record, gear_part::lock) != 0) continue;
        const int level = gear_level(app, gear, position);
        entries.push_back(
            {.ItemId = piece.item, .Price = price, .Level = level, .SoubiIndex = position});
    }
}

}  // namespace

void SetEnaziTuboItemList(GameLib& app) {
    const auto points = [](int item) { return GDAT::item_enazi_tubo_point_tbl[item]; };
    HaveItems entries;
    add_items(app, entries, 0, kFirstWeapon, points);
    for (const Gear gear : {Gear::weapon, Gear::armour}) add_bag(app, entries, gear, points);
    for (HaveItem& piece : entries) piece.Price += piece.Level;
    add_items(app, entries, kFirstAccessory, kFirstKeyItem, points);
    for (HaveItem& entry : entries) entry.ShopHensu = 0;  // no items are selected yet
    for (int box = 0; box < kPotBoxes; ++box) set_bit(app, box, kApplied, false);
    lay_out(app, entries);
}

int GetEnaziTuboPoint(const GameLib& app) { return get(app, place::pot_points); }

int GetItemSellNum(const GameLib& app, int row) {
    return app.sys->wk.get_item_list_shop_hensu_idx[row];
}

void SetItemSellNum(GameLib& app, int row, int count) {
    choices(app)[row] = std::clamp(count, 0, app.sys->wk.get_item_list_num[row]);
}

int GetTotalCompoint(const GameLib& app) {
    int points = GetEnaziTuboPoint(app);
    for (int row = 0; row < rows(app); ++row) {
        const int worth = app.sys->wk.get_item_list_price[row];
        points += worth * GetItemSellNum(app, row);
    }
    return points;
}

bool GetKeepCheckBox(const GameLib& app, int box) {
    return get(app, place::pot_boxes[box]) & kTicked;
}

void SetKeepCheckBox(GameLib& app, int box, bool active) {
    for (int other = 0; other < kPotBoxes; ++other) {
        if (kind_of_box(other) == kind_of_box(box)) set_bit(app, other, kTicked, false);
    }
    set_bit(app, box, kTicked, active);
}

int GetComposterAllSelectNum(int box) { return GDAT::enazi_tubo_all_select_tbl[box]; }

void SetComposterAllSelect(GameLib& app) {
    const auto choose = [&](int box, bool all) {
        const int kept = std::max(0, GetComposterAllSelectNum(box));
        for (int row = 0; row < rows(app); ++row) {
            if (kind_of_item(app.sys->wk.get_item_list[row]) != kind_of_box(box)) continue;
            SetItemSellNum(app, row, all ? app.sys->wk.get_item_list_num[row] - kept : 0);
        }
    };
    std::array<int, kPotBoxes> bits{};
    for (int box = 0; box < kPotBoxes; ++box) bits[box] = get(app, place::pot_boxes[box]);
    const bool changes =
        std::ranges::count(bits, kTicked) > 0 || std::ranges::count(bits, kApplied) > 0;
    // Deselect the items of unticked checkboxes first. Otherwise, this could deselect items that
    // another checkbox of the same kind has just selected.
    for (int box = 0; box < kPotBoxes; ++box)
        if (bits[box] == kApplied) choose(box, false);
    for (int box = 0; box < kPotBoxes; ++box) {
        const bool ticked = bits[box] & kTicked;
        // If only other checkboxes have changed, don't apply this one again. Otherwise, items that
        // the player has deselected by hand would be selected again.
        if (ticked && (!changes || bits[box] == kTicked)) choose(box, true);
        set_bit(app, box, kApplied, ticked);
    }
}

int chosen_for_pot(const GameLib& app) {
    int things = 0;
    for (int row = 0; row < rows(app); ++row) things += GetItemSellNum(app, row);
    return things;
}

PotState pot_state(const GameLib& app) {
    if (chosen_for_pot(app) == 0) return PotState::nothing_chosen;
    const int elements = GetTotalCompoint(app) / kPointsOfAnElement;
    return get(app, place::guild_points) + elements > kMostElements ? PotState::too_many_elements
                                                                    : PotState::ready;
}

int ItemComposterProc(GameLib& app) {
    if (pot_state(app) != PotState::ready) return 0;
    const int points = GetTotalCompoint(app), elements = points / kPointsOfAnElement;
    std::vector<int> weapons, armour;
    for (int row = 0; row < rows(app); ++row) {
        const int count = GetItemSellNum(app, row);
        if (count == 0) continue;
        const int item = app.sys->wk.get_item_list[row];
        const int position = app.sys->wk.get_item_list_soubi_idx[row];
        if (IsWeapon(item)) {
            weapons.push_back(position);
        } else if (IsArmor(item)) {
            armour.push_back(position);
        } else {
            AddItem(app, item, -count);
        }
    }
    discard_gear(app, Gear::weapon, weapons);
    discard_gear(app, Gear::armour, armour);
    set(app, place::pot_points, points % kPointsOfAnElement);
    add_elements(app, elements);
    did(app, Deed::gained_element, elements);
    did(app, Deed::filled_pot);
    SetEnaziTuboItemList(app);
    return elements;
}

}  // namespace seirinki
