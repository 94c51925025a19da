#pragma once

#include "common/numbers.h"

namespace seirinki {
struct GameLib;

// Transitions over the whole screen: fades, wipes, an iris, flashes. Two can run at once: a second
// one joins the first, unless that is a fade, which it replaces. A closing effect leaves the screen
// filled until an opening one begins.

enum Transition : int {
    kFlash = 1,
    kBarsOpen = 2,
    kBarsClose = 3,
    kRaggedOpen = 4,
    kRaggedClose = 5,
    kBlinds = 6,
    kFrameOpen = 8,
    kFrameClose = 9,
    kIrisOpen = 11,
    kIrisClose = 12,
    kFadeIn = 13,
    kFadeOut = 14,
    kWhiteIn = 15,
    kWhiteOut = 16,
    kPulse = 17,
    kWhitePulse = 18,
    kStripesOpen = 19,
    kStripesClose = 20,
    kZoom = 21,
    kCurtain = 22,
};
/// Set in `efe_draw_flg` when the effect is over and only holds its last picture.
inline constexpr int kEffectEnded = 0x80;

/// Starts a transition. `time` counts pairs of frames. What `spd` and `bg` mean depends on the
/// kind: for an iris its centre (9998 the character in view, 9999 the middle), for flashes their
/// period and colour.
void efe_set(GameLib& app, int kind, int time, int spd = 0, int bg = 0, int key_wait = 0);
/// Starts the iris around the character in view that hides a warp: 1 closes it, 3 opens it, 4
/// closes it without a warp.
void efe_wait_set(GameLib& app, int step);

/// Runs both effects for one frame. True when one of them ends.
bool disp_efe_ctrl(GameLib& app);
void efe_draw(GameLib& app);
/// Whether an effect still changes the screen.
bool transition_runs(const GameLib& app);
/// The last frames of `after_battle`, in which the picture returns from the dark.
inline constexpr int kLightAfterBattle = 16;
/// Whether the screen is covered completely, or has only begun to open again.
bool screen_is_closed(const GameLib& app);

/// Starts an effect on the map at (x, y) in dots; with a character other than -1, x and y count
/// from there. Slots 0 to 19 keep the effect, so that it can follow the character and be ended.
void begin_map_effect(GameLib& app, int number, int x, int y, int slot, CharacterNo character);
void end_map_effect(GameLib& app, int slot);

}  // namespace seirinki
