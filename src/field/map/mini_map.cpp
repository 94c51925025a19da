#include "field/map/mini_map.h"

#include <algorithm>
#include <vector>

#include "data/engine/layout.h"
#include "data/engine/map_rules.h"
#include "data/engine/treasure.h"
#include "data/engine/world.h"
#include "field/actors/balloons.h"
#include "field/actors/collisions.h"
#include "field/actors/current_ride.h"
#include "field/actors/tap_walk.h"
#include "field/actors/treasure_boxes.h"
#include "field/actors/warps.h"
#include "field/map/map_names.h"
#include "field/map/views.h"
#include "field/map/world_picture.h"
#include "input/keys.h"
#include "party/story_points.h"
#include "render/clip.h"
#include "render/patterns.h"
#include "render/shapes.h"
#include "render/windows.h"
#include "script/field_lock.h"
#include "state/event_kinds.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kMapImage = 60;           ///< image slot; it has two pixels for each cell
constexpr int kMapPixelsPerPixel = 15;  ///< map pixels for each pixel of the mini map
constexpr int kMiniCellSize = 4;        ///< pixels of the mini map for each cell
/// Pixels that a screen with round corners hides at its edge.
constexpr int kRoundCornerInset = 54;
constexpr int kMaxWorldWidth = 395;  ///< width of the whole world on the mini map, in pixels
constexpr int kExitColour = 0x00ff00, kRed = 0xff0000, kWhite = 0xffffff;

int cell_count(int pixels) { return (pixels + kCellSize - 1) / kCellSize; }
int left_edge(const gameSystem& sys) {
    return (sys.kadomaruFlg ? kRoundCornerInset : 0) - sys.screen_ofx;
}

/// The part of the map that is shown, in pixels of the mini map, and its place on the screen.
struct MapFrame {
    int left, top, width, height;
    int x, y;
};

/// Returns the opacity of the mini map in percent.
int opacity(const GameLib& app) {
    const int option = 10 * get(app, saved::option_mini_map_opacity) + 10;
    return std::clamp(app.mini_map_alpha, 0, 255) * option / 255;
}

/// Draws a rectangle on the mini map, clipped to the part that is shown (`frame`).
void mini_map_point_draw(GameLib& app, const MapFrame& frame, int x, int y, int width, int height,
                         int colour) {
    const int left = std::max(x, frame.left), right = std::min(x + width, frame.left + frame.width);
    const int top = std::max(y, frame.top), bottom = std::min(y + height, frame.top + frame.height);
    if (left >= right || top >= bottom) return;
    fillRect_halfRGB(app, frame.x + left - frame.left, frame.y + top - frame.top, right - left,
                     bottom - top, colour, app.mini_map_alpha);
}

void draw_exit(GameLib& app, const MapFrame& frame, int x, int y, int width, int height) {
    // An exit that starts inside a cell is drawn one pixel further right or down.
    const auto at = [](int pixels) {
        return kMiniCellSize * (pixels / kCellSize) + (pixels % kCellSize ? 1 : 0);
    };
    const auto size = [](int pixels) { return kMiniCellSize * std::max(1, pixels / kCellSize); };
    mini_map_point_draw(app, frame, at(x), at(y), size(width), size(height), kExitColour);
}

void draw_exits(GameLib& app, const MapFrame& frame) {
    for (std::size_t i = 0; i < app.worp_flg.size(); ++i) {
        if (!app.worp_flg[i]) continue;
        draw_exit(app, frame, app.worp_x[i], app.worp_y[i], app.worp_atr_size_x[i],
                  app.worp_atr_size_y[i]);
    }
    for (int num = 0; num < app.eveChrCnt; ++num) {
        if (!gchr_chk_life(app, num) || app.gchr_char_type[num] != character_type::exit) continue;
        draw_exit(app, frame, app.gchr_x[num], app.gchr_y[num], app.gchr_atr_size_x[num],
                  app.gchr_atr_size_y[num]);
    }
}

/// Marks the unopened treasure boxes while an item reveals them.
void draw_boxes(GameLib& app, const MapFrame& frame) {
    if (get(app, saved::treasure_sight_steps) <= 0) return;
    const int map = get(app, saved::map);
    for (int box = 0; box < get_map_item_cnt(map); ++box) {
        if (tbox_open_chk(app, map, box)) continue;
        const Position cell = GetTboxPos(app, box);
        mini_map_point_draw(app, frame, kMiniCellSize * cell.x, kMiniCellSize * cell.y,
                            kMiniCellSize, kMiniCellSize, kRed);
    }
}

