#include "input/cursor.h"

#include <algorithm>
#include <array>
#include <compare>
#include <span>
#include <utility>

#include "input/buttons.h"
#include "platform/sound.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

constexpr int kGridSize = MenuCursor::kGridSize;

struct PageTag {
    int tag;
    std::int64_t direction;
};
constexpr std::array<PageTag, 4> kPageTags{{{key_tag::page_right, kRight},
                                            {key_tag::page_left, kLeft},
                                            {key_tag::page_down, kDown},
                                            {key_tag::page_up, kUp}}};

bool has_key_with_tag(const VirtualKeys& keys, int tag) { return keys.tag_typ_flg & (1 << tag); }

std::int64_t page_turn_directions(const VirtualKeys& keys) {
    std::int64_t bits = 0;
    for (const PageTag& page : kPageTags) {
        if (has_key_with_tag(keys, page.tag)) bits |= page.direction;
    }
    return bits;
}

void add_trigger(GameLib& app, std::int64_t bits) {
    for (std::int64_t* mask : {&app.joyTrg, &app.joyAddTrg, &app.joyNowTrg}) *mask |= bits;
    app.sys->gpad_joy_mem |= bits;
}

const KeySlot* key_under_cursor(const gameSystem& sys) {
    const int key = sys.check_key_dim_tbl[sys.check_dim_key_csr_y][sys.check_dim_key_csr_x];
    return sys.check_key_dim_y == 0 || key < 0 ? nullptr : &sys.sys_button_key[key];
}

/// Stores the item under the cursor for the menu, and plays a sound if `audible` is set.
void gpad_csr_move_num_set(GameLib& app, bool audible) {
    const KeySlot* key = key_under_cursor(*app.sys);
    if (!key) return;
    app.sys->shared_data._selNum = app.selNum = key->item;
    if (audible) snd_req_sub(app, sound::cursor, kChannelEffect);
}

struct CursorStep {
    int column, row;
    std::int64_t exit_direction = 0;  ///< the direction in which the cursor left the menu, or 0
};

/// Returns the first cell with a key on the way from this cell. Each row is filled from the left,
/// so its empty cells are at its end.
CursorStep skip_empty_cells(const gameSystem& sys, int dx, int dy, int column, int row) {
    std::int64_t exit_direction = 0;
    const auto is_empty = [&] {
        return column >= kGridSize || sys.check_key_dim_tbl[row][column] < 0;
    };
    while (is_empty()) {
        if (dx > 0) {  // past the end of the row: continue at its start
            if (column == 0) break;
            column = 0;
            exit_direction = kRight;
        } else if (dx < 0 || !sys.gpad_cur_loop_typ) {  // to the last key of the row
            if (column == 0) break;
            --column;
            exit_direction = kLeft;
        } else if (dy > 0) {  // down into a shorter row: continue at the top
            if (row == 0) break;
            row = 0;
            exit_direction = kDown;
        } else {  // up into a shorter row: continue further up
            if (row == 0) break;
            --row;
            exit_direction = kUp;
        }
    }
    return {column, row, exit_direction};
}

/// Moves the cursor by one column or row. At an edge, a new press wraps around to the opposite
/// edge. A held key doesn't wrap, but it does turn pages.
void dim_key_csr_move(GameLib& app, int dx, int dy, bool is_repeat) {
    gameSystem& sys = *app.sys;
    const int rows = sys.check_key_dim_y;
    if (rows == 0 || (dx == 0 && dy == 0)) return;

    int column = sys.check_dim_key_csr_x + dx;
    if (column < 0) column += kGridSize;
    const int row_before = sys.check_dim_key_csr_y;
    int row = row_before + dy;
    if (row < 0) row = rows - 1;
    if (row >= rows) row = 0;

    const CursorStep step = skip_empty_cells(sys, dx, dy, column, row);
    const std::int64_t page_turn = step.exit_direction & page_turn_directions(sys);
    const int x_change = step.column - sys.check_dim_key_csr_x, y_change = step.row - row_before;
    // At an edge, the cursor moves against the pressed direction.
    const bool has_wrapped = dx != 0 ? x_change * dx < 0 : y_change * dy < 0;
    if (is_repeat && !page_turn && has_wrapped) return;
    if (page_turn) add_trigger(app, page_turn);
    const bool moved = x_change != 0 || y_change != 0;
    sys.check_dim_key_csr_x = step.column;
    sys.check_dim_key_csr_y = step.row;
    if (moved && sys.dim_key_flg) gpad_csr_move_num_set(app, sys.gpad_cur_snd_ok && !page_turn);
}

/// Moves the cursor to an item or, if no key has this item, to the first key.
void select_item(gameSystem& sys, int item) {
    sys.check_dim_key_csr_x = sys.check_dim_key_csr_y = 0;
    for (int row = 0; row < sys.check_key_dim_y; ++row) {
        for (int column = 0; column < kGridSize; ++column) {
            const int key = sys.check_key_dim_tbl[row][column];
            if (key < 0 || sys.sys_button_key[key].item != item) continue;
            sys.check_dim_key_csr_x = column;
            sys.check_dim_key_csr_y = row;
            return;
        }
    }
}

