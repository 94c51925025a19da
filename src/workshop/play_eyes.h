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

    /// Where a dot of a cell is shown, on the screen that taps are given in.
    std::pair<int, int> on_screen(int cell_x, int cell_y, int dx, int dy) const;
    std::string cell() const;    ///< "25 33 on map 3, facing left"
    std::string people() const;  ///< who is on the map, and where
    std::string goal() const;    ///< what the menu says to do next, and over whom a balloon hangs
    std::string party() const;   ///< everybody's level, points and strength
    std::string text() const;    ///< the message on the screen, with its answers

  protected:
    bool free() const;
    bool flashes() const;  ///< as when ground hurts; afterwards one walks on
    int level() const;     ///< of the party, in the middle
    bool battle() const;
    bool asked() const;
    bool page_stands() const;
    bool in_feature() const;  ///< a scene waits for a screen
    /// Everybody or every event that this map's script names, with their numbers.
    void each_name(const std::string& kind,
                   const std::function<void(const std::string&, int)>& visit) const;
    bool is_here(const std::string& person) const;
    int numbered(const std::string& name, const std::string& kind) const;

    rt::Machine& machine_;
    GameLib& app_;
    std::filesystem::path names_;
};

}  // namespace seirinki
