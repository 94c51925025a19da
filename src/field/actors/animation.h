#pragma once

namespace seirinki {
struct GameLib;

// Small motions on the spot, and the animation of walking. Walking has four pictures for each
// facing, which last ten counts each.

/// Advances the walking animation. Call it every frame; it acts on every second one.
void gchr_cnt_ctrl(GameLib& app, int num);
void gchr_ptn_add(GameLib& app, int num, int add);

/// Whether a character stands still.
bool IsIdling(const GameLib& app, int num);
/// Whether a picture numbered among or after the things shows a person.
bool is_further_person(int image);
/// Whether a picture is mirrored when the character looks to the right.
inline bool IsDMapIdlingChr(int image) {
    return (image >= 0 && image <= 38) || image == 42 || is_further_person(image);
}
/// Whether a picture is a vehicle or the like, which is drawn in the same way as people.
constexpr bool IsReigaiTalkChr(int image) { return image == 0 || (image >= 39 && image <= 42); }
/// The offset from a picture's patterns for walking to those for standing still.
int gchr_idling_ofs_get(int image, int facing);

/// Makes a character nod. If it is already nodding, its head first goes back to its normal height.
void nod(GameLib& app, int num, int times);

// Each runs one frame of a motion. Call them once a frame while the character is drawn.
void gchr_kubifuri_ctrl(GameLib& app, int num);      ///< nods
void gchr_endless_jump_ctrl(GameLib& app, int num);  ///< jumps without end
void gchr_endless_puru_ctrl(GameLib& app, int num);  ///< shivers
void gchr_scale_wait_ctrl(GameLib& app, int num);
void gchr_color_wait_ctrl(GameLib& app, int num);
/// Turns a character that spins on the spot, and returns the facing to draw.
int gchr_endless_rotate_ctrl(GameLib& app, int num, int facing);

/// Whether a place, in dots, is on a ladder.
bool IsOnLadder(const GameLib& app, int x, int y);

}  // namespace seirinki
