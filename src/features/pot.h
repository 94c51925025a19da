#pragma once

// The pot turns items that the party doesn't need into points, and every hundred points into an
// energy element. The work area lists the items that it takes (`SetEnaziTuboItemList`). Each row
// keeps how many of its item were chosen, so that the choice survives a change of tabs.

namespace seirinki {
struct GameLib;

inline constexpr int kPointsOfAnElement = 100;

/// Lists in the work area what the pot takes from the bag: no locked pieces, nothing that an outfit
/// needs, and nothing without points.
void SetEnaziTuboItemList(GameLib& app);
/// Points that wait in the pot, 0 to 99.
int GetEnaziTuboPoint(const GameLib& app);
/// The same, with the points of the chosen items.
int GetTotalCompoint(const GameLib& app);

int GetItemSellNum(const GameLib& app, int row);
/// Chooses so many of a row's item, but never more than the party has.
void SetItemSellNum(GameLib& app, int row, int count);

/// The checkboxes that choose many items at once: three for supplies, one each for weapons and
/// armour, two for ornaments. They are saved with the game. Of each kind at most one is ticked.
inline constexpr int kPotBoxes = 7;
bool GetKeepCheckBox(const GameLib& app, int box);
void SetKeepCheckBox(GameLib& app, int box, bool active);
/// How many of each item a checkbox leaves in the bag, -1 for none.
int GetComposterAllSelectNum(int box);
/// Applies the checkboxes that have changed since the last call: chooses the items of newly ticked
/// ones, and drops what unticked ones had chosen. Items of other kinds keep the numbers that the
/// player has set by hand. When no checkbox has changed, all ticked ones are applied again.
void SetComposterAllSelect(GameLib& app);

/// How many items were chosen.
int chosen_for_pot(const GameLib& app);
enum class PotState { ready, nothing_chosen, too_many_elements };
PotState pot_state(const GameLib& app);
/// Puts the chosen items into the pot and returns how many elements came out. Does nothing unless
/// `pot_state` is `ready`.
int ItemComposterProc(GameLib& app);

}  // namespace seirinki
