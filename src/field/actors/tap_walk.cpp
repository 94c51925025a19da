#include "field/actors/tap_walk.h"

#include <algorithm>
#include <array>
#include <cstdlib>
#include <limits>
#include <optional>

#include "field/actors/character_table.h"
#include "field/actors/collisions.h"
#include "field/actors/current_ride.h"
#include "field/actors/drawing.h"
#include "field/actors/events.h"
#include "field/actors/press_buffer.h"
#include "field/actors/route.h"
#include "field/actors/talk.h"
#include "field/actors/terrain.h"
#include "field/actors/warps.h"
#include "field/map/ground.h"
#include "field/map/map_drawing.h"
#include "field/map/views.h"
#include "input/keys.h"
#include "input/touches.h"
#include "menu/walk_mode.h"
#include "runtime/devices.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kTapWaitFrames = 8, kMaxStuckFrames = 5, kMaxPushFrames = 20, kNone = -1,
              kUnreachableMarkerFrames = 40;
constexpr int kMaxDetours = 20;

PixelPosition player_position(const GameLib& app) { return position_of(app, app.plyIdx); }

bool has_target(const GameLib& app) {
    return app.ply_next_pos_x != kNone || app.ply_next_pos_y != kNone;
}

void set_next_point(GameLib& app, int x, int y) {
    app.ply_next_pos_x = static_cast<std::int16_t>(x);
    app.ply_next_pos_y = static_cast<std::int16_t>(y);
}

/// `ply_next_talk_id` stores what the party is walking to as one number: the number of a character,
/// the number of a door + `kFirstDoorCode`, or one of the other two values.
constexpr int kGroundCode = -1, kFirstDoorCode = 1000, kWallCode = 9999;
int target_code(const TapTarget& target) {
    if (target.character) return *target.character;
    if (target.door) return kFirstDoorCode + *target.door;
    return target.is_wall ? kWallCode : kGroundCode;
}

/// Sets the goal, which is marked on the map.
void set_goal(GameLib& app, int x, int y, const TapTarget& target) {
    app.ply_next_pos_disp_x = static_cast<std::int16_t>(x);
    app.ply_next_pos_disp_y = static_cast<std::int16_t>(y);
    app.ply_next_talk_id = static_cast<std::int16_t>(target_code(target));
}

void reset_stuck_counter(GameLib& app) {
    app.ply_next_pos_old_x = app.ply_next_pos_old_y = kNone;
    app.ply_next_key_dir_cnt = 0;
}

void clear_target(GameLib& app) {
    set_next_point(app, kNone, kNone);
    set_goal(app, kNone, kNone, kTappedGround);
    reset_stuck_counter(app);
    app.sys->route.has_reached_character = false;
    app.sys->buffered_input.click = {};
    app.ply_next_pos_key = 0;
    app.ply_next_move_not_cnt = 0;
}

/// Whether a finger may only be holding the device, such as a thumb at the side of a touchscreen.
bool may_be_holding_device(const gameSystem& sys, Point finger) {
    constexpr int kThumbWidth = 48;
    const bool is_touched = sys.devices && !sys.devices->touches().empty();
    return is_touched && (finger.x < kThumbWidth || finger.x > sys.disp_width - kThumbWidth);
}

/// Whether a finger rests on the screen without choosing a new place. While the player walks, the
/// map scrolls below the finger, which still refers to the place that it first touched. When the
/// player has arrived and the touch is too long for a tap, the finger steers the party, unless it
/// may only be holding the device. The two clicks of a double click also refer to one place.
bool is_finger_resting(const GameLib& app) {
    constexpr int kTremblePixels = 16, kDoubleClickFrames = 30;
    const gameSystem& sys = *app.sys;
    const Point finger = sys.route.touch_start;
    const bool is_in_place = finger.is_set() &&
                             std::abs(sys.last_tap_x - finger.x) <= kTremblePixels &&
                             std::abs(sys.last_tap_y - finger.y) <= kTremblePixels;
    if (!is_in_place) return false;
    const int walk_start_frame = sys.route.touch_frame;
    const bool is_clicking = current_click(app).has_value();
    const bool is_new_click = is_clicking && app.sysTim - walk_start_frame > kDoubleClickFrames;
    const bool is_underway = has_target(app) && !is_new_click;
    const bool has_started_walk = walk_start_frame >= sys.tracked_since_frame[sys.steering_finger];
    const bool still_taps = has_started_walk && !is_long_touch(app);
    const bool is_not_steering = !is_clicking && (still_taps || may_be_holding_device(sys, finger));
    return is_underway || is_not_steering;
}

