#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "bake/drawings.h"

namespace bake {

/// One numbered rectangle of a sheet and what it shows.
struct Pattern {
    int number = 0;
    Box box;
    std::string drawing;
    Look look;
};

/// A picture file of the game, as a `.sheet` text describes it (see docs/art.md).
struct Sheet {
    std::string name;  ///< of the picture file
    int width = 0;
    int height = 0;
    int density = 1;                              ///< pixels of the PNG to one unit of the sheet
    std::vector<std::filesystem::path> drawings;  ///< SVG files that it draws from
    std::string table;                            ///< pattern table that the game reads, or empty
    int table_size = 0;
    std::vector<Pattern> patterns;
};

/// Reads a sheet and finds a place for every pattern. Throws with file and line when it is wrong.
Sheet read_sheet(const std::filesystem::path& file);

/// The sheet as a PNG file.
std::string draw_sheet(const Sheet& sheet);

/// The sheet's size and pattern table, as text for the game.
std::string table_of(const Sheet& sheet);

}  // namespace bake
