#pragma once

#include <cstdint>

namespace seirinki {
struct GameLib;

// Numbers from digit patterns. (`psX`, `psY`) is the place of the last digit, the others lie to its
// left; at least `zketa` digits are drawn. `col` 0 is natural, 5 dimmed, others tint with
// `ptn_col_tbl`. `alpha` is percent.

/// Size classes, each with digits of its own.
enum NumberClass : int {
    kMiddle,
    kSmall,
    kLarge,
    kMiddle2,
    kLargeNarrow,
    kHuge,
    kMenu,
    kCounter,
    kHugeNarrow,
    kBig,
};

/// `w_size` above 0 sets the advance and takes the zooms `scalex`, `scaley`; 0 takes those of the
/// class.
void draw_kazu_img_sub(GameLib& app, std::int64_t data, int zketa, int psX, int psY, int scalex,
                       int scaley, int col, int img_no, int w_size, bool fugou_draw, bool cen_flg,
                       int alpha);

void draw_kazu(GameLib& app, std::int64_t data, int zketa, int psX, int psY);
void draw_kazu_img(GameLib& app, std::int64_t data, int zketa, int psX, int psY, int col,
                   int img_no, bool cen_flg, int alpha);

/// A number in the font's digits, full-width with `mode` 1. `type` is a TextStyle; `ofs` is the
/// advance, or below 0 for the font's own. `plus_flg` puts "+" before what is not negative. The
/// result is the x of the leftmost sign drawn.
/// Nobody calls it yet.
int draw_kazu_str_sub(GameLib& app, std::int64_t data, int zketa, int psX, int psY, int mode,
                      int type, int ofs, bool plus_flg);
/// Nobody calls it yet.
int kazu_str_width_get(const GameLib& app, std::int64_t data, int zketa, int mode, int ofs);

/// Number of decimal digits.
int kazu_keta_get(std::int64_t num);

// Nobody calls these yet; each says what it is for.

/// With its sign.
void draw_kazu_img_fugou(GameLib& app, std::int64_t data, int zketa, int psX, int psY, int col,
                         int img_no, int alpha);

}  // namespace seirinki
