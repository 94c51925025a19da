#pragma once

namespace seirinki {
struct GameLib;

/// `gchr_move_type`: how a character moves by itself. Saved games and scripts contain the numbers.
namespace movement {
enum : int {
    leads = 0,
    stands = 1,
    travels = 5,     ///< a piece of floor that moves and carries characters
    passes_all = 8,  ///< walks even where the land is impassable
    holds_out = 9,   ///< never steps aside for the party

    // These walk straight ahead until something blocks them. Then they …
    returns = 10,  ///< start again from the far end
    paces = 11,    ///< turn around; they ignore levels, and only the party blocks them
    vanishes = 12,
    settles = 13,

    meets = 16,    ///< touching it starts its event and stops the party
    plate = 17,    ///< a floor plate: reacts when anything comes onto it or leaves it
    follows = 18,  ///< behind the party
    fades = 19,    ///< a box that disappears after a few seconds
    drifts = 20,   ///< moves slowly towards the party
};
constexpr bool goes_straight_on(int type) { return type >= returns && type <= settles; }
}  // namespace movement

/// Traits that a character has whatever its movement: bits of its record in a script.
namespace bearing {
enum : int {
    stares = 0x1,  ///< keeps its facing, even when spoken to; only a scene turns it
    jumps = 0x2,
    shivers = 0x4,
    glows = 0x8,
    floats = 0x10,
    above = 0x20,     ///< drawn above the map's upper layer
    mirrored = 0x40,  ///< drawn the other way round
    beckons = 0x80,   ///< a mark pops up above it when the party comes near
    frozen = 0x100,   ///< always shows the same picture
    blinks = 0x200,
    rigid = 0x400,  ///< like `stares`, but no scene turns it either
    spins = 0x800,
    close_up = 0x1000,  ///< nearly transparent until the view is zoomed in
    shunned = 0x2000,   ///< routes to tapped places lead around it
};
}  // namespace bearing

/// Runs one frame of the player's own motion: the walk to its target, or a jump. True while the
/// player is busy with that.
bool leader_is_busy(GameLib& app);

/// Runs one frame of any other character: moves it to its target, runs its turns, hops and shivers,
/// and starts the next step if it walks by itself. Returns `moved` if the frame was used for a
/// motion.
enum class Frame { stood, moved };
Frame gchr_think(GameLib& app, int num);

}  // namespace seirinki
