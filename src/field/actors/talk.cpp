#include "field/actors/talk.h"

#include <algorithm>
#include <array>
#include <cstdlib>
#include <limits>
#include <ranges>

#include "data/tables/movement.h"
#include "field/actors/behaviour.h"
#include "field/actors/carrying.h"
#include "field/actors/collisions.h"
#include "field/actors/events.h"
#include "field/actors/jumps.h"
#include "field/actors/pair.h"
#include "field/actors/terrain.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

/// Returns the distance between two bodies: half the sum of their distances along both axes.
int distance(const PixelRect& a, const PixelRect& b) {
    const PixelPosition from = a.centre(), to = b.centre();
    return (std::abs(from.x - to.x) + std::abs(from.y - to.y)) / 2;
}

/// Returns the distance between two bodies that touch only at a corner, which is too far for a
/// conversation.
int corner_distance(const PixelRect& a, const PixelRect& b) {
    return (a.w / 2 + b.w / 2 + a.h / 2 + b.h / 2) / 2;
}

/// Finds the nearest object ahead. An object is too far away if it touches the character only at a
/// corner. This limit is computed from the size of the first object that is added, and also applies
/// to the others.
class NearestSearch {
  public:
    explicit NearestSearch(const PixelRect& talker) : own_body(talker) {}

    void add(int candidate, const PixelRect& area) {
        if (limit == kUnset) limit = corner_distance(own_body, area);
        const int gap = distance(own_body, area);
        if (gap >= limit) return;
        limit = gap;
        found = candidate;
    }

    int found = -1;
    int limit = kUnset;

  private:
    static constexpr int kUnset = std::numeric_limits<int>::max();
    const PixelRect own_body;
};

PixelRect target_body(const GameLib& app, int num) {
    return body_at(app, num, app.gchr_object_x[num], app.gchr_object_y[num]);
}

int usable_ground_object(GameLib& app, int num, PixelPosition at, bool include_vehicles) {
    const int other = gctrl_chr_idx_search_sub(
        app, num, at.x, at.y, {.point_only = true, .ignores_warps = include_vehicles});
    if (other < 0 || other >= kFieldCharacters) return -1;
    const int type = app.gchr_char_type[other];
    const bool is_usable =
        is_flat_object(type) || (include_vehicles && type == character_type::box);
    return is_usable && is_in_view(app, other, app.gchr_x[other], app.gchr_y[other]) ? other : -1;
}

/// Whether an object on the ground starts its event. The player has to stand on it, not at its
/// edge.
bool ground_object_responds(const GameLib& app, int num, int other) {
    if (app.gchr_move_type[other] == movement::floor && num == app.plyIdx) {
        return has_flags(app, num, character_flag::at_floor_object);
    }
    if (other != app.worp_chr_idx || !app.worp_ret) return true;
    const PixelRect warp = target_body(app, other);
    const PixelPosition from = body(app, num).centre(), to = warp.centre();
    return std::abs(from.x - to.x) <= warp.w / 2 && std::abs(from.y - to.y) <= warp.h / 2;
}

bool character_responds(const GameLib& app, int character, int distance) {
    if (app.gchr_char_type[character] == character_type::townsperson) return true;
    const int slack = step_length(app) / 2;
    return distance <=
           std::max(app.gchr_atr_size_x[character], app.gchr_atr_size_y[character]) + slack;
}

/// Whether there is an object at a position, such as a counter, a fence or a table. Objects are
/// drawn in the layers above the ground, while walls are part of the ground.
bool has_object_at(const GameLib& app, PixelPosition at) {
    const int mx = at.x / kCellSize, my = at.y / kCellSize;
    return app.map_ex_data[mx][my] != -1 || app.map_ex_data2[mx][my] != -1;
}

bool can_listen(const GameLib& app, int character) {
    const int type = app.gchr_char_type[character];
    return character != app.plyIdx && character != app.worp_chr_idx &&
           character != app.ply_act_num && is_present(app, character) && !is_flat_object(type) &&
           type != character_type::intangible && type != character_type::push_block;
}

/// Whether the player can use a character that is exactly beside the party. This is true for boxes
/// and for characters with a balloon. All others have to be a little further ahead.
bool is_usable_from_side(const GameLib& app, int character) {
    const int event = app.gchr_eve[character];
    return app.gchr_char_type[character] == character_type::box ||
           (event > 0 && get(app, saved::event_balloons[event - 1]) != 0);
}

