#pragma once

namespace seirinki {
struct GameLib;

// Raised and lowered values. Each of five values of a battler can stand up to 30 % higher or lower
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
    int start = 5, end = 5;  ///< turns after which it may end, and ends
    bool shows = true;
    bool shows_miss = true;  ///< when it can't be lowered
};
/// Changes a value as far as it goes. `attack_hit_flg` tells whether it moved; the result is
/// whether anything shows.
bool BtlStatusChangeCtrl(GameLib& app, int idx, const StatChange& change);

/// Whether nothing can lower a battler's values now.
bool IsStatusNonDown(GameLib& app, int idx);

/// Raises AGL, ATK, DEF and MND.
void BtlAllParameterUpSet(GameLib& app, int idx, int amount, int wait);
/// Lowers all four, or without `shows` only AGL, by luck. How many of them show it.
int BtlAllParameterDownSet(GameLib& app, int idx, int amount, int chance, int wait, bool shows_miss,
                           bool shows);
/// Lowers one of the four by luck.
void BtlRandParameterDownSet(GameLib& app, int idx, int amount, int chance, int wait,
                             bool shows_miss);
/// Raises or lowers each of them by one rank or two, by luck.
void BtlAllParameterRanUpSet(GameLib& app, int idx, int wait);
void BtlAllParameterRanDownSet(GameLib& app, int idx, int wait);

/// What a value drawn by luck shall still be able to do.
enum class Movable { up, down, up_this_turn };
/// One of AGL, ATK, DEF and MND, or -1.
int BtlRandomChgStatsGet(GameLib& app, int idx, Movable how);

/// How many values are raised or lowered; the top rank counts twice if ranks do.
int GetStatusUpAllNum(const GameLib& app, int idx, bool by_rank);
int GetStatusDownAllNum(const GameLib& app, int idx, bool by_rank);
/// Whether all five are at the top.
bool IsStatusAllRankChk(const GameLib& app, int idx);
/// Whether some lowered value can sink further.
bool StatusDownMaxChk(const GameLib& app, int idx);

/// How far a value is raised or lowered, in percent.
int change_of(const GameLib& app, int idx, int value);
/// How much stronger or weaker it is by now, with what lasts for the battle and, for MDEF, with the
/// change of MND, which it goes along with.
int rank_of(const GameLib& app, int idx, int value);
void set_change(GameLib& app, int idx, int value, int percent);
/// The bits of `btl_chr_stat` for a raised and a lowered value.
int change_bits(int value);
/// Takes back the changes whose bits of `btl_chr_stat` are given.
void reset_changes(GameLib& app, int idx, int bits);

/// The counter of each value's change.
extern const int kChangeCounters[changing::count];

/// Takes all lowerings back, and all raises.
void BtlBadStatusClear(GameLib& app, int idx);
void BtlStatUpDelete(GameLib& app, int idx);

// Nobody calls these yet; each says what it is for.

/// Whether nothing is left to lower.
bool IsBtlAllStatusDown(const GameLib& app, int idx);

}  // namespace seirinki
