#pragma once

#include "field/actors/bodies.h"

namespace seirinki {

// Who is in whose way. Every search answers a character or -1. Positions are in dots.

/// Whether somebody lives: in use and not switched off.
inline bool gchr_chk_life(const GameLib& app, int num) {
    return (app.gchr_flg[num] & (flag::in_use | flag::off)) == flag::in_use;
}

/// The second of the two who can be played as a pair, or -1 while the player is alone.
int partner_of(const GameLib& app);

/// How to look for somebody at a point.
struct PointSearch {
    int ignored = -1;
    bool own_level = false;        ///< only those on the mover's level, or without one
    bool townsfolk_rules = false;  ///< townspeople also stop at what lies on the ground
};
int chr_hit_chk_sub(const GameLib& app, int num, Dot at, const PointSearch& how = {});

/// Somebody whose body overlaps that of `num` at a place.
int chr_hit_chk2(GameLib& app, int num, int x, int y);
/// The same with whole cells for bodies. Nobody calls it yet.
int chr_hit_chk3(GameLib& app, int num, int x, int y);
/// A treasure box or lever at a place.
int chr_box_hit_chk(GameLib& app, int num, int x, int y);

/// Whom somebody at a place would touch by more than a dot; on the same level, or without one.
int squ_hit_chk(GameLib& app, int num, int x, int y, bool flat_too = false);

/// Whether `other` touches the body of `num` widened by `size` dots towards a facing; all around
/// for other numbers.
bool chr_wid_range_chk(const GameLib& app, int num, int other, int facing, int size);
/// Whether two are on one level and, unless `facing` is 9999, within 8 dots towards it.
bool char_atr_chk(const GameLib& app, int num, int facing, int other);
/// `num` when it stands within `size` dots of the player, else 0.
int rinsetu_chk(const GameLib& app, int num, int size);
/// Who can be spoken to across a table, or -1.
int across_table(const GameLib& app);

/// Whether a cell lies outside what the view of `num` may show.
bool map_over_chk(const GameLib& app, int num, int mx, int my);

/// Whether a body at a place is within `margin` dots of a view. Some are always taken for seen.
bool in_view(const GameLib& app, int num, int x, int y, int margin = 0);

/// What blocks a mover at a place, warps included: somebody, the warp character, `kOffLimits` for
/// townspeople at a warp, or -1.
inline constexpr int kOffLimits = 256;
struct BlockSearch {
    bool point_only = false;  ///< the mover is a point
    bool no_warps = false;
    bool oldest_first = false;
};
int gctrl_chr_idx_search_sub(GameLib& app, int num, int x, int y, const BlockSearch& how = {});

}  // namespace seirinki
