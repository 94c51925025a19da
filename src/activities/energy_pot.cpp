#include "activities/energy_pot.h"

#include <algorithm>
#include <vector>

#include "common/counted_actions.h"
#include "data/tables/activities.h"
#include "party/gear.h"
#include "party/gold_and_statistics.h"
#include "party/inventory_lists.h"
#include "party/items.h"
#include "party/outfits.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

enum class PotItemKind { supply, weapon, armour, accessory };

/// The kind of items that each checkbox selects.
constexpr PotItemKind kCheckboxKinds[kPotCheckboxes] = {
    PotItemKind::supply, PotItemKind::supply,    PotItemKind::supply,   PotItemKind::weapon,
    PotItemKind::armour, PotItemKind::accessory, PotItemKind::accessory};

PotItemKind pot_item_kind(int item) {
    if (item < kFirstWeapon) return PotItemKind::supply;
    if (IsWeapon(item)) return PotItemKind::weapon;
    return IsArmor(item) ? PotItemKind::armour : PotItemKind::accessory;
}

std::vector<int>& selected_counts(GameLib& app) { return app.sys->wk.get_item_list_shop_hensu_idx; }

int row_count(const GameLib& app) { return app.sys->wk.get_item_list_cnt; }

/// The saved state of a checkbox: whether it is ticked, and whether its items are currently
/// selected.
enum CheckboxFlag : int { kTicked = 1, kApplied = 2 };

void set_checkbox_flag(GameLib& app, int box, CheckboxFlag flag, bool on) {
    const SavedValue saved = saved::pot_checkboxes[box];
    set(app, saved, on ? get(app, saved) | flag : get(app, saved) & ~flag);
}

/// Returns the points that the pot gives for an item without levels.
int points_for_item(int item) { return GDAT::item_enazi_tubo_point_tbl[item]; }

/// Adds the items from `first` to `end` that the party has, that aren't needed for an outfit, and
/// that are worth something.
void add_pot_items(const GameLib& app, HaveItems& entries, int first, int end) {
    for (int item = first; item < end; ++item) {
        const int count = item_get(app, item) - reserved_count_for_outfits(app, item);
        const int points = points_for_item(item);
        if (count > 0 && points > 0)
            entries.push_back({.ItemId = item, .Amount = count, .Price = points});
    }
}

/// Adds the weapons or armour in the bag that aren't locked and that are worth something.
void add_pot_gear(const GameLib& app, HaveItems& entries, GearKind gear) {
    for (const int position : sorted_bag_positions(app, gear)) {
        const GearPiece piece = gear_piece_at(app, gear, position);
        const int points = points_for_item(piece.item);
        if (points <= 0 ||
            get_gear_param(app, gear, piece.data_id, gear_field::favourite_mark) != 0)
            continue;
        const int level = gear_level(app, gear, position);
        entries.push_back({.ItemId = piece.item,
                           .Price = points + level,  // one more point for each level
                           .Level = level,
                           .SoubiIndex = position});
    }
}

}  // namespace

void SetEnaziTuboItemList(GameLib& app) {
    HaveItems entries;
    add_pot_items(app, entries, 0, kFirstWeapon);
    for (const GearKind gear : {GearKind::weapon, GearKind::armour})
        add_pot_gear(app, entries, gear);
    add_pot_items(app, entries, kFirstAccessory, kFirstKeyItem);
    for (HaveItem& entry : entries) entry.ShopHensu = 0;  // no items are selected yet
    for (int box = 0; box < kPotCheckboxes; ++box) set_checkbox_flag(app, box, kApplied, false);
    set_listed_items(app, entries);
}

int GetEnaziTuboPoint(const GameLib& app) { return get(app, saved::pot_points); }

int GetItemSellNum(const GameLib& app, int row) {
    return app.sys->wk.get_item_list_shop_hensu_idx[row];
}