/// Returns the position on the map under the finger, or where the finger was lifted. Returns no
/// value if the finger isn't choosing a new place.
std::optional<PixelPosition> new_tap_position(const GameLib& app) {
    const gameSystem& sys = *app.sys;
    const bool is_touching = sys.touch_pos_x[sys.steering_finger] != -1;
    const int x = is_touching ? sys.touch_pos_x[sys.steering_finger]
                              : sys.last_touch_pos_x[sys.steering_finger];
    const int y = is_touching ? sys.touch_pos_y[sys.steering_finger]
                              : sys.last_touch_pos_y[sys.steering_finger];
    if (sys.pinch_flg || is_finger_resting(app)) return std::nullopt;
    const auto click = buffered_click(app);
    const bool has_finger = x != -1;
    return click || !has_finger ? click : map_position(app, x, y);
}

bool is_block(const GameLib& app, int num) {
    return app.gchr_char_type[num] == character_type::push_block;
}

/// Whether a position is visible ground on which the player can stand, with no tall object drawn
/// over it.
bool is_open_ground(GameLib& app, PixelPosition at) {
    return is_walkable_ground(app, at) && cover_at(app, at.x, at.y, at.y) == Cover::none;
}

/// Whether the picture of a character, or of an object that the player can examine, extends up to a
/// position above the character's own.
bool picture_reaches_up_to(GameLib& app, int num, PixelPosition at) {
    constexpr int kEdge = 12;
    if (app.gchr_image_num[num] < 1) return !is_open_ground(app, at);
    return at.y >= app.gchr_y[num] - height_above_cell(app, num) - kEdge;
}

constexpr int kHeadOffset = 40;  ///< pixels from a person's head down to the ground below the feet

/// Returns the tapped flat object or companion, or -1. The player can speak to companions although
/// they don't collide.
int passable_character_at(GameLib& app, PixelPosition at) {
    for (int num = 1; num < app.eveChrCnt; ++num) {
        if (num == app.worp_chr_idx || !is_present(app, num)) continue;
        const int type = app.gchr_char_type[num];
        const PixelRect feet = body(app, num);
        if (feet.contains(at) && is_flat_object(type)) return num;
        const bool is_tapped = feet.contains(at) || (feet.contains({at.x, at.y + kHeadOffset}) &&
                                                     picture_reaches_up_to(app, num, at));
        const bool is_companion = has_flags2(app, num, character_flag2::no_collision) &&
                                  type != character_type::intangible;
        if (is_tapped && is_companion && Scr_event_go_chk_sub(app, num, EventMode::check_only))
            return num;
    }
    return -1;
}

/// Returns the character whose picture was tapped, or -1. People are taller, and a little wider,
/// than the ground that they take up. Their hair hides objects behind them that the player could
/// examine.
int character_at(GameLib& app, PixelPosition at) {
    constexpr int kHairOffset = 20, kEdge = 4;
    const auto find_character = [&](int x_offset, int y_offset) {
        return chr_hit_chk_sub(app, app.plyIdx, {at.x + x_offset, at.y + y_offset});
    };
    int found = -1;
    for (const int x_offset : {0, -kEdge, kEdge}) {
        if (found <= 0) found = find_character(x_offset, 0);
    }
    if (found > 0) {
        const bool has_picture = app.gchr_image_num[found] > 0;
        if (has_picture) return found;
        // The map itself shows this object. Perhaps the player has tapped the hair of a person in
        // front of it.
        const int in_front = find_character(0, kHairOffset);
        const bool is_person =
            in_front > 0 && app.gchr_image_num[in_front] > 0 && !is_block(app, in_front);
        return is_person ? in_front : found;
    }
    // Perhaps the player has tapped the head of a person whose feet are further down.
    const int below = find_character(0, kHeadOffset);
    if (below > 0 && !is_block(app, below) && picture_reaches_up_to(app, below, at)) return below;
    return passable_character_at(app, at);
}

/// Returns an object near a position that the player can examine, or -1. Such objects take up whole
/// cells, and their pictures are a little larger. On the world map, they are at the gates of
/// places.
int object_near(GameLib& app, PixelPosition at) {
    const int x_margin = on_world_map(app) ? kCellSize : kCellSize / 2,
              y_margin = on_world_map(app) ? 2 * x_margin : x_margin;
    for (int num = 1; num < app.eveChrCnt; ++num) {
        // The map itself shows such an object, so the character has no image.
        const bool is_object = app.gchr_image_num[num] < 1 && num != app.worp_chr_idx &&
                               is_present(app, num) &&
                               app.gchr_char_type[num] != character_type::intangible;
        if (!is_object) continue;
        const PixelRect feet = body(app, num);
        const PixelRect picture = {feet.x - x_margin, feet.y - y_margin, feet.w + 2 * x_margin,
                                   feet.h + y_margin + kCellSize / 2};
        if (picture.contains(at) && Scr_event_go_chk_sub(app, num, EventMode::check_only))
            return num;
    }
    return -1;
}

