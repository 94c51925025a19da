#include "field/actors/tap_walk.h"

#include <algorithm>
#include <array>
#include <cstdlib>
#include <optional>

#include "field/actors/character_table.h"
#include "field/actors/drawing.h"
#include "field/actors/events.h"
#include "field/actors/hits.h"
#include "field/actors/land.h"
#include "field/actors/presses.h"
#include "field/actors/rides.h"
#include "field/actors/route.h"
#include "field/actors/talk.h"
#include "field/actors/warps.h"
#include "field/map/ground.h"
#include "field/map/map_drawing.h"
#include "input/keys.h"
#include "input/touches.h"
#include "runtime/devices.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kTapWait = 8, kPatience = 5, kPushes = 20, kNone = -1, kRefusalFrames = 40;
constexpr int kDetours = 20;

enum class Control { route, straight };
Control way_of_taps(const GameLib& app) {
    return get(app, place::option_move_mode) == 1 ? Control::straight : Control::route;
}

Dot player(const GameLib& app) { return {app.gchr_x[app.plyIdx], app.gchr_y[app.plyIdx]}; }

bool has_target(const GameLib& app) {
    return app.ply_next_pos_x != kNone || app.ply_next_pos_y != kNone;
}

void set_point(GameLib& app, int x, int y) {
    app.ply_next_pos_x = static_cast<std::int16_t>(x);
    app.ply_next_pos_y = static_cast<std::int16_t>(y);
}

/// Sets the goal, which is marked on the map.
void set_goal(GameLib& app, int x, int y, int target) {
    app.ply_next_pos_disp_x = static_cast<std::int16_t>(x);
    app.ply_next_pos_disp_y = static_cast<std::int16_t>(y);
    app.ply_next_talk_id = static_cast<std::int16_t>(target);
}

void forget_standstill(GameLib& app) {
    app.ply_next_pos_old_x = app.ply_next_pos_old_y = kNone;
    app.ply_next_key_dir_cnt = 0;
}

void forget_target(GameLib& app) {
    set_point(app, kNone, kNone);
    set_goal(app, kNone, kNone, kTappedGround);
    forget_standstill(app);
    app.sys->route.greets = false;
    app.sys->presses.click = {};
    app.ply_next_pos_key = 0;
    app.ply_next_move_not_cnt = 0;
}

/// Whether a finger may only be holding the device, such as a thumb at the side of a touchscreen.
bool may_hold_screen(const gameSystem& sys, Point finger) {
    constexpr int kThumb = 48;
    const bool touches = sys.devices && !sys.devices->touches().empty();
    return touches && (finger.x < kThumb || finger.x > sys.disp_width - kThumb);
}

/// Whether a finger rests on the screen without choosing a new place. While the player walks, the
/// map scrolls below the finger, which still refers to the place that it first touched. When the
/// player has arrived and the touch is too long for a tap, the finger steers the party, unless it
/// may only be holding the device. The two clicks of a double click also refer to one place.
bool finger_rests(const GameLib& app) {
    constexpr int kTrembles = 16, kDoubleClick = 30;
    const gameSystem& sys = *app.sys;
    const Point finger = sys.route.finger;
    const int set_out = sys.route.finger_came;
    const bool clicks = clicked_now(app).has_value();
    const bool on_its_way = has_target(app) && !(clicks && app.sysTim - set_out > kDoubleClick);
    const bool still_taps = set_out >= sys.tracked_since[sys.guide] && !finger_stays(app);
    const bool leads_no_further = !clicks && (still_taps || may_hold_screen(sys, finger));
    return (on_its_way || leads_no_further) && finger.there() &&
           std::abs(sys.last_tap_x - finger.x) <= kTrembles &&
           std::abs(sys.last_tap_y - finger.y) <= kTrembles;
}

