#pragma once

namespace seirinki {
struct GameLib;

/// Values of `gchr_move_type`: how a character moves on its own. Saves and scripts contain these
/// numbers.
namespace movement {
enum : int {
    leads = 0,
    stands = 1,
    travels = 5,     ///< a floor that characters can stand on; it may move
    passes_all = 8,  ///< walks even where the land is impassable
    holds_out = 9,   ///< never steps aside for the party

    // Characters with one of the next four types walk straight ahead until something blocks them.
    // The names and comments say what they do then.
    returns = 10,  ///< jumps back to the edge of the map behind it
    paces = 11,    ///< turns around; ignores height levels, and all characters except the party
    vanishes = 12,
    settles = 13,

    meets = 16,    ///< touching it starts its event and stops the party
    plate = 17,    ///< a floor plate: reacts when anything steps onto it or off it
    follows = 18,  ///< walks behind the party
    fades = 19,    ///< a temporary box (see `tbox_tmp_think`)
    drifts = 20,   ///< moves slowly towards the party
};
constexpr bool goes_straight_on(int type) { return type >= returns && type <= settles; }
}  // namespace movement

/// Traits that a character has regardless of its movement type. They are bits of its record in a
/// script.
namespace bearing {
enum : int {
    stares = 0x1,  ///< keeps its facing, even when spoken to; only a scene turns it
    jumps = 0x2,
    shivers = 0x4,
    glows = 0x8,
    floats = 0x10,
    above = 0x20,     ///< drawn above the map's upper layer
    mirrored = 0x40,  ///< drawn mirrored
    beckons = 0x80,   ///< a marker pops up above it when the party comes near
    frozen = 0x100,   ///< always shows the same picture
    blinks = 0x200,
    rigid = 0x400,  ///< like `stares`, but scenes can't turn it either
    spins = 0x800,
    close_up = 0x1000,  ///< nearly transparent until the view is zoomed in
    shunned = 0x2000,   ///< routes to tapped places lead around it
};
}  // namespace bearing

/// Runs one frame of the player's own movement: walking to its target, or a jump. Returns true
/// while the player is busy with it.
bool leader_is_busy(GameLib& app);

/// Runs one frame of any other character: moves it to its target, runs its turns, hops and shivers,
/// and starts its next step if it walks on its own. Returns `moved` if the frame was used for a
/// movement.
enum class Frame { stood, moved };
Frame gchr_think(GameLib& app, int num);

}  // namespace seirinki
