#pragma once

#include <cstdint>

namespace seirinki {
struct GameLib;

// Draws numbers with digit sprites. (`psX`, `psY`) is the position of the last digit; the number is
// right-aligned there. Numbers with fewer than `zketa` digits are padded with leading zeros.

/// Sizes of digits. Each size has its own sprites.
enum NumberClass : int {
    kMedium,
    kSmall,
    kLarge,
    kMedium2,
    kLargeNarrow,
    kHuge,
    kMenu,
    kCounter,
    kHugeNarrow,
    kBig,
};

/// How a number is drawn.
struct NumberStyle {
    int size = kMedium;  ///< a NumberClass
    int colour = 0;      ///< 0 = unchanged, 5 = dimmed, others = tint from `ptn_col_tbl`
    int alpha = 100;     ///< opacity in percent
    bool sign = false;   ///< with "+" or "-"
    bool centred = false;
    /// Distance between digits. 0 = use the distance and zoom of the size class, and ignore `zoom`.
    int advance = 0;
    int zoom = 100;  ///< percent
};
void draw_kazu_img_sub(GameLib& app, std::int64_t data, int zketa, int psX, int psY,
                       const NumberStyle& style = {});

void draw_kazu(GameLib& app, std::int64_t data, int zketa, int psX, int psY);

/// Draws a number in the font's digits, full-width with `mode` 1. `type` is a TextStyle; `ofs` is
/// the distance between digits, below 0 for the font's own. `plus_flg` puts "+" before numbers that
/// aren't negative. Returns the x of the leftmost character.
/// Not called yet.
int draw_kazu_str_sub(GameLib& app, std::int64_t data, int zketa, int psX, int psY, int mode,
                      int type, int ofs, bool plus_flg);
/// Not called yet.
int kazu_str_width_get(const GameLib& app, std::int64_t data, int zketa, int mode, int ofs);

/// Returns the number of decimal digits.
int kazu_keta_get(std::int64_t num);

// Not called yet: all functions below.

void draw_kazu_img(GameLib& app, std::int64_t data, int zketa, int psX, int psY, int col,
                   int img_no, bool cen_flg, int alpha);
/// Draws the number with "+" or "-".
void draw_kazu_img_fugou(GameLib& app, std::int64_t data, int zketa, int psX, int psY, int col,
                         int img_no, int alpha);

}  // namespace seirinki
