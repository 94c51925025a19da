#pragma once

// State that the input code keeps between frames. input.h has the key masks that the rest of the
// game reads.

#include "state/types.h"

namespace rt {
class Devices;
}

namespace seirinki {
struct GameLib;

/// A position on the virtual screen; x is -1 if there is none.
struct Point {
    int x = -1, y = -1;
    bool is_set() const { return x != -1; }
    friend bool operator==(Point, Point) = default;
};

/// A rectangle on the virtual screen; x is -1 if there is none.
struct Box {
    int x = -1, y = -1, width = -1, height = -1;

    bool is_set() const { return x != -1; }
    /// Whether the point lies inside the box or on one of its edges.
    bool touches(Point p) const {
        return is_set() && p.x >= x && p.x <= x + width && p.y >= y && p.y <= y + height;
    }
    /// Whether the point lies inside the box or on its left or upper edge. The other edges belong
    /// to the neighbouring boxes.
    bool contains(Point p) const {
        return is_set() && p.x >= x && p.x < x + width && p.y >= y && p.y < y + height;
    }
    /// Whether the point lies inside the box and on none of its edges.
    bool encloses(Point p) const {
        return is_set() && p.x > x && p.x < x + width && p.y > y && p.y < y + height;
    }
    bool overlaps(const Box& other) const {
        return x < other.x + other.width && other.x < x + width && y < other.y + other.height &&
               other.y < y + height;
    }
};

/// The state of a finger in this frame. The mouse counts as a finger.
struct TouchRecord {
    enum class Phase { began, moved, ended };
    int finger = 0;
    Vec2 position{0};  ///< in pixels from the bottom left
    Phase phase = Phase::began;
};

/// The input devices, which the game polls once per frame.
struct InputReader {
    static constexpr int TAPMAX = 30;

    const rt::Devices* devices = nullptr;  ///< the devices of the computer that runs the game
    bool is_typing = false;                ///< a text field is receiving the keys
    Array<TouchRecord, TAPMAX> touch_records{};
    int touchCount = 0;
    Array<TouchRecord, TAPMAX> down{};  ///< fingers that are touching the screen
    int down_count = 0;
    /// Bit n is set while touch slot n is ignored, until its finger is lifted.
    std::uint32_t ignored_touches = 0;
};

/// Up to three fingers, tracked from touching the screen until they are lifted.
struct TouchTracker {
    Array<int, 3> tracked_finger{-1, -1, -1};
    Array<Point, 3> tracked_position{};
    Array<int, 3> tracked_since_frame{};  ///< the frame in which each finger touched the screen
    int steering_finger = 0;              ///< the finger that steers the party on the map
    Array<int, 3> touch_pos_x{-1, -1, -1}, touch_pos_y{-1, -1, -1};
    Array<int, 3> first_touch_pos_x{-1, -1, -1}, first_touch_pos_y{-1, -1, -1};
    Array<int, 3> last_touch_pos_x{-1, -1, -1}, last_touch_pos_y{-1, -1, -1};
    int all_touch_pos_x = -1, all_touch_pos_y = -1;
    int last_tap_x = 0, last_tap_y = 0;
    /// Whether a finger has touched a new position since the tap effect was last shown.
    bool has_new_touch_position = false;
    int pinch_flg = 0;  ///< pinch gesture: 0 = none, 1 = steady, 2 = closing, 3 = opening
    float pinch_dist = 0, pinch_old_dist = 9999;
    bool was_touching = false;  ///< a finger was touching the screen in the previous frame
    uint8_t touch_mode = 1;     ///< 1 = a single tap on a menu item activates it

    /// Where the `steering_finger` finger touched the screen, if it did so in this frame.
    Point touch_start() const {
        return {first_touch_pos_x[steering_finger], first_touch_pos_y[steering_finger]};
    }
};

/// A key on the screen: an area that reacts to a finger.
struct KeySlot {
    Box touch_area;  ///< the area that reacts to fingers; larger if the cursor is on it
    Box drawn_area;  ///< the area as drawn, clipped at the edges of the screen
    int clip_x = 0, clip_y = 0;
    int item = -1;  ///< its number in the menu, used by the cursor
    int tag = 0;
    int handler = 0;
    bool pressed = false;
    bool stale = false;  ///< hasn't been drawn yet in this frame
    Point press, last;
};

/// The keys on the screen, and how fingers press them.
struct VirtualKeys {
    static constexpr int KEY_ALL_WORK_IDX = 122;