/// Returns the distance of a character that is beside the party and a little ahead of it, or -1. A
/// part of its side has to be next to the party, not just a corner, and there must be no hedge
/// between them. The player can also speak to a companion behind the party: companions don't block
/// the way, so trying to turn to a companion would make the party walk through it.
int distance_beside(GameLib& app, int character) {
    constexpr int kMinAhead = kCellSize / 4, kMaxGap = 20;
    const Direction direction = direction_of(app.gchr_muki[app.plyIdx]);
    const PixelPosition at = position_of(app, app.plyIdx);
    const PixelPosition nearest_cell = nearest_cell_of(
        app, character, {at.x + direction.x * kMinAhead, at.y + direction.y * kMinAhead});
    const int x = nearest_cell.x - at.x, y = nearest_cell.y - at.y;
    const auto [min_offset, max_offset] = std::minmax({std::abs(x), std::abs(y)});
    if (app.gchr_move_type[character] == movement::companion)
        return max_offset > kCellSize + kMaxGap ? -1 : min_offset + max_offset;
    const int min_ahead = is_usable_from_side(app, character) ? 0 : kMinAhead;
    const bool is_ahead = x * direction.x + y * direction.y >= min_ahead;
    const bool touches_only_corner = min_offset >= kCellSize;
    if (!is_ahead || touches_only_corner || max_offset > kCellSize + kMaxGap) return -1;
    const auto has_partial_wall = [&](PixelPosition cell) {
        return isMapAtrHalf(app, map_data_get(app, (cell.x + kCellSize / 2) / kCellSize,
                                              (cell.y + kCellSize / 2) / kCellSize));
    };
    return has_partial_wall(at) || has_partial_wall(nearest_cell) ? -1 : min_offset + max_offset;
}

}  // namespace

bool has_response(GameLib& app, int character) {
    const int special = app.gchr_spc_type[character];
    return special == kCarriableType || special == kPartnerType ||
           Scr_event_go_chk_sub(app, character, EventMode::check_only);
}

PixelPosition nearest_cell_of(const GameLib& app, int other, PixelPosition from) {
    const PixelRect other_body = body(app, other);
    return {std::clamp(from.x, other_body.x,
                       std::max(other_body.x, other_body.x + other_body.w - kCellSize)),
            std::clamp(from.y, other_body.y,
                       std::max(other_body.y, other_body.y + other_body.h - kCellSize))};
}

namespace {

/// Where a body is, as seen from another one that looks in a straight direction.
struct BodyDistance {
    int gap;   ///< pixels between the two bodies; negative if they overlap
    int side;  ///< pixels to the left or right
    PixelPosition middle_of_gap;
};
BodyDistance distance_ahead(const PixelRect& own_body, const PixelRect& other_body,
                            Direction direction) {
    const bool is_horizontal = direction.x != 0;
    // The size of a body in this direction, and at a right angle to it.
    const auto depth = [&](const PixelRect& area) { return is_horizontal ? area.w : area.h; };
    const auto breadth = [&](const PixelRect& area) { return is_horizontal ? area.h : area.w; };
    const PixelPosition from = own_body.centre(), to = other_body.centre();
    const int contact_distance = (depth(own_body) + depth(other_body)) / 2;
    const int ahead = (to.x - from.x) * direction.x + (to.y - from.y) * direction.y;
    const int gap = ahead - contact_distance;
    const int half_overhang = std::max(0, (breadth(other_body) - kCellSize) / 2);
    const int centre_offset = std::abs(is_horizontal ? to.y - from.y : to.x - from.x);
    const int gap_centre = contact_distance + gap / 2 - depth(other_body) / 2;
    return {gap, std::max(0, centre_offset - half_overhang), from + gap_centre * direction};
}

}  // namespace