/// Returns the position on the map under the finger, or where the finger was lifted. Returns no
/// value if the finger isn't choosing a new place.
std::optional<Dot> tapped(const GameLib& app) {
    const gameSystem& sys = *app.sys;
    const bool down = sys.touch_pos_x[sys.guide] != -1;
    const int x = down ? sys.touch_pos_x[sys.guide] : sys.last_touch_pos_x[sys.guide];
    const int y = down ? sys.touch_pos_y[sys.guide] : sys.last_touch_pos_y[sys.guide];
    if (sys.pinch_flg || finger_rests(app)) return std::nullopt;
    const auto click = kept_click(app);
    return click || x == -1 ? click : dot_of_map(app, x, y);
}

bool is_block(const GameLib& app, int num) {
    return num > 0 && num < kFieldCharacters && app.gchr_char_type[num] == kind::push_block;
}

/// Whether a position is visible ground on which the player can stand, with no tall object drawn
/// over it.
bool open_ground(GameLib& app, Dot at) {
    return can_stand_at(app, at) && cover_at(app, at.x, at.y, at.y) == Cover::none;
}

/// Whether the picture of a character, or of an object that the player can examine, extends up to a
/// position above the character's own.
bool reaches_up_to(GameLib& app, int num, Dot at) {
    constexpr int kEdge = 12;
    if (app.gchr_image_num[num] < 1) return !open_ground(app, at);
    return at.y >= app.gchr_y[num] - drawn_above(app, num) - kEdge;
}

/// Returns the character whose picture was tapped, or -1. People are taller, and a little wider,
/// than the ground that they take up. Their hair hides objects behind them that the player could
/// examine.
int person_at(GameLib& app, Dot at) {
    constexpr int kHair = 20, kHead = 40, kEdge = 4;
    const auto somebody = [&](int aside, int below) {
        return chr_hit_chk_sub(app, app.plyIdx, {at.x + aside, at.y + below});
    };
    int here = -1;
    for (const int aside : {0, -kEdge, kEdge}) {
        if (here <= 0) here = somebody(aside, 0);
    }
    if (here > 0) {
        const int hair = app.gchr_image_num[here] < 1 ? somebody(0, kHair) : -1;
        return hair > 0 && app.gchr_image_num[hair] > 0 && !is_block(app, hair) ? hair : here;
    }
    const int below = somebody(0, kHead);
    if (below > 0 && !is_block(app, below) && reaches_up_to(app, below, at)) return below;
    for (int num = 1; num < app.eveChrCnt; ++num) {
        const bool there =
            num != app.worp_chr_idx && gchr_chk_life(app, num) && !has(app, num, flag::hidden);
        if (!there) continue;
        const int type = app.gchr_char_type[num];
        if (lies_flat(type) && body(app, num).holds(at)) return num;
        // Companions don't collide, so the search above ignores them, but the player can speak to
        // them.
        const bool drawn =
            body(app, num).holds(at) ||
            (body(app, num).holds({at.x, at.y + kHead}) && reaches_up_to(app, num, at));
        if (drawn && app.gchr_flg2[num] & flag2::no_collision && type != kind::ghost &&
            Scr_event_go_chk_sub(app, num, EventStart::ask))
            return num;
    }
    return -1;
}

/// Returns an object near a position that the player can examine, or -1. Such objects take up whole
/// cells, and their pictures are a little larger. On the world map, they are at the gates of
/// places.
int thing_beside(GameLib& app, Dot at) {
    const int aside = on_world_map(app) ? kCell : kCell / 2,
              above = on_world_map(app) ? 2 * aside : aside;
    for (int num = 1; num < app.eveChrCnt; ++num) {
        const bool unseen = app.gchr_image_num[num] < 1 && num != app.worp_chr_idx &&
                            gchr_chk_life(app, num) && !has(app, num, flag::hidden);
        if (!unseen || app.gchr_char_type[num] == kind::ghost) continue;
        const Body feet = body(app, num);
        const Body picture = {feet.x - aside, feet.y - above, feet.w + 2 * aside,
                              feet.h + above + kCell / 2};
        if (picture.holds(at) && Scr_event_go_chk_sub(app, num, EventStart::ask)) return num;
    }
    return -1;
}