/// Moves the cursor to the item that a screen has requested, once the requested time is over.
void apply_cursor_request(gameSystem& sys) {
    if (sys.check_dim_key_csr_num < 0) return;
    int& wait = sys.check_dim_key_csr_num_chg_wait;  // in frames; -1 = until the screen has keys
    if (wait > 0) {
        --wait;
        return;
    }
    if (wait < 0 && sys.check_key_dim_y == 0) return;
    wait = 0;
    select_item(sys, std::exchange(sys.check_dim_key_csr_num, -1));
}

void handle_confirm(GameLib& app) {
    gameSystem& sys = *app.sys;
    const bool was_pressed = std::exchange(sys.sys_menu_csr_select, false);
    if (!was_pressed) return;
    sys.sys_key_flg = MenuCursor::Button::idle;
    sys.sys_menu_csr_add_x = sys.sys_menu_csr_add_y = 0;
    const KeySlot* key = sys.dim_key_flg ? key_under_cursor(sys) : nullptr;
    if (key) {
        sys_key_chk(app, {key->touch_area.x, key->touch_area.y});
    } else {
        const std::int64_t bits = gpad_joy_data_get(app, sys.gpad_btn_num).bits;
        app.joyTrg |= bits;
        app.joyNowTrg |= bits;
        sys.gpad_joy_mem |= bits;
    }
}

/// Presses the on-screen key that belongs to the pressed direction, if there is one, such as a key
/// that turns the page.
void btntrg_tag_typ_set(GameLib& app) {
    const gameSystem& sys = *app.sys;
    const int dx = sys.sys_menu_csr_add_x, dy = sys.sys_menu_csr_add_y;
    for (const CursorDirection& direction : kCursorDirections) {
        const int tag = direction.key_tag;
        if (direction.dx == dx && direction.dy == dy && has_key_with_tag(sys, tag))
            add_trigger(app, dim_key_tag_joy_get(app, tag));
    }
}

/// Sets the key bits of the button that was just pressed, or presses the back key.
void handle_button_press(GameLib& app) {
    gameSystem& sys = *app.sys;
    if (sys.sys_key_flg != MenuCursor::Button::pressed) return;
    sys.sys_key_flg = MenuCursor::Button::held;
    sys.sys_move_key_timer = 0;
    const HeldKeys keys = gpad_joy_data_get(app, sys.gpad_btn_num);
    add_trigger(app, keys.bits & ~page_turn_directions(sys));
    btntrg_tag_typ_set(app);
    if (!keys.presses_back || sys.menu_ok_wait > 0) return;
    constexpr int kBackCooldown = 2;
    sys.menu_ok_wait = kBackCooldown;
    sys.on_back_pressed(app, BackSource::pad);
}

void add_held_keys(GameLib& app) {
    gameSystem& sys = *app.sys;
    std::int64_t bits = gpad_joy_data_get(app).bits & ~page_turn_directions(sys);
    for (std::size_t i = 0; i < kCursorDirections.size(); ++i) {
        if (sys.gpad_button_selected[i])
            bits |= dim_key_tag_joy_get(app, kCursorDirections[i].key_tag);
    }
    app.joy |= bits;
    app.joyAdd |= bits;
    sys.gpad_joy_mem |= bits;
}

/// Switches the cursor's repeat to a direction that is still held. The direction it was repeating
/// may have been released while another direction or the confirm button is held.
void update_repeat_direction(gameSystem& sys) {
    int &x = sys.sys_menu_csr_add_x_old, &y = sys.sys_menu_csr_add_y_old;
    if (x == 0 && y == 0) return;
    CursorDirection held{};
    for (std::size_t i = 0; i < kCursorDirections.size(); ++i) {
        if (!sys.gpad_button_selected[i]) continue;
        held = kCursorDirections[i];
        if (held.dx == x && held.dy == y) return;
    }
    x = held.dx;
    y = held.dy;
}

/// Repeats a held direction: the cursor moves at once, again after 12 frames and then every 8
/// frames.
void repeat_move(GameLib& app) {
    constexpr int kFirstRepeat = 12, kRepeatInterval = 8;
    gameSystem& sys = *app.sys;
    if (sys.sys_key_flg != MenuCursor::Button::idle) {
        const bool is_first = sys.sys_move_key_timer == 0;
        const bool is_repeat = sys.sys_move_key_timer == kFirstRepeat;
        if (is_first) {
            sys.sys_menu_csr_add_x_old = sys.sys_menu_csr_add_x;
            sys.sys_menu_csr_add_y_old = sys.sys_menu_csr_add_y;
        }
        if (is_repeat) {
            sys.sys_move_key_timer = kFirstRepeat - kRepeatInterval;
            update_repeat_direction(sys);
        }
        if (is_first || is_repeat) {
            dim_key_csr_move(app, sys.sys_menu_csr_add_x_old, sys.sys_menu_csr_add_y_old,
                             is_repeat);
        }
        sys.sys_menu_csr_add_x = sys.sys_menu_csr_add_y = 0;
    }
    if (sys.sys_key_flg == MenuCursor::Button::released) sys.sys_key_flg = MenuCursor::Button::idle;
    ++sys.sys_move_key_timer;
}