/// Whether a position has a floor. Even passable land may have none, for example behind tall
/// objects.
bool has_floor(GameLib& app, PixelPosition at) {
    const int mx = at.x / kCellSize, my = at.y / kCellSize;
    return is_passable(app, map_hit_get(app, app.plyIdx, mx, my)) &&
           map_dat_height_get(app, mx, my) != kNoFloor;
}

constexpr int kMaxObjectHeight = 3;  ///< height of the tallest objects, in cells above their foot

/// Returns the object whose upper part was tapped, or -1. A tall object only takes up the ground at
/// its foot, so the search goes down from the tapped position.
int tall_object_at(GameLib& app, PixelPosition at) {
    for (int up = 0; up <= kMaxObjectHeight; ++up, at.y += kCellSize) {
        const int land = map_hit_get(app, app.plyIdx, at.x / kCellSize, at.y / kCellSize);
        if (up > 0 && is_passable(app, land)) break;
        if (const int object = object_near(app, at); object > 0) return object;
    }
    return -1;
}

/// Returns the first object from a position downwards, up to the next cell with a floor, or -1.
int first_object_below(GameLib& app, PixelPosition at) {
    for (int up = 0; up <= kMaxObjectHeight && !has_floor(app, at); ++up, at.y += kCellSize) {
        if (const int object = chr_hit_chk_sub(app, app.plyIdx, at); object > 0) return object;
    }
    return -1;
}

/// Like `tall_object_at`, but for land that is passable and has no floor, for example behind harps
/// and statues. Only returns an object if the tapped picture is the upper part of this object.
/// Otherwise a tap on a treetop could select a sign below the tree, or an object in another room.
int tall_object_in_front(GameLib& app, PixelPosition at) {
    int object = -1;
    for (const int x_offset : {0, -kCellSize / 2, kCellSize / 2}) {
        if (object < 0) object = first_object_below(app, {at.x + x_offset, at.y});
    }
    if (object < 0) return -1;
    const int foot_y = body(app, object).y - kCellSize / 2;
    const bool is_its_top =
        app.gchr_image_num[object] < 1 && cover_at(app, at.x, at.y, foot_y) == Cover::in_front;
    const bool responds = is_its_top && Scr_event_go_chk_sub(app, object, EventMode::check_only);
    return responds ? object : -1;
}

/// Returns the warp that touches an area and is horizontally closest to `x`, or -1.
int nearest_warp_in(const GameLib& app, const PixelRect& area, int x) {
    int found = -1, nearest = std::numeric_limits<int>::max();
    for (int i = 0; i < app.worp_chr_cnt; ++i) {
        const PixelRect door = warp_area(app, i);
        if (!app.worp_flg[i] || !area.overlaps(door)) continue;
        const int distance = std::abs(door.x + door.w / 2 - x);
        if (distance >= nearest) continue;
        found = i;
        nearest = distance;
    }
    return found;
}

/// Returns the warp in or beside a drawn doorway that was tapped, or -1.
int warp_in_doorway(const GameLib& app, PixelPosition at) {
    for (const RouteWork::Doorway& doorway : app.sys->route.doorways) {
        const PixelRect picture = {doorway.x, doorway.y, doorway.width, doorway.height};
        if (!picture.contains(at)) continue;
        const PixelRect around = {doorway.x - kCellSize / 2, doorway.y - kCellSize / 2,
                                  doorway.width + kCellSize, doorway.height + kCellSize};
        return nearest_warp_in(app, around, at.x);
    }
    return -1;
}

/// Returns the area that a place takes up on the world map. A castle is wider than its gate.
PixelRect place_picture(const GameLib& app, int warp) {
    constexpr int kHeightAboveGate = 2 * kCellSize;
    const PixelRect gate = warp_area(app, warp);
    const int side_margin = gate.w == kCellSize ? kCellSize : 0;
    return {gate.x - side_margin, gate.y - kHeightAboveGate, gate.w + 2 * side_margin,
            gate.h + kHeightAboveGate};
}

/// Returns the area in which a door is drawn, which is larger than the area of its warp.
PixelRect door_picture(const GameLib& app, int warp) {
    constexpr int kToWorld = 1;  // the world map's number plus 1
    const PixelRect area = warp_area(app, warp);
    const Direction direction = direction_of(straight_facing(app.worp_muki[warp]));
    // A door at the side of a room is drawn beyond its warp, and an exit at the bottom continues
    // below it.
    const int left = direction.x < 0 ? kCellSize : 0, right = direction.x > 0 ? kCellSize : 0;
    const int below = direction.y > 0 ? 2 * kCellSize : 0;
    // A road out of a village continues above its warp. Above the door of a house, there is only
    // the roof.
    const bool is_road = direction.y < 0 && app.worp_map_name[warp] == kToWorld;
    const int above = is_road ? 4 * kCellSize : kCellSize;
    return {area.x - left, area.y - above, area.w + left + right, area.h + above + below};
}

