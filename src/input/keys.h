#pragma once

#include <cstdint>

#include "state/engine_input.h"

namespace seirinki {
struct GameLib;

// Code that draws something that can be touched also registers its rectangle, in every frame, under
// a key number. Fingers of the next frame are tested against the rectangles of this one; a key that
// is not drawn again is released by itself. Each key has a bit in masks such as `joy` and `joyTrg`.

enum KeyDir : int {
    KEY_DIR_UP = 0,
    KEY_DIR_UP_R,
    KEY_DIR_UP_L,
    KEY_DIR_DOWN,
    KEY_DIR_DOWN_R,
    KEY_DIR_DOWN_L,
    KEY_DIR_RIGHT,
    KEY_DIR_LEFT,
    KEY_DIR_SOFT1,   ///< left soft key
    KEY_DIR_SOFT2,   ///< right soft key
    KEY_DIR_CANCEL,  ///< 10
    KEY_DIR_SELECT,  ///< 11, confirm
    KEY_DIR_SC_UP,
    KEY_DIR_SC_DN,
    KEY_DIR_0,  ///< 14: the first of 32 numbered keys, for rows and buttons
    KEY_DIR_1,
    KEY_DIR_31 = 45,
    KEY_DIR_MENU,
    KEY_DIR_ASTER,
    KEY_DIR_SHARP,
    KEY_DIR_MOVE,     ///< 49, the virtual pad
    KEY_DIR_ANA_ALL,  ///< 50: the first of four sliders
    KEY_DIR_ANA_ALL4 = 53,
    KEY_SENSOR_INIT,
    KEY_CANCEL_AREA,
    KEY_CANCEL_AREA2,
    KEY_DIR_ALL,
    KEY_DIR_MAX,
};

// Bits of the masks that are tested by name.
inline constexpr std::int64_t kUp = 0x1, kDown = 0x8, kRight = 0x40, kLeft = 0x80;
inline constexpr std::int64_t kDirections = 0xc9;
inline constexpr std::int64_t kSoft1 = 0x100, kSoft2 = 0x200, kCancel = 0x400, kSelect = 0x800;

/// The bits that a key sets; diagonal keys set two directions, some keys none.
std::int64_t key_bits(int key);

/// Values for the `handler` of a key: what it does besides setting its bits. 1 and 2 are plain
/// keys, which do nothing else; 3 is the virtual pad. Callers write the number that the table of
/// their screen gives.
inline constexpr int KEY_ON_PROC_MENU = 1, KEY_ON_PROC = 2, KEY_ON_PROC_ANA = 3;

/// Registers a key for the next frame's fingers.
void sys_key_req(GameLib& app, int key, int x, int y, int width, int height,
                 int handler = KEY_ON_PROC);

/// Gives the next registered key its number in a menu and a tag; the cursor walks over keys with
/// tag 1.
void sys_key_req_num_tag(GameLib& app, int num, int tag);

/// Called before and after a frame's drawing. The second removes every key that was not drawn
/// again.
void sys_key_frame_start(GameLib& app);
void sys_key_frame_end(GameLib& app);
/// The last step of a frame for keys: those released in this frame no longer count as held.
void sys_key_ctrl_end(GameLib& app);

// A tracked finger comes down, moves or lifts; `finger` is its slot, 0 to 2.
void sys_key_button_on(GameLib& app, int finger, Point at);
void sys_key_button_move(GameLib& app, int finger, Point at);
void sys_key_button_off(GameLib& app, int finger, Point at);

/// Returns the keys held in this frame, or -1 while input is withheld. `up_key` gets the keys that
/// were tapped: the finger that had pressed them lifted while still on them.
std::int64_t sys_key_ctrl(GameLib& app, std::int64_t& up_key);

/// Releases the virtual pad, so that it gives no direction any more.
void release_virtual_pad(GameLib& app);

/// Presses every numbered key at this place, as a finger would.
void sys_key_chk(GameLib& app, Point at);

/// Forgets all keys; for 10 frames touches don't count.
void sys_key_work_init(GameLib& app);
/// Releases all keys; they stay registered.
void sys_key_req_init(GameLib& app);
/// Forgets all keys and fingers at once.
void key_buf_clear(GameLib& app);

}  // namespace seirinki
