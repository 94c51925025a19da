/*
 * Runs a scrolling list: it keeps the cursor and the scroll position together and reports what the
 * player did with them. `scroll_init` has to come first; after that `scroll_list_ctrl` handles the
 * input and `draw` shows the result. The position while dragging lives in `app.sys`, in the drag
 * area 0, and `first_row_` is this object's copy of it. All lists share that area, so just one can
 * be in use at a time.
 */
#include "menu/engine/pick_list.h"

#include <algorithm>

#include "data/engine/layout.h"
#include "input/drag.h"
#include "input/key_masks.h"
#include "input/keys.h"
#include "menu/engine/key_layout.h"
#include "platform/sound.h"
#include "render/clip.h"
#include "render/shapes.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

constexpr int kDragArea = 0, kTapTolerance = 6;
constexpr const ScrollLayoutData& kLayout = SYSDAT::layout.item.listData;
// The division rounds down, so only rows that are visible in full are counted.
constexpr int kRowsInView = kLayout.main_h / kLayout.margin_y;

}  // namespace

int PickList::height() const { return kLayout.main_h; }

void PickList::scroll_init(GameLib& app, int x, int y, int width, int rows, int cursor) {
    x_ = x;
    y_ = y;
    width_ = width;
    rows_ = rows;
    // The inner `max` keeps the range valid for an empty list, whose cursor is 0.
    cursor_ = std::clamp(cursor, 0, std::max(0, rows - 1));
    constexpr bool kIsVertical = true;
    constexpr int kFirstItem = 0;
    drag_button_init(app, kDragArea, kIsVertical, width, kLayout.margin_y, rows, kRowsInView,
                     kLayout.X_MAX, kFirstItem);
    // Needs the drag list that was set up just before, and has to run before `first_row_` copies
    // its result.
    scroll_to_cursor(app);
    first_row_ = app.sys->drag_lists[kDragArea].first_item;
    // The list ignores taps at first: the second tap of a double tap that opened it must not choose
    // a row.
    constexpr int kTapDelayFrames = 14;
    app.sys->drag_areas[kDragArea].wait = kTapDelayFrames;
}

void PickList::scroll_to_cursor(GameLib& app) const {
    int& first = app.sys->drag_lists[kDragArea].first_item;
    // The lower limit puts the cursor on the last visible row, the upper one on the first. With
    // seven rows in view and the cursor on 9, a first row of 0 becomes 3, while 5 stays as it is.
    first = std::clamp(first, std::max(0, cursor_ - kRowsInView + 1), cursor_);
}

PickList::Event PickList::scroll_list_ctrl(GameLib& app) {
    const Box area{x_, y_, width_, kLayout.main_h};
    const DragGrid rows{.cells = kRowsInView,
                        .columns = 1,
                        .pitch_y = kLayout.margin_y,
                        .cell = {0, 0, width_, kLayout.margin_y}};
    drag_area_set(app, kDragArea, area, area, rows);
    constexpr bool kCanBeFlicked = true;
    // Scrolling changes `first_row_`. It also moves the cursor, so that the cursor stays visible.
    const int previous_cursor = cursor_;
    const int tapped_row =
        drag_button_ctrl(app, kDragArea, first_row_, cursor_, kCanBeFlicked, kTapTolerance);
    // An empty list can't report `chosen`, so callers may look up the row of the cursor when they
    // get it.
    if (rows_ == 0) return Event::nothing;
    if (tapped_row >= 0) {
        // `tapped_row` counts from the top of the view: with `first_row_` at 3, a tap on row 2
        // means row 5.
        cursor_ = first_row_ + tapped_row;
        return cursor_ == previous_cursor ? Event::chosen : Event::tapped;
    }
    if (app.joyTrg & kSelect) return Event::chosen;
    const int step = pressed_step(app, kUp, kDown);
    const int next_row = next_index(cursor_, step, rows_, is_only_repeat(app));
    if (next_row != cursor_) {
        cursor_ = next_row;
        scroll_to_cursor(app);
        first_row_ = app.sys->drag_lists[kDragArea].first_item;
        // Only movement by key makes a sound here. After `tapped`, the sound is up to the caller.
        snd_req_sub(app, sound::cursor, kChannelEffect);
    }
    return cursor_ == previous_cursor ? Event::nothing : Event::moved;
}

void PickList::draw(GameLib& app, const std::function<void(int row, const Box& area)>& row) const {
    // Copies, so that the shift during a movement affects this frame's picture and not the list
    // itself.
    int x = x_, y = y_, first = first_row_;
    drag_button_draw_ctrl(app, kDragArea, x, y, first);  // changes them while the list moves
    setClipPush(app);
    setClip(app, x_ - 4, y_ - 2, width_ + 8, kLayout.main_h + 2);
    // Also draw one row above and one below, because they are partly visible while the list moves.
    for (int i = std::max(0, first - 1); i < std::min(rows_, first + kRowsInView + 1); ++i)
        row(i, {x, y + (i - first) * kLayout.margin_y, width_, kRowHeight});
    setClipPop(app);
    // Drawn after the clip is removed, because the bar lies outside it. The condition also keeps
    // the divisor in `draw_scroll_bar` above zero.
    if (rows_ > kRowsInView) draw_scroll_bar(app, first);
}

void PickList::draw_scroll_bar(GameLib& app, int first_row) const {
    constexpr int kBarWidth = 6, kBarGap = 6, kGold = 0xe0ac48, kNight = 0x0c1030;
    const int bar_height = kLayout.main_h * kRowsInView / rows_;
    // With a height of 400 and 8 of 20 rows in view, the bar is 160 high. A first row of 6 puts it
    // at 240 * 6 / 12 = 120, and the last possible one, 12, at 240, flush with the bottom.
    const int bar_offset = (kLayout.main_h - bar_height) * first_row / (rows_ - kRowsInView);
    const int bar_x = x_ + width_ + kBarGap;
    const auto fill = [&](int top, int height, int colour) {
        constexpr int kOpaque = 255;
        fillRect_halfRGB(app, bar_x, top, kBarWidth, height, colour, kOpaque);
    };
    fill(y_, kLayout.main_h, kNight);
    fill(y_ + bar_offset, bar_height, kGold);
}

}  // namespace seirinki
