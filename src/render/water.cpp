#include "render/water.h"

#include <optional>
#include <utility>

#include "data/engine/maps.h"
#include "render/clip.h"
#include "render/picture_quad.h"
#include "state/cell.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kFeet = 50;  ///< from where a character stands to where its picture ends

/// What a list says of a tile of this map, if anything.
template <class Tile>
const Tile* find_tile(const GameLib& app, const List<Tile>& tiles, int tile) {
    const int tile_set = SYSDAT::map_png_tbl[get(app, place::map)];
    for (const Tile& known : tiles) {
        if (known.tile_set == tile_set && known.tile == tile) return &known;
    }
    return nullptr;
}

bool is_cell(const GameLib& app, int x, int y) {
    return x >= 0 && y >= 0 && x < app.map_size_x && y < app.map_size_y &&
           x < static_cast<int>(app.map_data_put.size()) &&
           y < static_cast<int>(app.map_data_put[0].size());
}

/// Where the water of a cell begins below its upper edge; none for a cell without water or with
/// something on it.
std::optional<int> GetWaterClip(const GameLib& app, const List<SYSDAT::MirroringTile>& waters,
                                int x, int y) {
    if (!is_cell(app, x, y) || app.map_ex_data[x][y] != -1 || app.map_ex_data2[x][y] != -1) {
        return std::nullopt;
    }
    const auto* water = find_tile(app, waters, app.map_data_put[x][y]);
    return water ? std::optional(water->edge) : std::nullopt;
}

}  // namespace

int GetSink(const GameLib& app, int x, int y, const List<SYSDAT::SinkingTile>& floors) {
    const int map_x = x + app.scr_x + app.sys->screen_ofx;
    const int map_y = y + app.scr_y + app.sys->screen_ofy;
    if (map_x < 0 || map_y < 0 || !is_cell(app, map_x / kCell, map_y / kCell)) return 0;
    const auto* floor = find_tile(app, floors, app.map_ex2_data[map_x / kCell][map_y / kCell]);
    return floor ? floor->top + (floor->bottom - floor->top) * (map_y % kCell) / kCell : 0;
}

void CharaShadowDraw(GameLib& app, int num, int x, int y, int px, int py, int w, int h,
                     float scaleW, float scaleH, const List<SYSDAT::MirroringTile>& waters) {
    gameSystem& sys = *app.sys;
    if (waters.size() == 0 || num < 0 || num >= 68) return;
    const int turns = app.trans_mode & 3;
    if (turns % 2 == 1) std::swap(w, h);

    PictureQuad reflection;
    reflection.texture = sys.shared_data.all_img[num];
    reflection.at = Vec2(x, y + kFeet);
    reflection.cut = Area(px, py, w, h);
    reflection.scale = {scaleW, scaleH};
    reflection.colour = {1, 1, 1, 0.5f};
    reflection.hanten = 2 + 2 * turns + (sys.shared_data.sprite_hanten_flg == 1 ? 1 : 0);

    const int left = x + app.scr_x + sys.screen_ofx, top = y + kFeet + app.scr_y + sys.screen_ofy;
    setClipPush(app);
    for (int column = left / kCell; column <= (left + w) / kCell; ++column) {
        for (int row = top / kCell; row <= (top + h) / kCell; ++row) {
            const auto line = GetWaterClip(app, waters, column, row);
            if (!line) continue;
            setClip(app, column * kCell - app.scr_x - sys.screen_ofx,
                    row * kCell + *line - app.scr_y - sys.screen_ofy, kCell, kCell - *line);
            drawImage(sys, reflection);
        }
    }
    setClipPop(app);
}

}  // namespace seirinki