/// Returns the door that the player wants to use, or -1. The player taps the picture of the door
/// or, on the world map, the whole place.
int door_at(const GameLib& app, PixelPosition at) {
    int found = -1, highest = std::numeric_limits<int>::max();
    for (int i = 0; i < app.worp_chr_cnt; ++i) {
        if (!app.worp_flg[i] || app.worp_y[i] > highest) continue;
        const PixelRect picture = on_world_map(app) ? place_picture(app, i) : door_picture(app, i);
        if (!picture.contains(at)) continue;
        found = i;
        highest = app.worp_y[i];
    }
    return found;
}

/// Returns the character that stands in a door or in front of it and so blocks the party, or -1 if
/// there is none.
int character_blocking_door(GameLib& app, int door) {
    const PixelRect door_area = warp_area(app, door);
    for (const int margin : {0, kCellSize / 2}) {
        const PixelRect search_area = {door_area.x - margin, door_area.y - margin,
                                       door_area.w + 2 * margin, door_area.h + 2 * margin};
        for (int num = 1; num < app.eveChrCnt; ++num) {
            const bool is_solid = num != app.worp_chr_idx && is_present(app, num) &&
                                  !is_flat_object(app.gchr_char_type[num]);
            if (is_solid && search_area.overlaps(body(app, num)) &&
                Scr_event_go_chk_sub(app, num, EventMode::check_only))
                return num;
        }
    }
    return -1;
}

/// Whether the tapped object is a plate or floor under the player. In that case, the tap was meant
/// for the player.
bool is_underfoot(const GameLib& app, int num) {
    const PixelPosition at = player_position(app);
    return num > 0 && is_flat_object(app.gchr_char_type[num]) &&
           body(app, num).contains({at.x + kCellSize / 2, at.y + kCellSize / 2});
}

/// Returns where the map marks the goal: at the tapped character, or at the end of the route.
PixelPosition marker_position(const GameLib& app, const TapTarget& target, PixelPosition end) {
    return target.character ? position_of(app, *target.character) : end;
}

void go_to_next_corner(GameLib& app) {
    const auto corner = next_map_posi_ctrl(app);
    if (corner) return set_next_point(app, corner->x, corner->y);
    set_next_point(app, kNone, kNone);
}

/// Makes the player walk straight ahead without searching for a route around an obstacle, in order
/// to push the obstacle or step onto it.
void force_straight_walk(GameLib& app) { app.sys->route.reroute_count = kMaxDetours; }
bool is_straight_walk_forced(const GameLib& app) {
    return app.sys->route.reroute_count == kMaxDetours;
}

/// Whether the ground at a position moves the player: by a fall, by sliding or by a belt.
bool ground_moves_player(GameLib& app, PixelPosition at) {
    const int terrain = map_hit_get(app, app.plyIdx, at.x / kCellSize, at.y / kCellSize);
    return is_hole(app, terrain) || belt_direction(app, at) >= 0 ||
           (slips_on_ice(app) && is_ice(app, at));
}

/// Whether the player reaches the moving ground at a distance of (`dx`, `dy`) by a horizontal step
/// and not by a vertical one.
bool should_step_horizontally(GameLib& app, int dx, int dy) {
    const PixelPosition from = player_position(app);
    const PixelPosition middle = {from.x + kCellSize / 2, from.y + kCellSize / 2};
    const int step_x = std::clamp(dx, -kCellSize, kCellSize),
              step_y = std::clamp(dy, -kCellSize, kCellSize);
    const bool by_horizontal_step = ground_moves_player(app, {middle.x + step_x, middle.y});
    const bool by_vertical_step = ground_moves_player(app, {middle.x, middle.y + step_y});
    if (by_horizontal_step != by_vertical_step) return by_horizontal_step;
    return std::abs(dx) > std::abs(dy);
}

/// Returns the position where the route ends. Its corners are stored in reverse order.
PixelPosition route_end(const GameLib& app) {
    const RouteCell end = app.sys->route.waypoints.front();
    return {end.x * kCellSize / 2, end.y * kCellSize / 2};
}

/// Whether the player is already as close to the tapped place as the route leads.
bool is_at_route_end(const GameLib& app) {
    if (app.sys->route.waypoints.empty()) return true;
    const PixelPosition from = player_position(app), end = route_end(app);
    return std::abs(end.x - from.x) <= kCellSize / 2 && std::abs(end.y - from.y) <= kCellSize / 2;
}

