#include "bake/map_tiles.h"

#include <algorithm>
#include <stdexcept>

namespace bake {
namespace {

constexpr int kAcross = 34;  ///< tiles in a row of a sheet

std::string value(const Look& look, std::string_view name) {
    const auto found = look.find(name);
    return found == look.end() ? "" : found->second;
}

int land_of(const std::string& walk) {
    if (walk == "land") return kOpen;
    if (walk == "stairs") return kStairs;
    return walk == "sea" || walk == "hole" ? kSea : kWall;
}

/// Returns the key that distinguishes the drawings of a series: the four corners of a shore (`a` to
/// `d`), or the part of a region that the drawing shows (`x` and `y`).
std::string form_of(const Look& look) {
    if (value(look, "a").empty()) return value(look, "x") + ' ' + value(look, "y");
    return value(look, "a") + value(look, "b") + value(look, "c") + value(look, "d");
}

/// Returns the ground around a patch, or on top of a wall.
std::string under_of(const Pattern& pattern) {
    if (pattern.drawing == "floor") return "";
    for (const char* name : {"under", "top"}) {
        if (const std::string ground = value(pattern.look, name); !ground.empty()) return ground;
    }
    return "grass";
}

}  // namespace

Sheets sheets_of(const std::filesystem::path& pictures, const std::string& map) {
    const std::string stem = (pictures / map.substr(0, 2)).string();
    return {stem + "_map_png.sheet", stem + "_mapk_png.sheet"};
}

Tiles read_tiles(const std::filesystem::path& file) {
    const Sheet sheet = read_sheet(file);
    const int size = sheet.width / kAcross;
    Tiles tiles;
    for (const Pattern& pattern : sheet.patterns) {
        const std::string frame =
            value(pattern.look, "frames").empty() ? "" : value(pattern.look, "n");
        if (!frame.empty() && frame != "0") continue;
        const std::string name = value(pattern.look, "tile");
        Tile& tile = tiles[name.empty() ? pattern.drawing : name];
        tile.forms.emplace(form_of(pattern.look), pattern.number);
        const bool further = !tile.parts.empty();
        if (further && frame.empty()) continue;
        if (!frame.empty()) tile.parts.push_back(pattern.number);
        if (further) continue;
        tile.width = pattern.box.width / size;
        tile.height = pattern.box.height / size;
        const std::string over = value(pattern.look, "over");
        if (!over.empty()) tile.over = std::stoi(over);
        const std::string head = value(pattern.look, "head");
        if (!head.empty()) tile.head = std::stoi(head);
        tile.land = land_of(value(pattern.look, "walk"));
        tile.patch = pattern.drawing == "patch";
        tile.battlements = pattern.drawing == "town-wall" || pattern.drawing == "wall-side";
        tile.flat = !value(pattern.look, "flat").empty();
        tile.verge = !value(pattern.look, "verge").empty();
        tile.closed = tile.verge || !value(pattern.look, "closed").empty();
        tile.ground = value(pattern.look, "ground");
        tile.under = under_of(pattern);
        for (int i = 0; frame.empty() && i < tile.width * tile.height; ++i) {
            tile.parts.push_back(pattern.number + i / tile.width * kAcross + i % tile.width);
        }
    }
    for (const auto& [name, pieces] : sheet.groups) {
        Tile group;
        for (const Sheet::Piece& piece : pieces) {
            const auto part = tiles.find(piece.tile);
            if (part == tiles.end())
                throw std::runtime_error("the group " + name + " contains " + piece.tile +
                                         ", but the sheet has no such tile");
            group.width = std::max(group.width, piece.x + part->second.width);
            group.height = std::max(group.height, piece.y + part->second.height);
        }
        group.pieces = pieces;
        tiles[name] = group;
    }
    return tiles;
}

}  // namespace bake
