#include "field/map/map_names.h"

#include <algorithm>

#include "data/engine/maps.h"
#include "data/texts/names.h"
#include "field/map/views.h"
#include "party/names.h"
#include "render/colours.h"
#include "render/shapes.h"
#include "render/text.h"
#include "script/field_lock.h"
#include "script/message.h"
#include "script/portraits.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

enum NamePhase : int { kIdle, kStart, kShown, kFading };
constexpr int kShownFrames = 150, kFadingFrames = 30, kDelayedFrames = 30;
/// The displayed name of a place fades faster when a speaker's portrait appears, because it would
/// cover the portrait.
constexpr int kFadingForFace = 8;
constexpr int kNoPlace = 999;

/// Returns the scroll area of the character that the view follows, or -1 if the character is
/// outside all areas.
int area_in_view(const GameLib& app) {
    return map_stop_area_chk2(app, app.gchr_x[app.v2_scr_chr], app.gchr_y[app.v2_scr_chr]);
}

void look_for_new_place(GameLib& app) {
    if (Scr_lock_chk(app) || app.worpFlg == 1 || app.worpFlg == 2) return;
    map_savplace2_chk(app);
    const int place = get(app, place::place_name), floor = get(app, place::floor);
    // Between two scroll areas `floor` is 0, although the party hasn't changed floors.
    const bool other_floor = floor != app.map_name_idx2 && area_in_view(app) >= 0;
    if (place != app.map_name_idx || other_floor) map_name_chk(app, place, floor);
}

void show(GameLib& app) {
    MapNameEffectClear(app);
    const int place = get(app, place::place_name);
    const int floor = std::max(0, GetMapScrollStopKaisou(place, area_in_view(app)));
    app.sys->shown_name.text =
        app.map_draw_req_name.empty() ? GetPlaceName(app, place, floor) : app.map_draw_req_name;
    app.map_draw_req_name.clear();
    app.mini_map_alpha = 0;
    app.map_name_pha = kShown;
    app.map_name_cnt = kShownFrames + app.map_name_cnt_ofs;
    app.map_name_cnt_ofs = 0;
}

/// Whether the displayed name of a place has only just appeared and has to wait. It waits until an
/// event on arrival is over, unless that event shows the name itself. It always waits while a
/// speaker's portrait is visible.
bool waits_for_event(GameLib& app) {
    constexpr int kHardlySeen = 20;
    const bool alone = scene_runs(app) && !app.isTopMsgMapNameSet;
    return (alone || bup_disp_chk(app)) && app.sys->shown_name.age < kHardlySeen;
}

/// Removes the displayed name of a place and shows the mini map again, which would otherwise stay
/// hidden.
void stop_showing(GameLib& app) {
    MapNameEffectClear(app);
    MapNameReset(app);
}

void fade(GameLib& app) {
    app.mini_map_alpha =
        255 * std::clamp(kFadingFrames + 1 - app.map_name_cnt, 0, kFadingFrames) / kFadingFrames;
    if (--app.map_name_cnt <= 0) stop_showing(app);
}

}  // namespace

void map_name_ctrl(GameLib& app) {
    if (app.map_name_pha == kIdle || app.eveChrCnt == 0) return look_for_new_place(app);
    if (const int delay = get(app, place::map_name_delay); delay >= 1) {
        set(app, place::map_name_delay, delay - 1);
        app.map_name_cnt_ofs = kDelayedFrames;
        return;
    }
    if (waits_for_event(app)) {
        MapNameEffectClear(app);
        app.map_name_pha = kStart;
        return;
    }
    switch (app.map_name_pha) {
        case kStart:
            return show(app);
        case kShown: {
            const bool face = bup_disp_chk(app);
            if (--app.map_name_cnt > 0 && !face) return;
            app.map_name_pha = kFading;
            app.map_name_cnt = face ? kFadingForFace : kFadingFrames;
            return;
        }
        default:
            fade(app);
    }
}

