#include "field/map/map_names.h"

#include <algorithm>

#include "common/travel.h"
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
#include "state/save_layout.h"

namespace seirinki {
namespace {

enum NamePhase : int { kIdle, kStart, kShown, kFading };
constexpr int kDisplayFrames = 150, kFadingFrames = 30, kDelayedFrames = 30;
/// The displayed name of a place fades faster when a speaker's portrait appears, because it would
/// cover the portrait.
constexpr int kFastFadingFrames = 8;
constexpr int kNoPlace = 999;

/// Returns the scroll area of the character that the view follows, or -1 if the character is
/// outside all areas.
int area_in_view(const GameLib& app) {
    return map_stop_area_chk2(app, app.gchr_x[app.v2_scr_chr], app.gchr_y[app.v2_scr_chr]);
}

void check_for_new_place(GameLib& app) {
    const auto entry = static_cast<MapEntry>(app.worpFlg);
    const bool enters_without_name = entry == MapEntry::walk_in || entry == MapEntry::appear;
    if (Scr_lock_chk(app) || enters_without_name) return;
    map_savplace2_chk(app);
    const int place = get(app, saved::location), floor = get(app, saved::floor);
    // Between two scroll areas `floor` is 0, although the party hasn't changed floors.
    const bool other_floor = floor != app.map_name_idx2 && area_in_view(app) >= 0;
    if (place != app.map_name_idx || other_floor) map_name_chk(app, place, floor);
}

void show_name(GameLib& app) {
    MapNameEffectClear(app);
    const int place = get(app, saved::location);
    const int floor = std::max(0, GetMapScrollStopKaisou(place, area_in_view(app)));
    app.sys->location_banner.text =
        app.map_draw_req_name.empty() ? GetPlaceName(app, place, floor) : app.map_draw_req_name;
    app.map_draw_req_name.clear();
    app.mini_map_alpha = 0;
    app.map_name_pha = kShown;
    app.map_name_cnt = kDisplayFrames + app.map_name_cnt_ofs;
    app.map_name_cnt_ofs = 0;
}

/// Whether the displayed name of a place has only just appeared and has to wait. It waits until an
/// event on arrival is over, unless that event shows the name itself. It always waits while a
/// speaker's portrait is visible.
bool must_wait_for_event(GameLib& app) {
    constexpr int kAppearingFrames = 20;
    const bool hidden_by_event = is_scene_running(app) && !app.isTopMsgMapNameSet;
    return (hidden_by_event || bup_disp_chk(app)) &&
           app.sys->location_banner.age < kAppearingFrames;
}

/// Removes the displayed name of a place and shows the mini map again, which would otherwise stay
/// hidden.
void hide_name(GameLib& app) {
    MapNameEffectClear(app);
    MapNameReset(app);
}

void fade_name(GameLib& app) {
    app.mini_map_alpha =
        255 * std::clamp(kFadingFrames + 1 - app.map_name_cnt, 0, kFadingFrames) / kFadingFrames;
    --app.map_name_cnt;
    if (app.map_name_cnt <= 0) hide_name(app);
}

}  // namespace

void map_name_ctrl(GameLib& app) {
    if (app.map_name_pha == kIdle || app.eveChrCnt == 0) return check_for_new_place(app);
    if (const int delay = get(app, saved::map_name_delay); delay >= 1) {
        set(app, saved::map_name_delay, delay - 1);
        app.map_name_cnt_ofs = kDelayedFrames;
        return;
    }
    if (must_wait_for_event(app)) {
        MapNameEffectClear(app);
        app.map_name_pha = kStart;
        return;
    }
    switch (app.map_name_pha) {
        case kStart:
            return show_name(app);
        case kShown: {
            const bool has_portrait = bup_disp_chk(app);
            --app.map_name_cnt;
            if (app.map_name_cnt > 0 && !has_portrait) return;
            app.map_name_pha = kFading;
            app.map_name_cnt = has_portrait ? kFastFadingFrames : kFadingFrames;
            return;
        }
        default:
            fade_name(app);
    }
}

void map_name_chk(GameLib& app, LocationId place, int floor) {
    if (place == kNoPlace) place = 0;
    const bool is_unchanged = place == app.map_name_idx && floor == app.map_name_idx2;
    app.map_name_idx = place;
    app.map_name_idx2 = floor;
    if (is_unchanged || app.map_name_cancel || get(app, saved::skip_map_name)) {
        if (!get(app, saved::map_name_delay)) hide_name(app);
        app.map_name_cancel = 0;
        set(app, saved::skip_map_name, 0);
        return;
    }
    hide_name(app);
    if (floor < 0 || place < 1) return;
    app.map_name_x = 79;
    app.map_name_y = 226;
    app.map_name_pha = kStart;
}

void map_name_idx2_reset(GameLib& app) {
    map_savplace2_chk(app);
    const int place = get(app, saved::location);
    if (get(app, saved::map_name_delay)) {
        map_name_chk(app, place, get(app, saved::floor));
    } else {
        app.map_name_idx2 = get(app, saved::floor);
    }
}

void MapNameEffectClear(GameLib& app) { app.sys->location_banner = {}; }

void MapNameReset(GameLib& app) {
    app.mini_map_alpha = 255;
    app.map_draw_req_name.clear();
    app.map_name_pha = kIdle;
    app.map_name_cnt = 0;
    app.isTopMsgMapNameSet = false;
}

std::string GetPlaceName(const GameLib& app, LocationId place, int floor) {
    const auto floors = GDAT::map_str_sub[place];
    const bool named = floors.size() > 0 && !floors[0].empty();
    return get_pname_chg(app, named ? floors[floor] : GDAT::map_str[place]);
}

int GetMapScrollStopKaisou(LocationId place, int area) {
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
    const int floor = area < 0 ? 0 : GetMapScrollStopKaisou(get(app, saved::location), area);
    set(app, saved::floor, std::max(0, floor));
}

void draw_map_name(GameLib& app) {
    LocationBanner& name = app.sys->location_banner;
    // Don't draw the name of the place during a choice, because the answers are shown at the same
    // position.
    if (name.text.empty() || app.scr_msg_wait == kWaitForChoice) return;
    constexpr int kNight = 0x0c1436, kGold = 0xe8c66a, kPaleGold = 0xfff1c4;
    constexpr int kBandHeight = 64, kTailWidth = 160, kLineHeight = 2, kFontSize = 34,
                  kSlideFrames = 16, kLeftToRight = 1;

    // The name of the place slides in from the left, and fades out without moving.
    ++name.age;
    const int slide_frame = std::min(name.age, kSlideFrames);
    const int frames_left = app.map_name_pha == kFading ? app.map_name_cnt : kFadingFrames;
    const int percent = 100 * slide_frame / kSlideFrames *
                        std::clamp(frames_left, 0, kFadingFrames) / kFadingFrames;
    const int left = -app.sys->screen_ofx, top = app.map_name_y;
    constexpr int kPixelsPerFrame = 3;
    const int text_x = app.map_name_x + left - kPixelsPerFrame * (kSlideFrames - slide_frame);

    const int old_size = setFont(app, kFontSize);
    // The band behind the name is dark up to the last letter, so that the name is readable on snow,
    // and fades out after it.
    const int width = text_x - left + str_getWidth(app, name.text), end_alpha = 60 * percent / 100;
    fillRectGradationRGB(app, left, top, width, kBandHeight, kNight, kNight, 85 * percent / 100,
                         end_alpha, kLeftToRight);
    fillRectGradationRGB(app, left + width, top, kTailWidth, kBandHeight, kNight, kNight, end_alpha,
                         0, kLeftToRight);
    for (const int y : {top, top + kBandHeight - kLineHeight})
        fillRectGradationRGB(app, left, y, width + kTailWidth, kLineHeight, kGold, kGold, percent,
                             0, kLeftToRight);
    setColor(app, kPaleGold, 255 * percent / 100);
    drawString_sub(app, name.text, static_cast<float>(text_x),
                   static_cast<float>(top + (kBandHeight - kFontSize) / 2 - 2), kShadowed);
    setFont(app, old_size);
}

}  // namespace seirinki