/// Whether a position has a floor. Even passable land may have none, for example behind tall
/// objects.
bool has_floor(GameLib& app, Dot at) {
    const int mx = at.x / kCell, my = at.y / kCell;
    return passable(app, map_hit_get(app, app.plyIdx, mx, my, false, -1)) &&
           map_dat_height_get(app, mx, my, -1) != kNoFloor;
}

constexpr int kHighest = 3;  ///< height of the tallest objects, in cells above their foot

/// Returns the object whose upper part was tapped, or -1. A tall object only takes up the ground at
/// its foot, so the search goes down from the tapped position.
int thing_below(GameLib& app, Dot at) {
    for (int up = 0; up <= kHighest; ++up, at.y += kCell) {
        const int land = map_hit_get(app, app.plyIdx, at.x / kCell, at.y / kCell, false, -1);
        if (up > 0 && passable(app, land)) break;
        if (const int thing = thing_beside(app, at); thing > 0) return thing;
    }
    return -1;
}

/// Like `thing_below`, but for land that is passable and has no floor, for example behind harps and
/// statues. Only returns an object if the tapped picture is the upper part of this object.
/// Otherwise a tap on a treetop could select a sign below the tree, or an object in another room.
int thing_before(GameLib& app, Dot at) {
    for (const int aside : {0, -kCell / 2, kCell / 2}) {
        Dot foot = {at.x + aside, at.y};
        for (int up = 0; up <= kHighest && !has_floor(app, foot); ++up, foot.y += kCell) {
            const int thing = chr_hit_chk_sub(app, app.plyIdx, foot);
            if (thing <= 0) continue;
            const int place = body(app, thing).y - kCell / 2;
            const bool its_top = app.gchr_image_num[thing] < 1 &&
                                 cover_at(app, at.x, at.y, place) == Cover::in_front;
            return its_top && Scr_event_go_chk_sub(app, thing, EventStart::ask) ? thing : -1;
        }
    }
    return -1;
}

/// Returns the warp in or beside a drawn doorway that was tapped, or -1.
int door_in_opening(const GameLib& app, Dot at) {
    for (const RouteWork::Opening& drawn : app.sys->route.openings) {
        const Body picture = {drawn.x, drawn.y, drawn.width, drawn.height};
        if (!picture.holds(at)) continue;
        const Body around = {drawn.x - kCell / 2, drawn.y - kCell / 2, drawn.width + kCell,
                             drawn.height + kCell};
        int found = -1, nearest = 0;
        for (int i = 0; i < app.worp_chr_cnt; ++i) {
            const Body door = {app.worp_x[i], app.worp_y[i], app.worp_atr_size_x[i],
                               app.worp_atr_size_y[i]};
            if (!app.worp_flg[i] || !around.overlaps(door)) continue;
            const int way = std::abs(door.x + door.w / 2 - at.x);
            if (found >= 0 && way >= nearest) continue;
            found = i;
            nearest = way;
        }
        return found;
    }
    return -1;
}

