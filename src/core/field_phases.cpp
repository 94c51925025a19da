#include "core/field_phases.h"

#include "core/phases.h"
#include "field/actors/character_table.h"
#include "field/actors/frame.h"
#include "field/actors/journeys.h"
#include "field/actors/virtual_pad.h"
#include "field/map/connections.h"
#include "field/map/encounters.h"
#include "field/map/map_drawing.h"
#include "field/map/view_moves.h"
#include "field/map/views.h"
#include "party/new_game.h"
#include "platform/adverts.h"
#include "platform/sound.h"
#include "render/requests.h"
#include "render/shapes.h"
#include "script/field_lock.h"
#include "script/interpreter.h"
#include "script/message_drawing.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kMapLoad = 1;
constexpr int kFirstTown = 1, kFirstX = 20, kFirstY = 13;

void black(GameLib& app) { fillRectRGB(app, 0, 0, 1136, 640, 0xff000000); }

}  // namespace

int new_game(GameLib& app) {
    game_data_init(app);
    set(app, place::map, kFirstTown);
    set(app, place::place_name, kFirstTown);
    app.worpFlg = 1;
    app.worpPosX = kFirstX * kCell;
    app.worpPosY = kFirstY * kCell;
    app.worpMuki = 3;
    app.gamPha = kPhaseMapChange;
    return kPhaseMapChange;
}

int map_change(GameLib& app) {
    black(app);
    connect_field(*app.sys);
    app.fldNum = app.plaNum = -1;
    app.sys->host_load_req = kMapLoad;
    app.sys->host_load_pha = 1;
    app.gamPha = kPhaseMapLoad;
    return kWait;
}

int map_load(GameLib& app) {
    black(app);
    if (app.sys->host_load_req || app.sys->host_load_pha) return kWait;
    app.sys->layer_zoom[1] = GetMapCameraZoom(app);
    app.gamPha = kPhaseField;
    return kWait;
}

int field(GameLib& app) {
    scr_go(app);
    if (app.encounter_init_flg && app.map_emy_flg) encounter_init(app);
    run_characters(app, !Scr_lock_chk(app));
    if (leaves_map(app)) {
        if (!Scr_lock_chk(app)) RequestShowGameAds(app, TypeGameAds::MapWarp);
        app.gamPha = kPhaseMapChange;
        return kPhaseMapChange;
    }
    view_scrl_ctrl(app);
    gctrl_v2_ctrl_draw(app);
    if (!Scr_lock_chk(app)) VirtualPadDraw(app);
    cock_disp(app);
    story_notify_ctrl(app);
    return kWait;
}

}  // namespace seirinki
