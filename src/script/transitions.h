#pragma once

#include "common/number_types.h"

namespace seirinki {
struct GameLib;

// Transitions over the whole screen: fades, wipes, an iris, flashes. Two can run at once: a new
// transition runs together with the current one, but replaces it if the current one is a fade. A
// closing effect leaves the screen filled until an opening one begins.

enum Transition : int {
    kFlash = 1,
    kBarsOpen = 2,
    kBarsClose = 3,
    kRaggedOpen = 4,
    kRaggedClose = 5,
    kBlinds = 6,
    kFrameOpen = 8,
    kFrameClose = 9,
    kFlash2 = 10,  ///< the same as `kFlash`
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
/// Set in `efe_draw_flg` when the effect has ended and only its last frame is still shown.
inline constexpr int kEffectEnded = 0x80;
/// Centres of an iris: the player's character, and the middle of the screen.
inline constexpr int kViewedCharacter = 9998, kScreenCentre = 9999;

/// Starts a transition. `time` is in units of two frames. The meaning of `spd` and `bg` depends on
/// the kind: the centre of an iris (a position, `kViewedCharacter` or `kScreenCentre`), or the
/// period and the colour of a flash.
void efe_set(GameLib& app, int kind, int time, int spd = 0, int bg = 0, int key_wait = 0);
/// Steps of the iris that hides a warp (`efe_wait_pha`).
namespace iris_step {
enum : int { none, closing, closed, opening, closing_without_warp };
}
/// Starts to close or open the iris, centred on the player's character.
void efe_wait_set(GameLib& app, int step);

/// Runs the current transitions for one frame. Returns true when one of them ends.
bool disp_efe_ctrl(GameLib& app);
void efe_draw(GameLib& app);
/// Whether an effect is still changing the screen.
bool is_transition_running(const GameLib& app);
/// Number of frames at the end of `after_battle_fade_frames` in which the picture fades in from
/// black.
inline constexpr int kBattleFadeInFrames = 16;
/// Colours that fill the screen until the next opening transition (`saved::screen_fill`).
namespace fill {
enum : int {
    none,
    black,
    black_behind_window,  ///< the message window is drawn over it
    white,
    white_behind_window,
    black_above_window,  ///< only fills the screen down to the message window
    white_above_window,
};
}
/// Whether the screen is covered, or is still opening after it was covered.
bool is_screen_covered(const GameLib& app);

/// Starts an effect on the map at (x, y) in pixels, relative to `character` unless that is -1.
/// Slots 0 to 19 store the effect, so that it can follow the character and be ended.
void begin_scene_effect(GameLib& app, int effect, int x, int y, int slot, CharacterId character);
void end_scene_effect(GameLib& app, int slot);

}  // namespace seirinki