void SetItemSellNum(GameLib& app, int row, int count) {
    selected_counts(app)[row] = std::clamp(count, 0, app.sys->wk.get_item_list_num[row]);
}

int GetTotalCompoint(const GameLib& app) {
    int points = GetEnaziTuboPoint(app);
    for (int row = 0; row < row_count(app); ++row) {
        const int item_points = app.sys->wk.get_item_list_price[row];
        points += item_points * GetItemSellNum(app, row);
    }
    return points;
}

bool GetKeepCheckBox(const GameLib& app, int box) {
    return get(app, saved::pot_checkboxes[box]) & kTicked;
}

void SetKeepCheckBox(GameLib& app, int box, bool active) {
    for (int other = 0; other < kPotCheckboxes; ++other) {
        if (kCheckboxKinds[other] == kCheckboxKinds[box])
            set_checkbox_flag(app, other, kTicked, false);
    }
    set_checkbox_flag(app, box, kTicked, active);
}

int GetComposterAllSelectNum(int box) { return GDAT::enazi_tubo_all_select_tbl[box]; }

namespace {

/// Selects or deselects the items of a checkbox.
void select_checkbox_items(GameLib& app, int box, bool select) {
    const int reserve = std::max(0, GetComposterAllSelectNum(box));  // how many stay in the bag
    for (int row = 0; row < row_count(app); ++row) {
        if (pot_item_kind(app.sys->wk.get_item_list[row]) != kCheckboxKinds[box]) continue;
        SetItemSellNum(app, row, select ? app.sys->wk.get_item_list_num[row] - reserve : 0);
    }
}

}  // namespace

void SetComposterAllSelect(GameLib& app) {
    std::vector<int> newly_ticked, newly_unticked, ticked;
    for (int box = 0; box < kPotCheckboxes; ++box) {
        const bool is_ticked = GetKeepCheckBox(app, box);
        const bool was_applied = get(app, saved::pot_checkboxes[box]) & kApplied;
        if (is_ticked) ticked.push_back(box);
        if (is_ticked && !was_applied) newly_ticked.push_back(box);
        if (!is_ticked && was_applied) newly_unticked.push_back(box);
        set_checkbox_flag(app, box, kApplied, is_ticked);
    }
    // Deselect items first. Otherwise, this could deselect items that another checkbox of the same
    // kind has just selected.
    for (const int box : newly_unticked) select_checkbox_items(app, box, false);
    // If a checkbox has changed, don't apply the others again. Otherwise, items that the player has
    // deselected by hand would be selected again.
    const bool has_changes = !newly_ticked.empty() || !newly_unticked.empty();
    for (const int box : has_changes ? newly_ticked : ticked) select_checkbox_items(app, box, true);
}

int selected_pot_item_count(const GameLib& app) {
    int count = 0;
    for (int row = 0; row < row_count(app); ++row) count += GetItemSellNum(app, row);
    return count;
}

PotState pot_state(const GameLib& app) {
    if (selected_pot_item_count(app) == 0) return PotState::nothing_selected;
    const int elements = GetTotalCompoint(app) / kPointsPerElement;
    return get(app, saved::energy_elements) + elements > kMaxEnergyElements
               ? PotState::too_many_elements
               : PotState::ready;
}

int ItemComposterProc(GameLib& app) {
    if (pot_state(app) != PotState::ready) return 0;
    const int points = GetTotalCompoint(app), elements = points / kPointsPerElement;
    std::vector<int> weapons, armour;
    for (int row = 0; row < row_count(app); ++row) {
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
    discard_gear(app, GearKind::weapon, weapons);
    discard_gear(app, GearKind::armour, armour);
    set(app, saved::pot_points, points % kPointsPerElement);
    add_energy_elements(app, elements);
    count_action(app, CountedAction::gained_element, elements);
    count_action(app, CountedAction::filled_pot);
    SetEnaziTuboItemList(app);
    return elements;
}

}  // namespace seirinki