/// Draws an icon centred on a map position.
void draw_icon(GameLib& app, const MapFrame& frame, int pattern, int x, int y, int percent) {
    const int width = get_ptn_width(app, pattern) * percent / 100;
    const int height = get_ptn_height(app, pattern) * percent / 100;
    const auto size = static_cast<float>(percent);
    draw_ptn_sub2(app, pattern, static_cast<float>(frame.x + x - frame.left - width / 2),
                  static_cast<float>(frame.y + y - frame.top - height / 2),
                  {.zoom = Vec2(size), .alpha = opacity(app)});
}

bool IsSisetuIconDraw(const GameLib& app) {
    const auto is_fulfilled = [&](const SYSDAT::MapIcons& rule) {
        return rule.map != get(app, saved::map) || is_in_story_period(app, rule.when);
    };
    return std::ranges::all_of(SYSDAT::mini_map_sisetu_icon_jyouken, is_fulfilled);
}

void draw_facilities(GameLib& app, const MapFrame& frame) {
    constexpr int kFirstRepeatedKind = 10;  // has the same icon as 0, the next one as 1, and so on
    if (!IsSisetuIconDraw(app)) return;
    for (int i = 0; i < app.mini_map_sisetu_data_idx; ++i) {
        // For a facility that is two cells wide, x is its right cell.
        const auto& [x, y, kind, is_wide] = app.mini_map_sisetu_data_tbl[i];
        const int icon = kind >= kFirstRepeatedKind ? kind - kFirstRepeatedKind : kind;
        draw_icon(app, frame, SYSDAT::mini_map_sisetu_icon_tbl[icon],
                  kMiniCellSize * x + (is_wide ? 0 : kMiniCellSize / 2),
                  kMiniCellSize * y + kMiniCellSize / 2, 100);
    }
}

/// Marks characters whose speech balloon shows that they have something new to say, or the door
/// that such a character is behind.
void draw_news_marks(GameLib& app, const MapFrame& frame) {
    constexpr int kPersonIcon = 144, kSilentBalloon = 4, kNoBalloon = -1;
    std::vector<int> doors;
    const auto mark = [&](int x, int y) {
        constexpr int kSizePercent = 60;
        draw_icon(app, frame, kPersonIcon, kMiniCellSize * (x / kCellSize) + kMiniCellSize / 2,
                  kMiniCellSize * (y / kCellSize) + kMiniCellSize / 2, kSizePercent);
    };
    for (int num = app.eveChrCnt - 1; num >= 0; --num) {
        if (!is_present(app, num)) continue;
        if (app.gchr_image_num[num] < 0) continue;
        const int balloon = check_up_ptn(app, num);
        if (balloon == kNoBalloon || balloon == kSilentBalloon) continue;
        const int area = map_stop_area_chk2(app, app.gchr_x[num], app.gchr_y[num]);
        if (area < 0 || area == GetMapStopAreaView(app)) {
            mark(app.gchr_x[num], app.gchr_y[num] - app.gchr_z[num] / kHeightUnit);
            continue;
        }
        if (doors.empty()) doors = doors_to_areas(app);
        if (const int door = doors[area]; door >= 0)
            mark(app.worp_x[door] + (app.worp_atr_size_x[door] - kCellSize) / 2, app.worp_y[door]);
    }
}

void draw_party(GameLib& app, const MapFrame& frame, int colour) {
    constexpr int kBlink = 16, kBorder = 4;
    const int num = app.v2_scr_chr;
    // Keeps the marker inside the border when the party is at the edge of the map.
    const auto inside = [&](int at, int from, int size) {
        return std::clamp(at, from + kBorder,
                          from + std::max(kBorder, size - kMiniCellSize - kBorder));
    };
    mini_map_point_draw(app, frame,
                        inside(app.gchr_x[num] / kMapPixelsPerPixel, frame.left, frame.width),
                        inside(app.gchr_y[num] / kMapPixelsPerPixel, frame.top, frame.height),
                        kMiniCellSize, kMiniCellSize, app.sysTim / kBlink % 2 ? kWhite : colour);
}

void draw_border(GameLib& app, const MapFrame& frame) {
    window_draw(app, frame.x - 1, frame.y - 1, frame.width + 2, frame.height + 2, kWindowPanel,
                {.part = WindowPart::frame, .alpha = opacity(app)});
}

/// Sets the clip rectangle to the area inside the border, which has round corners.
void set_clip_within_border(GameLib& app, const MapFrame& frame) {
    constexpr int kBorder = 4;
    setClip(app, frame.x + kBorder, frame.y + kBorder, frame.width - 2 * kBorder,
            frame.height - 2 * kBorder);
}

