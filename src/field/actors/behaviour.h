#pragma once

namespace seirinki {
struct GameLib;

/// `gchr_move_type`: what somebody does by themselves. Saved games and scripts hold the numbers.
namespace movement {
enum : int {
    leads = 0,
    stands = 1,
    travels = 5,      ///< a piece of floor that carries others
    passes_all = 8,   ///< also where nobody can go
    never_idles = 9,  ///< also out of sight

    // These go straight on until something is in the way. Then they …
    retreats = 10,    ///< are back at the far end
    turns_back = 11,  ///< and pass from level to level, and only mind the party
    vanishes = 12,
    rests = 13,

    meets = 16,    ///< its event begins where one touches it, and ends the walk there
    plate = 17,    ///< answers to whoever or whatever comes onto it or leaves it
    follows = 18,  ///< behind the party
    fades = 19,    ///< a box that is there for a while
    drifts = 20,   ///< slowly to whoever stands still
};
constexpr bool goes_straight_on(int type) { return type >= retreats && type <= rests; }
}  // namespace movement

/// The player's own frame: walks on to its target, jumps. True while that keeps it busy.
bool leader_is_busy(GameLib& app);

/// One frame of anybody else: on to the target, turns, hops and shivers, then the next step of
/// those who walk all the time. `moved` when the frame went into a way.
enum class Frame { stood, moved };
Frame gchr_think(GameLib& app, int num);

}  // namespace seirinki
