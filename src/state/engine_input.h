#pragma once

// State that the input layer keeps between frames. The key masks that the game reads are in
// input.h.

#include "state/types.h"

namespace rt {
class Devices;
}

namespace seirinki {
struct GameLib;

/// A place on the virtual screen; x is -1 for none.
struct Point {
    int x = -1, y = -1;
    bool there() const { return x != -1; }
    friend bool operator==(Point, Point) = default;
};

/// A rectangle on the virtual screen; x is -1 for none.
struct Box {
    int x = -1, y = -1, width = -1, height = -1;

    bool there() const { return x != -1; }
    /// Whether the point lies inside the box or on one of its edges.
    bool touches(Point p) const {
        return there() && p.x >= x && p.x <= x + width && p.y >= y && p.y <= y + height;
    }
    /// Whether the point lies inside the box or on its left or upper edge. The other edges belong
    /// to the neighbouring boxes.
    bool holds(Point p) const {
        return there() && p.x >= x && p.x < x + width && p.y >= y && p.y < y + height;
    }
    /// Whether the point lies inside the box and on none of its edges.
    bool encloses(Point p) const {
        return there() && p.x > x && p.x < x + width && p.y > y && p.y < y + height;
    }
    bool overlaps(const Box& other) const {
        return x < other.x + other.width && other.x < x + width && y < other.y + other.height &&
               other.y < y + height;
    }
};

/// The state of a finger, or of the mouse in its place, in this frame.
struct TouchRecord {
    enum class Phase { began, moved, ended };
    int finger = 0;
    Vec2 position{0};  ///< pixels from the bottom left
    Phase phase = Phase::began;
};

/// The devices as the game polls them, once a frame.
struct InputReader {
    static constexpr int TAPMAX = 30;

    const rt::Devices* devices = nullptr;  ///< of the machine that runs the game
    bool typing = false;                   ///< a text field receives the keys at the moment
    Array<TouchRecord, TAPMAX> touch_records{};
    int touchCount = 0;
    Array<TouchRecord, TAPMAX> down{};  ///< fingers reported as begun and not yet as ended
    int down_count = 0;
    std::uint32_t unheard = 0;  ///< bits of touch slots that are ignored until their fingers lift
};

/// Up to three fingers, tracked from touching down to lifting.
struct TouchTracker {
    Array<int, 3> tracked_finger{-1, -1, -1};
    Array<Point, 3> tracked_at{};
    Array<int, 3> tracked_since{};  ///< the frame in which each came down
    int guide = 0;                  ///< the finger that steers on the map
    Array<int, 3> touch_pos_x{-1, -1, -1}, touch_pos_y{-1, -1, -1};
    Array<int, 3> first_touch_pos_x{-1, -1, -1}, first_touch_pos_y{-1, -1, -1};
    Array<int, 3> last_touch_pos_x{-1, -1, -1}, last_touch_pos_y{-1, -1, -1};
    int all_touch_pos_x = -1, all_touch_pos_y = -1;
    int last_tap_x = 0, last_tap_y = 0;
    bool tapped = false;  ///< a finger touched or moved to `last_tap`, not shown by an effect yet
    int pinch_flg = 0;    ///< 0 none, 1 steady, 2 fingers closing, 3 fingers opening
    float pinch_dist = 0, pinch_old_dist = 9999;
    bool touched_before = false;  ///< a finger was down in the frame before
    uint8_t touch_mode = 1;       ///< 1: a tap on a menu item chooses it at once

    /// Where the `guide` finger touched down, if it did so in this frame.
    Point came_down() const { return {first_touch_pos_x[guide], first_touch_pos_y[guide]}; }
};

/// An area of the screen that reacts to a finger.
struct KeySlot {
    Box hit;         ///< the area that is tested for fingers; larger under the cursor
    Box registered;  ///< the area as drawn, cut off at the edges of the screen
    int clip_x = 0, clip_y = 0;
    int item = -1;  ///< its number in a menu, for the cursor
    int tag = 0;
    int handler = 0;
    bool pressed = false;
    bool stale = false;  ///< not drawn again in this frame yet
    Point press, last;
};

/// The keys on the screen, and how fingers press them.
struct VirtualKeys {
    static constexpr int KEY_ALL_WORK_IDX = 122;

