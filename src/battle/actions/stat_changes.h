#pragma once

#include <initializer_list>

namespace seirinki {
struct GameLib;

// Temporary stat changes. Each of a battler's five stats can be raised or lowered by up to 30 % for
// a few turns, in steps (ranks) of 15 %.

/// The stats, in the order of their bits, markers and icons.
namespace stat_id {
enum : int { agl, atk, def, mnd, mdef, count };
}
inline constexpr int kStatStep = 15, kMaxStatChange = 30;
inline constexpr int kStatChangeFrames = 14;  ///< frames between two stat changes of a battler

/// A stat change. A positive amount raises the stat, a negative amount lowers it.
struct StatChange {
    int stat = stat_id::agl;
    int amount = kStatStep;
    int wait = 0;  ///< frames until the change is shown
    int min_turns = 5,
        max_turns = 5;  ///< the change may end after `min_turns` turns, and ends after `max_turns`
    bool shows_marker = true;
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
/// are shown. If `shows_marker` is false, lowers only AGL and shows no marker.
int BtlAllParameterDownSet(GameLib& app, int idx, int amount, int chance, int wait,
                           bool shows_miss = false, bool shows_marker = true);
/// Lowers AGL, ATK, DEF or MND, picked at random, with a chance of `chance` percent. `amount` has
/// to be negative, unlike in `BtlAllParameterDownSet`.
void BtlRandParameterDownSet(GameLib& app, int idx, int amount, int chance, int wait,
                             bool shows_miss = false);
/// `BtlAllParameterRanUpSet` raises a random selection of AGL, ATK, DEF and MND.
/// `BtlAllParameterRanDownSet` lowers all four. Each stat changes by one or two ranks, at random.
void BtlAllParameterRanUpSet(GameLib& app, int idx, int wait);
void BtlAllParameterRanDownSet(GameLib& app, int idx, int wait);

/// The direction in which a randomly picked stat must still be able to change. `up_this_turn` also
/// excludes stats that were already raised this turn.
enum class StatDirection { up, down, up_this_turn };
/// Returns how many stats a skill changes if their number is random: one, and one more for each of
/// the thresholds that the roll has reached.
int rolled_stat_count(int roll, std::initializer_list<int> thresholds);
/// Returns a random stat out of AGL, ATK, DEF and MND that can still change in the given direction,
/// or -1 if there is none.
int BtlRandomChgStatsGet(GameLib& app, int idx, StatDirection direction);

/// What `GetStatusUpAllNum` and `GetStatusDownAllNum` count: stats, or ranks, so that a stat that
/// has changed by two ranks counts twice.
enum class CountedChanges { stats, ranks };
/// Return the number of raised and lowered stats. Here, a change of MND also counts for MDEF.
int GetStatusUpAllNum(const GameLib& app, int idx, CountedChanges counted = CountedChanges::stats);
int GetStatusDownAllNum(const GameLib& app, int idx,
                        CountedChanges counted = CountedChanges::stats);
/// Whether all five stats are raised by two ranks.
bool IsStatusAllRankChk(const GameLib& app, int idx);
/// Whether any lowered stat can be lowered further.
bool StatusDownMaxChk(const GameLib& app, int idx);

/// Returns the temporary change of a stat, in percent.
int stat_change(const GameLib& app, int idx, int stat);
/// Returns the total change of a stat in percent, including changes that last for the whole battle.
/// The total for MDEF also includes the change of MND.
int total_stat_change(const GameLib& app, int idx, int stat);
void set_stat_change(GameLib& app, int idx, int stat, int percent);
/// Returns the two bits of `btl_chr_stat` that mark a stat as raised and as lowered.
int stat_change_flags(int stat);
/// Resets the stat changes that belong to the given bits of `btl_chr_stat`. Doesn't clear the bits.
void reset_stat_changes(GameLib& app, int idx, int bits);

/// For each stat, the counter that times its change (see status_counters.h).
extern const int kStatCounters[stat_id::count];

/// `BtlBadStatusClear` resets all lowered stats of a battler. `BtlStatUpDelete` resets all raised
/// stats except MDEF.
void BtlBadStatusClear(GameLib& app, int idx);
void BtlStatUpDelete(GameLib& app, int idx);

// Not called yet: the function below.

/// Whether none of the stats can be lowered any further.
bool IsBtlAllStatusDown(const GameLib& app, int idx);

}  // namespace seirinki
