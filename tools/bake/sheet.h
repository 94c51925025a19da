#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <vector>

#include "bake/drawings.h"

namespace bake {

/// A numbered rectangle of a sheet and its drawing.
struct Pattern {
    int number = 0;
    Box box;
    /// The point of the drawing that is placed at the position of a person or thing.
    int anchor_x = 0, anchor_y = 0;
    std::string drawing;
    CssVariables look;
    std::string file;  ///< a separate image file, or empty for the sheet's own
    Box clip_area;     ///< area that it may draw on
};

/// An image file of the game, described by a `.sheet` file (see docs/art.md).
struct Sheet {
    std::string name;  ///< name of the image file
    int width = 0;
    int height = 0;
    int page_height = 0;                         ///< height of each page; 0 = a single image
    int density = 1;                             ///< pixels of the PNG per unit of the sheet
    std::vector<std::filesystem::path> sources;  ///< drawings and casts that it uses
    std::string table;                           ///< pattern table of the game, or empty
    int table_size = 0;                          ///< 0 = the table ends with its last pattern
    int columns = 4;                             ///< columns of the table: 4, or 6 with anchors
    std::vector<Pattern> patterns;
    std::map<std::string, CssVariables> looks;  ///< sets of CSS variables from the casts, by name
    std::map<std::string, int> scene_things;    ///< numbers of things for scripts, by name

    /// A tile of a group and its position in the group, in tiles.
    struct Piece {
        std::string tile;
        int x = 0, y = 0;
    };
    std::map<std::string, std::vector<Piece>> groups;  ///< tiles that maps place together

    /// Returns the height of the image file, or of each one if the sheet has pages.
    int file_height() const { return page_height > 0 ? page_height : height; }
};

/// Reads a sheet and finds a place for every pattern. If the sheet is invalid, throws an error with
/// the file and line.
Sheet read_sheet(const std::filesystem::path& file);

/// Returns the names of the image files that are created from a sheet: its own, and those of
/// patterns with a separate file.
std::vector<std::string> files_of(const Sheet& sheet);

/// Draws one of the sheet's files as a PNG.
std::string draw_file(const Sheet& sheet, const Drawings& drawings, const std::string& file);

/// Returns all drawings that a sheet uses.
Drawings drawings_of(const Sheet& sheet);

/// Returns the sizes and pattern tables of all sheets as text for the game. Sheets may share a
/// table if their common patterns are identical.
std::string tables_of(const std::vector<Sheet>& sheets);

/// Reads a `.rows` file as a table of the game. Each row of the table is a sequence of patterns,
/// for example the steps of a walking person. The file gives them as a first pattern and the
/// offsets from it.
std::string sequence_table(const std::filesystem::path& file);

}  // namespace bake