/// If the tapped ground moves the player (`ground_moves_player`) and the player is beside it or
/// can't get any closer, makes the player step straight onto it. Returns false if the tap wasn't
/// meant that way.
bool step_onto_moving_ground(GameLib& app, PixelPosition at) {
    if (!on_foot(app) || !ground_moves_player(app, at)) return false;
    const PixelPosition from = player_position(app);
    const int dx = round_down(at.x, kCellSize) - from.x, dy = round_down(at.y, kCellSize) - from.y;
    const auto [shorter, longer] = std::minmax({std::abs(dx), std::abs(dy)});
    const bool is_beside = longer <= kCellSize && shorter <= kCellSize / 2;
    if (!is_beside && !is_at_route_end(app)) return false;
    app.sys->route.waypoints.clear();
    force_straight_walk(app);
    if (should_step_horizontally(app, dx, dy)) {
        set_next_point(app, from.x + dx, from.y);
    } else {
        set_next_point(app, from.x, from.y + dy);
    }
    return true;
}

/// Makes the route lead out of a door and back into it. A door isn't triggered by a player who
/// already stands in it, for example after a battle there.
void reenter_door(GameLib& app) {
    std::vector<RouteCell>& corners = app.sys->route.waypoints;  // in reverse order
    const std::vector<RouteCell> route_to_door = corners;
    const PixelPosition from = player_position(app);
    for (const int facing : kStraightFacings) {
        const PixelPosition outside = from + kCellSize * direction_of(facing);
        const PixelPosition middle{outside.x + kCellSize / 2, outside.y + kCellSize / 2};
        if (map_worp_chk(app, outside.x, outside.y) >= 0 ||
            !next_map_posi_get(app, middle, kTappedGround))
            continue;
        const RouteCell outside_cell{outside.x * 2 / kCellSize, outside.y * 2 / kCellSize};
        if (corners.front() != outside_cell) continue;
        corners.insert(corners.begin(), route_to_door.front());
        return;
    }
    corners = route_to_door;
}

/// Starts walking on a route to a tapped place.
void start_route(GameLib& app, PixelPosition at, const TapTarget& target) {
    RouteWork& route = app.sys->route;
    route.unreachable_marker_frames = route.reroute_count = 0;
    route.target_x = at.x;
    route.target_y = at.y;
    reset_stuck_counter(app);
    const PixelPosition marker = marker_position(app, target, route_end(app));
    set_goal(app, marker.x, marker.y, target);
    const bool is_in_door = target.door && player_position(app) == marker;
    if (is_in_door) reenter_door(app);
    const bool walks_straight = target == kTappedGround && step_onto_moving_ground(app, at);
    if (!walks_straight) go_to_next_corner(app);
}

/// Finds a route to what was tapped. If there is none, tries what else the player may have meant.
/// Returns the target of the route, or no value if the party can't reach any of these.
std::optional<TapTarget> find_reachable_target(GameLib& app, PixelPosition at) {
    TapTarget target = tap_target_at(app, at);
    if (next_map_posi_get(app, at, target)) return target;
    // If a character can't be reached, the tap may be meant for the door behind it.
    const int door_behind = target.character ? door_at(app, at) : -1;
    if (door_behind >= 0) {
        target = {.door = door_behind};
        if (next_map_posi_get(app, at, target)) return target;
    }
    // If a door can't be reached, the party can speak to the character that blocks it.
    const int blocker = target.door ? character_blocking_door(app, *target.door) : -1;
    if (blocker > 0 && next_map_posi_get(app, at, {.character = blocker}))
        return TapTarget{.character = blocker};
    return std::nullopt;
}

void mark_unreachable(GameLib& app, PixelPosition at) {
    RouteWork& route = app.sys->route;
    route.unreachable_x = at.x;
    route.unreachable_y = at.y;
    route.unreachable_marker_frames = kUnreachableMarkerFrames;
}

/// Starts walking to a tapped place, or shows that there is no route.
void handle_tap(GameLib& app, PixelPosition at) {
    if (app.sys->route_key_wait > 0) return;
    app.ply_next_pos_set_wait = kTapWaitFrames;
    const std::optional<TapTarget> target = find_reachable_target(app, at);
    if (target) {
        store_touch_start(app);
        start_route(app, at, *target);
    } else {
        ply_next_pos_init(app);
        mark_unreachable(app, at);
    }
}

/// Pushes a tapped block when the route has ended beside it: the player continues by a cell, and
/// the block moves or stops the player.
void push_tapped_block(GameLib& app, int block) {
    const PixelPosition from = player_position(app);
    const PixelPosition ahead = {2 * app.gchr_x[block] - from.x, 2 * app.gchr_y[block] - from.y};
    set_goal(app, ahead.x, ahead.y, kTappedGround);
    set_next_point(app, app.gchr_x[block], app.gchr_y[block]);
    force_straight_walk(app);
    reset_stuck_counter(app);
}

/// Steps onto a tapped belt when the route has ended beside it, unless the player has just left
/// that belt. Holes and ice need a tap of their own.
bool step_onto_tapped_belt(GameLib& app) {
    const RouteWork& route = app.sys->route;
    const PixelPosition tapped_position = {route.target_x, route.target_y};
    return route.reroute_count == 0 && belt_direction(app, tapped_position) >= 0 &&
           step_onto_moving_ground(app, tapped_position);
}

