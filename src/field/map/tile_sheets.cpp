/*
 * Loads the lower or upper tile sheet of a map, if possible reduced to the tiles that the map
 * uses. The tiles are collected from the map's layers and animations, grouped where they must stay
 * adjacent, and packed as blocks onto a new sheet of the same width. tile_remap keeps the new
 * number of each tile, and loaded_tile looks it up. The layers, crossings and map_png_idx must
 * therefore be set before load_tile_sheet runs.
 */
#include "field/map/tile_sheets.h"

#include <algorithm>
#include <limits>
#include <map>
#include <numeric>
#include <utility>
#include <vector>

#include "data/engine/tiles.h"
#include "render/images.h"
#include "render/render_state.h"
#include "render/textures.h"
#include "runtime/texture.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kColumns = 34, kTileSize = 30;

using TilePatterns = std::vector<Array<int16_t, 4>>;

std::vector<const TilePatterns*> layers_of_sheet(const GameLib& app, bool is_lower) {
    const bool crossings = !app.sys->MLCDataTbl.empty();
    std::vector<const TilePatterns*> layers;
    if (is_lower) {
        layers = {&app.map_dat_put_parts};
        if (crossings) layers.push_back(&app.map_dat_put_mlc1_parts);
    } else {
        layers = {&app.map_dat_put_k_parts, &app.map_dat_put_k2_parts, &app.map_dat_put_k3_parts};
        if (crossings) layers.push_back(&app.map_dat_put_mlc2_parts);
    }
    return layers;
}

/// Sorts tiles into groups. Tiles of a cell that is drawn in one piece are in the same group,
/// because they have to stay together on the sheet.
class TileGroups {
  public:
    // Negative numbers stand for no tile and are skipped. A new tile starts as a group of its own;
    // adding it again changes nothing.
    void add(int tile) {
        if (tile < 0) return;
        while (std::ssize(parents_) <= tile) parents_.push_back(-1);
        if (parents_[tile] < 0) parents_[tile] = tile;
    }
    bool contains(int tile) const { return tile < std::ssize(parents_) && parents_[tile] >= 0; }
    // Both tiles must have been added before, since root follows their parents.
    void merge(int first, int second) { parents_[root(second)] = root(first); }
    std::vector<std::vector<int>> all() {
        std::map<int, std::vector<int>> groups;
        for (int tile = 0; tile < std::ssize(parents_); ++tile) {
            if (contains(tile)) groups[root(tile)].push_back(tile);
        }
        std::vector<std::vector<int>> all;
        for (auto& [root, tiles] : groups) all.push_back(std::move(tiles));
        return all;
    }

  private:
    /// Returns the tile that represents a group. Also shortens the path to it.
    int root(int tile) {
        while (parents_[tile] != tile) tile = parents_[tile] = parents_[parents_[tile]];
        return tile;
    }
    std::vector<int> parents_;
};

TileGroups used_tiles(const GameLib& app, bool is_lower) {
    TileGroups groups;
    for (const TilePatterns* layer : layers_of_sheet(app, is_lower)) {
        for (const Array<int16_t, 4>& quarters : *layer) {
            for (const int tile : quarters) groups.add(tile);
            // Together with the two column merges below, this joins all four quarters. Quarters
            // that aren't neighbours on the sheet stay separate and may end up anywhere.
            if (is_whole_on_sheet(quarters)) groups.merge(quarters[0], quarters[1]);
            for (const int column : {0, 1}) {
                if (is_column_on_sheet(quarters, column))
                    groups.merge(quarters[column], quarters[column + 2]);
            }
        }
    }
    if (app.map_png_idx < 0) return groups;
    // The animation tables count tiles across both sheets, while the layers count from the start
    // of their own sheet.
    const int offset = SYSDAT::map_layer_ptn_ofs_tbl[is_lower ? 0 : 1];
    const TileSetAnimations motion = SYSDAT::map_ani_ofs_tbl[app.map_png_idx];
    for (const AnimatedTile& moving : is_lower ? motion.lower : motion.upper) {
        if (!groups.contains(moving.pattern - offset)) continue;
        // The layers don't mention the other pictures of an animation, so without this they would
        // be missing from the reduced sheet.
        for (const int picture : moving.images) groups.add(picture - offset);
    }
    return groups;
}

/// The rectangle that a group of tiles takes up on the complete sheet, in tiles.
struct TileBlock {
    // `right` and `bottom` are one past the last tile. Tiles 5, 6, 39 and 40 lie in columns 5 and
    // 6 of rows 0 and 1, so the block is 2 by 2.
    explicit TileBlock(std::vector<int> group) : tiles(std::move(group)) {
        for (const int tile : tiles) {
            const int x = tile % kColumns, y = tile / kColumns;
            left = std::min(left, x);
            right = std::max(right, x + 1);
            top = std::min(top, y);
            bottom = std::max(bottom, y + 1);
        }
    }
    int width() const { return right - left; }
    int height() const { return bottom - top; }

