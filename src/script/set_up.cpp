#include "script/set_up.h"

#include "script/field_lock.h"
#include "script/history.h"
#include "script/image.h"
#include "script/triggers.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

/// The kind of event that speaking to or touching somebody starts, 0 for none.
int event_kind(GameLib& app, int /*character*/, bool start) {
    if (!get(app, place::kind_table_at)) return 0;
    const int found = scr_action_chk_sub(app, 0, EventTable::kinds, !start);
    return found < 0 ? 0 : get_byte_code(app, found + 1);
}

}  // namespace

void scripts_init(GameLib& app) {
    auto& outside = app.sys->outside;
    outside.event_holds = Scr_lock_chk;
    outside.event_kind = event_kind;
    outside.event_begins = event_init;
    app.sys->game_begun.push_back(msg_rireki_init);
    app.sys->after_load.push_back([](GameLib& game, int) { msg_rireki_init(game); });
    outside.map_area = chk_area_move;
}

}  // namespace seirinki
