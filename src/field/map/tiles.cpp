/*
 * Translates a map number into a file row and loads what walking and drawing need from there: the
 * terrains of the tiles, the mini map and the two tile sheets. The terrain pass also sets the
 * sheet width, the wrap flag and the tile family. The sheets are loaded by a separate call, since
 * they depend on the map's layers. Character sheets come from a fixed table, whatever the map.
 */
#include "field/map/tiles.h"

#include <algorithm>

#include "data/tables/map_files.h"
#include "field/map/map_file.h"
#include "field/map/tile_sheets.h"
#include "field/map/tile_terrains.h"
#include "render/images.h"
#include "state/game_lib.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kMiniMapImage = 60;
constexpr int kTerrainHeaderSize = 140;  ///< unused bytes before the kinds of terrain
constexpr int kSheetWidth = 34;          ///< tiles in a row

struct CharacterSheet {
    const char* family;
    int number, image;
};
constexpr CharacterSheet kCharacterSheets[] = {{"set", 2, 1},    {"set1", 20, 12},
                                               {"set1", 21, 13}, {"set1", 46, 18},
                                               {"set1", 23, 19}, {"set1", 22, 20}};

}  // namespace

void gctrl_map_png_set(GameLib& app, MapId map) {
    const int row = MapFileIdxChgChk(app, map);
    const MapFile file = read_terrain_kinds(app, map);
    // Limited to the file's length, so that a file shorter than the header gives an empty span
    // instead of one that starts past the end.
    const std::size_t head = std::min<std::size_t>(kTerrainHeaderSize, file.bytes_left());
    assign_terrains(app, file.remaining_bytes().subspan(head));

    const std::string mini_map = map_mini_map(row);
    // If there is no picture, the slot is emptied so that an earlier map's picture can't stay in
    // it.
    if (image_set_png(app, mini_map, kMiniMapImage) == -1) image_delete(app, kMiniMapImage);
    app.map_haba = kSheetWidth;
    app.scr_loop_flg = map < 1;
    // The family is looked up with the saved map number, not with `map`, so the saved number must
    // be up to date before this call.
    app.map_png_idx = gctrl_map_png_idx_get(app);
}

void load_tile_sheets(GameLib& app, MapId map) {
    const int row = MapFileIdxChgChk(app, map);
    load_tile_sheet(app, kUpperSheet, map_tiles2(row));  // the larger sheet starts loading first
    load_tile_sheet(app, kLowerSheet, map_tiles(row));
}

int gctrl_map_png_idx_get(const GameLib& app) {
    const std::string sheet = map_tiles(get(app, saved::map));
    const auto found =
        std::find(GDAT::map_png_name_tbl.begin(), GDAT::map_png_name_tbl.end(), sheet);
    return found == GDAT::map_png_name_tbl.end()
               ? -1
               : static_cast<int>(found - GDAT::map_png_name_tbl.begin());
}

void map_chr_img_set(GameLib& app) {
    constexpr const char* kNoPatterns = "";
    constexpr int kNoFirstPattern = -1;
    for (const CharacterSheet& sheet : kCharacterSheets) {
        image_ptn_set_name_png(app, sheet.family, sheet.image, kNoPatterns, kNoFirstPattern,
                               sheet.number);
    }
}

void map_chr_img_free(GameLib& app) {
    for (const CharacterSheet& sheet : kCharacterSheets) image_delete(app, sheet.image);
}

bool GetAnimationStopFlag(const GameLib& app) { return get(app, saved::animation_halted) != 0; }

}  // namespace seirinki
