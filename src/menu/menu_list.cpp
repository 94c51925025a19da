/*
 * Runs the one list that the engine's own menus share, kept in `menu_work(app).list`.
 * `menu_list_open` replaces its rows and sets up the drag area to match, so it comes before the
 * others. Then `menu_list_ctrl` turns keys and touches into a new cursor row and an answer for the
 * caller, and `menu_list_draw` paints the rows around `first`, shifted by the current drag. The
 * list and the drag area both hold a first row, and the two have to agree.
 */
#include "menu/menu_list.h"

#include <algorithm>
#include <string>

#include "data/engine/layout.h"
#include "data/engine/scripts.h"
#include "input/drag.h"
#include "input/keys.h"
#include "menu/item_drawing.h"
#include "menu/menu_work.h"
#include "party/gear_names.h"
#include "party/gear_slots.h"
#include "party/items.h"
#include "party/names.h"
#include "platform/sound.h"
#include "render/clip.h"
#include "render/colours.h"
#include "render/patterns.h"
#include "render/shapes.h"
#include "render/text.h"
#include "render/windows.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

constexpr int kDrag = 0;  ///< the drag area that lists use
constexpr int kFrame = 10, kX = 24, kY = kPanelY + kFrame, kWidth = 560;
constexpr int kHeight = kPanelHeight - 2 * kFrame;
constexpr int kText = 18, kSmallText = 14;
constexpr int kWhite = 0xffffff, kGold = 0xf3d98a, kRed = 0xff8a70, kGrey = 0xa0a8c8;

/// Takes the cursor to a row; when it is there already, that is a choice.
ListAnswer move_to(MenuList& list, int row) {
    const bool again = row == list.idx;
    list.idx = row;
    return again ? ListAnswer::chosen : ListAnswer::moved;
}

void keep_cursor_visible(GameLib& app, MenuList& list) {
    // Scrolls no further than needed. With 5 visible rows and the cursor on row 7, `first` must
    // lie between 3 and 7, so 0 becomes 3 while 4 stays.
    list.first = std::clamp(list.first, std::max(0, list.idx - list.visible + 1), list.idx);
    app.sys->drag_lists[kDrag].first = list.first;
}

/// Up and down walk through the list and around its ends.
int walked(const GameLib& app, const MenuList& list) {
    const int rows = static_cast<int>(list.rows.size());
    const bool up = app.joyNowTrg & kUp, down = app.joyNowTrg & kDown;
    // `rows` is added so that the remainder can't be negative: in a list of 5, up from row 0 gives
    // (0 - 1 + 5) % 5 = 4. Both keys together cancel out. An empty list would divide by zero, so
    // `menu_list_ctrl` returns before it gets here.
    return (list.idx + down - up + rows) % rows;
}

std::string value_of(const GameLib& app, const ListItemData& row) {
    if (row.removeFlag) return "";
    if (row.index < 0) return row.amount == 0 ? "" : "×" + std::to_string(row.amount);
    const Gear gear = gear_of(row.itemID);
    return (gear == Gear::weapon ? "攻撃力 " : "防御力 ") + gear_value_text(app, gear, row.index);
}

// The order of the checks matters: a row without an item is an empty place whatever its other
// fields say, and `index` decides between a plain item and gear only after that.
void draw_name(GameLib& app, const ListItemData& row, int x, int y) {
    setFont(app, kText);
    setColor(app, row.itemID < 0 ? kGrey : kWhite);
    if (row.itemID < 0) return drawString(app, "なし", x, y);
    if (row.removeFlag) return drawString(app, "装備を外す", x, y);
    if (row.index < 0) return drawString(app, GetItemName(row.itemID), x, y);
    const Gear gear = gear_of(row.itemID);
    const int record = piece_at(app, gear, row.index).record;
    setColor(app, SYSDAT::col_tbl[slots_colour(app, gear, record)]);
    draw_gear_name(app, gear, row.index, x, y, kPlain);
}

