#pragma once

#include <array>
#include <filesystem>
#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "field/actors/character_flags.h"
#include "state/game_lib.h"

namespace rt {
class Machine;
}

namespace seirinki {

inline constexpr std::array kFacingNames{"right", "up", "left", "down"};  ///< by facing

/// Reads the state of the game that a player can see: the party's position, the characters nearby,
/// and the message on the screen.
class GameObserver {
  public:
    /// `names_folder` is the folder in which `bake` lists the characters and events of each map.
    GameObserver(rt::Machine& machine, GameLib& app, std::filesystem::path names_folder);

    /// Returns the screen position for tapping a point within a map cell. `dx` and `dy` are the
    /// point's distance from the cell's upper left corner, in pixels.
    std::pair<int, int> screen_position(int cell_x, int cell_y, int dx, int dy) const;
    std::string describe_position() const;  ///< "25 33 on map 3, facing left"
    std::string describe_people() const;    ///< the characters on the map and their cells
    /// The current goal as shown in the menu, and the characters with a speech balloon over their
    /// heads.
    std::string describe_goal() const;
    std::string describe_party() const;  ///< level, HP and EP, strength and skills of each member
    std::string message_text() const;  ///< the message on the screen and the answers to choose from

  protected:
    bool can_act() const;
    /// Whether damaging ground is hurting the party. The screen flashes, and the party can continue
    /// walking afterwards.
    bool is_hurt_by_ground() const;
    std::vector<int> party_members() const;  ///< the members' character numbers
    int party_level() const;                 ///< the party's average level
    bool in_battle() const;
    /// Whether this is a battle of the story and not a random encounter.
    bool in_story_battle() const;
    bool is_question_open() const;
    std::string question_text() const;
    std::vector<std::string> displayed_answers() const;
    bool is_page_waiting() const;
    bool is_screen_open() const;   ///< a menu, a shop or another screen in front of the map
    bool is_feature_open() const;  ///< a scene is waiting for the player to close a screen
    /// Calls `visit` with the name and number of everything of one kind ("person", "event" …) in
    /// this map's script.
    void for_each_name(const std::string& kind,
                       const std::function<void(const std::string&, int)>& visit) const;
    bool is_on_map(const std::string& person) const;
    int find_id(const std::string& name, const std::string& kind) const;

    rt::Machine& machine_;
    GameLib& app_;
    std::filesystem::path names_folder_;
};

}  // namespace seirinki