void map_name_chk(GameLib& app, PlaceNo place, int floor) {
    if (place == kNoPlace) place = 0;
    const bool known = place == app.map_name_idx && floor == app.map_name_idx2;
    app.map_name_idx = place;
    app.map_name_idx2 = floor;
    if (known || app.map_name_cancel || get(app, place::skip_map_name)) {
        if (!get(app, place::map_name_delay)) stop_showing(app);
        app.map_name_cancel = 0;
        set(app, place::skip_map_name, 0);
        return;
    }
    stop_showing(app);
    if (floor < 0 || place < 1) return;
    app.map_name_x = 79;
    app.map_name_y = 226;
    app.map_name_pha = kStart;
}

void map_name_idx2_reset(GameLib& app) {
    map_savplace2_chk(app);
    const int place = get(app, place::place_name);
    if (get(app, place::map_name_delay)) {
        map_name_chk(app, place, get(app, place::floor));
    } else {
        app.map_name_idx2 = get(app, place::floor);
    }
}

void MapNameEffectClear(GameLib& app) { app.sys->shown_name = {}; }

void MapNameReset(GameLib& app) {
    app.mini_map_alpha = 255;
    app.map_draw_req_name.clear();
    app.map_name_pha = kIdle;
    app.map_name_cnt = 0;
    app.isTopMsgMapNameSet = false;
}

std::string GetPlaceName(const GameLib& app, PlaceNo place, int floor) {
    const auto floors = GDAT::map_str_sub[place];
    const bool named = floors.size() > 0 && !floors[0].empty();
    return get_pname_chg(app, named ? floors[floor] : GDAT::map_str[place]);
}

int GetMapScrollStopKaisou(PlaceNo place, int area) {
    int floor = -1;
    for (const AreaFloor& row : SYSDAT::map_scroll_stop_kaisou) {
        if (row.place != place) continue;
        if (row.area == area) return row.floor;
        floor = 0;
    }
    return floor;
}

void map_savplace2_chk(GameLib& app) {
    const int area = area_in_view(app);
    const int floor = area < 0 ? 0 : GetMapScrollStopKaisou(get(app, place::place_name), area);
    set(app, place::floor, std::max(0, floor));
}

void draw_map_name(GameLib& app) {
    ShownName& name = app.sys->shown_name;
    // Don't draw the name of the place during a choice, because the answers are shown at the same
    // position.
    if (name.text.empty() || app.scr_msg_wait == kForChoice) return;
    constexpr int kNight = 0x0c1436, kGold = 0xe8c66a, kPaleGold = 0xfff1c4;
    constexpr int kBand = 64, kTail = 160, kLine = 2, kSize = 34, kComing = 16;

    // The name of the place slides in from the left, and fades out without moving.
    const int coming = std::min(++name.age, kComing);
    const int leaving = app.map_name_pha == kFading ? app.map_name_cnt : kFadingFrames;
    const int percent =
        100 * coming / kComing * std::clamp(leaving, 0, kFadingFrames) / kFadingFrames;
    const int left = -app.sys->screen_ofx, top = app.map_name_y;
    const int text_x = app.map_name_x + left - 3 * (kComing - coming);

    const int old_size = setFont(app, kSize);
    // The band behind the name is dark up to the last letter, so that the name is readable on snow,
    // and fades out after it.
    const int width = text_x - left + str_getWidth(app, name.text), ending = 60 * percent / 100;
    fillRectGradationRGB(app, left, top, width, kBand, kNight, kNight, 85 * percent / 100, ending,
                         1);
    fillRectGradationRGB(app, left + width, top, kTail, kBand, kNight, kNight, ending, 0, 1);
    for (const int y : {top, top + kBand - kLine})
        fillRectGradationRGB(app, left, y, width + kTail, kLine, kGold, kGold, percent, 0, 1);
    setColor(app, kPaleGold, 255 * percent / 100);
    drawString_sub(app, name.text, static_cast<float>(text_x),
                   static_cast<float>(top + (kBand - kSize) / 2 - 2), kShadowed);
    setFont(app, old_size);
}

}  // namespace seirinki
