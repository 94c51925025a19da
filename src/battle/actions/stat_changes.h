#pragma once

namespace seirinki {
struct GameLib;

// Temporary stat changes. Each of a battler's five stats can be raised or lowered by up to 30 % for
// a few turns, in steps (ranks) of 15 %.

/// The stats, in the order of their bits, markers and icons.
namespace changing {
enum : int { agl, atk, def, mnd, mdef, count };
}
inline constexpr int kRank = 15, kTopRank = 30;

/// A stat change. A positive amount raises the stat, a negative amount lowers it.
struct StatChange {
    int value = changing::agl;
    int amount = kRank;
    int wait = 0;            ///< frames until the change is shown
    int start = 5, end = 5;  ///< the change may end after `start` turns, and ends after `end`
    bool shows = true;
    bool shows_miss = true;  ///< whether to show a miss if the stat can't be lowered
};
/// Raises or lowers a stat by up to two ranks in total. Sets `attack_hit_flg` to whether the stat
/// has changed. Returns whether anything is shown.
bool BtlStatusChangeCtrl(GameLib& app, int idx, const StatChange& change);

/// Whether a party member's equipment prevents its stats from being lowered this time.
bool IsStatusNonDown(GameLib& app, int idx);

/// Raises AGL, ATK, DEF and MND.
void BtlAllParameterUpSet(GameLib& app, int idx, int amount, int wait);
/// Lowers AGL, ATK, DEF and MND with a chance of `chance` percent. Returns how many of the changes
/// are shown. If `shows` is false, lowers only AGL and shows no marker.
int BtlAllParameterDownSet(GameLib& app, int idx, int amount, int chance, int wait, bool shows_miss,
                           bool shows);
/// Lowers AGL, ATK, DEF or MND, picked at random, with a chance of `chance` percent. `amount` has
/// to be negative, unlike in `BtlAllParameterDownSet`.
void BtlRandParameterDownSet(GameLib& app, int idx, int amount, int chance, int wait,
                             bool shows_miss);
/// `BtlAllParameterRanUpSet` raises a random selection of AGL, ATK, DEF and MND.
/// `BtlAllParameterRanDownSet` lowers all four. Each stat changes by one or two ranks, at random.
void BtlAllParameterRanUpSet(GameLib& app, int idx, int wait);
void BtlAllParameterRanDownSet(GameLib& app, int idx, int wait);

/// The direction in which a randomly picked stat must still be able to change. `up_this_turn` also
/// excludes stats that were already raised this turn.
enum class Movable { up, down, up_this_turn };
/// Returns a random stat out of AGL, ATK, DEF and MND that can still change in the given direction,
/// or -1 if there is none.
int BtlRandomChgStatsGet(GameLib& app, int idx, Movable how);

/// Returns the number of raised or lowered stats. Here, a change of MND also counts for MDEF. If
/// `by_rank` is true, a stat that has changed by two ranks counts twice.
int GetStatusUpAllNum(const GameLib& app, int idx, bool by_rank);
int GetStatusDownAllNum(const GameLib& app, int idx, bool by_rank);
/// Whether all five stats are raised by two ranks.
bool IsStatusAllRankChk(const GameLib& app, int idx);
/// Whether any lowered stat can be lowered further.
bool StatusDownMaxChk(const GameLib& app, int idx);

/// Returns the temporary change of a stat, in percent.
int change_of(const GameLib& app, int idx, int value);
/// Returns the total change of a stat in percent, including changes that last for the whole battle.
/// The total for MDEF also includes the change of MND.
int rank_of(const GameLib& app, int idx, int value);
void set_change(GameLib& app, int idx, int value, int percent);
/// Returns the two bits of `btl_chr_stat` that mark a stat as raised and as lowered.
int change_bits(int value);
/// Resets the stat changes that belong to the given bits of `btl_chr_stat`. Doesn't clear the bits.
void reset_changes(GameLib& app, int idx, int bits);

/// For each stat, the counter that times its change (see counters.h).
extern const int kChangeCounters[changing::count];

/// `BtlBadStatusClear` resets all lowered stats of a battler. `BtlStatUpDelete` resets all raised
/// stats except MDEF.
void BtlBadStatusClear(GameLib& app, int idx);
void BtlStatUpDelete(GameLib& app, int idx);

// Not called yet: the function below.

/// Whether none of the stats can be lowered any further.
bool IsBtlAllStatusDown(const GameLib& app, int idx);

}  // namespace seirinki