void draw_map(GameLib& app, const MapFrame& frame) {
    constexpr int kGroundColour =
        0x10142e;  // makes the mini map stand out from the field behind it
    const int picture_width = frame.width / 2, picture_height = frame.height / 2;
    setClipPush(app);
    set_clip_within_border(app, frame);
    fillRect_halfRGB(app, frame.x, frame.y, frame.width, frame.height, kGroundColour,
                     opacity(app) * 255 / 100);
    // The picture is scaled around its centre, so this is the corner of the unscaled picture.
    IdrawImageNumCut(app, kMapImage, static_cast<float>(frame.x + picture_width / 2),
                     static_cast<float>(frame.y + picture_height / 2),
                     {frame.left / 2, frame.top / 2, picture_width, picture_height},
                     {.scale = Vec2(2), .alpha = static_cast<float>(opacity(app)) / 100});
    draw_exits(app, frame);
    draw_boxes(app, frame);
    draw_facilities(app, frame);
    draw_news_marks(app, frame);
    setClipPop(app);
    draw_border(app, frame);
}

/// Draws the world map, which has its own picture, with the party's marker in the centre.
void world_mini_map_write(GameLib& app, const MapFrame& frame) {
    const int width = std::min(frame.width, kMaxWorldWidth), height = frame.height;
    const int size = kMaxWorldWidth * SYSDAT::layout.warp.map_scale / 100;
    const int marked_x = get(app, saved::map_marker_x), marked_y = get(app, saved::map_marker_y);
    int x = frame.x, y = frame.y;
    if (marked_x != -1 && marked_y != -1) {
        const auto start = [&](int from, int visible_size, int marker) {
            const int at = from + visible_size / 2 - marker / kCellSize * size / kWorldSize;
            return std::clamp(at, from + visible_size - size, from);
        };
        x = start(frame.x, width, marked_x);
        y = start(frame.y, height, marked_y);
    }
    setClipPush(app);
    set_clip_within_border(app, {.width = width, .height = height, .x = frame.x, .y = frame.y});
    menu_world_map_draw(app, x, y, size, opacity(app));
    setClipPop(app);
    draw_border(app, {.width = width, .height = height, .x = frame.x, .y = frame.y});
}

struct MapSize {
    int width = 0, height = 0;
};

/// Draws the mini map of the whole area. Returns its size on the screen.
MapSize draw_whole_area(GameLib& app, const MapFrame& area) {
    constexpr int kPartyColour = 0xff432e, kWorldFrame = kMaxWorldWidth + 2;
    app.isMini44DrawArea = true;
    if (on_world_map(app)) {
        menu_world_map_draw(app, area.x, 0, kMaxWorldWidth, opacity(app));
        window_draw(app, area.x - 1, -1, kWorldFrame, kWorldFrame, kWindowPanel,
                    {.part = WindowPart::frame, .alpha = opacity(app)});
        return {kWorldFrame, kWorldFrame};
    }
    draw_map(app, area);
    draw_party(app, area, kPartyColour);
    return {area.width, area.height};
}

/// Draws the mini map of the party's surroundings, `size` + 1 screens wide and high. Returns its
/// size on the screen.
MapSize draw_surroundings(GameLib& app, const MapFrame& area, int size) {
    constexpr int kPartyColour = 0x1010e0;
    const int screen_width = kMiniCellSize * cell_count(app.sys->screen_width);
    const int screen_height = kMiniCellSize * cell_count(app.sys->screen_height);
    const int width = (size + 1) * screen_width, height = (size + 1) * screen_height;
    const int num = app.v2_scr_chr;
    // The visible part starts one screen before the party, but stays within the area.
    const auto start = [](int party, int low, int all, int window) {
        return low + std::max(0, std::min(party - low, all - window));
    };
    MapFrame visible_part = area;
    visible_part.left =
        start(app.gchr_x[num] / kMapPixelsPerPixel - screen_width, area.left, area.width, width);
    visible_part.top =
        start(app.gchr_y[num] / kMapPixelsPerPixel - screen_height, area.top, area.height, height);
    visible_part.width = std::min(area.width, width);
    visible_part.height = std::min(area.height, height);
    app.isMini44DrawArea = area.width < width && area.height < height;
    if (on_world_map(app)) {
        world_mini_map_write(app, visible_part);
        return {std::min(visible_part.width, kMaxWorldWidth), visible_part.height};
    }
    draw_map(app, visible_part);
    draw_party(app, visible_part, kPartyColour);
    return {visible_part.width, visible_part.height};
}