/// Turns the party's vehicle towards the tapped position, where the party may want to go ashore.
void look_at_landing_place(GameLib& app) {
    const RouteWork& route = app.sys->route;
    const PixelPosition from = player_position(app),
                        to = {route.target_x - kCellSize / 2, route.target_y - kCellSize / 2};
    if (std::abs(to.x - from.x) + std::abs(to.y - from.y) > kCellSize / 2)
        set_facing(app, app.plyIdx, move_muki_get(from.x, from.y, to.x, to.y));
}

/// Handles the end of the route. The player turns to the tapped character, and speaks to it in the
/// next frame.
void handle_route_end(GameLib& app) {
    if (app.sys->route.stops_before_harm) return ply_next_pos_init(app);
    const TapTarget target = walk_target(app);
    const std::optional<int> character = target.character;
    if (character && is_block(app, *character)) return push_tapped_block(app, *character);
    if (target == kTappedGround && step_onto_tapped_belt(app)) return;
    if (!on_foot(app)) look_at_landing_place(app);
    if (!character || app.sys->route.has_reached_character) return ply_next_pos_init(app);
    const PixelPosition from = player_position(app),
                        nearest = nearest_cell_of(app, *character, from);
    set_facing(app, app.plyIdx, move_muki_get(from.x, from.y, nearest.x, nearest.y));
    app.sys->route.has_reached_character = true;
}

/// Continues with the next corner of the route when the player has reached one.
void follow_route(GameLib& app) {
    while (has_target(app) &&
           player_position(app) == PixelPosition{app.ply_next_pos_x, app.ply_next_pos_y}) {
        if (app.sys->route.waypoints.empty()) return handle_route_end(app);
        go_to_next_corner(app);
    }
}

/// Searches for another route when something blocks the current one. Gives up after `kMaxDetours`
/// attempts.
void reroute(GameLib& app) {
    RouteWork& route = app.sys->route;
    const bool can_try_again = route.reroute_count < kMaxDetours;
    ++route.reroute_count;
    const bool has_detour =
        can_try_again && next_map_posi_get(app, {route.target_x, route.target_y}, walk_target(app));
    if (!has_detour) return ply_next_pos_init(app);
    reset_stuck_counter(app);
    go_to_next_corner(app);
}

std::int64_t key_towards(int distance, int speed, std::int64_t negative_key,
                         std::int64_t positive_key) {
    if (std::abs(distance) < speed || distance == 0) return 0;
    return distance < 0 ? negative_key : positive_key;
}

std::int64_t horizontal_key(int distance, int speed) {
    return key_towards(distance, speed, kLeft, kRight);
}
std::int64_t vertical_key(int distance, int speed) {
    return key_towards(distance, speed, kUp, kDown);
}

/// Returns the direction keys towards the next corner. The route between two corners is straight or
/// diagonal.
std::int64_t route_keys(const GameLib& app) {
    if (!has_target(app)) return 0;
    const PixelPosition at = player_position(app);
    return horizontal_key(app.ply_next_pos_x - at.x, 1) |
           vertical_key(app.ply_next_pos_y - at.y, 1);
}

/// Whether the tapped character is directly beside the player, and therefore in reach. With keys,
/// the player can get closer to a character than on any route.
bool is_target_in_reach(GameLib& app) {
    const std::optional<int> target = walk_target(app).character;
    if (!target || is_block(app, *target)) return false;
    const PixelPosition at = player_position(app);
    return std::ranges::any_of(kStraightFacings, [&](int facing) {
        return talk_chk(app, app.plyIdx, at.x, at.y, facing, TalkTarget::characters) == target;
    });
}

void reroute_if_stuck(GameLib& app, std::int64_t keys) {
    const PixelPosition at = player_position(app);
    const bool is_stuck =
        keys && at == PixelPosition{app.ply_next_pos_old_x, app.ply_next_pos_old_y};
    app.ply_next_pos_old_x = static_cast<std::int16_t>(at.x);
    app.ply_next_pos_old_y = static_cast<std::int16_t>(at.y);
    app.ply_next_key_dir_cnt =
        static_cast<std::int16_t>(is_stuck ? app.ply_next_key_dir_cnt + 1 : 0);
    const int max_frames = is_straight_walk_forced(app) ? kMaxPushFrames : kMaxStuckFrames;
    if (app.ply_next_key_dir_cnt < max_frames) return;
    if (is_target_in_reach(app)) return handle_route_end(app);
    reroute(app);
}

