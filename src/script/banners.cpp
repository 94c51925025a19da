/*
 * Shows timed banners over the screen and writes them to the history when they end. A banner
 * consists of a row of numbers in `top_msg_tbl` and a text in `top_msg`, paired by index.
 * `reserve_banner` and `set_banner_text` each take the first free entry of their own table, so
 * texts have to arrive in the order of the reservations. `top_msg_draw` then takes each banner
 * through its delay, its visible frames and its release, one step per call.
 */
#include "script/banners.h"

#include <algorithm>
#include <array>
#include <utility>

#include "data/engine/scripts.h"
#include "party/names.h"
#include "render/colours.h"
#include "render/shapes.h"
#include "render/text.h"
#include "script/history.h"
#include "script/interpreter.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

// `kUnusedX` in column `kX` marks a free row.
constexpr int kUnusedX = 9999, kBannerFontSize = 24, kRestoredFontSize = 18;
/// Columns of `top_msg_tbl`.
enum { kX, kY, kText, kColour, kStyle, kDelayFrames, kFramesLeft, kTotalFrames, kFont };
enum { kBannerCentred = 1, kBannerWithoutOutline = 2 };

using Row = Array<std::int16_t, 9>;

/// Returns the brightness of a banner, from 1 to 3. Banners fade in and out in steps of three
/// frames.
int banner_brightness(const Row& row) {
    constexpr int kFramesPerStep = 3, kFullBrightness = 3;
    const int elapsed_frames = row[kTotalFrames] - row[kFramesLeft];
    // Measures the distance to the nearer end. With 20 frames in total, 20, 17 and 14 frames left
    // give brightness 1, 2 and 3, and the last frame gives 1 again. A banner of fewer than 13
    // frames never reaches 3. At least one frame must be left, which `top_msg_draw` checks before
    // drawing.
    const int frames_from_end = std::min(elapsed_frames, row[kFramesLeft] - 1);
    return std::min(frames_from_end / kFramesPerStep + 1, kFullBrightness);
}

/// Returns a colour 0xRRGGBB with `brightness_thirds` thirds of its brightness.
int dimmed_colour(int colour, int brightness_thirds) {
    // Each channel is scaled separately, so that no remainder spills into the next one. One third
    // of 0xff8040 is 0x552a15.
    int result = 0;
    for (const int shift : {16, 8, 0})
        result |= ((colour >> shift & 255) * brightness_thirds / 3) << shift;
    return result;
}

void draw_banner_strip(GameLib& app, const Row& row, int brightness) {
    constexpr std::array<std::uint32_t, 3> kStripColours{0x1f000000, 0x3f000000, 0x60000000};
    constexpr int kStoredFontSize = 999;  // makes `setFont` keep the current size
    constexpr int kSpaceAbove = 7, kSpaceBelow = 13, kOverhang = 5;
    if (get(app, saved::banner_strip) != 1) return;
    // The stored size 999 is no real height, so the strip then uses the default, as it does for 0.
    // At size 24 the strip is 7 + 24 + 13 = 44 high.
    const bool has_own_size = row[kFont] > 0 && row[kFont] != kStoredFontSize;
    const int font_size = has_own_size ? row[kFont] : kBannerFontSize;
    // The strip extends beyond both sides of the screen.
    const int margin_x = app.sys->screen_ofx + kOverhang;
    fillRectRGB(app, -margin_x, row[kY] - kSpaceAbove, kCanvasWidth + 2 * margin_x,
                kSpaceAbove + font_size + kSpaceBelow, kStripColours[brightness - 1]);
}

void draw_banner(GameLib& app, const Row& row, const std::string& text) {
    const int brightness = banner_brightness(row);
    draw_banner_strip(app, row, brightness);
    setFont(app, row[kFont] ? row[kFont] : kBannerFontSize);
    setColor(app, dimmed_colour(SYSDAT::top_msg_col_tbl[row[kColour]], brightness));
    app.huti_col = 0;
    const int type = (row[kStyle] & kBannerWithoutOutline ? kPlain : kOutlined) |
                     (row[kStyle] & kBannerCentred ? kCentred : 0);
    drawString_sub(app, get_pname_chg(app, text), row[kX], row[kY], type);
    setFont(app, kRestoredFontSize);
}