int talking_distance(GameLib& app, PixelPosition at, int facing, int other) {
    constexpr int kMaxGap = 40, kAcrossCounter = 100, kMaxSideDistance = 40, kCounterCost = 20;
    const PixelRect own_body = body_at(app, app.plyIdx, at.x, at.y);
    const auto [gap, side, middle_of_gap] =
        distance_ahead(own_body, body(app, other), direction_of(facing));
    if (gap < -kMaxGap / 2 || gap > kAcrossCounter || side > kMaxSideDistance) return -1;
    constexpr int kPixelsPerCost = 5;
    const int cost = (std::max(0, gap) + side) / kPixelsPerCost;
    const bool is_open = gap <= 0 || is_passable(app, map_data_get(app, middle_of_gap.x / kCellSize,
                                                                   middle_of_gap.y / kCellSize));
    if (gap <= kMaxGap && is_open) return cost;
    return has_object_at(app, middle_of_gap) ? cost + kCounterCost : -1;
}

int find_listener(GameLib& app) {
    const int player = app.plyIdx, facing = app.gchr_muki[player];
    const PixelPosition at = position_of(app, player);
    int found = -1, nearest = std::numeric_limits<int>::max();
    const Direction towards = direction_of(facing);
    for (int num = 1; num < app.eveChrCnt; ++num) {
        if (!can_listen(app, num)) continue;
        for (const int side : kStraightFacings) {
            const Direction direction = direction_of(side);
            // A player with a diagonal facing can speak to characters on both sides.
            if (direction.x * towards.x + direction.y * towards.y <= 0) continue;
            const int distance = talking_distance(app, at, side, num);
            if (distance < 0 || distance >= nearest) continue;
            if (!has_response(app, num)) continue;
            nearest = distance;
            found = num;
        }
    }
    return found;
}

int find_listener_beside(GameLib& app) {
    int found = -1, nearest = std::numeric_limits<int>::max();
    for (int num = 1; num < app.eveChrCnt; ++num) {
        if (!can_listen(app, num)) continue;
        const int distance = distance_beside(app, num);
        if (distance < 0 || distance >= nearest || !has_response(app, num)) continue;
        nearest = distance;
        found = num;
    }
    return found;
}

int talk_chk(GameLib& app, int num, int x, int y, int facing, TalkTarget target) {
    if (!is_facing(facing)) return -1;
    // Characters are one step ahead. Objects on the ground are below `num` itself.
    const bool seeks_characters = target == TalkTarget::characters;
    const int step = seeks_characters ? app.gchr_spd[num] : 0;
    const PixelPosition ahead = PixelPosition{x, y} + step * direction_of(facing);
    const PixelRect probe = body_at(app, num, ahead.x, ahead.y);
    app.worp_ret = 0;
    NearestSearch nearest(body(app, num));
    // A diagonal step leads with three corners.
    const std::size_t corner_count = seeks_characters && is_diagonal(facing) ? 3 : 2;
    for (const int corner : GDAT::move_point_tbl[facing] | std::views::take(corner_count)) {
        const PixelPosition at = probe.corner(corner);
        if (at.x <= -kCellSize || at.y <= -kCellSize) continue;
        const int other = seeks_characters
                              ? chr_hit_chk_sub(app, num, at, {.same_level_only = true})
                              : usable_ground_object(app, num, at, target == TalkTarget::vehicles);
        if (other > 0) nearest.add(other, target_body(app, other));
    }
    const int found = nearest.found;
    if (found < 0) return -1;
    const bool responds = is_flat_object(app.gchr_char_type[found])
                              ? ground_object_responds(app, num, found)
                              : character_responds(app, found, nearest.limit);
    return responds ? found : -1;
}