/// Returns the door that the player wants to use, or -1. The player taps the picture of the door
/// or, on the world map, the whole place.
int door_at(const GameLib& app, Dot at) {
    constexpr int kToWorld = 1;  // the world map's number plus 1
    const int above = on_world_map(app) ? 2 * kCell : kCell;
    int found = -1, lowest = 0;
    for (int i = 0; i < app.worp_chr_cnt; ++i) {
        if (!app.worp_flg[i]) continue;
        // On the world map, a castle is wider than its gate, so taps beside the gate count, too.
        const int aside = on_world_map(app) && app.worp_atr_size_x[i] == kCell ? kCell : 0;
        // A door at the side of a room is drawn beyond the area of its warp, and an exit at the
        // bottom continues below that area.
        const Step way = on_world_map(app) ? Step{} : step_towards(app.worp_muki[i] & 3);
        const int left = aside + (way.x < 0 ? kCell : 0), right = aside + (way.x > 0 ? kCell : 0);
        const int below = way.y > 0 ? 2 * kCell : 0;
        // A road out of a village continues above the area of its warp. Above the door of a house,
        // there is only the roof.
        const int beyond = way.y < 0 && app.worp_map_name[i] == kToWorld ? 3 * kCell : 0;
        const Body picture = {app.worp_x[i] - left, app.worp_y[i] - above - beyond,
                              app.worp_atr_size_x[i] + left + right,
                              app.worp_atr_size_y[i] + above + beyond + below};
        if (!picture.holds(at) || (found >= 0 && app.worp_y[i] > lowest)) continue;
        found = i;
        lowest = app.worp_y[i];
    }
    return found;
}

/// Returns the character that stands in a door or in front of it and so blocks the party, or -1 if
/// there is none.
int who_shuts(GameLib& app, int door) {
    const Body way = {app.worp_x[door], app.worp_y[door], app.worp_atr_size_x[door],
                      app.worp_atr_size_y[door]};
    for (const int around : {0, kCell / 2}) {
        const Body near = {way.x - around, way.y - around, way.w + 2 * around, way.h + 2 * around};
        for (int num = 1; num < app.eveChrCnt; ++num) {
            const bool solid = num != app.worp_chr_idx && gchr_chk_life(app, num) &&
                               !has(app, num, flag::hidden) && !lies_flat(app.gchr_char_type[num]);
            if (solid && near.overlaps(body(app, num)) &&
                Scr_event_go_chk_sub(app, num, EventStart::ask))
                return num;
        }
    }
    return -1;
}

/// Whether the tapped object is a plate or floor under the player. In that case, the tap was meant
/// for the player.
bool underfoot(const GameLib& app, int num) {
    const Dot at = player(app);
    return num > 0 && lies_flat(app.gchr_char_type[num]) &&
           body(app, num).holds({at.x + kCell / 2, at.y + kCell / 2});
}

/// Returns where the map marks the goal: at the tapped character, or at the end of the route.
Dot mark_of(const GameLib& app, int target, Dot end) {
    if (target <= 0 || target >= kFieldCharacters) return end;
    return {app.gchr_x[target], app.gchr_y[target]};
}

void next_corner(GameLib& app) {
    const auto corner = next_map_posi_ctrl(app);
    if (corner) return set_point(app, corner->x, corner->y);
    set_point(app, kNone, kNone);
}

/// Makes the player walk straight ahead without searching for a route around an obstacle, in order
/// to push the obstacle or step onto it.
void go_straight(GameLib& app) { app.sys->route.detours = kDetours; }
bool goes_straight(const GameLib& app) { return app.sys->route.detours == kDetours; }

/// Whether the ground at a position moves the player: by a fall, by sliding or by a belt.
bool takes_away(GameLib& app, Dot at) {
    const int rank = map_hit_get(app, app.plyIdx, at.x / kCell, at.y / kCell, false, -1);
    return is_hole(app, rank) || belt_at(app, at) >= 0 || (slips_on_ice(app) && ice_at(app, at));
}

