#include "input/keys.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

#include "common/fixed_point.h"
#include "input/touches.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

/// Keys from this number on stay registered even if they are not drawn again.
constexpr int kFirstPermanentKey = 58;
constexpr int kMinKeySize = 40;
constexpr std::int64_t kAllBits = -1;

/// Returns the first key at this position, or -1 if there is none.
int touch_posi_key_chk(const VirtualKeys& keys, Point at) {
    const auto found = std::ranges::find_if(
        keys.sys_button_key, [&](const KeySlot& slot) { return slot.touch_area.touches(at); });
    return found == keys.sys_button_key.end()
               ? -1
               : static_cast<int>(found - keys.sys_button_key.begin());
}

bool is_input_blocked(const GameLib& app) {
    return app.sys->shared_data.sys_key_req_wait != 0 || app.sys->registry_wait > 0;
}

/// Returns the direction keys for an angle in 1/4096 of a circle, clockwise from the right.
std::int64_t direction_keys(int angle) {
    struct Sector {
        int end;
        std::int64_t keys;
    };
    // The sectors of the straight directions are wider than the diagonal ones.
    static constexpr std::array<Sector, 8> kSectors{{{607, kRight},
                                                     {1024, kRight | kDown},
                                                     {1631, kDown},
                                                     {2048, kDown | kLeft},
                                                     {2655, kLeft},
                                                     {3072, kLeft | kUp},
                                                     {3679, kUp},
                                                     {4096, kUp | kRight}}};
    // Rotated by half a sector, because the first sector is centred on the right.
    constexpr int kHalfSector = 303, kFullCircle = 4096;
    const int rotated_angle = (angle + kHalfSector) % kFullCircle;
    const auto sector =
        std::ranges::find_if(kSectors, [&](const Sector& s) { return rotated_angle < s.end; });
    return sector->keys;
}

/// Computes the direction of the virtual pad, from the pad's centre to the finger. The centre is
/// that of the whole pad, even if part of it is outside the screen.
void key_on_proc_ana(GameLib& app, const KeySlot& pad, Point at) {
    SHARED_DATA& shared = app.sys->shared_data;
    const Box& box = pad.drawn_area;
    const Point centre{box.x + (pad.clip_x + box.width) / 2 - pad.clip_x,
                       box.y + (pad.clip_y + box.height) / 2 - pad.clip_y};
    const int dx = at.x - centre.x, dy = at.y - centre.y;
    const int distance = static_cast<int>(std::sqrt(static_cast<double>(dx * dx + dy * dy)));
    if (distance > box.width) {
        app.sys->old_key = 0;
        release_virtual_pad(app);
        return;
    }
    constexpr int kDeadZone = 19;
    if (distance <= kDeadZone) {  // the last direction is kept for one more frame
        shared.analog_key_dir_flg = app.sys->old_key;
        app.sys->old_key = 0;
        return;
    }
    shared.key_deg = search_deg4096(centre.x, centre.y, at.x, at.y);
    app.sys->old_key = shared.analog_key_dir_flg = direction_keys(shared.key_deg);
}

/// Runs the handler of a key that is pressed or on which a finger moves.
void run_key_handler(GameLib& app, int key, Point at) {
    const KeySlot& slot = app.sys->sys_button_key[key];
    if (slot.handler == KEY_ON_PROC_ANA) key_on_proc_ana(app, slot, at);
}

void press_key(GameLib& app, int finger, int key, Point at) {
    VirtualKeys& keys = *app.sys;
    KeySlot& slot = keys.sys_button_key[key];
    slot.press = slot.last = at;
    slot.pressed = true;
    keys.finger_key[finger] = key;
    run_key_handler(app, key, at);
    keys.sys_off_key_buff &= ~key_bits(key);
    keys.sys_on_key_buff |= key_bits(key);
}

void release_key(GameLib& app, int finger) {
    VirtualKeys& keys = *app.sys;
    const int key = std::exchange(keys.finger_key[finger], -1);
    if (key < 0) return;
    keys.sys_button_key[key].pressed = false;
    if (keys.sys_button_key[key].handler == KEY_ON_PROC_ANA) release_virtual_pad(app);
    keys.sys_off_key_buff |= key_bits(key);
}

/// Removes a key from the screen.
void remove_key(GameLib& app, int key) {
    VirtualKeys& keys = *app.sys;
    KeySlot& slot = keys.sys_button_key[key];
    if (!slot.touch_area.is_set()) return;
    if (key == KEY_DIR_MOVE) release_virtual_pad(app);
    std::ranges::replace(keys.finger_key, key, -1);
    keys.sys_off_key_buff |= key_bits(key);
    keys.sys_on_key_buff &= ~key_bits(key);
    slot = {};
}