void draw_row(GameLib& app, const ListItemData& row, int y, int height, bool selected) {
    constexpr int kIconZoom = 62, kIcon = 42, kNameX = kX + 64;
    if (selected) fillRectGradationRGB(app, kX, y, kWidth, height, kGold, kGold, 45, 5, 1);
    const int middle = y + height / 2;
    if (row.itemID >= 0)
        draw_ptn_sub2(app, get_item_icon(row.itemID), kX + 12, middle - kIcon / 2, kIconZoom,
                      kIconZoom, 0, 100, 100);
    draw_name(app, row, kNameX, middle - kText / 2);

    const int right = kX + kWidth - 14;
    setFont(app, kSmallText);
    if (row.charaID >= 0) {
        setColor(app, kGold);
        drawStringRight(app, get_chr_name(app, row.charaID) + "が装備中", right, middle - kText);
    }
    if (row.marked) {
        setColor(app, kRed);
        drawStringRight(app, "捨てる", right, middle - kText);
    }
    setColor(app, kWhite);
    const bool two_lines = row.charaID >= 0 || row.marked;
    drawStringRight(app, value_of(app, row), right, middle + (two_lines ? 3 : -kSmallText / 2));
}

}  // namespace

void menu_list_open(GameLib& app, ListData rows, const ScrollLayoutData& layout) {
    MenuList& list = menu_work(app).list;
    // `idx` and `first` aren't named here, so they go back to 0. The division drops a row that
    // fits only in part: a height of 430 at a pitch of 60 gives 7.
    list = {.rows = std::move(rows),
            .pitch = layout.margin_y,
            .visible = layout.main_h / layout.margin_y};
    // Counts `list.rows`, because `rows` has been moved from.
    drag_button_init(app, kDrag, true, kWidth, list.pitch, static_cast<int>(list.rows.size()),
                     list.visible, 1, 0);
}

ListAnswer menu_list_ctrl(GameLib& app) {
    MenuList& list = menu_work(app).list;
    if (list.rows.empty()) return ListAnswer::nothing;
    if (app.joyTrg & kSelect) return ListAnswer::chosen;

    const Box place{kX, kY, kWidth, list.visible * list.pitch};
    drag_area_set(app, kDrag, place, place);
    drag_area_set_cells(app, kDrag, {0, 0, kWidth, list.pitch}, list.visible, 1, 0, list.pitch);
    const int tapped = drag_button_ctrl(app, kDrag, list.first, list.idx, true, 6);
    ListAnswer answer = ListAnswer::nothing;
    if (tapped >= 0) answer = move_to(list, list.first + tapped);
    // Keys come after the touch and start from the row it took. `walked` returns the same row when
    // no key is pressed or the list has a single row; without this test that would count as a
    // choice.
    if (const int row = walked(app, list); row != list.idx) {
        answer = move_to(list, row);
        keep_cursor_visible(app, list);
    }
    if (answer == ListAnswer::moved) snd_req_sub(app, sound::cursor, kChannelEffect);
    return answer;
}

ListItemData* menu_list_selected(GameLib& app) {
    MenuList& list = menu_work(app).list;
    // The pointer leads into the vector, so it is good only until `menu_list_open` replaces the
    // rows.
    return list.rows.empty() ? nullptr : &list.rows[static_cast<std::size_t>(list.idx)];
}

void menu_list_draw(GameLib& app) {
    const MenuList& list = menu_work(app).list;
    window_draw(app, kX - kFrame, kPanelY, kWidth + 2 * kFrame, kPanelHeight, kWindowPanel);
    setClipPush(app);
    setClip(app, kX, kY, kWidth, kHeight);
    // While the list is dragged, a row shows in part at each end.
    const int end = std::min(static_cast<int>(list.rows.size()), list.first + list.visible + 1);
    for (int i = std::max(0, list.first - 1); i < end; ++i) {
        const int y = kY + (i - list.first) * list.pitch + drag_button_offset(app, kDrag);
        draw_row(app, list.rows[static_cast<std::size_t>(i)], y, list.pitch, i == list.idx);
    }
    setClipPop(app);
}

}  // namespace seirinki