/// If the tapped ground moves the player (`takes_away`) and the player is beside it or can't get
/// any closer, makes the player step straight onto it. Returns false if the tap wasn't meant that
/// way.
bool steps_on(GameLib& app, Dot at) {
    if (!on_foot(app) || !takes_away(app, at)) return false;
    const Dot from = player(app);
    const int dx = on_grid(at.x, kCell) - from.x, dy = on_grid(at.y, kCell) - from.y;
    const int wide = std::abs(dx), high = std::abs(dy);
    const auto ahead = [&](bool sideways) {
        const int x = sideways ? std::clamp(dx, -kCell, kCell) : 0;
        const int y = sideways ? 0 : std::clamp(dy, -kCell, kCell);
        return Dot{from.x + x + kCell / 2, from.y + y + kCell / 2};
    };
    bool across = wide > high;
    if (!takes_away(app, ahead(across)) && takes_away(app, ahead(!across))) across = !across;
    const bool beside = std::max(wide, high) <= kCell && std::min(wide, high) <= kCell / 2;
    const std::vector<RouteCell>& way = app.sys->route.corners;
    const bool no_nearer =
        way.empty() || (std::abs(way.front().x * kCell / 2 - from.x) <= kCell / 2 &&
                        std::abs(way.front().y * kCell / 2 - from.y) <= kCell / 2);
    if (!beside && !no_nearer) return false;
    app.sys->route.corners.clear();
    go_straight(app);
    set_point(app, from.x + (across ? dx : 0), from.y + (across ? 0 : dy));
    return true;
}

/// Makes the route lead out of a door and back into it. A door isn't triggered by a player who
/// already stands in it, for example after a battle there.
void leave_door(GameLib& app) {
    std::vector<RouteCell>& corners = app.sys->route.corners;
    const std::vector<RouteCell> door = corners;
    const Dot from = player(app);
    for (int facing = 0; facing < 4; ++facing) {
        const Step way = step_towards(facing);
        const Dot aside{from.x + way.x * kCell, from.y + way.y * kCell};
        const Dot middle{aside.x + kCell / 2, aside.y + kCell / 2};
        if (map_worp_chk(app, aside.x, aside.y) >= 0 ||
            !next_map_posi_get(app, middle, kTappedGround))
            continue;
        if (corners.front() != RouteCell{aside.x * 2 / kCell, aside.y * 2 / kCell}) continue;
        corners.insert(corners.begin(), door.front());
        return;
    }
    corners = door;
}

/// Starts walking on a route to a tapped place.
void begin_route(GameLib& app, Dot at, int target) {
    RouteWork& route = app.sys->route;
    const RouteCell end = route.corners.front();
    route.refused_for = route.detours = 0;
    route.wish_x = at.x;
    route.wish_y = at.y;
    forget_standstill(app);
    const Dot mark = mark_of(app, target, {end.x * kCell / 2, end.y * kCell / 2});
    set_goal(app, mark.x, mark.y, target);
    const bool in_door = target >= kTappedWarp && player(app) == mark;
    if (in_door) leave_door(app);
    if (target != kTappedGround || !steps_on(app, at)) next_corner(app);
}

/// Starts walking to a tapped place, or shows that there is no route.
void take_tap(GameLib& app, Dot at) {
    if (app.sys->route_key_wait > 0) return;
    int target = what_is_at(app, at);
    app.ply_next_pos_set_wait = kTapWait;
    RouteWork& route = app.sys->route;
    bool leads = next_map_posi_get(app, at, target);
    const bool character = target > 0 && target < kFieldCharacters;
    if (const int door = leads || !character ? -1 : door_at(app, at); door >= 0) {
        target = kTappedWarp + door;  // the character in front of the door can't be reached
        leads = next_map_posi_get(app, at, target);
    }
    if (!leads && target >= kTappedWarp) {
        if (const int who = who_shuts(app, target - kTappedWarp); who > 0) {
            target = who;
            leads = next_map_posi_get(app, at, target);
        }
    }
    if (!leads) {
        ply_next_pos_init(app);
        route.refused_x = at.x;
        route.refused_y = at.y;
        route.refused_for = kRefusalFrames;
        return;
    }
    note_finger(app);
    begin_route(app, at, target);
}

/// Pushes a tapped block when the route has ended beside it: the player continues by a cell, and
/// the block moves or stops the player.
void push_on(GameLib& app, int block) {
    const Dot from = player(app);
    const Dot ahead = {2 * app.gchr_x[block] - from.x, 2 * app.gchr_y[block] - from.y};
    set_goal(app, ahead.x, ahead.y, kTappedGround);
    set_point(app, app.gchr_x[block], app.gchr_y[block]);
    go_straight(app);
    forget_standstill(app);
}

