#pragma once

#include <filesystem>
#include <map>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "bake/drawings.h"

namespace bake {

/// Something that stands on a map.
struct Thing {
    std::string name;
    int x = 0, y = 0;  ///< in half cells
};

/// A way into or out of a room. Two doors with one name lead to each other.
struct Door {
    std::string name;
    Box place;
    int facing = 0;  ///< of those who go through: 0 right, 1 up, 2 left, 3 down
};

/// A number that holds for an area.
struct Marked {
    int number = 0;
    Box place;
};

/// A map as people write it down, see docs/maps.md. Places are in cells.
struct MapText {
    struct Ground {
        std::string tile;
        std::string middle;  ///< what fills a patch away from its edges, or empty
    };

    std::string mini_map;  ///< the picture of its small map
    std::map<char, Ground> letters;
    std::vector<std::string> rows;
    std::vector<Thing> things;
    std::vector<Door> doors;
    std::vector<Box> areas;               ///< the view stays within one of them
    std::vector<Box> exits;               ///< ways to other maps
    std::set<std::pair<int, int>> roads;  ///< cells of the world's roads
    std::vector<Marked> levels, monsters, icons;

    int width() const { return static_cast<int>(rows[0].size()); }
    int height() const { return static_cast<int>(rows.size()); }
};

/// Reads a map. Throws with file and line when it is wrong.
MapText read_map(const std::filesystem::path& file);

}  // namespace bake