/// Enlarges a key by a pixel on each side where there is no other numbered key.
void enlarge_key(const VirtualKeys& keys, KeySlot& slot) {
    const auto is_free = [&](const Box& box) {
        return std::ranges::none_of(keys.sys_button_key, [&](const KeySlot& other) {
            return &other != &slot && other.item != -1 && other.tag != key_tag::background &&
                   other.touch_area.is_set() && box.overlaps(other.touch_area);
        });
    };
    // The changes that make a key larger by a pixel on the left, top, right and bottom.
    const Box sides[] = {{-1, 0, 1, 0}, {0, -1, 0, 1}, {0, 0, 1, 0}, {0, 0, 0, 1}};
    for (const Box& side : sides) {
        const Box grown{slot.touch_area.x + side.x, slot.touch_area.y + side.y,
                        slot.touch_area.width + side.width, slot.touch_area.height + side.height};
        if (is_free(grown)) slot.touch_area = grown;
    }
}

/// Enlarges numbered keys towards each other, by at most 15 pixels on each side, so that a press
/// between two rows also hits a key.
void sys_key_resize(VirtualKeys& keys) {
    for (KeySlot& slot : keys.sys_button_key) {
        if (slot.item != -1) slot.touch_area = slot.drawn_area;
    }
    constexpr int kMaxGrowth = 15;
    for (int pixel = 0; pixel < kMaxGrowth; ++pixel) {
        for (KeySlot& slot : keys.sys_button_key) {
            if (slot.item != -1 && slot.touch_area.is_set()) enlarge_key(keys, slot);
        }
    }
}

void reset_buffers(VirtualKeys& keys) {
    keys.sys_on_key_buff = keys.up_sys_key_buff = keys.end_off_key = 0;
    keys.sys_off_key_buff = kAllBits;
}

}  // namespace

std::int64_t key_bits(int key) {
    switch (key) {
        case KEY_DIR_UP_R:
            return kUp | kRight;
        case KEY_DIR_UP_L:
            return kUp | kLeft;
        case KEY_DIR_DOWN_R:
            return kDown | kRight;
        case KEY_DIR_DOWN_L:
            return kDown | kLeft;
        case KEY_CANCEL_AREA:
            return 0;
        default:
            return key >= 0 && key <= KEY_CANCEL_AREA2 ? std::int64_t{1} << key : 0;
    }
}

void sys_key_req(GameLib& app, int key, int x, int y, int width, int height, int handler) {
    gameSystem& sys = *app.sys;
    // These two values only apply to this key (see `sys_key_req_num_tag`).
    const int item = std::exchange(sys.sys_key_req_num, -1);
    const int tag = std::exchange(sys.sys_key_req_tag, 0);
    if (key < 0 || key >= VirtualKeys::KEY_ALL_WORK_IDX) return;

    if (app.sys_key_req_hosei_flg) {
        const auto widen = [](int& from, int& size) {
            if (size < 1 || size >= kMinKeySize) return;
            from -= (kMinKeySize - size) / 2;
            size = kMinKeySize;
        };
        widen(x, width);
        widen(y, height);
    }
    x += static_cast<int>(sys.draw_ofx);
    y += static_cast<int>(sys.draw_ofy);
    const int clip_x = std::max(0, -sys.screen_ofx - x);
    const int clip_y = std::max(0, -sys.screen_ofy - y);
    Box box{x + clip_x, y + clip_y, width - clip_x, height - clip_y};
    if (box.x == -1) box.x = 0;  // -1 would mean that the key is not there

    KeySlot& slot = sys.sys_button_key[key];
    slot.touch_area = slot.drawn_area = box;
    slot.clip_x = clip_x;
    slot.clip_y = clip_y;
    slot.item = item;
    slot.tag = tag;
    slot.handler = handler;
    slot.stale = false;
}

void sys_key_req_num_tag(GameLib& app, int num, int tag) {
    app.sys->sys_key_req_num = num;
    app.sys->sys_key_req_tag = tag;
    if (tag == key_tag::menu_item) app.sys->dim_key_flg = true;
    if (tag) app.sys->tag_typ_flg |= 1 << tag;
}

void sys_key_frame_start(GameLib& app) {
    for (int key = 0; key < kFirstPermanentKey; ++key) app.sys->sys_button_key[key].stale = true;
}

void sys_key_frame_end(GameLib& app) {
    for (int key = 0; key < kFirstPermanentKey; ++key) {
        if (app.sys->sys_button_key[key].stale) remove_key(app, key);
    }
}