/// Steps onto a tapped belt when the route has ended beside it, unless the player has just left
/// that belt. Holes and ice need a tap of their own.
bool boards_belt(GameLib& app) {
    const RouteWork& route = app.sys->route;
    const Dot wish = {route.wish_x, route.wish_y};
    return route.detours == 0 && belt_at(app, wish) >= 0 && steps_on(app, wish);
}

/// Handles the end of the route. The player turns to the tapped character, and speaks to it in the
/// next frame.
void reach_goal(GameLib& app) {
    if (app.sys->route.stops_short) return ply_next_pos_init(app);
    const int target = app.ply_next_talk_id;
    if (is_block(app, target)) return push_on(app, target);
    if (target == kTappedGround && boards_belt(app)) return;
    const Dot from = player(app);
    if (const RouteWork& way = app.sys->route; !on_foot(app)) {  // look towards the landing place
        const Dot wish = {way.wish_x - kCell / 2, way.wish_y - kCell / 2};
        if (std::abs(wish.x - from.x) + std::abs(wish.y - from.y) > kCell / 2)
            face(app, app.plyIdx, move_muki_get(from.x, from.y, wish.x, wish.y));
    }
    if (target <= 0 || target >= kFieldCharacters || app.sys->route.greets)
        return ply_next_pos_init(app);
    const Dot part = nearest_part(app, target, from);
    face(app, app.plyIdx, move_muki_get(from.x, from.y, part.x, part.y));
    app.sys->route.greets = true;
}

/// Continues with the next corner of the route when the player has reached one.
void follow_route(GameLib& app) {
    while (has_target(app) && player(app) == Dot{app.ply_next_pos_x, app.ply_next_pos_y}) {
        if (app.sys->route.corners.empty()) return reach_goal(app);
        next_corner(app);
    }
}

/// Searches for another route when something blocks the current one. Gives up after `kDetours`
/// attempts.
void go_around(GameLib& app) {
    RouteWork& route = app.sys->route;
    const bool again = route.detours++ < kDetours &&
                       next_map_posi_get(app, {route.wish_x, route.wish_y}, app.ply_next_talk_id);
    if (!again) return ply_next_pos_init(app);
    forget_standstill(app);
    next_corner(app);
}

std::int64_t key_towards(int way, int speed, std::int64_t less, std::int64_t more) {
    if (std::abs(way) < speed || way == 0) return 0;
    return way < 0 ? less : more;
}

std::int64_t across(int way, int speed) { return key_towards(way, speed, kLeft, kRight); }
std::int64_t down(int way, int speed) { return key_towards(way, speed, kUp, kDown); }

/// Returns the direction keys towards the next corner. The route between two corners is straight or
/// diagonal.
std::int64_t keys_on_route(const GameLib& app) {
    if (!has_target(app)) return 0;
    const Dot at = player(app);
    return across(app.ply_next_pos_x - at.x, 1) | down(app.ply_next_pos_y - at.y, 1);
}

/// Whether the tapped character is directly beside the player, and therefore in reach. With keys,
/// the player can get closer to a character than on any route.
bool stands_before(GameLib& app, int target) {
    if (target <= 0 || target >= kFieldCharacters || is_block(app, target)) return false;
    const Dot at = player(app);
    constexpr std::array kSides{0, 1, 2, 3};
    return std::ranges::any_of(kSides, [&](int side) {
        return talk_chk(app, app.plyIdx, at.x, at.y, side, TalkTo::next) == target;
    });
}

