#pragma once

namespace seirinki {
struct GameLib;

// Raised and lowered values. Each of a battler's five values can be raised or lowered by up to 30 %
// for some turns, in steps (ranks) of 15 %.

/// The values, in the order of their bits, marks and icons.
namespace changing {
enum : int { agl, atk, def, mnd, mdef, count };
}
inline constexpr int kRank = 15, kTopRank = 30;

/// One change: an amount above 0 raises, below 0 lowers.
struct StatChange {
    int value = changing::agl;
    int amount = kRank;
    int wait = 0;            ///< frames until it shows
    int start = 5, end = 5;  ///< turns after which the change may end, and does end
    bool shows = true;
    bool shows_miss = true;  ///< shows a miss if the value can't be lowered
};
/// Raises or lowers a value, at most to the second rank. `attack_hit_flg` tells whether the value
/// has changed. Returns whether anything shows.
bool BtlStatusChangeCtrl(GameLib& app, int idx, const StatChange& change);

/// Whether a member's equipment keeps its values from being lowered this time.
bool IsStatusNonDown(GameLib& app, int idx);

/// Raises AGL, ATK, DEF and MND.
void BtlAllParameterUpSet(GameLib& app, int idx, int amount, int wait);
/// Lowers AGL, ATK, DEF and MND (without `shows` only AGL) with a chance of `chance` percent.
/// Returns how many of the changes show.
int BtlAllParameterDownSet(GameLib& app, int idx, int amount, int chance, int wait, bool shows_miss,
                           bool shows);
/// Lowers a random one of the four with a chance of `chance` percent. Here `amount` is below 0.
void BtlRandParameterDownSet(GameLib& app, int idx, int amount, int chance, int wait,
                             bool shows_miss);
/// Raises a random selection of the four values; lowers all four. Each one changes by one rank or
/// two, at random.
void BtlAllParameterRanUpSet(GameLib& app, int idx, int wait);
void BtlAllParameterRanDownSet(GameLib& app, int idx, int wait);

/// The direction in which a value that is drawn must still be able to change. `up_this_turn` also
/// leaves out values that were raised in this turn already.
enum class Movable { up, down, up_this_turn };
/// A random one of AGL, ATK, DEF and MND that can be changed this way, or -1.
int BtlRandomChgStatsGet(GameLib& app, int idx, Movable how);

/// How many values are raised; how many are lowered. With `by_rank`, a value at the second rank
/// counts twice.
int GetStatusUpAllNum(const GameLib& app, int idx, bool by_rank);
int GetStatusDownAllNum(const GameLib& app, int idx, bool by_rank);
/// Whether all five values are raised by two ranks.
bool IsStatusAllRankChk(const GameLib& app, int idx);
/// Whether there is a lowered value that can be lowered further.
bool StatusDownMaxChk(const GameLib& app, int idx);

/// How far a value is raised or lowered, in percent.
int change_of(const GameLib& app, int idx, int value);
/// The whole change of a value in percent, including changes that last for the whole battle. For
/// MDEF the change of MND counts, too.
int rank_of(const GameLib& app, int idx, int value);
void set_change(GameLib& app, int idx, int value, int percent);
/// The two bits of `btl_chr_stat` that mark a value as raised and as lowered.
int change_bits(int value);
/// Resets the changes whose bits of `btl_chr_stat` are given. The bits themselves stay.
void reset_changes(GameLib& app, int idx, int bits);

/// The counter of each value's change.
extern const int kChangeCounters[changing::count];

/// Ends all lowerings of a battler; ends all its raises except that of MDEF.
void BtlBadStatusClear(GameLib& app, int idx);
void BtlStatUpDelete(GameLib& app, int idx);

// Nobody calls these yet; each says what it is for.

/// Whether no value can be lowered any further.
bool IsBtlAllStatusDown(const GameLib& app, int idx);

}  // namespace seirinki
