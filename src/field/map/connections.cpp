#include "field/map/connections.h"

#include "field/actors/warps.h"
#include "field/map/encounters.h"
#include "field/map/map_drawing.h"
#include "field/map/map_music.h"
#include "field/map/map_names.h"
#include "field/map/mini_map.h"
#include "field/map/views.h"
#include "script/field_lock.h"
#include "script/image.h"
#include "script/triggers.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

int event_kind(GameLib& app, int /*character*/, bool start) {
    if (!get(app, place::kind_table_at)) return 0;
    const int found = scr_action_chk_sub(app, 0, EventTable::kinds, !start);
    return found < 0 ? 0 : get_byte_code(app, found + 1);
}

void name_of_place(GameLib& app) {
    map_name_ctrl(app);
    draw_map_name(app);
}

}  // namespace

void connect_field(gameSystem& sys) {
    FieldOutside& actors = sys.outside;
    actors.event_holds = Scr_lock_chk;
    actors.event_kind = event_kind;
    actors.event_begins = event_init;
    actors.map_area = [](GameLib& app, int x, int y) { chk_area_move(app, x, y); };
    actors.view_follows = gctrl_char_view_change;
    actors.steps_taken = encounter_chk;

    FieldForScripts& scripts = sys.field_for_scripts;
    scripts.chara_worp = chara_worp;
    scripts.gctrl_map_stop_set = gctrl_map_stop_set;
    scripts.map_music = map_bgm_req_set;
    scripts.view_follows = show_views;
    scripts.draw_map_name = name_of_place;
    scripts.draw_over_map = draw_map_lights;
}

}  // namespace seirinki
