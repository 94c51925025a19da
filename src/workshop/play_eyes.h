#pragma once

#include <filesystem>
#include <functional>
#include <string>
#include <utility>

#include "field/actors/bodies.h"
#include "state/game_lib.h"

namespace rt {
class Machine;
}

namespace seirinki {

/// What a player sees: where the party stands, who is there, what is asked.
class PlayEyes {
  public:
    /// `names` is the folder in which `bake` lists who is on which map.
    PlayEyes(rt::Machine& machine, GameLib& app, std::filesystem::path names);

    /// The screen position, as taps use it, of a point within a map cell: `dx`, `dy` dots from the
    /// cell's corner.
    std::pair<int, int> on_screen(int cell_x, int cell_y, int dx, int dy) const;
    std::string cell() const;    ///< "25 33 on map 3, facing left"
    std::string people() const;  ///< who is on the map, and where
    /// What the menu says to do next, and the people with a balloon over their heads.
    std::string goal() const;
    std::string party() const;  ///< level, points, strength and skills of each member
    std::string text() const;   ///< the message on the screen, with its answers

  protected:
    bool free() const;
    /// The screen flashes, as when ground hurts the party; it can walk on afterwards.
    bool flashes() const;
    int level() const;  ///< the party's average level
    bool battle() const;
    bool asked() const;
    bool page_stands() const;
    bool in_feature() const;  ///< a scene waits until the player is done with a screen
    /// Calls `visit` with the name and number of every `kind` ("person", "event" …) in this map's
    /// script.
    void each_name(const std::string& kind,
                   const std::function<void(const std::string&, int)>& visit) const;
    bool is_here(const std::string& person) const;
    int numbered(const std::string& name, const std::string& kind) const;

    rt::Machine& machine_;
    GameLib& app_;
    std::filesystem::path names_;
};

}  // namespace seirinki
