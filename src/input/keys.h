#pragma once

#include <cstdint>

#include "state/engine_input.h"

namespace seirinki {
struct GameLib;

// Every touchable element on the screen is a key. The code that draws the element also registers
// its rectangle under a key number, in every frame. Touches are tested against the rectangles of
// the previous frame. A key that is not drawn again is released automatically. Each key has a bit
// in masks such as `joy` and `joyTrg`.

enum KeyDir : int {
    KEY_DIR_UP = 0,
    KEY_DIR_UP_R,
    KEY_DIR_UP_L,
    KEY_DIR_DOWN,
    KEY_DIR_DOWN_R,
    KEY_DIR_DOWN_L,
    KEY_DIR_RIGHT,
    KEY_DIR_LEFT,
    KEY_DIR_SOFT1,   ///< first soft key, such as the back button of menus
    KEY_DIR_SOFT2,   ///< second soft key, such as the button that opens the menu bar
    KEY_DIR_CANCEL,  ///< value 10
    KEY_DIR_SELECT,  ///< value 11; confirms
    KEY_DIR_SC_UP,
    KEY_DIR_SC_DN,
    KEY_DIR_0,  ///< value 14; the first of 32 numbered keys, for rows and buttons
    KEY_DIR_1,
    KEY_DIR_31 = 45,
    KEY_DIR_MENU,
    KEY_DIR_ASTER,
    KEY_DIR_SHARP,
    KEY_DIR_MOVE,     ///< value 49; the virtual pad
    KEY_DIR_ANA_ALL,  ///< value 50; the first of four sliders
    KEY_DIR_ANA_ALL4 = 53,
    KEY_SENSOR_INIT,
    KEY_CANCEL_AREA,
    KEY_CANCEL_AREA2,
    KEY_DIR_ALL,
    KEY_DIR_MAX,
};

// Names for some bits of the key masks.
inline constexpr std::int64_t kUp = 0x1, kDown = 0x8, kRight = 0x40, kLeft = 0x80;
inline constexpr std::int64_t kDirections = 0xc9;
inline constexpr std::int64_t kSoftKey1 = 0x100, kSoftKey2 = 0x200, kCancel = 0x400,
                              kSelect = 0x800;

/// Returns the mask bits that a key sets. Diagonal keys set two directions, and some keys set no
/// bits.
std::int64_t key_bits(int key);

/// Values for the `handler` of a key, which selects what the key does besides setting its bits: 1
/// and 2 = nothing, 3 = virtual pad.
inline constexpr int KEY_ON_PROC_MENU = 1, KEY_ON_PROC = 2, KEY_ON_PROC_ANA = 3;

/// Registers a key, to be tested against the touches of the next frame.
void sys_key_req(GameLib& app, int key, int x, int y, int width, int height,
                 int handler = KEY_ON_PROC);

/// Tags that say how the cursor treats a key.
namespace key_tag {
enum : int {
    menu_item = 1,   ///< the cursor can move to this key
    background = 5,  ///< a large key below other keys
    virtual_pad = 6,
    // Keys at the edge of a menu, such as arrows, that the directions of a gamepad also press.
    press_on_up = 7,
    press_on_right = 8,
    press_on_down = 9,
    press_on_left = 10,
    // The screen itself turns the page when the cursor leaves the menu in this direction.
    page_right = 13,
    page_left = 14,
    page_down = 15,
    page_up = 16,
};
}
/// Sets the menu item number and the tag (`key_tag`) of the key that is registered next.
void sys_key_req_num_tag(GameLib& app, int num, int tag);

/// Call these before and after drawing a frame. The second removes every key that was not drawn
/// again.
void sys_key_frame_start(GameLib& app);
void sys_key_frame_end(GameLib& app);
/// Call at the end of a frame. Keys that were released in this frame no longer count as held.
void sys_key_ctrl_end(GameLib& app);

// Handle a tracked finger that touches the screen, moves or is lifted. `finger` is its slot, 0 to
// 2.
void sys_key_button_on(GameLib& app, int finger, Point at);
void sys_key_button_move(GameLib& app, int finger, Point at);
void sys_key_button_off(GameLib& app, int finger, Point at);

/// Returns the keys held in this frame, or -1 while input is blocked. Stores in `up_key` the keys
/// that were tapped, which means that the finger was lifted while still on the key.
std::int64_t sys_key_ctrl(GameLib& app, std::int64_t& up_key);

/// Releases the virtual pad, so that it no longer gives a direction.
void release_virtual_pad(GameLib& app);

/// Presses every numbered key at this position, as a tap would.
void sys_key_chk(GameLib& app, Point at);

/// Removes all keys and ignores touches for 10 frames.
void sys_key_work_init(GameLib& app);
/// Releases all keys, but keeps them registered.
void sys_key_req_init(GameLib& app);
/// Removes all keys and forgets all fingers.
void key_buf_clear(GameLib& app);

}  // namespace seirinki
