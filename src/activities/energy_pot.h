#pragma once

// The pot converts items that the party doesn't need into points. A hundred points make one energy
// element. `SetEnaziTuboItemList` lists the accepted items in the work area (`Wk`). Each row stores
// how many of its item the player has selected, so the selection is kept when the player changes
// tabs.

namespace seirinki {
struct GameLib;

inline constexpr int kPointsPerElement = 100;

/// Lists the items in the bag that the pot accepts. Leaves out locked pieces, items needed for an
/// outfit, and items that are worth no points.
void SetEnaziTuboItemList(GameLib& app);
/// Returns the points left over in the pot, 0 to 99.
int GetEnaziTuboPoint(const GameLib& app);
/// Returns the points in the pot plus the points of the selected items.
int GetTotalCompoint(const GameLib& app);

int GetItemSellNum(const GameLib& app, int row);
/// Selects `count` of a row's item, but never more than the party has.
void SetItemSellNum(GameLib& app, int row, int count);

/// The checkboxes that select many items at once: three for supplies, one each for weapons and
/// armour, and two for ornaments. Their state is stored in the save. At most one checkbox of each
/// kind is ticked.
inline constexpr int kPotCheckboxes = 7;
bool GetKeepCheckBox(const GameLib& app, int box);
void SetKeepCheckBox(GameLib& app, int box, bool active);
/// Returns how many of each item a checkbox leaves in the bag, or -1 if it selects all of them.
int GetComposterAllSelectNum(int box);
/// Applies the checkboxes that have changed since the last call: selects the items of newly ticked
/// checkboxes, and deselects the items of unticked ones. Other kinds of items keep the numbers that
/// the player has set by hand. If no checkbox has changed, applies all ticked checkboxes again.
void SetComposterAllSelect(GameLib& app);

/// Returns the number of selected items.
int selected_pot_item_count(const GameLib& app);
enum class PotState { ready, nothing_selected, too_many_elements };
PotState pot_state(const GameLib& app);
/// Converts the selected items and returns the number of energy elements gained. Does nothing
/// unless `pot_state` returns `ready`.
int ItemComposterProc(GameLib& app);

}  // namespace seirinki
