#pragma once

#include <filesystem>
#include <map>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "bake/drawings.h"
#include "bake/map_tiles.h"
#include "field/map/map_effects.h"

namespace bake {

/// An object on a map.
struct MapObject {
    std::string name;
    int x = 0, y = 0;  ///< in half cells
    /// Line number in the map's text, also in the structs below. 0 = not from the text, such as the
    /// walls of rooms.
    int line = 0;

    /// Whether it is part of the walls that `add_walls` places where floors end.
    bool is_added_wall() const { return line == 0; }
};

/// The direction in which the party goes through a door, with its number in map files.
enum Facing : int { kFacesRight, kFacesUp, kFacesLeft, kFacesDown };

/// An entrance or exit of a room. Two doors with the same name lead to each other.
struct Door {
    std::string name;
    Box bounds;
    int facing = kFacesRight;
    int line = 0;
};

/// Numbers of exits. An entrance is an exit of a part of the map that has no path to the others.
enum ExitKind : int { kOrdinaryExit, kEntrance };

/// An area with a number, such as its height.
struct NumberedArea {
    int number = 0;
    Box bounds;
    int line = 0;
};

/// A treasure box. Its contents become a table of the game, see tables/maps.cpp.
struct TreasureBox {
    int number = 0;  ///< number in saves
    int x = 0, y = 0;
    std::string content;
    int line = 0;
};

/// A place with an effect, such as a light, a tint or a moving floor.
struct MapEffect {
    using enum seirinki::map_effect_kind::Kind;
    using Kind = seirinki::map_effect_kind::Kind;
    Kind kind = light;
    Box bounds;  ///< in cells; for lights and doorways in half cells

    // Each kind uses only some of the following fields.
    /// Rails, moving floors and holes: the destination. Secret passages: the place whose ground
    /// they show.
    int to_x = 0, to_y = 0;
    int type = 0;  ///< lights, weather, vignettes: which one; 0 = a wall that stops light
    bool is_pulsating = false;  ///< lights
    bool is_dark_edge = false;  ///< walls that stop light: whether it is the dark around a floor
    int tint_colour = 0;        ///< 0xRRGGBB
    int tint_percent = 0;
    bool is_tint_additive = false;  ///< whether the tint brightens
    int speed = 0;                  ///< moving floors: pixels per frame
    int wait_frames = 0;            ///< moving floors
    int flag = 0;           ///< the flag that a moving floor waits for, or that hides hidden things
    char letter = 0;        ///< reflecting and soft ground: its letter in the map's text
    int depth = 0;          ///< soft ground: how many pixels people sink into it
    bool is_water = false;  ///< reflecting ground

    /// The effect starts when quest `from_quest` - 1 begins and ends when quest `until_quest` - 1
    /// begins. 0 means no limit.
    int from_quest = 0, until_quest = 0;
    int line = 0;
};

/// A place to which a warp, a fall or a script takes the party.
struct Arrival {
    Box cell;
    int line = 0;
};

/// A route on which the map's script moves characters from one place to another.
struct ScriptedMove {
    Box from, to;
    int line = 0;
};

/// A person on the map, or a thing as wide as a person, who may block a path.
struct Obstacle {
    std::string name;
    int x = 0, y = 0;  ///< in half cells
    int line = 0;      ///< line number in the script
    /// The place that can't be reached because of this person, or empty if there is room to pass.
    std::string blocked_place;
};

/// A scene that the story depends on. It begins when the party steps onto its place.
struct Gate {
    Box bounds;    ///< in half cells
    int line = 0;  ///< line number in the script
    /// Places that can't be passed until the party has started the scene, in half cells.
    std::vector<Box> blocked_areas{};
    std::vector<Obstacle> people{};  ///< people on the map until the party has started the scene
    /// The people who send the party to the gate, and the place where the story continues
    /// afterwards. If there are none, the gate has to block the way to everything behind it.
    std::vector<Obstacle> senders{};
    Box next_bounds{};
    std::string bypass{};  ///< where the party can get past the gate, or empty
};

/// An error in a map.
struct MapError {
    int line = 0;
    std::string message;
    Box bounds;  ///< the place of the error, if known
};

/// A map in the text format that authors write, see docs/maps.md. Positions are in cells.
struct MapText {
    struct Ground {
        std::string tile;
        /// The tile inside a patch, away from its edges, or at the ends of a wall. On the world
        /// map, the tile for the shore of the sea, or for inner corners of a region. May be empty.
        std::string second_tile;
    };

    std::map<char, Ground> letters;
    std::vector<std::string> rows;
    std::vector<MapObject> objects;
    std::vector<Door> doors;
    std::vector<ScriptedMove> scripted_moves;
    std::vector<Box> areas;  ///< the view always stays within one of them
    /// For small rooms, which are shown enlarged: the rectangle that fills the screen, in half
    /// cells. The key is the number of the area.
    std::map<std::size_t, Box> close_ups;
    std::map<std::string, Box> named_places;  ///< areas and other named places
    std::vector<NumberedArea> exits;          ///< exits to other maps, see `ExitKind`
    std::vector<Arrival> warp_arrivals;       ///< places to which warps take the party
    std::set<std::pair<int, int>> roads;      ///< cells of the world's roads
    std::vector<NumberedArea> levels, monsters, icons;
    std::vector<Box> crossings;  ///< bridges that characters can also walk under
    std::vector<MapEffect> effects;
    std::vector<TreasureBox> boxes;
    std::vector<Obstacle> people;                   ///< empty until the script has been read
    std::vector<Gate> gates;                        ///< empty until the script has been read
    std::set<std::pair<int, int>> reachable_cells;  ///< cells on which the party can stand, X and Y
    std::vector<MapError> errors;

    int width() const { return rows.empty() ? 0 : static_cast<int>(rows[0].size()); }
    int height() const { return static_cast<int>(rows.size()); }

    /// Returns the height of the ground, which is 1 by default.
    int level_at(int x, int y) const;
    bool is_crossing(int x, int y) const;
    /// Whether the cell is empty: the dark around floors and around the map.
    bool is_empty(int x, int y) const;
    /// Whether there is a door at this cell through which the party walks down on the screen.
    bool has_door_down(int x, int y) const;
    /// Whether a door at this cell is a gap in the wall at the lower edge of a floor, with this
    /// wall on both sides. Adjacent doors count as one gap.
    bool is_gap_in_front_wall(int x, int y) const;
};

/// Reads a map. Errors are added to its `errors`, and reading continues.
MapText read_map(const std::filesystem::path& file, const Tiles& ground, const Tiles& objects);

/// Finds out which places on the map with this name are blocked by its people, and where the party
/// can get past the gates.
void check_map_paths(const std::filesystem::path& content, const std::string& name,
                     std::vector<Obstacle>& people, std::vector<Gate>& gates);

/// Returns the path of the script with a map's people and events, or an empty path if there is
/// none.
std::filesystem::path map_script_file(const std::filesystem::path& content, int map);

/// Returns the map's text, its shared files, and the script whose people need room on the map.
std::vector<std::filesystem::path> map_source_files(const std::filesystem::path& file);

}  // namespace bake
