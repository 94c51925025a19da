#pragma once

#include <string>
#include <utility>

#include "workshop/play_fighting.h"

namespace seirinki {
struct Way;

/// Walks over a map and through its doors, and talks to people.
class PlayWalking : public PlayFighting {
  public:
    using PlayFighting::PlayFighting;

    /// Walks to a cell, through doors as well, until it is reached, a scene begins or the map
    /// changes. Battles on the way are won.
    void go(int x, int y);
    /// Walks in a direction for some frames, whatever is in the way.
    void steer(const std::string& way, int frames);
    /// Brings the next party member to the front, or changes to the other one of a pair.
    void change();
    /// Walks to a person or thing of the map and talks to it.
    void talk(const std::string& name);
    /// The same for whatever is at a cell.
    void talk_at(int x, int y);
    /// Walks through the door, stairs or exit at a cell.
    void through(int x, int y);
    /// The cell of a room's upper left corner, from which scripts count, too.
    std::pair<int, int> corner_of(const std::string& room) const;

  protected:
    /// Whether taps on the map move the party: a finger does that unless it uses the pad on the
    /// screen.
    bool taps_map() const;
    /// Waits until a button of the pad on the screen appears, if that pad is in use; false if it
    /// doesn't.
    bool finds_button(int key);
    /// Taps from cell to cell for as long as a key would be held. For the setting in which taps
    /// lead straight on: there each tap is a step, or a push.
    void tap_on(Dot way, int frames);
    rt::Vec2 pixel_of(Dot cell) const;  ///< the middle of the cell
    void tap_map(Dot cell, const PlayHands::Frame& frame);
    void speak_to(int character);
    /// Turns the party towards somebody beside it; takes a step `aside` first if both stand in one
    /// place.
    void turn_to(int character, rt::Key aside);
    /// Presses the confirm key in front of `character`; `way.begun` then tells whether anything
    /// came of it.
    void ask(Way& way, int character);
    void set_down();
    /// Walks for one frame towards the goal; false once there, or when something else has begun.
    bool walk_on(Way& way);
    void let_go(Way& way);
    void walk(Way& way);
    /// Taps once towards the goal and waits while the game leads the party there. False once there,
    /// or when something else has begun.
    bool walk_by_tap(Way& way);
    /// Walks as near to a cell as possible; false when something came between.
    bool approach(int x, int y);
    /// Goes through a door; false if the party didn't come out behind it, for example because a
    /// scene began.
    bool enter(int door);
    bool through_doors(Dot goal, int target);
    /// The one person who would have to go for a way to lead there, as the end of a message; empty
    /// if it takes more than one.
    std::string who_bars(Dot goal);
};

}  // namespace seirinki
