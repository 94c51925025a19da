/*
 * Builds a picture that shows the ground tiles and things of one map family, each with its name
 * below it, so that authors can look them up. The job reads both sheets when it runs, and a list
 * lays their tiles out from left to right in rows on one tall canvas. A shared cursor holds the
 * next free place, so sections must be added in the order in which they appear, and saving comes
 * last because it closes the final row.
 */
#include <algorithm>

#include "bake/map_annotations.h"
#include "bake/map_pictures.h"
#include "bake/map_tiles.h"

namespace bake {
namespace {

constexpr int kSheetColumns = 34;              ///< tiles in a row of a sheet
constexpr int kTileSize = 15, kTextSize = 12;  ///< sizes in pixels
constexpr int kLetterWidth = 7, kMargin = 8, kTitleHeight = 28;
constexpr int kColumnGap = 12, kRowGap = 14;
constexpr int kWidth = 1400, kHeight = 4000;  ///< the unused lower part is cut off

/// Draws a list of tiles, each with its name below it.
class TileList {
  public:
    TileList() : picture_(kWidth, kHeight), pen_(picture_) {
        pen_.draw_frame(0, 0, kWidth, kHeight, {.2, .3, .3}, 1);
    }

    void add(const std::string& title, const Tiles& tiles, const Picture& sheet) {
        next_row();
        pen_.draw_text(kMargin, y_, title, {1, .83, .3}, 18);
        y_ += kTitleHeight;
        for (const auto& [name, tile] : tiles) {
            // The last rows of a patch are corner pieces, which show nothing useful on their own.
            const int rows = tile.is_patch ? 4 : tile.height;
            // Has to come before any drawing, since it may move the cursor to a new row and sets
            // the `width_` by which the cursor advances below.
            reserve_space(name, tile.width, rows);
            draw_tile(tile, rows, x_, y_, sheet);
            // A group has no tile numbers of its own, so the call above draws nothing for it and
            // its parts fill the reserved space.
            for (const Sheet::Piece& piece : tile.pieces) {
                const Tile& part = tiles.at(piece.tile);
                draw_tile(part, part.height, x_ + piece.x * kTileSize, y_ + piece.y * kTileSize,
                          sheet);
            }
            pen_.draw_text(x_, y_ + rows * kTileSize + 1, name, {1, 1, 1}, kTextSize);
            x_ += width_;
        }
    }

    void save(const fs::path& file) {
        // Adds the height of the last row to `y_`; without this, that row would be cut off.
        next_row();
        Picture used_part(kWidth, std::min(y_, kHeight));
        Pen(used_part).draw_picture(picture_, 0, 0, 1);
        used_part.save(file);
    }

  private:
    void next_row() {
        x_ = kMargin;
        y_ += row_height_;
        row_height_ = 0;
    }

    void reserve_space(const std::string& name, int columns, int rows) {
        const int name_width = static_cast<int>(name.size()) * kLetterWidth;
        width_ = std::max(columns * kTileSize, name_width) + kColumnGap;
        if (x_ + width_ > kWidth) next_row();
        row_height_ = std::max(row_height_, rows * kTileSize + kTextSize + kRowGap);
    }

    void draw_tile(const Tile& tile, int rows, int x, int y, const Picture& sheet) {
        const int size = sheet.width() / kSheetColumns;
        // An animated tile can have fewer numbers than its size suggests, so the loop also ends
        // with the list.
        for (int i = 0; i < tile.width * rows && i < static_cast<int>(tile.tile_ids.size()); ++i) {
            const int id = tile.tile_ids[i];
            // With a sheet 1020 pixels wide, `size` is 30, so tile 70 is taken from (60, 60) and
            // drawn at half size.
            pen_.draw_picture_part(sheet, id % kSheetColumns * size, id / kSheetColumns * size,
                                   size, x + i % tile.width * kTileSize,
                                   y + i / tile.width * kTileSize, double(kTileSize) / size);
        }
    }

    // Must be declared before `pen_`, which is constructed from it.
    Picture picture_;
    Pen pen_;
    int x_ = kMargin, y_ = kMargin, width_ = 0, row_height_ = 0;
};

}  // namespace

Job tile_list_job(const Folders& folders, const std::string& family) {
    const fs::path pictures = folders.content / "pictures", baked = folders.assets / "pictures";
    const Sheets sheets = sheets_of(pictures, family);
    const fs::path file = folders.assets / ".." / "maps" / ("tiles-" + family + ".png");
    const fs::path ground = baked / (family + "_map_png.png");
    const fs::path objects = baked / (family + "_mapk_png.png");
    Job job{"tiles of " + family, {sheets.ground, sheets.objects, ground, objects}, {file}};
    for (const fs::path& shared : files_below(pictures, {".tiles"})) job.inputs.push_back(shared);
    job.run = [=] {
        TileList list;
        list.add("Ground: letter C NAME", read_tiles(sheets.ground), Picture(ground));
        list.add("Things: NAME X Y", read_tiles(sheets.objects), Picture(objects));
        list.save(file);
    };
    job.stage = 1;  // after the sheets
    job.for_authors = true;
    job.code = code_files({"map_tile_list.cpp", "map_annotations.cpp", "map_tiles.cpp"});
    return job;
}

}  // namespace bake
