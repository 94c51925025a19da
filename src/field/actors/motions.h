#pragma once

namespace seirinki {
struct GameLib;

// Animations on the spot that scripts start: hops, spins, shivers, turns, looking around and
// rising.

/// `gchr_old_z` stores which hops a character makes: their kind (a row of `pyon_spd_tbl`) and how
/// many are left. 0 = none.
constexpr int hop_code(int kind, int hops_left) { return 10 * kind + hops_left; }
constexpr int hop_kind(int code) { return code / 10; }
constexpr int hops_left(int code) { return code % 10; }

/// Values of `gchr_ang_idx`: the direction in which a character's picture rotates, 0 = none.
inline constexpr int kRotatesForwards = 1, kRotatesBackwards = 2;

/// Pixels by which a shivering character moves to the side and back.
inline constexpr int kShiverOffset = 3;

/// Whether a character is in an animation on the spot.
bool is_animating(const GameLib& app, int num);
/// Ends all of a character's animations on the spot at once.
void stop_animations(GameLib& app, int num);
/// Runs one frame of a character's animations.
void update_animations(GameLib& app, int num);

/// Turns a character to a facing step by step, each step lasting `wait` x 3 frames. Returns false
/// if it already has that facing, or if `wait` is 0 and a single turn is enough. `direction`: 1 =
/// forwards, -1 = backwards, 0 = the shorter direction.
bool SetMukiHokan(GameLib& app, int num, int facing, int wait, int direction);
/// Makes a character hop on the spot.
void start_hops(GameLib& app, int num, int times = 3);
/// Turns a character at once, even during a conversation.
void turn_character(GameLib& app, int num, int facing);

}  // namespace seirinki