void watch_progress(GameLib& app, std::int64_t keys) {
    const Dot at = player(app);
    const bool stuck = keys && at == Dot{app.ply_next_pos_old_x, app.ply_next_pos_old_y};
    app.ply_next_pos_old_x = static_cast<std::int16_t>(at.x);
    app.ply_next_pos_old_y = static_cast<std::int16_t>(at.y);
    app.ply_next_key_dir_cnt = static_cast<std::int16_t>(stuck ? app.ply_next_key_dir_cnt + 1 : 0);
    if (app.ply_next_key_dir_cnt < (goes_straight(app) ? kPushes : kPatience)) return;
    stands_before(app, app.ply_next_talk_id) ? reach_goal(app) : go_around(app);
}

/// Returns the keys towards the goal, along both axes at once. With `settle`, clears the goal of an
/// axis once the player has reached it.
std::int64_t keys_straight(GameLib& app, int speed, bool settle) {
    const Dot at = player(app);
    const auto axis = [&](std::int16_t& goal, int now, auto key) -> std::int64_t {
        if (goal == kNone) return 0;
        const std::int64_t wanted = key(goal - now, speed);
        if (!wanted && settle) goal = kNone;
        return wanted;
    };
    return axis(app.ply_next_pos_x, at.x, across) | axis(app.ply_next_pos_y, at.y, down);
}

void walk_straight(GameLib& app, std::optional<Dot> tap, std::int64_t& keys, int speed) {
    if (tap && app.ply_next_pos_wait == 0) {
        note_finger(app);
        const Dot cell = {on_grid(tap->x, kCell), on_grid(tap->y, kCell)};
        const Dot before = {app.ply_next_pos_disp_x, app.ply_next_pos_disp_y};
        if (cell != before) app.ply_next_move_not_cnt = 0;
        set_point(app, cell.x, cell.y);
        set_goal(app, cell.x, cell.y, what_is_at(app, *tap));
    }
    if (keys) return ply_next_pos_init(app);
    keys = keys_straight(app, speed, true);
    app.ply_next_pos_key = has_target(app) ? keys : 0;
    if (!has_target(app)) set_goal(app, kNone, kNone, kTappedGround);
}

void walk_route(GameLib& app, std::optional<Dot> tap, std::int64_t& keys) {
    if (tap && app.ply_next_pos_wait != 0) {
        route_ctrl_init(app, Forget::way);
    } else if (tap && app.ply_next_pos_set_wait < 1 && app.pshChr < 0) {
        take_tap(app, *tap);
    }
    follow_route(app);
    if (keys == 0 && app.ply_next_pos_wait == 0) {
        keys = keys_on_route(app);
        watch_progress(app, keys);
    } else if (has_target(app)) {
        ply_next_pos_init(app);
        route_ctrl_init(app, Forget::everything);
    }
    app.ply_next_pos_key = has_target(app) ? keys : 0;
}

}  // namespace

int what_is_at(GameLib& app, Dot at) {
    const int mx = at.x / kCell, my = at.y / kCell;
    const bool free = passable(app, map_hit_get(app, app.plyIdx, mx, my, false, -1));
    const bool route = way_of_taps(app) == Control::route;
    const int wall = route ? kTappedGround : kTappedWall;
    if (!on_foot(app)) return free ? kTappedGround : wall;
    int other = route ? chr_box_hit_chk(app, app.plyIdx, mx * kCell, my * kCell) : -1;
    if (other < 0) other = person_at(app, at);
    if (underfoot(app, other)) return kTappedGround;
    if (other > 0) return other;
    const int exact = map_worp_chk(app, mx * kCell, my * kCell);
    int door = exact;
    if (door < 0 && route) door = door_in_opening(app, at);
    const bool floor = has_floor(app, at);
    if (door < 0 && route && !floor) door = door_at(app, at);
    if (door >= 0) return kTappedWarp + door;
    if (free && (floor || !route)) return kTappedGround;
    // The tapped half of the cell may be open ground beside an object.
    if (!route || open_ground(app, at)) return wall;
    const int thing = free ? thing_before(app, at) : thing_below(app, at);
    return thing > 0 ? thing : wall;
}