/// Registers the area of the mini map, at its current size, for taps. A tap changes the size of the
/// mini map instead of making the party walk there.
void register_touch(GameLib& app, const MapSize& size) {
    constexpr int kTapKey = 27;
    const gameSystem& sys = *app.sys;
    const int x = left_edge(sys), y = -sys.screen_ofy;
    // The smallest area is as large as the mini map at size 1, which shows two screens.
    constexpr int kMinScreens = 2;
    const int min_width = kMinScreens * kMiniCellSize * cell_count(sys.screen_width),
              min_height = kMinScreens * kMiniCellSize * cell_count(sys.screen_height);
    const int width = std::max(min_width, size.width), height = std::max(min_height, size.height);
    sys_key_req(app, kTapKey, x, y, width, height);
    setTapMoveCancelArea(app, TapCancelArea::mini_map, {x, y, width, height});
}

/// Whether the mini map can be shown. It is hidden in menus, shops and events, except for the short
/// events in which the party boards or leaves a vehicle.
bool can_show_mini_map(GameLib& app) {
    if (app.mnuFlg != 0 || get(app, saved::shop_request)) return false;
    const int kind = get(app, saved::event_kind);
    return !is_scene_running(app) || kind == event_kind::board_ship ||
           kind == event_kind::leave_ship || kind == event_kind::board_third_vehicle ||
           kind == event_kind::leave_third_vehicle;
}

/// Draws the mini map in the view that follows the player. Returns whether it has drawn it.
bool draw_in_player_view(GameLib& app) {
    const int views = get(app, saved::split_view) ? 2 : 1;
    for (int view = 0; view < views; ++view) {
        if (get(app, saved::view_characters[view]) != app.plyIdx) continue;
        v2_scr_push(app, view);
        const bool is_drawn = mini_map_draw(app);
        v2_scr_pop(app, view);
        return is_drawn;
    }
    return false;
}

void count_down_frame(std::int8_t& frames) {
    if (frames > 0) --frames;
}

}  // namespace

int max_mini_map_size(const GameLib& app) { return get(app, saved::option_mini_map_steps) + 2; }

bool mini_map_draw(GameLib& app) {
    app.isMini44DrawArea = false;
    if (app.gamPha != kPhaseField || app.mnuFlg != 0) return false;
    const gameSystem& sys = *app.sys;
    if (app.map_size_x == 0 || sys.shared_data.all_img[kMapImage] < 0) return false;
    count_down_frame(app.mini_map_wait);
    count_down_frame(app.mini_map_draw_wait);

    // The saved size may be larger than the option now allows.
    const int max_size = max_mini_map_size(app);
    const int size = std::min(get(app, saved::mini_map_size), max_size);
    const bool wanted = size != 0 && app.efe_draw_flg == 0 && app.mini_map_draw_wait < 1;
    if (!wanted && app.mini_map_draw_time == 0) {
        register_touch(app, {});
        return false;
    }
    const MapFrame area = {app.scr_min_x / kMapPixelsPerPixel,
                           app.scr_min_y / kMapPixelsPerPixel,
                           kMiniCellSize * ((app.scr_max_x - app.scr_min_x) / kCellSize),
                           kMiniCellSize * ((app.scr_max_y - app.scr_min_y) / kCellSize),
                           left_edge(sys),
                           -sys.screen_ofy};
    register_touch(
        app, size == max_size ? draw_whole_area(app, area) : draw_surroundings(app, area, size));
    return true;
}

void draw_field_mini_map(GameLib& app) {
    constexpr std::uint8_t kExtraFrames = 2;  // if a shop or an event begins in the next frame
    const bool is_drawn = can_show_mini_map(app) && draw_in_player_view(app);
    if (is_drawn) {
        app.mini_map_draw_time = std::max(app.mini_map_draw_time, kExtraFrames);
    } else if (app.mini_map_draw_time) {
        draw_in_player_view(app);
        --app.mini_map_draw_time;
    }
}

void set_map_pos(GameLib& app, LocationId place) {
    constexpr int kCurrentLocation = 999, kCabin = 43, kTwoFloorLocation = 39;
    const int point = place == kCurrentLocation ? get(app, saved::location) : int{place};
    if (point < 1 || point == kCabin) return;
    if (point == kTwoFloorLocation) {
        const int area =
            map_stop_area_chk2(app, app.gchr_x[app.v2_scr_chr], app.gchr_y[app.v2_scr_chr]);
        if (area != -1 && GetMapScrollStopKaisou(point, area) == 1) return;
    }
    const WorldPointData at = SYSDAT::world_point_table[point - 1];
    set(app, saved::map_marker_x, kCellSize * at.PosX + get(app, saved::world_offset_x));
    set(app, saved::map_marker_y, kCellSize * at.PosY + get(app, saved::world_offset_y));
}

}  // namespace seirinki
