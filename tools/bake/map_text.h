#pragma once

#include <filesystem>
#include <map>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "bake/drawings.h"
#include "bake/map_tiles.h"
#include "field/map/spots.h"

namespace bake {

/// Something that stands on a map.
struct Thing {
    std::string name;
    int x = 0, y = 0;  ///< in half cells
    int line = 0;      ///< of the map's text, here and below
};

/// A way into or out of a room. Two doors with one name lead to each other.
struct Door {
    std::string name;
    Box place;
    int facing = 0;  ///< of those who go through: 0 right, 1 up, 2 left, 3 down
    int line = 0;
};

/// A number that holds for an area.
struct Marked {
    int number = 0;
    Box place;
    int line = 0;
};

/// A treasure box. What it holds becomes a table of the game, see tables/maps.cpp.
struct BoxText {
    int number = 0;  ///< in saved games
    int x = 0, y = 0;
    std::string content;
    int line = 0;
};

/// What does something to those who come by.
struct Spot {
    using enum seirinki::spot_kind::Kind;
    using Kind = seirinki::spot_kind::Kind;
    Kind kind = light;
    Box place;               ///< of lights in half cells
    int to_x = 0, to_y = 0;  ///< where it leads, or what it looks like; red and green of a tint
    int a = 0, b = 0;        ///< kind of a light, and 1 if it breathes; of a weather or dark edges;
                             ///< speed and rest of a floor; blue and percent of a tint; letter and
                             ///< depth of a ground that mirrors or is soft
    int flag = 0;  ///< that a floor waits for, or that hides things; 1 for a tint that brightens
    /// Quests plus 1, since one of which this holds and until the other begins; 0 for no bounds.
    int from = 0, until = 0;
    int line = 0;
};

/// A way on which the map's script takes people.
struct Led {
    Box from, to;
    int line = 0;
};

/// Somebody, or something as wide, whom the map's script always puts there.
struct Standing {
    std::string name;
    int x = 0, y = 0;   ///< in half cells
    int line = 0;       ///< of the script
    std::string shuts;  ///< what nobody can reach because of them; empty if they leave room
};

/// A scene that the story can't do without, begun by who steps onto its place.
struct Gate {
    Box place;                       ///< in half cells
    int line = 0;                    ///< of the script
    std::vector<Box> shut{};         ///< places that let nobody past meanwhile, in half cells
    std::vector<Standing> people{};  ///< who stands there meanwhile
    /// Who sends one there, and where it leads on. Without them it bars the way to what lies
    /// deeper.
    std::vector<Standing> from{};
    Box next{};
    std::string past{};  ///< where one gets past it; empty if nobody does
};

/// What is wrong with a map.
struct Trouble {
    int line = 0;
    std::string what;
    Box place;  ///< where, if that is known
};

/// A map as people write it down, see docs/maps.md. Places are in cells.
struct MapText {
    struct Ground {
        std::string tile;
        std::string middle;  ///< what fills a patch away from its edges, or empty
    };

    std::map<char, Ground> letters;
    std::vector<std::string> rows;
    std::vector<Thing> things;
    std::vector<Door> doors;
    std::vector<Led> led;
    std::vector<Box> areas;               ///< the view stays within one of them
    std::map<std::size_t, Box> near;      ///< what is seen of small ones, in half cells
    std::map<std::string, Box> names;     ///< areas and other places with a name
    std::vector<Marked> exits;            ///< ways to other maps
    std::vector<Marked> arrivals;         ///< by warp
    std::set<std::pair<int, int>> roads;  ///< cells of the world's roads
    std::vector<Marked> levels, monsters, icons;
    std::vector<Box> crossings;  ///< bridges that one also walks under
    std::vector<Spot> spots;
    std::vector<BoxText> boxes;
    std::vector<Standing> people;           ///< unknown until the script is read
    std::vector<Gate> gates;                ///< the same
    std::set<std::pair<int, int>> reached;  ///< cells on which the party can stand, X and Y
    std::vector<Trouble> troubles;

    int width() const { return rows.empty() ? 0 : static_cast<int>(rows[0].size()); }
    int height() const { return static_cast<int>(rows.size()); }

    /// Height of the ground, 1 where nothing else is said.
    int level(int x, int y) const;
    bool crossing(int x, int y) const;
    /// Nothing is there: the dark around floors, and around the map.
    bool empty(int x, int y) const;
    /// A door leads down there, out of a floor.
    bool leads_down(int x, int y) const;
    /// The same with the wall before a floor on both sides, however wide the way is.
    bool leads_through_front(int x, int y) const;
};

/// Reads a map. What is wrong stands in `troubles`; the rest is there.
MapText read_map(const std::filesystem::path& file, const Tiles& ground, const Tiles& things);

/// Looks on the map of this name at what each of the people shuts, and for ways past the gates.
void try_ways(const std::filesystem::path& content, const std::string& name,
              std::vector<Standing>& people, std::vector<Gate>& gates);

/// The script with a map's people and events, or nothing.
std::filesystem::path script_of(const std::filesystem::path& content, int map);

/// The map's text, what it shares with others, and the script whose people it makes room for.
std::vector<std::filesystem::path> files_of_map(const std::filesystem::path& file);

}  // namespace bake
