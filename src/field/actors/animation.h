#pragma once

namespace seirinki {
struct GameLib;

// Small animations on the spot, and the walking animation. Walking has four pictures for each
// facing. Each picture is shown for ten counts of `gchr_ptn_cnt`.
inline constexpr int kPicturesPerFacing = 4, kCountsPerPicture = 10;

/// Advances the walking animation. Call once per frame; it only acts on every second frame.
void gchr_cnt_ctrl(GameLib& app, int num);
void gchr_ptn_add(GameLib& app, int num, int counts);

/// Whether a character is shown standing. This is also true if it moves while its animation is
/// paused, for example on ice or on a belt.
bool IsIdling(const GameLib& app, int num);
/// Whether an image with a number above `image::airship` shows a person. Most images of people have
/// lower numbers.
bool is_additional_person(int image);
/// Whether an image is drawn mirrored when the character faces right.
inline bool IsDMapIdlingChr(int image) {
    return (image >= 0 && image <= 38) || image == 42 || is_additional_person(image);
}
/// Whether an image has its own rules for conversations: 0, and 39 to 42 (two people, the ship and
/// the airship). Characters with image 39 to 42 never turn to the player.
constexpr bool IsReigaiTalkChr(int image) { return image == 0 || (image >= 39 && image <= 42); }

/// Offsets from the row of "chr_ptn_tbl" in which a figure walks with a straight facing to its
/// other rows. Figures with four facings use the same rows for all facings.
struct PatternOffsets {
    int standing = 0, walking_diagonally = 0, standing_diagonally = 0;
};
PatternOffsets pattern_offsets(int image);
/// Returns the offset from an image's walking patterns to its standing patterns.
int gchr_idling_ofs_get(int image, int facing);

/// Makes a character nod. If it is already nodding, its head first returns to its normal height.
void nod(GameLib& app, int num, int times);

// Each of the following functions runs one frame of an animation. Call them once per frame while
// the character is drawn.
void gchr_kubifuri_ctrl(GameLib& app, int num);      ///< nodding
void gchr_endless_jump_ctrl(GameLib& app, int num);  ///< endless jumping
void gchr_endless_puru_ctrl(GameLib& app, int num);  ///< endless shivering
void gchr_scale_wait_ctrl(GameLib& app, int num);
void gchr_color_wait_ctrl(GameLib& app, int num);
/// Turns a character that spins on the spot, and returns the facing to draw.
int gchr_endless_rotate_ctrl(GameLib& app, int num, int facing);

/// Whether a position, in pixels, is on a ladder.
bool IsOnLadder(const GameLib& app, int x, int y);

}  // namespace seirinki
