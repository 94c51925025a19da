#pragma once

#include <string>
#include <utility>

#include "workshop/play_fighting.h"

namespace seirinki {
struct Way;

/// Walks over a map and through its doors, and speaks to whoever is there.
class PlayWalking : public PlayFighting {
  public:
    using PlayFighting::PlayFighting;

    /// Walks to a cell, through doors as well, or until something begins: a scene, another map.
    /// Battles on the way are won.
    void go(int x, int y);
    /// Goes in a direction for some frames, whatever is there.
    void steer(const std::string& way, int frames);
    /// The next of the party comes to the front, or the other one of a pair.
    void change();
    /// Walks to somebody or something of the map and speaks to them.
    void talk(const std::string& name);
    /// The same for whatever is at a cell.
    void talk_at(int x, int y);
    /// Walks through the door, stairs or exit at a cell.
    void through(int x, int y);
    /// The upper left corner of a room, from which scripts count, too.
    std::pair<int, int> corner_of(const std::string& room) const;

  protected:
    /// Whether the party goes where a finger taps.
    bool taps_map() const;
    /// Waits for a button of the pad on the screen, if that is in use; false when it stays away.
    bool finds_button(int key);
    /// Cell by cell, as long as a key would be held: where taps lead straight on each is a step, or
    /// a push.
    void tap_on(Dot way, int frames);
    rt::Vec2 pixel_of(Dot cell) const;  ///< in its middle
    void tap_map(Dot cell, const PlayHands::Frame& frame);
    void speak_to(int character);
    /// Towards somebody beside the party; first a step `aside` when they stand in one place.
    void turn_to(int character, rt::Key aside);
    /// Presses the key; `way.begun` tells whether anything came of it.
    void ask(Way& way, int character);
    void set_down();
    /// One frame towards a place; false once there, or when something else has begun.
    bool walk_on(Way& way);
    void let_go(Way& way);
    void walk(Way& way);
    /// One tap towards a place, and the way that the game makes of it. False once there, or when
    /// something else has begun.
    bool walk_by_tap(Way& way);
    /// As near as possible; false when something came between.
    bool approach(int x, int y);
    /// Whether it led through, and not into a scene.
    bool enter(int door);
    bool through_doors(Dot goal, int target);
    /// Who would have to go for a way to lead there, in words; empty when nobody alone.
    std::string who_bars(Dot goal);
};

}  // namespace seirinki
