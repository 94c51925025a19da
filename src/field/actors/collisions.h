#pragma once

#include "field/actors/character_flags.h"

namespace seirinki {

// Collisions between characters. Each search returns the number of a character, or -1. Positions
// are in pixels.

/// Whether a character exists on the map: its slot is in use and its `off_map` flag isn't set.
inline bool gchr_chk_life(const GameLib& app, int num) {
    return (app.gchr_flg[num] & (character_flag::in_use | character_flag::off_map)) ==
           character_flag::in_use;
}

/// Whether a character exists on the map and isn't hidden.
inline bool is_present(const GameLib& app, int num) {
    return gchr_chk_life(app, num) && !has_flags(app, num, character_flag::hidden);
}

/// Returns the second character that the player controls, or -1. At present, this is always -1,
/// because nothing sets `ply_sub_num`. The partner in pair.h is an ordinary character.
int second_player(const GameLib& app);

/// Options for the search for a character at a point.
struct PointHitOptions {
    int ignored_character = -1;
    /// Only characters on the same level as `num`, or without a level.
    bool same_level_only = false;
    /// Townspeople also collide with flat objects on the ground.
    bool flat_blocks_townspeople = false;
};
int chr_hit_chk_sub(const GameLib& app, int num, PixelPosition position,
                    const PointHitOptions& options = {});

/// Returns a character whose body would overlap that of `num` at (x, y), or -1.
int chr_hit_chk2(GameLib& app, int num, int x, int y);
/// Like `chr_hit_chk2`, but each body counts as a whole cell. Not called yet.
int chr_hit_chk3(GameLib& app, int num, int x, int y);
/// Returns a treasure box or lever at a position, or -1.
int chr_box_hit_chk(GameLib& app, int num, int x, int y);

/// Returns a character that `num` at (x, y) would overlap by more than a pixel, on the same level
/// or without a level, or -1. With `include_flat`, it can also be a flat object on the ground, and
/// `squ_hit_cnt` is set to the number of all characters that `num` would overlap.
int squ_hit_chk(GameLib& app, int num, int x, int y, bool include_flat = false);

/// Whether `other` touches the body of `num` extended by `size` pixels in the direction of
/// `facing`, or on all sides if `facing` isn't a valid facing.
bool chr_wid_range_chk(const GameLib& app, int num, int other, int facing, int size);
/// Whether two characters are on the same level and, unless `facing` is 9999, `other` is within 8
/// pixels of `num` in that direction.
bool char_atr_chk(const GameLib& app, int num, int facing, int other);
/// Returns `num` if it is within `size` pixels of the player, else 0.
int rinsetu_chk(const GameLib& app, int num, int size);
/// Returns a character beside the player that can be spoken to across a table, or -1.
int character_across_table(const GameLib& app);

/// Whether a cell is outside the part of the map that the view of `num` can show.
bool map_over_chk(const GameLib& app, int num, int mx, int my);

/// Whether `num` at (x, y) would be within `margin` pixels of the visible part of the map. Some
/// characters always count as visible.
bool is_in_view(const GameLib& app, int num, int x, int y, int margin = 0);

/// Returns what `num` would touch at a position: a character, the warp character (`worp_chr_idx`)
/// if there is a warp, `kForbiddenWarp` for townspeople at a warp, or -1 for nothing. Sets
/// `worp_ret` if it returns a warp.
inline constexpr int kForbiddenWarp = 256;
struct TouchOptions {
    bool point_only = false;  ///< `num` counts as a point, without its body
    bool ignores_warps = false;
    bool lowest_number_first = false;
};
int gctrl_chr_idx_search_sub(GameLib& app, int num, int x, int y, const TouchOptions& options = {});

}  // namespace seirinki
