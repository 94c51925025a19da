#include "field/map/map_music.h"

#include "data/engine/maps.h"
#include "platform/sound.h"
#include "state/game_lib.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

int music_now(const GameLib& app, MapNo map) {
    for (const MusicChange& change : SYSDAT::map_bgm_chg_tbl) {
        if (change.map == map && get(app, place::save_byte(change.flag))) return change.music;
    }
    return map_bgm_no_get(map);
}

}  // namespace

int map_bgm_no_get(MapNo map) { return map > 0 ? SYSDAT::map_bgm_tbl[map] : 0; }

void map_bgm_req_set(GameLib& app) {
    constexpr int kSilence = 99;
    const int asked = get(app, place::music_request);
    set(app, place::music_request, -1);
    if (asked == kSilence) {
        bgm_stop(app);
    } else {
        bgm_req(app, asked < 0 ? music_now(app, get(app, place::map)) : asked);
    }
}

}  // namespace seirinki
