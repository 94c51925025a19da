/*
 * Turns held and tapped keys into the bit masks that game code tests. `key_ctrl` takes both sets
 * from `sys_key_ctrl`, adds the virtual pad's directions and hands them to `_key_make`, which
 * compares them with the masks kept from the previous call. Smaller helpers read these masks, step
 * through lists, label soft keys and compute an oscillating value.
 */
#include "input/key_masks.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>

#include "data/engine/keys.h"
#include "input/keys.h"
#include "input/touches.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

/// Computes the key masks that the game code tests. They depend on the held and the tapped keys.
void _key_make(GameLib& app) {
    gameSystem& sys = *app.sys;
    const std::int64_t held = app.joy;  // stored for the next frame, even if input is ignored now
    // Bridges gaps of one frame: for a key held, released and held again, `joyAddTrg` reports one
    // press, but `joyNowTrg` two.
    app.joyAdd = app.joy | app.joyOld;
    app.joyAddTrg = app.joyAdd & ~app.joyAddOld;
    app.joyNowTrg = app.joy & ~app.joyOld;
    app.joyTrg = app.joy & app.joyOffTrg;

    // Added after the masking above, because the back key need not be in `joy`. A press during the
    // wait below is lost.
    app.joyTrg |= std::exchange(sys.backKeyTrg, 0);

    const bool is_picture_frozen = app.not_flip_cnt || app.not_flip_cnt_w;
    if (is_picture_frozen) {
        constexpr int kIgnoredFrames = 4;
        // Restarts in each frozen frame, so input stays ignored for three more frames after the
        // last one.
        app.joy_wait = kIgnoredFrames;
    } else if (app.joy_wait > 0) {
        --app.joy_wait;
    }
    if (app.joy_wait > 0) {
        app.joy = app.joyTrg = app.joyNowTrg = app.joyAdd = app.joyAddTrg = 0;
    }
    // A key held throughout the wait therefore doesn't appear in `joyNowTrg` when the wait ends.
    app.joyOld = held;
    app.joyAddOld = app.joyAdd;
}

}  // namespace

void key_ctrl(GameLib& app) {
    gameSystem& sys = *app.sys;
    SHARED_DATA& shared = sys.shared_data;
    app.menu_return[0] = SYSDAT::chkLabelTbl.contains(app.soft_label[0]);
    app.menu_return[1] = SYSDAT::chkLabelTbl2.contains(app.soft_label[1]);
    if (!sys.sys_button_key[KEY_DIR_MOVE].touch_area.is_set()) shared.analog_key_dir_flg = 0;

    app.joyOldOffTrg = app.joyTrg;
    std::int64_t tapped = 0;
    std::int64_t held = sys_key_ctrl(app, tapped);
    if (held == -1) {  // input is blocked
        // As a mask, -1 would mean that all keys are held.
        held = tapped = 0;
        shared.analog_key_dir_flg = 0;
    }
    held |= shared.analog_key_dir_flg;
    sys.gameWork.key = held;
    sys.gameWork.up_key = tapped;
    app.joyOffTrg = tapped;
    app.joy = held;
    _key_make(app);
    // A finger that returns to the pad's centre before this call still delivers its direction
    // through `old_key`. Once `joy` has a direction, that is no longer needed.
    if (app.joy & kDirections) sys.old_key = 0;
}

void clearKeyData(GameLib& app) {
    for (std::int64_t* mask :
         {&app.joyCnt, &app.joyCntPad, &app.joyCntPadCnt, &app.joyPad, &app.joy_mem, &app.joy,
          &app.joyTrg, &app.joy_wait, &app.joyOld, &app.joyNowTrg, &app.joyOldOffTrg}) {
        *mask = 0;
    }
    key_buf_clear(app);
    touch_pos_clr(app);
}

bool is_only_repeat(const GameLib& app) {
    return app.joyCnt & app.joy & ~app.joyNowTrg & kDirections;
}

int next_index(int current, int step, int count, bool is_repeat) {
    const int next = current + step;
    const bool leaves_list = next < 0 || next >= count;
    // In a list of two items, a key held slightly too long would move back to the first item.
    if (count < 1 || (is_repeat && (leaves_list || count == 2))) return current;
    // Adding `count` avoids a negative remainder: with five items, -1 gives 4 and 5 gives 0.
    return (next + count) % count;
}

bool IsKeyOshikomi(const GameLib& app, int key) {
    // A tapped key is still in `joy` in the frame in which the finger is lifted, but no longer
    // counts as pressed here.
    const std::int64_t held_keys = app.joy & ~app.joyTrg;
    return key > 0 && (held_keys >> key & 1);
}

void _setSoftLabel(GameLib& app, int side, std::string_view text, int table_index) {
    const int i = side == 0 ? 0 : 1;
    app.soft_label[i] = text;
    app.c_menu_return[i] = static_cast<int8_t>(table_index);
}

float getAmplitude(const GameLib& app, float sizeMin, float sizeMax, float ampTime, float cntTime) {
    const float high = std::max(sizeMin, sizeMax), low = std::min(sizeMin, sizeMax);
    if (ampTime <= 0 || high == low) return high;
    const float time = cntTime >= 0 ? cntTime : app.sys->timeAmplitude;
    const float phase = time / ampTime - std::floor(time / ampTime);
    float sway = std::sin(phase * 2 * std::numbers::pi_v<float>);
    if (std::abs(sway) >= 0.99F) sway = std::copysign(1.0F, sway);  // pauses briefly at both ends
    // With sizes 10 and 20 and a period of 2 seconds, this gives 15 at 0 s, 20 at 0.5 s and 10 at
    // 1.5 s.
    return (high + low) / 2 + (high - low) / 2 * sway;
}

}  // namespace seirinki