/// Repeats a held confirm button: it acts at once, again after 16 frames and then every 15 frames.
void repeat_confirm(GameLib& app) {
    constexpr int kFirstRepeat = 16, kRepeatInterval = 15;
    app.joyCntPad = app.joyPad = 0;
    // The frames until the next repetition, plus `kPause`. A button that is released and pressed
    // again within these frames counts as held.
    std::int64_t& frames_left = app.joyCntPadCnt;
    constexpr int kPause = kRepeatInterval - 1;
    if (frames_left > 0) --frames_left;
    if (!Input_GetButton(app, Button::confirm)) return;
    app.joyPad = kSelect;
    if (frames_left > kPause) return;
    app.joyCntPad = kSelect;
    frames_left = frames_left == 0 ? kFirstRepeat + kPause : frames_left + kRepeatInterval;
}

/// The rounded position of an on-screen key.
struct KeyPosition {
    int line, column, key;
    auto operator<=>(const KeyPosition&) const = default;
};
using KeyPositions = std::array<KeyPosition, VirtualKeys::KEY_ALL_WORK_IDX>;

/// Stores the positions of all keys that the cursor can reach in `positions`, line by line. Returns
/// the part that is used.
std::span<const KeyPosition> sort_keys_by_position(const gameSystem& sys, KeyPositions& positions) {
    constexpr int kGridPixels = 4;  // positions are rounded to this many pixels
    std::size_t count = 0;
    for (int key = KEY_DIR_SELECT; key < KEY_DIR_31; ++key) {
        const KeySlot& slot = sys.sys_button_key[key];
        const bool menu_key = key == KEY_DIR_SELECT || key >= KEY_DIR_0;
        if (!menu_key || slot.item == -1 || !slot.touch_area.is_set()) continue;
        if (slot.touch_area.x < 0 || slot.touch_area.y < 0) continue;
        positions[count] = {slot.touch_area.y / kGridPixels, slot.touch_area.x / kGridPixels, key};
        ++count;
    }
    const std::span used = std::span(positions).first(count);
    std::ranges::sort(used);
    return used;
}

}  // namespace

void check_dim_key_get(GameLib& app) {
    gameSystem& sys = *app.sys;
    KeyPositions buffer;
    const std::span<const KeyPosition> positions = sort_keys_by_position(sys, buffer);
    for (auto& row : sys.check_key_dim_tbl) row.fill(-1);
    int row = -1, column = 0;
    for (std::size_t i = 0; i < positions.size(); ++i) {
        const KeyPosition& position = positions[i];
        const bool same_line = i > 0 && positions[i - 1].line == position.line;
        const bool same_position = same_line && positions[i - 1].column == position.column;
        if (same_position) continue;
        if (!same_line) {
            if (row + 1 == kGridSize) break;
            ++row;
            column = 0;
        }
        if (column == kGridSize) continue;
        sys.check_key_dim_tbl[row][column] = position.key;
        ++column;
    }
    sys.check_key_dim_y = row + 1;
    apply_cursor_request(sys);
}

void dim_key_move_ctrl(GameLib& app) {
    gameSystem& sys = *app.sys;
    if (sys.menu_ok_wait > 0) --sys.menu_ok_wait;
    sys.gpad_joy_mem = 0;

    handle_confirm(app);
    handle_button_press(app);
    add_held_keys(app);
    repeat_move(app);

    // Screens request these for a single frame.
    sys.dim_key_flg = false;
    sys.tag_typ_flg = 0;
    sys.gpad_cur_snd_ok = true;
    sys.gpad_cur_loop_typ = false;
    sys.gpad_joy_act.fill(0);
    if (sys.gpad_joy_mem) {
        begin_button_use(sys);
    } else if (sys.gpad_btn_on_cnt > 0 && sys.gpad_btn_on_cnt != kButtonsInUse) {
        --sys.gpad_btn_on_cnt;
    }
    repeat_confirm(app);
}

void check_dem_key_csr_pos_set(GameLib& app, int num, int wait) {
    app.sys->check_dim_key_csr_num = num;
    app.sys->check_dim_key_csr_num_chg_wait = wait;
}

std::int64_t dim_key_tag_joy_get(const GameLib& app, int tag) {
    if (tag == 0) return 0;
    constexpr int kMaskBits = 64;
    for (int key = 1; key < kMaskBits; ++key) {
        const KeySlot& slot = app.sys->sys_button_key[key];
        if (slot.item != -1 && slot.tag == tag) return std::int64_t{1} << key;
    }
    return 0;
}

}  // namespace seirinki