/// Returns the keys towards the goal, along both axes at once. With `ReachedAxis::clear`, clears
/// the goal of an axis once the player has reached it.
enum class ReachedAxis { keep, clear };
std::int64_t straight_keys(GameLib& app, int speed, ReachedAxis reached) {
    const PixelPosition at = player_position(app);
    const auto axis = [&](std::int16_t& goal, int position, auto key) -> std::int64_t {
        if (goal == kNone) return 0;
        const std::int64_t wanted = key(goal - position, speed);
        const bool is_reached = wanted == 0;
        if (is_reached && reached == ReachedAxis::clear) goal = kNone;
        return wanted;
    };
    return axis(app.ply_next_pos_x, at.x, horizontal_key) |
           axis(app.ply_next_pos_y, at.y, vertical_key);
}

/// Handles a new tap, if there is one, and walks straight to the tapped place. Returns `keys`, the
/// held direction keys, which end that walk, or else the keys towards the tapped place.
std::int64_t walk_straight(GameLib& app, std::optional<PixelPosition> tap, std::int64_t keys,
                           int speed) {
    const bool are_taps_ignored = app.ply_next_pos_wait != 0;
    if (tap && !are_taps_ignored) {
        store_touch_start(app);
        const PixelPosition cell = {round_down(tap->x, kCellSize), round_down(tap->y, kCellSize)};
        const PixelPosition before = {app.ply_next_pos_disp_x, app.ply_next_pos_disp_y};
        if (cell != before) app.ply_next_move_not_cnt = 0;
        set_next_point(app, cell.x, cell.y);
        set_goal(app, cell.x, cell.y, tap_target_at(app, *tap));
    }
    if (keys) {
        ply_next_pos_init(app);
        return keys;
    }
    const std::int64_t keys_to_goal = straight_keys(app, speed, ReachedAxis::clear);
    app.ply_next_pos_key = has_target(app) ? keys_to_goal : 0;
    if (!has_target(app)) set_goal(app, kNone, kNone, kTappedGround);
    return keys_to_goal;
}

/// Like `walk_straight`, but follows a route around obstacles.
std::int64_t walk_route(GameLib& app, std::optional<PixelPosition> tap, std::int64_t keys) {
    const bool are_taps_ignored = app.ply_next_pos_wait != 0;
    if (tap && are_taps_ignored) {
        route_ctrl_init(app, RouteReset::route);
    } else if (tap && app.ply_next_pos_set_wait < 1 && app.pshChr < 0) {
        handle_tap(app, *tap);
    }
    follow_route(app);
    if (keys == 0 && !are_taps_ignored) {
        keys = route_keys(app);
        reroute_if_stuck(app, keys);
    } else if (has_target(app)) {  // a held key or ignored taps end the walk
        ply_next_pos_init(app);
        route_ctrl_init(app, RouteReset::all);
    }
    app.ply_next_pos_key = has_target(app) ? keys : 0;
    return keys;
}

/// Returns what was tapped in the mode that walks straight ahead.
TapTarget straight_walk_target(GameLib& app, PixelPosition at) {
    const PixelPosition cell = {round_down(at.x, kCellSize), round_down(at.y, kCellSize)};
    const int terrain = map_hit_get(app, app.plyIdx, at.x / kCellSize, at.y / kCellSize);
    if (on_foot(app)) {
        const int character = character_at(app, at);
        if (is_underfoot(app, character)) return kTappedGround;
        if (character > 0) return {.character = character};
        if (const int door = map_worp_chk(app, cell.x, cell.y); door >= 0) return {.door = door};
    }
    return is_passable(app, terrain) ? kTappedGround : kTappedWall;
}

/// Returns what was tapped in the mode that searches for routes.
TapTarget route_target(GameLib& app, PixelPosition at) {
    if (!on_foot(app)) return kTappedGround;
    const PixelPosition cell = {round_down(at.x, kCellSize), round_down(at.y, kCellSize)};
    int character = chr_box_hit_chk(app, app.plyIdx, cell.x, cell.y);
    if (character < 0) character = character_at(app, at);
    if (is_underfoot(app, character)) return kTappedGround;
    if (character > 0) return {.character = character};

    int door = map_worp_chk(app, cell.x, cell.y);
    if (door < 0) door = warp_in_doorway(app, at);
    if (door < 0 && !has_floor(app, at)) door = door_at(app, at);
    if (door >= 0) return {.door = door};

    // The tapped half of the cell may be open ground beside an object.
    if (has_floor(app, at) || is_open_ground(app, at)) return kTappedGround;
    const int terrain = map_hit_get(app, app.plyIdx, at.x / kCellSize, at.y / kCellSize);
    const int object =
        is_passable(app, terrain) ? tall_object_in_front(app, at) : tall_object_at(app, at);
    return object > 0 ? TapTarget{.character = object} : kTappedGround;
}

}  // namespace

TapTarget walk_target(const GameLib& app) {
    const int code = app.ply_next_talk_id;
    if (code == kWallCode) return kTappedWall;
    if (code >= kFirstDoorCode) return {.door = code - kFirstDoorCode};
    return code > 0 ? TapTarget{.character = code} : kTappedGround;
}

