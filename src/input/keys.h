#pragma once

#include <cstdint>

#include "state/engine_input.h"

namespace seirinki {
struct GameLib;

// Whatever draws something that can be touched also registers its place, in every frame, under a
// key number. Fingers of the next frame meet what this frame registered; a key that is not drawn
// again lets go by itself. Each key has a bit in the masks `joy`, `joyTrg` and so on.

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

/// What a key does besides setting its bits. Callers write the number that the table of their
/// screen gives: 1 and 2 for plain keys, 3 for the virtual pad.
inline constexpr int KEY_ON_PROC_MENU = 1, KEY_ON_PROC = 2, KEY_ON_PROC_ANA = 3;

/// Registers a key for the next frame's fingers.
void sys_key_req(GameLib& app, int key, int x, int y, int width, int height,
                 int handler = KEY_ON_PROC);

/// Gives the next registered key its number in a menu and a tag; the cursor walks over keys with
/// tag 1.
void sys_key_req_num_tag(GameLib& app, int num, int tag);

/// Around a frame's drawing: afterwards every key that was not drawn again is gone.
void sys_key_frame_start(GameLib& app);
void sys_key_frame_end(GameLib& app);
/// The frame's very last step for keys.
void sys_key_ctrl_end(GameLib& app);

// What a tracked finger does.
void sys_key_button_on(GameLib& app, int finger, Point at);
void sys_key_button_move(GameLib& app, int finger, Point at);
void sys_key_button_off(GameLib& app, int finger, Point at);

/// The keys held in this frame, and in `up_key` those that a finger left where it had pressed them;
/// -1 while input is withheld.
std::int64_t sys_key_ctrl(GameLib& app, std::int64_t& up_key);

/// The virtual pad gives no direction any more.
void release_virtual_pad(GameLib& app);

/// Presses every numbered key at this place, as a finger would.
void sys_key_chk(GameLib& app, Point at);

/// Forgets all keys; for 10 frames touches don't count.
void sys_key_work_init(GameLib& app);
/// Lets go of all keys, which stay registered.
void sys_key_req_init(GameLib& app);
/// Forgets all keys and fingers at once.
void key_buf_clear(GameLib& app);

}  // namespace seirinki