    Array<KeySlot, KEY_ALL_WORK_IDX> sys_button_key{};
    Array<int, 3> finger_key{-1, -1, -1};  ///< the key that each tracked finger holds
    int64_t sys_on_key_buff = 0, sys_off_key_buff = 0, up_sys_key_buff = 0, end_off_key = 0;
    int registry_wait = 0;  ///< number of frames for which touches are still ignored
    int sys_key_req_num = -1, sys_key_req_tag = 0;  ///< item and tag of the next key that is drawn
    bool dim_key_flg = false;  ///< the screen has keys that the cursor can move to
    int tag_typ_flg = 0;       ///< bit t is set if a key with tag t was drawn
    int64_t old_key = 0;       ///< last direction pressed on the on-screen pad
};

/// The buttons of a gamepad, or the keyboard keys used instead, as twelve logical buttons: up,
/// right, down, left, and A to H.
struct PadLayer {
    static constexpr int kButtons = 12;

    Array<bool, kButtons> gpad_button_selected{};
    /// The logical button that each physical button is pressing.
    Array<int8_t, 6> logical_button{-1, -1, -1, -1, -1, -1};
    /// What the current screen has requested for each button with `icase_joy_act_req`: 0 = nothing,
    /// otherwise the requested type + 1. The type decides which keys the button presses
    /// (`PadKeys`).
    Array<int8_t, kButtons> gpad_joy_act{};
    int gpad_btn_num = -1;     ///< the last pressed button
    int64_t gpad_joy_mem = 0;  ///< key bits set by buttons in this frame
    int gpad_btn_on_cnt = 0;   ///< above 0 while the player uses buttons instead of touch
};

/// The cursor that moves between the keys on the screen.
struct MenuCursor {
    enum class Button { idle, pressed, held, released };
    static constexpr int kGridSize = 10;

    Array<int, kGridSize, kGridSize>
        check_key_dim_tbl{};  ///< key slot at each row and column, -1 = none
    int check_key_dim_y = 0;  ///< number of rows in use
    int check_dim_key_csr_x = 0, check_dim_key_csr_y = 0;
    int check_dim_key_csr_num = -1, check_dim_key_csr_num_chg_wait = 0;
    int sys_menu_csr_add_x = 0, sys_menu_csr_add_y = 0;
    int sys_menu_csr_add_x_old = 0, sys_menu_csr_add_y_old = 0;
    bool sys_menu_csr_select = false;  ///< the confirm button was pressed
    Button sys_key_flg = Button::idle;
    int sys_move_key_timer = 0;
    int menu_ok_wait = 0;
    bool gpad_cur_snd_ok = true, gpad_cur_loop_typ = false;
};

enum class BackSource { keyboard, pad };

/// Presses of the back button that haven't been handled yet.
struct BackKey {
    /// Handles a press. The host sets this function, because the input code can't depend on the
    /// screens that a press may close.
    void (*on_back_pressed)(GameLib& app, BackSource from) = [](GameLib&, BackSource) {};
    int64_t backKeyTrg = 0;
    int not_back_cnt = 0, key_event_back_wait = 0;
    bool sys_key_back_button = false;
    int back_enable_flg = 0;  ///< 1 = the back button may open the quit dialog
    bool dataDownLoadCancel = false;
};

/// The tappable cells of a drag area, arranged in rows of `columns` cells.
struct DragGrid {
    int cells = 0, columns = 0, pitch_x = 0, pitch_y = 0;
    Box cell;  ///< the first cell, relative to the corner of the area
};

/// An area of the screen that can be dragged and flicked.
struct DragArea {
    bool is_set = false, stale = false;
    Box start_area, drag_area;  ///< where a drag may start, and where it may continue
    DragGrid grid;
    Point start, end;
    int touch = -1;
    bool is_dragging = false;
    int time = 0;
    int wait = 5;  ///< number of calls for which dragging is still ignored
};

/// A list that follows the finger, keeps sliding when the finger is lifted, and stops at a full
/// row.
struct DragList {
    bool vertical = false;
    int width = 0, height = 0;  ///< size of a cell
    int items = 0, columns = 1, rows = 1;
    int first_item = 0;    ///< first visible item
    int stat = 0;          ///< the last result from its drag area
    float speed = 0;       ///< pixels per frame
    float offset = 0;      ///< distance in pixels between the drawn list and `first_item`
    float snap_speed = 0;  ///< speed towards the next full row, in pixels per frame
};

struct DragLists {
    Array<DragArea, 3> drag_areas{};
    Array<DragList, 3> drag_lists{};
};

/// The complete input state, which is part of the engine object.
struct EngineInput : InputReader,
                     TouchTracker,
                     VirtualKeys,
                     PadLayer,
                     MenuCursor,
                     BackKey,
                     DragLists {
    float timeAmplitude = 0;  ///< time in seconds, used by all swaying animations
};

}  // namespace seirinki
