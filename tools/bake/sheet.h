#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <vector>

#include "bake/drawings.h"

namespace bake {

/// One numbered rectangle of a sheet and what it shows.
struct Pattern {
    int number = 0;
    Box box;
    int anchor_x = 0, anchor_y = 0;  ///< point of the rectangle that stands on the map's position
    std::string drawing;
    Look look;
    std::string file;  ///< picture file of its own, or empty for the sheet's
    Box within;        ///< area that it may draw on
};

/// A picture file of the game, as a `.sheet` text describes it (see docs/art.md).
struct Sheet {
    std::string name;  ///< of the picture file
    int width = 0;
    int height = 0;
    int page = 0;     ///< height of each of its pictures; 0 for a single one
    int density = 1;  ///< pixels of the PNG to one unit of the sheet
    std::vector<std::filesystem::path> sources;  ///< drawings and casts that it uses
    std::string table;                           ///< pattern table of the game, or empty
    int table_size = 0;                          ///< 0: it ends with its last pattern
    int columns = 4;                             ///< of the table; 6 with anchors
    std::vector<Pattern> patterns;
    std::map<std::string, Look> looks;  ///< of the casts, by name
    std::map<std::string, int> things;  ///< numbers of the things that scripts call by name

    /// A tile of a group and where it stands in it, in tiles.
    struct Piece {
        std::string tile;
        int x = 0, y = 0;
    };
    std::map<std::string, std::vector<Piece>> groups;  ///< tiles that maps place together
};

/// Reads a sheet and finds a place for every pattern. Throws with file and line when it is wrong.
Sheet read_sheet(const std::filesystem::path& file);

/// Names of the picture files that a sheet becomes: its own, and those of patterns that stand
/// alone.
std::vector<std::string> files_of(const Sheet& sheet);

/// One of these files as a PNG.
std::string draw_file(const Sheet& sheet, const Drawings& drawings, const std::string& file);

/// All drawings that a sheet uses.
Drawings drawings_of(const Sheet& sheet);

/// Sizes and pattern tables of all sheets, as text for the game. Sheets may share a table; then
/// they agree on the patterns that both have.
std::string tables_of(const std::vector<Sheet>& sheets);

/// Reads a `.rows` file as a table of the game: each row of patterns is given by its first pattern
/// and steps.
std::string rows_table(const std::filesystem::path& file);

}  // namespace bake