// Hands the text over to the map name display instead of drawing it. The row stays reserved until
// the next call of `top_msg_draw`, where `end_banner` adds the text to the history and releases
// it.
void show_as_map_name(GameLib& app, Row& row, const std::string& text) {
    constexpr int kFrames = 96;
    app.isTopMsgMapNameSet = true;
    app.map_name_pha = 1;
    app.map_name_cnt = kFrames;
    app.map_draw_req_name = text;
    row[kFramesLeft] = 0;  // ends the banner in the next frame
}

/// Adds the text of a banner to the history, and releases the banner's row.
void end_banner(GameLib& app, Row& row, std::string& text) {
    constexpr int kVisibleKeyFrames = 300;
    log_line(app, get_pname_chg(app, text));
    keep_keys_visible(app, kVisibleKeyFrames);
    // This frees the row and the next line frees the text. Both have to happen together, or later
    // rows and texts would no longer match.
    row[kX] = kUnusedX;
    text.clear();
    --app.top_msg_tbl_cnt;
}

}  // namespace

void reserve_banner(GameLib& app, const Banner& banner) {
    constexpr int kVisibleKeyFrames = 200;
    auto& rows = app.top_msg_tbl;
    const auto row = std::ranges::find(rows, kUnusedX, [](const Row& r) { return r[kX]; });
    // If all rows are in use, the banner is dropped.
    if (row == rows.end()) return;
    const int text = static_cast<int>(row - rows.begin());
    const std::pair<int, int> columns[] = {
        {kX, banner.x},
        {kY, banner.y},
        {kText, text},
        {kColour, banner.colour},
        {kStyle, banner.style},
        {kDelayFrames, banner.delay_frames},
        {kFramesLeft, banner.frames},
        {kTotalFrames, banner.frames},
        {kFont, banner.font},
    };
    // Values have to fit into 16 bits. An x of 9999 would leave the row marked as free.
    for (const auto& [column, value] : columns) (*row)[column] = static_cast<std::int16_t>(value);
    ++app.top_msg_tbl_cnt;
    keep_keys_visible(app, kVisibleKeyFrames);
}

// Without a closing bracket, `find` returns npos, `npos + 1` wraps to 0 and the line stays whole.
// An empty text leaves its slot free for the next call.
void set_banner_text(GameLib& app, std::string_view line) {
    // The line may begin with the command that reserved the banner.
    if (line.starts_with("%T(")) line.remove_prefix(std::min(line.find(')') + 1, line.size()));
    const auto slot = std::ranges::find_if(app.top_msg, &std::string::empty);
    if (slot != app.top_msg.end()) *slot = line;
}

void top_msg_draw(GameLib& app) {
    constexpr int kVisibleKeyFrames = 3;
    const auto count_down_frames = [&](std::int16_t& frames) {
        const bool is_paused = app.rireki_disp_flg;
        // Skipping takes precedence over the pause. A skipped banner that is drawn still appears
        // for one frame, because its frames are only set to 0 after drawing. While paused, a
        // banner stays on screen at the same brightness.
        if (get(app, saved::is_skipping_text))
            frames = 0;
        else if (!is_paused)
            --frames;
    };
    keep_keys_visible(app, kVisibleKeyFrames);
    // Don't treat the message's text as new, because new text hides key presses.
    app.scr_msg_draw_cnt = app.scr_msg_draw_cnt_old = 0;
    for (std::size_t i = 0; i < app.top_msg_tbl.size(); ++i) {
        Row& row = app.top_msg_tbl[i];
        std::string& text = app.top_msg[i];
        if (row[kX] == kUnusedX) continue;
        const bool replaces_map_name = row[kX] == 0 && row[kY] == 0;
        // With a delay of 2 and 3 visible frames, calls 1 and 2 only wait, calls 3 to 5 draw, and
        // call 6 ends the banner. The check for the end comes before the map name case, which
        // would otherwise start again in each frame.
        if (row[kDelayFrames] > 0) {
            count_down_frames(row[kDelayFrames]);
        } else if (row[kFramesLeft] <= 0) {
            end_banner(app, row, text);
        } else if (replaces_map_name) {
            show_as_map_name(app, row, text);
        } else {
            draw_banner(app, row, text);
            count_down_frames(row[kFramesLeft]);
        }
    }
}

}  // namespace seirinki
