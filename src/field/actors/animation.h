#pragma once

namespace seirinki {
struct GameLib;

// Small motions on the spot, and the steps of a walk. A walk has four pictures for each side, ten
// counts each.

/// Moves the walk on; every second frame.
void gchr_cnt_ctrl(GameLib& app, int num);
void gchr_ptn_add(GameLib& app, int num, int add);

/// Stands still.
bool IsIdling(const GameLib& app, int num);
/// People whose numbers stand among or after those of the things.
bool is_further_person(int image);
/// People who are drawn mirrored when they look to the right.
inline bool IsDMapIdlingChr(int image) {
    return (image >= 0 && image <= 38) || image == 42 || is_further_person(image);
}
/// Vehicles and the like, which are drawn as people.
constexpr bool IsReigaiTalkChr(int image) { return image == 0 || (image >= 39 && image <= 42); }
/// From the pictures of a walk to those of standing still.
int gchr_idling_ofs_get(int image, int facing);

/// Begins to nod; one that is under way ends where it began.
void nod(GameLib& app, int num, int times);

// Once a frame while somebody is drawn.
void gchr_kubifuri_ctrl(GameLib& app, int num);      ///< nods
void gchr_endless_jump_ctrl(GameLib& app, int num);  ///< jumps on and on
void gchr_endless_puru_ctrl(GameLib& app, int num);  ///< shivers
void gchr_scale_wait_ctrl(GameLib& app, int num);
void gchr_color_wait_ctrl(GameLib& app, int num);
/// Turns on the spot; answers the facing to draw.
int gchr_endless_rotate_ctrl(GameLib& app, int num, int facing);

/// Whether a place, in dots, is on a ladder.
bool IsOnLadder(const GameLib& app, int x, int y);

}  // namespace seirinki
