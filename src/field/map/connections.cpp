/*
 * Stores functions of the map code as callbacks in the game system, so that the code that calls
 * them needs no headers of the map; they must be set before the first call through either group.
 */
#include "field/map/connections.h"

#include "field/actors/warps.h"
#include "field/map/encounters.h"
#include "field/map/map_drawing.h"
#include "field/map/map_music.h"
#include "field/map/map_names.h"
#include "field/map/mini_map.h"
#include "field/map/views.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

// Joins both steps, because the scripts' table has a single entry for the name.
void name_of_place(GameLib& app) {
    map_name_ctrl(app);
    draw_map_name(app);
}

}  // namespace

void connect_field(gameSystem& sys) {
    sys.outside.view_follows = gctrl_char_view_change;
    sys.outside.steps_taken = encounter_chk;

    FieldForScripts& scripts = sys.field_for_scripts;
    scripts.chara_worp = chara_worp;
    scripts.gctrl_map_stop_set = gctrl_map_stop_set;
    scripts.map_music = map_bgm_req_set;
    scripts.view_follows = show_views;
    scripts.draw_map_name = name_of_place;
    scripts.draw_over_map = draw_map_lights;
}

}  // namespace seirinki