Dot dot_of_map(const GameLib& app, int x, int y) {
    const gameSystem& sys = *app.sys;
    const float zoom = sys.layer_zoom[1];
    const auto unzoomed = [&](int at, int margin, int size) {
        const int middle = (2 * margin + size) / 2;
        return static_cast<int>(static_cast<float>(at - middle) / zoom +
                                static_cast<float>(middle));
    };
    const bool right_half = get(app, place::split_view) && x >= app.v2_scr_ofs_x[1];
    const int view = right_half ? 1 : 0;
    return {
        app.v2_scr_x[view] - app.v2_scr_ofs_x[view] + unzoomed(x, sys.screen_ofx, kPictureWidth),
        app.v2_scr_y[view] + unzoomed(y, sys.screen_ofy, kPictureHeight)};
}

bool on_a_button(const GameLib& app, Point at) {
    const gameSystem& sys = *app.sys;
    for (std::size_t i = 0; i < sys.tapCancelAreaX.size(); ++i) {
        const Box area = {sys.tapCancelAreaX[i], sys.tapCancelAreaY[i], sys.tapCancelAreaW[i],
                          sys.tapCancelAreaH[i]};
        if (area.width > 0 && area.holds(at)) return true;
    }
    return false;
}

bool presses_button(const GameLib& app) { return app.sys->finger_key[app.sys->guide] >= 0; }

void note_finger(GameLib& app) {
    const gameSystem& sys = *app.sys;
    app.sys->route.finger = clicked_now(app) ? Point{sys.last_tap_x, sys.last_tap_y} : Point{};
    app.sys->route.finger_came = app.sysTim;
}

void touch_pos_chg_key(GameLib& app, std::int64_t& keys, int speed) {
    app.ply_next_pos_key = 0;
    if (fingers_together(app)) return;  // the party waits, because this may be a pinch
    const auto tap = tapped(app);
    if (tap) hear_click_elsewhere(app);
    if (way_of_taps(app) == Control::straight) {
        walk_straight(app, tap, keys, speed);
    } else {
        walk_route(app, tap, keys);
    }
}

std::int64_t ply_next_pos_key_get(GameLib& app) {
    if (way_of_taps(app) == Control::route) return keys_on_route(app);
    return keys_straight(app, std::max<int>(1, app.gchr_spd[app.plyIdx]), false);
}

void ply_next_pos_init(GameLib& app) {
    forget_target(app);
    if (way_of_taps(app) == Control::route) route_ctrl_init(app, Forget::way);
}

bool touch_mov_cel_chk(const GameLib& app, int num) {
    return num < 2 && get(app, place::option_move_mode) == 0 && app.scr_msg_wait == 0 &&
           app.ply_next_pos_x != kNone && app.ply_next_pos_y != kNone;
}

void resume_way(GameLib& app) {
    if (way_of_taps(app) != Control::route) return ply_next_pos_init(app);
    if (has_target(app)) go_around(app);
}

bool walk_on_to(GameLib& app, Dot at, int target) {
    const bool somebody = target > 0 && target < kFieldCharacters;
    const bool gone = somebody && (!gchr_chk_life(app, target) || has(app, target, flag::hidden));
    const bool leads =
        !gone && way_of_taps(app) == Control::route && next_map_posi_get(app, at, target);
    if (leads) begin_route(app, at, target);
    return leads;
}

void route_search_loop(GameLib& app, int dx, int dy) {
    if (way_of_taps(app) != Control::route || !has_target(app)) return;
    RouteWork& route = app.sys->route;
    route.wish_x += dx;
    route.wish_y += dy;
    app.ply_next_pos_disp_x = static_cast<std::int16_t>(app.ply_next_pos_disp_x + dx);
    app.ply_next_pos_disp_y = static_cast<std::int16_t>(app.ply_next_pos_disp_y + dy);
    // Searches for the rest of the route from the player's new position.
    route.detours = 0;
    go_around(app);
}

}  // namespace seirinki
