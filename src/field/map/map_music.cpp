#include "field/map/map_music.h"

#include <algorithm>

#include "data/engine/maps.h"
#include "effects/map_weather.h"
#include "field/actors/character_flags.h"
#include "field/actors/current_ride.h"
#include "field/map/views.h"
#include "platform/sound.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

/// Returns the party's position in pixels. While a new map is being loaded, returns the position
/// where the party will appear.
PixelPosition party_position(const GameLib& app) {
    if (app.continue_flg) return {get(app, saved::player_x), get(app, saved::player_y)};
    if (app.worpFlg && app.worpPosX >= 0) return {app.worpPosX, app.worpPosY};
    return {app.gchr_x[app.plyIdx], app.gchr_y[app.plyIdx]};
}

int map_bgm_no_get(const GameLib& app) {
    constexpr int kFlight = 0;  // the same music as when boarding the airship
    const int map = get(app, saved::map);
    if (map == 0 && in_airship(app)) return kFlight;
    for (const MusicChange& change : SYSDAT::map_bgm_chg_tbl) {
        const auto set = [&](int flag) { return flag && get(app, saved::save_byte(flag)); };
        if (change.map == map && set(change.flag) && !set(change.end_flag)) return change.music;
    }
    if (map > 0 && !get(app, saved::area_music_off)) {
        const PixelPosition at = party_position(app);
        const int area = map_stop_area_chk(app, at.x, at.y);
        for (const AreaMusic& part : SYSDAT::map_bgm_area_chg_tbl) {
            if (part.map == map && part.area == area) return part.music;
        }
    }
    return map > 0 ? SYSDAT::map_bgm_tbl[map] : 0;
}

int ambient_sound(const GameLib& app) {
    constexpr int kNothing = -1, kEverywhere = -1, kRain = 200;
    const int map = get(app, saved::map);
    if (map == 0) return kNothing;
    const PixelPosition at = party_position(app);
    if (MapAtmosphere::weather_at(app, at.x, at.y) == MapAtmosphere::Weather::rain) return kRain;
    const int area = map_stop_area_chk(app, at.x, at.y);
    for (const AreaMusic& part : SYSDAT::map_air_tbl) {
        if (part.map == map && (part.area == area || part.area == kEverywhere)) return part.music;
    }
    return kNothing;
}

/// The music that a scene had requested at the time of saving: 0 = the map's own music, `kSilence`
/// = silence, other values = the number of the music plus 1.
constexpr SavedValue stored_music = saved::save16(228);
constexpr int kSilence = 99;

bool belongs_to_map(const GameLib& app, int music) {
    const int map = get(app, saved::map);
    const auto plays = [&](const AreaMusic& part) {
        return part.map == map && part.music == music;
    };
    return music == SYSDAT::map_bgm_tbl[map] ||
           std::ranges::any_of(SYSDAT::map_bgm_area_chg_tbl, plays);
}

}  // namespace

void map_bgm_req_set(GameLib& app) {
    int requested = get(app, saved::music_request);
    set(app, saved::music_request, -1);
    if (const int stored = get(app, stored_music); app.continue_flg && requested < 0 && stored)
        requested = stored == kSilence ? kSilence : stored - 1;
    if (requested == kSilence) {
        bgm_stop(app);
    } else {
        resume_bgm(app, requested < 0 ? map_bgm_no_get(app) : requested);
    }
    play_ambience(app, ambient_sound(app));
}

void store_music(GameLib& app, int) {
    const int playing = app.sys->shared_data.bgm_no;
    const bool own = get(app, saved::map) == 0 || app.sys->game_btl_flg ||
                     playing == map_bgm_no_get(app) || belongs_to_map(app, playing);
    set(app, stored_music, own ? 0 : playing < 0 ? kSilence : playing + 1);
}

void update_ambient_sound(GameLib& app) { play_ambience(app, ambient_sound(app)); }

void update_area_music(GameLib& app) {
    update_ambient_sound(app);
    const int playing = app.sys->shared_data.bgm_no, wanted = map_bgm_no_get(app);
    if (get(app, saved::map) > 0 && wanted != playing && belongs_to_map(app, playing))
        resume_bgm(app, wanted);
}

}  // namespace seirinki
