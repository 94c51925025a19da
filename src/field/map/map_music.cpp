/*
 * Chooses the music and background sound from the map, the party's position and the story flags.
 * Loading a map goes through map_bgm_req_set, which prefers a script's request, then music stored
 * in the save, then the map's own. While the party walks, update_area_music replaces only music
 * that belongs to the map, so a scene's music survives.
 */
#include "field/map/map_music.h"

#include <algorithm>

#include "data/engine/maps.h"
#include "effects/map_weather.h"
#include "field/actors/character_flags.h"
#include "field/actors/current_ride.h"
#include "field/actors/vehicles.h"
#include "field/map/views.h"
#include "platform/sound.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

/// Returns the party's position in pixels. While a new map is being loaded, returns the position
/// where the party will appear.
PixelPosition party_position(const GameLib& app) {
    // The order matters: after loading a save, the saved position is used even if a warp is also
    // set.
    if (app.continue_flg) return {get(app, saved::player_x), get(app, saved::player_y)};
    if (app.worpFlg && app.worpPosX >= 0) return {app.worpPosX, app.worpPosY};
    return position_of(app, app.plyIdx);
}

int map_bgm_no_get(const GameLib& app) {
    const int map = get(app, saved::map);
    if (map == 0 && in_airship(app)) return kFlightMusic;
    for (const MusicChange& change : SYSDAT::map_bgm_chg_tbl) {
        // Flag 0 stands for no flag and counts as not set. A row with end_flag 0 therefore never
        // ends, and a row with flag 0 never applies.
        const auto is_set = [&](int flag) { return flag && get(app, saved::save_byte(flag)); };
        if (change.map == map && is_set(change.flag) && !is_set(change.end_flag))
            return change.music;
    }
    if (map > 0 && !get(app, saved::area_music_off)) {
        const PixelPosition at = party_position(app);
        const int area = map_stop_area_chk(app, at.x, at.y);
        for (const AreaMusic& area_music : SYSDAT::map_bgm_area_chg_tbl) {
            if (area_music.map == map && area_music.area == area) return area_music.music;
        }
    }
    return map > 0 ? SYSDAT::map_bgm_tbl[map] : 0;
}

int ambient_sound(const GameLib& app) {
    constexpr int kNoSound = -1, kEverywhere = -1, kRainSound = 200;
    const int map = get(app, saved::map);
    if (map == 0) return kNoSound;
    const PixelPosition at = party_position(app);
    if (MapAtmosphere::weather_at(app, at.x, at.y) == MapAtmosphere::Weather::rain)
        return kRainSound;
    const int area = map_stop_area_chk(app, at.x, at.y);
    // The first matching row wins, so a map's rows for single areas must come before its row for
    // everywhere.
    for (const AreaMusic& area_sound : SYSDAT::map_air_tbl) {
        if (area_sound.map == map && (area_sound.area == area || area_sound.area == kEverywhere))
            return area_sound.music;
    }
    return kNoSound;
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
    // Stored music counts only when continuing a save and when no script has made a request. A
    // stored 13 resumes music 12.
    if (const int stored = get(app, stored_music); app.continue_flg && requested < 0 && stored)
        requested = stored == kSilence ? kSilence : stored - 1;
    if (requested == kSilence) {
        bgm_stop(app);
    } else {
        resume_bgm(app, requested < 0 ? map_bgm_no_get(app) : requested);
    }
    play_ambience(app, ambient_sound(app));
}

void store_music(GameLib& app, int /*slot*/) {
    const int playing = app.sys->shared_data.bgm_no;
    // Both checks are needed: map_bgm_no_get also covers music chosen by story flags, which
    // belongs_to_map doesn't know, while belongs_to_map accepts the music of the map's other
    // areas.
    const bool is_map_music = get(app, saved::map) == 0 || app.sys->game_btl_flg ||
                              playing == map_bgm_no_get(app) || belongs_to_map(app, playing);
    // The offset of 1 keeps 0 free for the map's own music, so music 0 is stored as 1.
    const int scene_music = playing < 0 ? kSilence : playing + 1;
    set(app, stored_music, is_map_music ? 0 : scene_music);
}

void update_ambient_sound(GameLib& app) { play_ambience(app, ambient_sound(app)); }

void update_area_music(GameLib& app) {
    update_ambient_sound(app);
    const int playing = app.sys->shared_data.bgm_no, wanted = map_bgm_no_get(app);
    if (get(app, saved::map) > 0 && wanted != playing && belongs_to_map(app, playing))
        resume_bgm(app, wanted);
}

}  // namespace seirinki
