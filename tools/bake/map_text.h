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

/// A place with an effect, such as a light, a tint or a travelling floor.
struct Spot {
    using enum seirinki::spot_kind::Kind;
    using Kind = seirinki::spot_kind::Kind;
    Kind kind = light;
    Box place;               ///< in cells; that of a light in half cells
    int to_x = 0, to_y = 0;  ///< where it leads, or what it looks like; red and green of a tint
    /// Of a light: its kind, and 1 if it breathes; of a weather or dark edges: the kind; of a
    /// floor: speed and rest; of a tint: blue and percent; of ground that mirrors or is soft:
    /// letter and depth.
    int a = 0, b = 0;
    /// A flag that a floor waits for, or that hides things; of a tint 1 if it brightens.
    int flag = 0;
    /// The effect lasts from the beginning of quest `from` - 1 until quest `until` - 1 begins; 0
    /// for no limit.
    int from = 0, until = 0;
    int line = 0;
};

/// A way by which the map's script takes people from one place to another.
struct Led {
    Box from, to;
    int line = 0;
};

/// A person, or something as wide, that the map's script always puts there.
struct Standing {
    std::string name;
    int x = 0, y = 0;  ///< in half cells
    int line = 0;      ///< of the script
    /// What nobody can reach because they stand there; empty if they leave room.
    std::string shuts;
};

/// A scene that the story can't do without. It begins when the party steps onto its place.
struct Gate {
    Box place;                ///< in half cells
    int line = 0;             ///< of the script
    std::vector<Box> shut{};  ///< places that let nobody past while the scene waits, in half cells
    std::vector<Standing> people{};  ///< people who stand there while the scene waits
    /// The people who send the party there, and the place where it goes on afterwards. Without them
    /// the gate bars the way to what lies deeper.
    std::vector<Standing> from{};
    Box next{};
    std::string past{};  ///< where the party gets past the gate; empty if nowhere
};

/// A mistake in a map.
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
    std::vector<Box> areas;  ///< the view stays within one of them
    /// By number of the area: what the screen shows of a small one, in half cells.
    std::map<std::size_t, Box> near;
    std::map<std::string, Box> names;     ///< areas and other places with a name
    std::vector<Marked> exits;            ///< ways to other maps
    std::vector<Marked> arrivals;         ///< places where warps arrive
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
    /// Whether nothing is there: the dark around floors, and around the map.
    bool empty(int x, int y) const;
    /// Whether a door leads down there, out of a floor.
    bool leads_down(int x, int y) const;
    /// Whether such a door leads through the wall in front of a floor: that wall is on both sides
    /// of it, however wide the way is.
    bool leads_through_front(int x, int y) const;
};

/// Reads a map. Mistakes go into its `troubles`; everything else is read all the same.
MapText read_map(const std::filesystem::path& file, const Tiles& ground, const Tiles& things);

/// Finds out, on the map of this name, what each of the people keeps the party from, and where it
/// gets past the gates.
void try_ways(const std::filesystem::path& content, const std::string& name,
              std::vector<Standing>& people, std::vector<Gate>& gates);

/// The script with a map's people and events; empty if there is none.
std::filesystem::path script_of(const std::filesystem::path& content, int map);

/// The map's text, what it shares with others, and the script whose people it makes room for.
std::vector<std::filesystem::path> files_of_map(const std::filesystem::path& file);

}  // namespace bake
