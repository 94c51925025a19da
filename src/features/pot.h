#pragma once

// The pot turns what nobody needs into points, and every hundred of them into an energy element.
// What it takes is listed in the work area (`SetEnaziTuboItemList`); each row keeps how many of it
// were chosen, so that a choice outlives a change of tabs.

namespace seirinki {
struct GameLib;

inline constexpr int kPointsOfAnElement = 100;

/// Fills the work area with what the pot takes: nothing locked, nothing without points.
void SetEnaziTuboItemList(GameLib& app);
/// Points that wait in the pot, 0 to 99.
int GetEnaziTuboPoint(const GameLib& app);
/// The same with what was chosen.
int GetTotalCompoint(const GameLib& app);

int GetItemSellNum(const GameLib& app, int row);
/// At most what there is of it.
void SetItemSellNum(GameLib& app, int row, int count);

/// The boxes of the bulk choice: three for supplies, one each for weapons and armour, two for
/// ornaments. Saved with the game; of each kind one is ticked at most.
inline constexpr int kPotBoxes = 7;
bool GetKeepCheckBox(const GameLib& app, int box);
void SetKeepCheckBox(GameLib& app, int box, bool active);
/// How many of each thing a box leaves in the bag, -1 for none.
int GetComposterAllSelectNum(int box);
/// Chooses what newly ticked boxes say, and lets go what boxes had chosen that have lost their tick
/// since. Other kinds stay as they are by hand; when no tick has changed, all are chosen anew.
void SetComposterAllSelect(GameLib& app);

/// How many things were chosen.
int chosen_for_pot(const GameLib& app);
enum class PotState { ready, nothing_chosen, too_many_elements };
PotState pot_state(const GameLib& app);
/// Puts in what was chosen and tells how many elements came out. Does nothing unless it is ready.
int ItemComposterProc(GameLib& app);

}  // namespace seirinki
