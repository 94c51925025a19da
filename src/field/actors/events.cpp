#include "field/actors/events.h"

#include "data/engine/treasure.h"
#include "field/actors/boxes.h"
#include "field/actors/hits.h"
#include "render/sprite_tables.h"
#include "script/image.h"
#include "script/triggers.h"
#include "state/event_kinds.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kCommonEvent = 1, kCharacterEvent = 2;

bool is_box(int image) { return image == image::plain_box || image == image::fine_box; }

int kind_of_event(GameLib& app, int num, EventStart start) {
    if (!is_box(app.gchr_image_num[num])) {
        if (!get(app, place::kind_table_at)) return 0;
        const bool look_only = start == EventStart::ask;
        const int found = scr_action_chk_sub(app, 0, EventTable::kinds, look_only);
        return found < 0 ? 0 : get_byte_code(app, found + 1);
    }
    const int row = app.gchr_para1[num];
    const TreasureBox box = SYSDAT::tbox_data[row];
    app.makParDat[0] = row;
    app.makParDat[1] = box.content;
    app.makParDat[2] = box.count;
    app.makParCnt = 3;
    return event_kind::box;
}

}  // namespace

bool event_runs(const GameLib& app) {
    return get(app, place::event_running) || get(app, place::event_kind);
}

bool Scr_event_go_chk_sub(GameLib& app, int num, EventStart start) {
    const bool mute = has(app, num, flag::no_event) || app.gchr_char_type[num] == kind::townsperson;
    if (event_runs(app) || mute) return false;
    set(app, place::event_target, num);
    set(app, place::kind_scan_at, get(app, place::kind_table_at));
    set(app, place::player_x, app.gchr_object_x[app.plyIdx]);
    set(app, place::player_y, app.gchr_object_y[app.plyIdx]);
    const int kind = kind_of_event(app, num, start);
    if (kind == 0) return false;
    if (kind == event_kind::talk && !app.set_par_flg) app.makParCnt = 0;
    if (start == EventStart::ask) return true;

    app.movKey = 0;
    app.sys->opener_held = true;
    app.eve_chr_num = static_cast<std::int16_t>(num);
    set(app, place::event_kind, kind);
    set(app, place::event_request, kCharacterEvent);
    set(app, place::event_running, 1);
    app.fuki_disp_cancel_wait = kind == event_kind::hint ? 5 : 0;
    event_init(app);
    return true;
}

void request_event(GameLib& app, int event) {
    set(app, place::event_kind, event);
    set(app, place::event_request, kCommonEvent);
}

}  // namespace seirinki