void sys_key_ctrl_end(GameLib& app) {
    app.sys->sys_key_back_button = false;
    app.sys->sys_on_key_buff &= ~app.sys->end_off_key;
}

void sys_key_button_on(GameLib& app, int finger, Point at) {
    if (is_input_blocked(app)) return;
    constexpr int kFramesUntilTouchCounts = 2;  // see `kButtonsInUse`
    app.sys->gpad_btn_on_cnt = std::min(app.sys->gpad_btn_on_cnt, kFramesUntilTouchCounts);
    const int key = touch_posi_key_chk(*app.sys, at);
    if (key >= 0) press_key(app, finger, key, at);
}

void sys_key_button_move(GameLib& app, int finger, Point at) {
    if (is_input_blocked(app)) return;
    const int held = app.sys->finger_key[finger];
    const int key = touch_posi_key_chk(*app.sys, at);
    if (key < 0) {
        release_key(app, finger);
    } else if (key == held) {
        app.sys->sys_button_key[key].last = at;
        run_key_handler(app, key, at);
    } else if (key == KEY_DIR_MOVE) {  // a finger can only slide from one key to the virtual pad
        release_key(app, finger);
        press_key(app, finger, key, at);
    }
}

void sys_key_button_off(GameLib& app, int finger, Point at) {
    if (app.sys->shared_data.sys_key_req_wait != 0) {
        app.sys->finger_key[finger] = -1;
        return;
    }
    const int held = app.sys->finger_key[finger];
    if (held >= 0 && touch_posi_key_chk(*app.sys, at) == held)
        app.sys->up_sys_key_buff |= key_bits(held);
    release_key(app, finger);
}

std::int64_t sys_key_ctrl(GameLib& app, std::int64_t& up_key) {
    gameSystem& sys = *app.sys;
    if (sys.registry_wait > 0 || !touch_posi_ctrl(app)) {
        release_virtual_pad(app);
        sys.sys_on_key_buff = 0;
    }
    const std::int64_t held = sys.sys_on_key_buff;
    sys.end_off_key = held & std::exchange(sys.sys_off_key_buff, 0);
    up_key = held & std::exchange(sys.up_sys_key_buff, 0);

    // Input is blocked during both waits, one after the other.
    for (int* wait : {&sys.shared_data.sys_key_req_wait, &sys.registry_wait}) {
        if (*wait < 1) continue;
        --*wait;
        return -1;
    }
    return held;
}

void release_virtual_pad(GameLib& app) {
    SHARED_DATA& shared = app.sys->shared_data;
    shared.analog_key_dir_flg = 0;
}

void sys_key_chk(GameLib& app, Point at) {
    gameSystem& sys = *app.sys;
    sys_key_resize(sys);
    bool pressed = false;
    for (int key = 0; key < VirtualKeys::KEY_ALL_WORK_IDX; ++key) {
        const KeySlot& slot = sys.sys_button_key[key];
        if (slot.item == -1 || !slot.touch_area.contains(at)) continue;
        if (slot.tag == key_tag::menu_item) sys.shared_data._selNum = app.selNum = slot.item;
        const bool is_covered = slot.tag == key_tag::background && pressed;
        if (is_covered) return;
        const std::int64_t bits = std::int64_t{1} << (key % 64);
        if (sys.gpad_btn_on_cnt > 0) {
            for (std::int64_t* mask :
                 {&app.joy, &app.joyAdd, &app.joyTrg, &app.joyAddTrg, &app.joyNowTrg}) {
                *mask |= bits;
            }
            pressed = true;
        }
        sys.gpad_joy_mem |= bits;
    }
}

void sys_key_work_init(GameLib& app) {
    gameSystem& sys = *app.sys;
    touch_ctrl_init(app);
    reset_buffers(sys);
    constexpr int kIgnoredTouchFrames = 10;
    sys.registry_wait = kIgnoredTouchFrames;
    sys.sys_button_key.fill({});
    sys.sys_key_req_num = -1;
    sys.sys_key_req_tag = 0;
    sys.dim_key_flg = false;
    static_cast<MenuCursor&>(sys) = {};  // resets all members of this base class
    sys.gpad_btn_num = -1;
}

void sys_key_req_init(GameLib& app) {
    touch_ctrl_init(app);
    release_virtual_pad(app);
    for (KeySlot& slot : app.sys->sys_button_key) slot.pressed = false;
    reset_buffers(*app.sys);
    app.sys->registry_wait = 0;
}

void key_buf_clear(GameLib& app) {
    touch_ctrl_init(app);
    release_virtual_pad(app);
    reset_buffers(*app.sys);
    app.sys->sys_button_key.fill({});
}

}  // namespace seirinki