    std::vector<int> tiles;
    int left = kColumns, top = std::numeric_limits<int>::max(), right = 0, bottom = 0;
};

/// A sheet that contains only the tiles that a map uses.
struct ReducedSheet {
    std::vector<std::int16_t> new_tiles;  ///< by tile number on the complete sheet
    std::vector<rt::ImagePiece> pieces;   ///< to copy from the complete sheet
    int rows = 0;
};

/// Arranges blocks of tiles on a new sheet, row by row.
ReducedSheet arrange_blocks(const std::vector<TileBlock>& blocks) {
    ReducedSheet sheet;
    std::vector<std::int16_t>& new_tiles = sheet.new_tiles;
    int x = 0, y = 0;
    for (const TileBlock& block : blocks) {
        // A block that no longer fits starts a new row below everything placed so far. No block is
        // wider than the sheet, since it comes from one with as many columns.
        if (x + block.width() > kColumns) {
            x = 0;
            y = sheet.rows;
        }
        sheet.rows = std::max(sheet.rows, y + block.height());
        sheet.pieces.push_back({.x = kTileSize * block.left,
                                .y = kTileSize * block.top,
                                .width = kTileSize * block.width(),
                                .height = kTileSize * block.height(),
                                .to_x = kTileSize * x,
                                .to_y = kTileSize * y});
        for (const int tile : block.tiles) {
            // Numbers in between that the map doesn't use are filled with 0.
            if (std::ssize(new_tiles) <= tile) new_tiles.resize(static_cast<std::size_t>(tile) + 1);
            // Tiles keep their place within the block, so neighbours stay neighbours. With the
            // block of 5, 6, 39 and 40 at column 2, row 3, tile 40 moves to column 3, row 4 and
            // becomes 4 * 34 + 3 = 139.
            const int new_column = x + tile % kColumns - block.left,
                      new_row = y + tile / kColumns - block.top;
            new_tiles[tile] = static_cast<std::int16_t>(new_row * kColumns + new_column);
        }
        x += block.width();
    }
    return sheet;
}

int sheet_index(int image) { return image == kLowerSheet ? 0 : 1; }

}  // namespace

// Quarters 0 and 1 are the upper half of a cell, 2 and 3 the lower. The tile below another one has
// a number higher by kColumns, such as 39 below 5.
bool is_column_on_sheet(const Array<int16_t, 4>& quarters, int column) {
    return quarters[column] >= 0 && quarters[column + 2] == quarters[column] + kColumns;
}

bool is_whole_on_sheet(const Array<int16_t, 4>& quarters) {
    // The first test rules out the last column: 33 and 34 are consecutive, but 34 starts the next
    // row.
    return quarters[0] % kColumns + 1 < kColumns && quarters[1] == quarters[0] + 1 &&
           is_column_on_sheet(quarters, 0) && is_column_on_sheet(quarters, 1);
}

void load_tile_sheet(GameLib& app, int image, const std::string& name) {
    // An old table would give wrong tiles if the complete sheet is loaded below; an empty one
    // leaves tile numbers as they are.
    if (app.sys->draw) app.sys->draw->tile_remap[sheet_index(image)].clear();
    if (!app.sys->draw || !app.map_convert_flg) {
        if (image_set_png(app, name, image) == -1) image_delete(app, image);
        return;
    }

    std::vector<TileBlock> blocks;
    for (auto& group : used_tiles(app, image == kLowerSheet).all())
        blocks.emplace_back(std::move(group));
    // With the tallest blocks first, blocks of similar height share a row and less space is
    // wasted. Equal heights keep their order, so the same map gives the same sheet.
    std::ranges::stable_sort(blocks, std::ranges::greater{}, &TileBlock::height);
    ReducedSheet sheet = arrange_blocks(blocks);
    app.sys->draw->tile_remap[sheet_index(image)] = std::move(sheet.new_tiles);
    // A map without tiles on this sheet still gets a texture one tile high, not one of height 0.
    app.sys->shared_data.all_img[image] = compose_texture(
        app, image, name, kColumns * kTileSize, std::max(sheet.rows, 1) * kTileSize, sheet.pieces);
}

int loaded_tile(const GameLib& app, int image, int tile) {
    if (!app.sys->draw) return tile;
    const auto& new_tiles = app.sys->draw->tile_remap[sheet_index(image)];
    // Numbers past the end of the table are returned unchanged, which covers a sheet that was
    // loaded complete.
    return tile < std::ssize(new_tiles) ? new_tiles[tile] : tile;
}

}  // namespace seirinki