TapTarget tap_target_at(GameLib& app, PixelPosition at) {
    return taps_lead_straight(app) ? straight_walk_target(app, at) : route_target(app, at);
}

PixelPosition map_position(const GameLib& app, int x, int y) {
    const gameSystem& sys = *app.sys;
    const float zoom = sys.layer_zoom[kMapLayer];
    // The map is zoomed around the middle of the canvas, which is `size` pixels large and begins
    // after `margin` pixels.
    const auto unzoomed = [&](int at, int margin, int size) {
        const int middle = margin + size / 2;
        return static_cast<int>(static_cast<float>(at - middle) / zoom +
                                static_cast<float>(middle));
    };
    const bool right_half = get(app, saved::split_view) && x >= app.v2_scr_ofs_x[1];
    const int view = right_half ? 1 : 0;
    // Two views are side by side, so only their x positions on the screen differ.
    return {app.v2_scr_x[view] - app.v2_scr_ofs_x[view] + unzoomed(x, sys.screen_ofx, kCanvasWidth),
            app.v2_scr_y[view] + unzoomed(y, sys.screen_ofy, kCanvasHeight)};
}

void setTapMoveCancelArea(GameLib& app, TapCancelArea area, const Box& box) {
    gameSystem& sys = *app.sys;
    const auto i = static_cast<std::size_t>(area);
    sys.tapCancelAreaX[i] = box.x + static_cast<int>(sys.draw_ofx);
    sys.tapCancelAreaY[i] = box.y + static_cast<int>(sys.draw_ofy);
    sys.tapCancelAreaW[i] = box.width;
    sys.tapCancelAreaH[i] = box.height;
}

bool is_over_button(const GameLib& app, Point at) {
    const gameSystem& sys = *app.sys;
    for (std::size_t i = 0; i < sys.tapCancelAreaX.size(); ++i) {
        const Box area = {sys.tapCancelAreaX[i], sys.tapCancelAreaY[i], sys.tapCancelAreaW[i],
                          sys.tapCancelAreaH[i]};
        if (area.width > 0 && area.contains(at)) return true;
    }
    return false;
}

bool is_finger_on_button(const GameLib& app) {
    return app.sys->finger_key[app.sys->steering_finger] >= 0;
}

void store_touch_start(GameLib& app) {
    const gameSystem& sys = *app.sys;
    app.sys->route.touch_start =
        current_click(app) ? Point{sys.last_tap_x, sys.last_tap_y} : Point{};
    app.sys->route.touch_frame = app.sysTim;
}

std::int64_t touch_pos_chg_key(GameLib& app, std::int64_t keys, int speed) {
    app.ply_next_pos_key = 0;
    if (has_second_finger(app)) return keys;  // the party waits, because this may be a pinch
    const auto tap = new_tap_position(app);
    if (tap) accept_taps_elsewhere(app);
    if (taps_lead_straight(app)) return walk_straight(app, tap, keys, speed);
    return walk_route(app, tap, keys);
}

std::int64_t ply_next_pos_key_get(GameLib& app) {
    if (taps_lead_straight(app))
        return straight_keys(app, std::max<int>(1, app.gchr_spd[app.plyIdx]), ReachedAxis::keep);
    return route_keys(app);
}

void ply_next_pos_init(GameLib& app) {
    clear_target(app);
    if (!taps_lead_straight(app)) route_ctrl_init(app, RouteReset::route);
}

bool touch_mov_cel_chk(const GameLib& app, int num) {
    return is_player_slot(num) && taps_find_routes(app) && app.scr_msg_wait == 0 &&
           app.ply_next_pos_x != kNone && app.ply_next_pos_y != kNone;
}

void resume_route(GameLib& app) {
    if (taps_lead_straight(app)) return ply_next_pos_init(app);
    if (has_target(app)) reroute(app);
}

bool restart_tap_walk(GameLib& app, PixelPosition at, const TapTarget& target) {
    const bool is_gone = target.character && !is_present(app, *target.character);
    const bool has_route =
        !is_gone && !taps_lead_straight(app) && next_map_posi_get(app, at, target);
    if (has_route) start_route(app, at, target);
    return has_route;
}

void route_search_loop(GameLib& app, int dx, int dy) {
    if (taps_lead_straight(app) || !has_target(app)) return;
    RouteWork& route = app.sys->route;
    route.target_x += dx;
    route.target_y += dy;
    app.ply_next_pos_disp_x = static_cast<std::int16_t>(app.ply_next_pos_disp_x + dx);
    app.ply_next_pos_disp_y = static_cast<std::int16_t>(app.ply_next_pos_disp_y + dy);
    // Searches for the rest of the route from the player's new position.
    route.reroute_count = 0;
    reroute(app);
}

}  // namespace seirinki
