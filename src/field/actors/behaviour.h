#pragma once

namespace seirinki {
struct GameLib;

/// Values of `gchr_move_type`: how a character moves on its own. Saves and scripts contain these
/// numbers.
namespace movement {
enum : int {
    player = 0,
    stationary = 1,
    floor = 5,              ///< a floor that characters can stand on; it may move
    ignores_land = 8,       ///< walks even where the land is impassable
    never_steps_aside = 9,  ///< never steps aside for the party

    // Characters with one of the next four types walk straight ahead until something blocks them.
    // The names and comments say what they do then.
    restarts_at_edge = 10,  ///< jumps back to the edge of the map behind it
    turns_around =
        11,  ///< turns around; ignores height levels, and all characters except the party
    vanishes = 12,
    stops = 13,

    contact_event = 16,    ///< touching it starts its event and stops the party
    floor_plate = 17,      ///< a floor plate: reacts when anything steps onto it or off it
    companion = 18,        ///< walks behind the party
    temporary_box = 19,    ///< a temporary box (see `tbox_tmp_think`)
    drifts_to_party = 20,  ///< moves slowly towards the party
};
constexpr bool walks_straight(int type) { return type >= restarts_at_edge && type <= stops; }
}  // namespace movement

/// Traits that a character has regardless of its movement type. They are bits of its record in a
/// script.
namespace trait {
enum : int {
    keeps_facing = 0x1,  ///< keeps its facing, even when spoken to; only a scene turns it
    jumps = 0x2,
    shivers = 0x4,
    glows = 0x8,
    floats = 0x10,
    above_map = 0x20,     ///< drawn above the map's upper layer
    mirrored = 0x40,      ///< drawn mirrored
    shows_notice = 0x80,  ///< a marker pops up above it when the party comes near
    frozen = 0x100,       ///< always shows the same picture
    blinks = 0x200,
    locks_facing = 0x400,  ///< like `keeps_facing`, but scenes can't turn it either
    spins = 0x800,
    fades_with_zoom = 0x1000,  ///< nearly transparent until the view is zoomed in
    avoided = 0x2000,          ///< routes to tapped places lead around it
};
}  // namespace trait

/// Runs one frame of the player's own movement: walking to its target, or a jump. Returns true
/// while the player is busy with it.
bool update_leader_movement(GameLib& app);

/// Runs one frame of any other character: moves it to its target, runs its turns, hops and shivers,
/// and starts its next step if it walks on its own. Returns `moved` if the frame was used for a
/// movement.
enum class MoveResult { idle, moved };
MoveResult gchr_think(GameLib& app, int num);

}  // namespace seirinki
