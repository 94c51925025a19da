#pragma once

namespace seirinki {
struct GameLib;

/// `gchr_move_type`: what somebody does by themselves. Saved games and scripts hold the numbers.
namespace movement {
enum : int {
    leads = 0,
    stands = 1,
    travels = 5,     ///< a piece of floor that carries others
    passes_all = 8,  ///< also where nobody can go
    holds_out = 9,   ///< steps aside for nobody

    // These go straight on until something is in the way. Then they …
    returns = 10,  ///< are back at the far end
    paces = 11,    ///< turn back; on any level, and they only mind the party
    vanishes = 12,
    settles = 13,

    meets = 16,    ///< its event begins where one touches it, and ends the walk there
    plate = 17,    ///< answers to whoever or whatever comes onto it or leaves it
    follows = 18,  ///< behind the party
    fades = 19,    ///< a box that is there for a while
    drifts = 20,   ///< slowly to whoever stands still
};
constexpr bool goes_straight_on(int type) { return type >= returns && type <= settles; }
}  // namespace movement

/// How somebody is, whatever they do: bits of their record in a script.
namespace bearing {
enum : int {
    stares = 0x1,  ///< ahead, also when spoken to; only a scene turns them
    jumps = 0x2,
    shivers = 0x4,
    glows = 0x8,
    floats = 0x10,
    above = 0x20,     ///< before the map's upper layer
    mirrored = 0x40,  ///< against how they are drawn
    beckons = 0x80,   ///< with a mark that pops up when the party comes near
    frozen = 0x100,   ///< in one picture
    blinks = 0x200,
    rigid = 0x400,  ///< as who stares, and no scene turns them either
    spins = 0x800,
    close_up = 0x1000,  ///< faint until the view comes close
    shunned = 0x2000,   ///< a place that ways to tapped ones lead around
};
}  // namespace bearing

/// The player's own frame: walks on to its target, jumps. True while that keeps it busy.
bool leader_is_busy(GameLib& app);

/// One frame of anybody else: on to the target, turns, hops and shivers, then the next step of
/// those who walk all the time. `moved` when the frame went into a way.
enum class Frame { stood, moved };
Frame gchr_think(GameLib& app, int num);

}  // namespace seirinki
