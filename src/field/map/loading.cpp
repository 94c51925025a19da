#include "field/map/loading.h"

#include "field/actors/character_table.h"
#include "field/actors/making.h"
#include "field/map/layers.h"
#include "field/map/map_file.h"
#include "field/map/tiles.h"
#include "field/map/top_objects.h"
#include "field/map/views.h"
#include "script/image.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

void load_tiles_and_people(GameLib& app, int map, int part) {
    if (map != app.fldNum || part != app.plaNum) {
        map_chr_img_set(app);
        gctrl_map_png_set(app, map);
        map_emy_tbl_get(app, map);
        app.fldNum = static_cast<int16_t>(map);
        app.plaNum = static_cast<int16_t>(part);
    }
    app.map_cel_size = kCell;
    app.mapNum = part + 4 * map;
    gctrl_gchr_init(app);
    gchr_init(app);
}

void load_layers(GameLib& app, int map) {
    gctrl_map_ptn_tbl_get(app, map);
    map_ex_ptn_tbl_get(app, map);
    gctrl_map_height_get(app, map);
    gctrl_map_stop_get(app, map);
    gctrl_map_worp_get(app, map);
}

}  // namespace

rt::Routine map_res_read_task(GameLib& app) {
    co_await rt::next_frame();
    const int map = get(app, place::map), part = get(app, place::map_part);
    load_tiles_and_people(app, map, part);
    app.sys->host_load_pha = 2;
    app.joy_wait = 8;
    load_layers(app, map);
    load_map_script(app);
    co_await rt::next_frame();

    make_party_on_map(app);
    CelMoveCntSet(app);
    set_up_views(app);
    map_top_obj_init(app);
    app.OldmapNum = app.mapNum;
    app.sys->host_load_pha = 0;
}

}  // namespace seirinki
