#include "render/numbers.h"

#include <array>
#include <string_view>

#include "data/tables/numbers.h"
#include "render/patterns.h"
#include "render/text.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

constexpr int kDimmed = 5;  ///< value of `colour` that darkens the digits instead of tinting them

constexpr int kFullWidthMode = 1;  ///< value of `mode` for full-width digits

constexpr int kPlus = 651, kMinus = 652;  // the sign patterns, used for all size classes

/// Returns the pattern of the digit 0 in a size class. `kHuge` and `kHugeNarrow` use the digits of
/// `kMedium`, because their own entries in the table refer to patterns with faces.
int first_digit(int img_no) {
    return GDAT::num_size_tbl2[img_no == kHuge || img_no == kHugeNarrow ? int(kMedium) : img_no]
        .digit0;
}

constexpr std::array<std::string_view, 10> kHalfWidthDigits{"0", "1", "2", "3", "4",
                                                            "5", "6", "7", "8", "9"};
constexpr std::array<std::string_view, 10> kFullWidthDigits{"０", "１", "２", "３", "４",
                                                            "５", "６", "７", "８", "９"};

/// Calls `each` for every digit from right to left, including leading zeros up to `count` digits.
template <class Each>
void for_each_digit(std::int64_t number, int count, Each each) {
    auto remaining = static_cast<std::uint64_t>(number);
    if (number < 0) remaining = 0 - remaining;
    do {
        each(static_cast<int>(remaining % 10));
        remaining /= 10;
        --count;
    } while (remaining > 0 || count > 0);
}

/// Returns the distance between digits: `ofs`, or the default of the font if `ofs` is negative.
int text_advance(const GameLib& app, int digit, int mode, int ofs) {
    if (ofs >= 0) return ofs;
    return mode == kFullWidthMode ? str_getWidth(app, kFullWidthDigits[digit]) : app.kazuSmallSize;
}

}  // namespace

void draw_kazu_img_sub(GameLib& app, std::int64_t data, int zketa, int psX, int psY,
                       const NumberStyle& style) {
    if (style.size < 0 || style.size >= GDAT::num_size_tbl.size()) return;
    const bool dimmed = style.colour == kDimmed, tinted = style.colour != 0 && !dimmed;
    const NumberSize size = GDAT::num_size_tbl[style.size];
    const bool has_own_size = style.advance > 0;
    const int advance = has_own_size ? style.advance : size.advance;
    const int zoom = has_own_size ? style.zoom : size.zoom;
    const auto draw_pattern = [&](int pattern, int x) {
        if (tinted) {
            draw_ptn_sub_rgb(app, pattern, x, psY, zoom, zoom, kNormalPattern,
                             GDAT::ptn_col_tbl[style.colour], style.alpha);
        } else {
            draw_ptn_sub2(
                app, pattern, x, psY,
                {.zoom = Vec2(zoom), .alpha = style.alpha, .brightness = dimmed ? 25 : 100});
        }
    };
    // The distance from the centre of a number with n digits to the last digit is n / 2 - 1 digits.
    if (style.centred) psX += (kazu_keta_get(data) - 2) * (advance / 2);
    for_each_digit(data, zketa, [&](int digit) {
        draw_pattern(first_digit(style.size) + digit, psX + GDAT::miniNumOfsX[style.size][digit]);
        psX -= advance;
    });
    if (style.sign) draw_pattern(data < 0 ? kMinus : kPlus, psX);
}

void draw_kazu(GameLib& app, std::int64_t data, int zketa, int psX, int psY) {
    draw_kazu_img_sub(app, data, zketa, psX, psY);
}

void draw_kazu_img(GameLib& app, std::int64_t data, int zketa, int psX, int psY, int col,
                   int img_no, bool cen_flg, int alpha) {
    draw_kazu_img_sub(app, data, zketa, psX, psY,
                      {.size = img_no, .colour = col, .alpha = alpha, .centred = cen_flg});
}

void draw_kazu_img_fugou(GameLib& app, std::int64_t data, int zketa, int psX, int psY, int col,
                         int img_no, int alpha) {
    draw_kazu_img_sub(app, data, zketa, psX, psY,
                      {.size = img_no, .colour = col, .alpha = alpha, .sign = true});
}

int draw_kazu_str_sub(GameLib& app, std::int64_t data, int zketa, int psX, int psY, int mode,
                      int type, int ofs, bool plus_flg) {
    const bool is_full_width = mode == kFullWidthMode;
    if (type & kCentred) {
        psX +=
            kazu_str_width_get(app, data, zketa, mode, ofs) / 2 - text_advance(app, 0, mode, ofs);
    }
    // Digits are drawn without an outline, even if `type` requests one. The request only updates
    // the brightness of the colour, as it does for other texts.
    const int style = type & kOutlined ? int(kPlain) : type & ~kCentred;
    if (type & kOutlined) drawString_sub(app, "", psX, psY, kColourOnly);
    int leftmost = psX;
    for_each_digit(data, zketa, [&](int digit) {
        const std::string_view text = (is_full_width ? kFullWidthDigits : kHalfWidthDigits)[digit];
        drawString_sub(app, text, psX, psY, style);
        leftmost = psX;
        psX -= text_advance(app, digit, mode, ofs);
    });
    const bool is_negative = data < 0;
    if (!is_negative && !plus_flg) return leftmost;
    if (!is_negative) --psX;  // a plus sign gets one more pixel of space
    const std::string_view minus = is_full_width ? "－" : "-", plus = is_full_width ? "＋" : "+";
    drawString_sub(app, is_negative ? minus : plus, psX, psY, style);
    return psX;
}

int kazu_str_width_get(const GameLib& app, std::int64_t data, int zketa, int mode, int ofs) {
    int width = 0;
    for_each_digit(data, zketa, [&](int digit) { width += text_advance(app, digit, mode, ofs); });
    return width;
}

int kazu_keta_get(std::int64_t num) {
    int count = 0;
    for_each_digit(num, 1, [&](int) { ++count; });
    return count;
}

}  // namespace seirinki
