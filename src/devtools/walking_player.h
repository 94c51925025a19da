#pragma once

#include <string>
#include <utility>

#include "devtools/battle_player.h"

namespace seirinki {
struct Position;
struct TapTarget;
struct Walk;

/// Walks across a map and through its doors, and talks to characters.
class WalkingPlayer : public BattlePlayer {
  public:
    using BattlePlayer::BattlePlayer;

    /// Walks to a cell, through doors if necessary, and wins battles on the way. Stops early if a
    /// scene starts or the map changes.
    void walk_to_cell(int x, int y);
    /// Walks in a direction ("right", "up", "left" or "down") for a number of frames, without
    /// avoiding obstacles.
    void walk_towards(const std::string& direction_name, int frames);
    /// Makes the next party member the leader. On maps where two party members can separate,
    /// switches to the other one.
    void switch_leader();
    /// Walks to a character or object on the map and talks to it.
    void talk_to_named(const std::string& name);
    /// Like `talk_to_named`, but with the character or object at a cell.
    void talk_to_character_at(int x, int y);
    /// Walks through the door, stairs or exit at a cell.
    void use_door_at(int x, int y);
    /// Returns the cell of a room's upper left corner. Scripts give positions in a room relative to
    /// it.
    std::pair<int, int> room_corner(const std::string& room) const;

  protected:
    /// Whether taps on the map move the party. True for touch input, unless the on-screen pad is in
    /// use.
    bool moves_by_tapping() const;
    /// If the on-screen pad is in use, waits until one of its buttons appears (`screen_button`).
    /// Returns false if it doesn't appear.
    bool wait_for_button(int button);
    /// Moves in a direction by tapping one cell after another, for as long as a key would be held.
    /// Only for the setting with which the party walks straight to the tapped point: each tap is
    /// then one step, or one push of an object.
    void walk_by_taps(Direction direction, int frames);
    /// Moves in a direction by touching the cell ahead of the party for a number of frames.
    void walk_by_holding(Direction direction, int frames);
    rt::Vec2 cell_pixel(PixelPosition cell) const;  ///< the middle of the cell
    void tap_map(PixelPosition cell, const SimulatedInput::RunFrame& run_frame);
    void talk_to(int character);
    /// Whether the party is beside a character and facing it.
    bool can_talk_to(int character) const;
    enum class TalkResult { done, battle, no_reaction };
    /// Makes one attempt to reach a character and talk to it. Returns `battle` if a battle has
    /// interrupted the attempt. `sidestep` is used as in `face_character`.
    TalkResult try_to_talk(Walk& walk, int character, rt::Key sidestep);
    /// Turns the party towards an adjacent character. If both are at the same position, first takes
    /// a step in the direction `sidestep`.
    void face_character(int character, rt::Key sidestep);
    /// Presses the confirm key in front of `character`. Afterwards, `walk.interrupted` says whether
    /// something happened.
    void interact_with(Walk& walk, int character);
    void put_down_object(int carried);
    /// Walks towards the goal for one frame. Returns false at the goal, or if a scene, battle or
    /// anything else has interrupted the walk.
    bool continue_walk(Walk& walk);
    void release_key(Walk& walk);
    /// Walks until the party is at the goal or can't continue. Wins battles on the way.
    void finish_walk(Walk& walk);
    /// Handles damaging ground that has hurt the party. Returns false if the walk was interrupted
    /// by something else or is over.
    bool recover_from_ground(Walk& walk);
    /// Wins the battle that has interrupted the walk. Returns false if there is none.
    bool win_battle_on_way(Walk& walk);
    /// Runs a frame, and updates what has happened on the walk.
    void run_and_observe(Walk& walk);
    /// Waits after a tap until the party has stopped, or until something ends the walk.
    void wait_until_party_rests(Walk& walk, PixelPosition tap_position);
    /// On maps where the party has to stand still at intervals, waits until there is enough time to
    /// walk `distance` pixels.
    void wait_until_walking_is_safe(int distance);
    /// Taps once towards the goal and waits while the party walks there. Returns false in the same
    /// cases as `continue_walk`.
    bool tap_towards_goal(Walk& walk);
    /// Walks as close to a cell as possible. Returns false if the walk was interrupted.
    bool approach(Position cell);
    /// Goes through a door. Returns false if the party didn't get to the other side, for example
    /// because a scene started.
    bool enter_door(int door);
    /// Goes through all doors on the way to a goal, which is described as in `Walk`. Returns false
    /// if something has interrupted the party.
    bool go_through_doors(PixelPosition goal, const TapTarget& target);
    /// Looks for a single character who blocks the path to `goal`. Returns the end of an error
    /// message with the character's name, or an empty string if there is no such character.
    std::string describe_blocker(PixelPosition goal);
};

}  // namespace seirinki