int terrain_ahead(GameLib& app, int num, int x, int y, int facing) {
    constexpr int kWaterReach = kCellSize / 2, kOrdinaryGroundReach = 16;
    const PixelRect own_body = body_at(app, num, x, y);
    const PixelPosition feet = {own_body.centre().x, own_body.centre().y + own_body.h / 4};
    const auto are_feet_near = [&](const PixelRect& cell, int reach) {
        return std::abs(cell.centre().x - feet.x) <= reach &&
               std::abs(cell.centre().y - feet.y) <= reach;
    };
    // Use the highest of these terrains, because many tile sheets don't have all three kinds of
    // land.
    const int last = std::max({terrain_bound(app, kSea), terrain_bound(app, kSlipperyGround),
                               terrain_bound(app, kOrdinaryGround)});
    NearestSearch nearest(body(app, num));
    bool is_near_water = false;
    int slippery_corners = 0;
    // All four corners, the front ones first.
    const auto corners = GDAT::move_point_tbl2[straight_facing(app.gchr_muki[num])];
    for (const int corner : corners) {
        const PixelPosition at = own_body.corner(corner),
                            cell = {at.x / kCellSize, at.y / kCellSize};
        if (map_dat_height_get(app, cell.x, cell.y) < 0) continue;
        const int terrain = map_hit_get(app, num, cell.x, cell.y);
        if (terrain < 1 || terrain < terrain_bound(app, kWater) || terrain > last) continue;
        const PixelRect area = {cell.x * kCellSize, cell.y * kCellSize, kCellSize, kCellSize};
        // Water counts once the feet are near it, slippery ground once the first corner is on it.
        if (terrain <= terrain_bound(app, kSea)) {
            is_near_water = is_near_water || are_feet_near(area, kWaterReach);
            if (!is_near_water) continue;
        } else if (is_slippery(app, terrain)) {
            if (slippery_corners == 0 && corner != corners[0]) continue;
            ++slippery_corners;
        } else if (!are_feet_near(area, kOrdinaryGroundReach)) {
            continue;
        }
        nearest.add(terrain, area);
        if (terrain > terrain_bound(app, kSlipperyGround)) break;
    }
    const bool is_sideways = facing == facing::right || facing == facing::left;
    const int needed_corners = is_sideways ? 4 : 2;
    const bool is_partly_ahead =
        is_slippery(app, nearest.found) && slippery_corners < needed_corners;
    return is_partly_ahead ? -1 : nearest.found;
}

namespace {

/// Bits of `plate_flags`.
enum : int { kPlateChecked = 1, kPartyOnPlate = 2, kObjectOnPlate = 4 };
bool is_plate_pressed(int flags) { return flags & (kPartyOnPlate | kObjectOnPlate); }

bool can_press_plate(const GameLib& app, int num) {
    const int type = app.gchr_char_type[num];
    return num != app.worp_chr_idx && num != app.ply_act_num && is_present(app, num) &&
           !is_flat_object(type) && type != character_type::intangible;
}

/// Returns the flags for what is on a floor plate now.
int current_plate_flags(const GameLib& app, int num) {
    const PixelRect plate = body(app, num);
    // A character on the plate may move a little before it counts as having left.
    constexpr int kSlack = 8;
    const int margin = is_plate_pressed(app.plate_flags[num]) ? -kSlack : kSlack;
    const PixelRect ground = {plate.x + margin, plate.y + margin, plate.w - 2 * margin,
                              plate.h - 2 * margin};
    int flags = kPlateChecked;
    for (int other = 0; other < app.eveChrCnt; ++other) {
        if (other == num || !can_press_plate(app, other)) continue;
        if (ground.contains(body(app, other).centre()))
            flags |= other == app.plyIdx ? kPartyOnPlate : kObjectOnPlate;
    }
    return flags;
}

}  // namespace

void switch_on_chr_chk(GameLib& app, int num) {
    const int previous_flags = app.plate_flags[num], flags = current_plate_flags(app, num);
    const bool changed = is_plate_pressed(flags) != is_plate_pressed(previous_flags);
    if (flags == previous_flags || (changed && !has_arrived(app, app.plyIdx))) return;
    // If something is already on the plate when the party enters the map, no event starts.
    const bool is_first_update = previous_flags == 0, starts_event = changed && !is_first_update;
    // Another plate may have started its event in the same frame. In that case, this plate's change
    // is handled after that event.
    if (starts_event && (is_event_running(app) || is_off_ground(app))) return;
    app.plate_flags[num] = static_cast<std::int8_t>(flags);
    const bool has_party = flags & kPartyOnPlate;
    const bool must_store_switch = is_first_update ? has_party : changed;
    if (must_store_switch) set(app, saved::switch_pressed[app.plyIdx + 1], has_party);
    if (!starts_event) return;
    constexpr int kSwitchChanged = 1, kReachedGoal = 3;
    set(app, saved::event_reason, flags & kObjectOnPlate ? kReachedGoal : kSwitchChanged);
    Scr_event_go_chk_sub(app, num, EventMode::start);
}

}  // namespace seirinki