    Array<KeySlot, KEY_ALL_WORK_IDX> sys_button_key{};
    Array<int, 3> finger_key{-1, -1, -1};  ///< the key that each tracked finger holds
    int64_t sys_on_key_buff = 0, sys_off_key_buff = 0, up_sys_key_buff = 0, end_off_key = 0;
    int registry_wait = 0;                          ///< frames in which touches don't count
    int sys_key_req_num = -1, sys_key_req_tag = 0;  ///< item and tag of the next key that is drawn
    bool dim_key_flg = false;                       ///< there are keys that the cursor can move to
    int tag_typ_flg = 0;                            ///< bit t: a key with tag t was drawn
    int64_t old_key = 0;                            ///< direction last made by the virtual pad
};

/// A pad's buttons, or keys in their place, as twelve logical buttons: up, right, down, left, A-H.
struct PadLayer {
    static constexpr int kButtons = 12;

    Array<bool, kButtons> gpad_button_selected{};
    Array<int8_t, 6> held_as{-1, -1, -1, -1, -1, -1};  ///< the logical button that each one presses
    Array<int8_t, kButtons> gpad_joy_act{};  ///< 0 not offered by the screen, else request type + 1
    int gpad_btn_num = -1;                   ///< the button pressed last
    int64_t gpad_joy_mem = 0;                ///< key bits that buttons made in this frame
    int gpad_btn_on_cnt = 0;  ///< above 0 while the player uses buttons instead of fingers
};

/// The cursor that moves between the keys on the screen.
struct MenuCursor {
    enum class Button { idle, pressed, held, released };
    static constexpr int kCells = 10;

    Array<int, kCells, kCells> check_key_dim_tbl{};  ///< key slots by row and column, -1 for none
    int check_key_dim_y = 0;                         ///< rows in use
    int check_dim_key_csr_x = 0, check_dim_key_csr_y = 0;
    int check_dim_key_csr_num = -1, check_dim_key_csr_num_chg_wait = 0;
    int sys_menu_csr_add_x = 0, sys_menu_csr_add_y = 0;
    int sys_menu_csr_add_x_old = 0, sys_menu_csr_add_y_old = 0;
    bool sys_menu_csr_select = false;  ///< confirm was pressed
    Button sys_key_flg = Button::idle;
    int sys_move_key_timer = 0;
    int menu_ok_wait = 0;
    bool gpad_cur_snd_ok = true, gpad_cur_loop_typ = false;
};

enum class BackFrom { keyboard, pad };

/// Presses of the back key that haven't been handled yet.
struct BackKey {
    /// Handles a press. The host sets this function, because the input code doesn't depend on the
    /// screens that a press may close.
    void (*back_pressed)(GameLib& app, BackFrom from) = [](GameLib&, BackFrom) {};
    int64_t backKeyTrg = 0;
    int not_back_cnt = 0, key_event_back_wait = 0;
    bool sys_key_back_button = false;
    int back_enable_flg = 0;  ///< the quit dialog may be opened
    bool dataDownLoadCancel = false;
};

/// The cells of a drag area that can be tapped, in rows of `columns`.
struct DragGrid {
    int cells = 0, columns = 0, pitch_x = 0, pitch_y = 0;
    Box cell;  ///< the first cell, relative to the corner of the area
};

/// An area of the screen that can be dragged and flicked.
struct DragArea {
    bool set = false, stale = false;
    Box begin, go_on;  ///< where a drag may begin, and where it may go on
    DragGrid grid;
    Point start, end;
    int touch = -1;
    bool dragging = false;
    int time = 0;
    int wait = 5;  ///< number of queries that are still ignored
};

/// A list that follows the finger, glides on and stops at a whole row.
struct DragList {
    bool vertical = false;
    int width = 0, height = 0;  ///< of a cell
    int items = 0, columns = 1, rows = 1;
    int first = 0;         ///< first visible item
    int stat = 0;          ///< last result of its drag area
    float speed = 0;       ///< pixels a frame
    float offset = 0;      ///< pixels that the list is drawn away from `first`
    float snap_speed = 0;  ///< pixels a frame towards the next whole row
};

struct DragLists {
    Array<DragArea, 3> drag_areas{};
    Array<DragList, 3> drag_lists{};
};

/// The whole input state, as a part of the engine object.
struct EngineInput : InputReader,
                     TouchTracker,
                     VirtualKeys,
                     PadLayer,
                     MenuCursor,
                     BackKey,
                     DragLists {
    float timeAmplitude = 0;  ///< time in seconds that drives everything that sways
};

}  // namespace seirinki
