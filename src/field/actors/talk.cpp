#include "field/actors/talk.h"

#include <algorithm>
#include <array>
#include <cstdlib>
#include <limits>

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

PixelPosition centre_of(const PixelRect& b) { return {b.x + b.w / 2, b.y + b.h / 2}; }

/// Returns the distance between two bodies: half the sum of their distances along both axes.
int distance(const PixelRect& a, const PixelRect& b) {
    const PixelPosition from = centre_of(a), to = centre_of(b);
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
    const PixelPosition from = centre_of(body(app, num)), to = centre_of(warp);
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
           character != app.ply_act_num && gchr_chk_life(app, character) &&
           !has_flags(app, character, character_flag::hidden) && !is_flat_object(type) &&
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
    const PixelPosition at = {app.gchr_x[app.plyIdx], app.gchr_y[app.plyIdx]};
    const PixelPosition nearest_cell = nearest_cell_of(
        app, character, {at.x + direction.x * kMinAhead, at.y + direction.y * kMinAhead});
    const int x = nearest_cell.x - at.x, y = nearest_cell.y - at.y;
    const auto [min_offset, max_offset] = std::minmax({std::abs(x), std::abs(y)});
    if (app.gchr_move_type[character] == movement::companion)
        return max_offset > kCellSize + kMaxGap ? -1 : min_offset + max_offset;
    const int min_ahead = is_usable_from_side(app, character) ? 0 : kMinAhead;
    if (x * direction.x + y * direction.y < min_ahead || min_offset >= kCellSize ||
        max_offset > kCellSize + kMaxGap)
        return -1;
    const auto has_partial_wall = [&](PixelPosition cell) {
        return isMapAtrHalf(app, map_data_get(app, (cell.x + kCellSize / 2) / kCellSize,
                                              (cell.y + kCellSize / 2) / kCellSize));
    };
    return has_partial_wall(at) || has_partial_wall(nearest_cell) ? -1 : min_offset + max_offset;
}

/// Whether anything happens when the player speaks to a character.
bool has_response(GameLib& app, int character) {
    const int special = app.gchr_spc_type[character];
    return special == kCarriableType || special == kPartnerType ||
           Scr_event_go_chk_sub(app, character, EventMode::check_only);
}

}  // namespace

PixelPosition nearest_cell_of(const GameLib& app, int other, PixelPosition from) {
    const PixelRect other_body = body(app, other);
    return {std::clamp(from.x, other_body.x,
                       std::max(other_body.x, other_body.x + other_body.w - kCellSize)),
            std::clamp(from.y, other_body.y,
                       std::max(other_body.y, other_body.y + other_body.h - kCellSize))};
}

int talking_distance(GameLib& app, PixelPosition at, int facing, int other) {
    constexpr int kMaxGap = 40, kAcrossCounter = 100, kMaxSideDistance = 40, kCounterCost = 20;
    const PixelRect own_body = body_at(app, app.plyIdx, at.x, at.y), other_body = body(app, other);
    const Direction direction = direction_of(facing);
    const PixelPosition from = centre_of(own_body), to = centre_of(other_body);
    const int contact_distance =
        (direction.x ? own_body.w + other_body.w : own_body.h + other_body.h) / 2;
    const int half_overhang = ((direction.x ? other_body.h : other_body.w) - kCellSize) / 2;
    const int ahead = (to.x - from.x) * direction.x + (to.y - from.y) * direction.y;
    const int gap = ahead - contact_distance;
    const int side_distance = std::max(
        0, std::abs(direction.x ? to.y - from.y : to.x - from.x) - std::max(0, half_overhang));
    if (gap < -kMaxGap / 2 || gap > kAcrossCounter || side_distance > kMaxSideDistance) return -1;
    const int cost = (std::max(0, gap) + side_distance) / 5;
    const int gap_centre =
        contact_distance + gap / 2 - (direction.x ? other_body.w : other_body.h) / 2;
    const PixelPosition middle_of_gap = {from.x + direction.x * gap_centre,
                                         from.y + direction.y * gap_centre};
    const bool is_open = gap <= 0 || is_passable(app, map_data_get(app, middle_of_gap.x / kCellSize,
                                                                   middle_of_gap.y / kCellSize));
    if (gap <= kMaxGap && is_open) return cost;
    return has_object_at(app, middle_of_gap) ? cost + kCounterCost : -1;
}

int find_listener(GameLib& app) {
    const int player = app.plyIdx, facing = app.gchr_muki[player];
    const PixelPosition at = {app.gchr_x[player], app.gchr_y[player]};
    int found = -1, nearest = std::numeric_limits<int>::max();
    for (int num = 1; num < app.eveChrCnt; ++num) {
        if (!can_listen(app, num)) continue;
        const Direction towards = direction_of(facing);
        for (int side = 0; side < 4; ++side) {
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
    if (facing < 0 || facing > 7) return -1;
    const bool seeks_characters = target == TalkTarget::characters;
    const Direction direction = direction_of(facing);
    const int step = seeks_characters ? app.gchr_spd[num] : 0;
    const PixelRect probe = body_at(app, num, x + direction.x * step, y + direction.y * step);
    app.worp_ret = 0;
    NearestSearch nearest(body(app, num));
    int corners = seeks_characters && facing > 3 ? 3 : 2;
    for (const int corner : GDAT::move_point_tbl[facing]) {
        if (corners-- == 0) break;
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
    const PixelRect own_body = body_at(app, num, x, y);
    // Use the highest of these terrains, because many tile sheets don't have all three kinds of
    // land.
    const int last = std::max({terrain_bound(app, kSea), terrain_bound(app, kSlipperyGround),
                               terrain_bound(app, kOrdinaryGround)});
    const PixelPosition feet = {own_body.x + own_body.w / 2,
                                own_body.y + own_body.h / 2 + own_body.h / 4};
    const int reach = kCellSize / 2;
    constexpr int kOrdinaryGroundReach = 16;
    NearestSearch nearest(body(app, num));
    int water_corners = 0, slippery_corners = 0;
    bool first = true;
    for (const int corner : GDAT::move_point_tbl2[app.gchr_muki[num] & 3]) {
        const PixelPosition at = own_body.corner(corner),
                            cell = {at.x / kCellSize, at.y / kCellSize};
        const bool is_first_corner = first;
        first = false;
        if (map_dat_height_get(app, cell.x, cell.y, -1) < 0) continue;
        const int terrain = map_hit_get(app, num, cell.x, cell.y, false, -1);
        if (terrain < 1 || terrain < terrain_bound(app, kWater) || terrain > last) continue;
        const PixelRect cell_area = {cell.x * kCellSize, cell.y * kCellSize, kCellSize, kCellSize};
        const int dx = std::abs(centre_of(cell_area).x - feet.x),
                  dy = std::abs(centre_of(cell_area).y - feet.y);
        if (terrain <= terrain_bound(app, kSea)) {
            if (water_corners == 0 && (dx > reach || dy > reach)) continue;
            ++water_corners;
        } else if (terrain <= terrain_bound(app, kSlipperyGround)) {
            if (slippery_corners == 0 && !is_first_corner) continue;
            ++slippery_corners;
        } else if (dx > kOrdinaryGroundReach || dy > kOrdinaryGroundReach) {
            continue;
        }
        nearest.add(terrain, cell_area);
        if (terrain > terrain_bound(app, kSlipperyGround)) break;
    }
    const int found = nearest.found;
    const bool is_slippery =
        found > terrain_bound(app, kSea) && found <= terrain_bound(app, kSlipperyGround);
    const bool sideways = facing == 0 || facing == 2;
    return is_slippery && slippery_corners < (sideways ? 4 : 2) ? -1 : found;
}

void switch_on_chr_chk(GameLib& app, int num) {
    constexpr int kInitialised = 1, kPartyOnPlate = 2, kObjectOnPlate = 4;
    const int previous_flags = app.plate_flags[num];
    const PixelRect plate = body(app, num);
    // A character on the plate may move a little before it counts as having left.
    const int margin = previous_flags > kInitialised ? -8 : 8;
    const PixelRect ground = {plate.x + margin, plate.y + margin, plate.w - 2 * margin,
                              plate.h - 2 * margin};
    int flags = kInitialised;
    for (int other = 0; other < app.eveChrCnt; ++other) {
        const int type = app.gchr_char_type[other];
        const bool presses_plate = other != num && other != app.worp_chr_idx &&
                                   other != app.ply_act_num && gchr_chk_life(app, other) &&
                                   !has_flags(app, other, character_flag::hidden) &&
                                   !is_flat_object(type) && type != character_type::intangible;
        if (!presses_plate) continue;
        if (ground.contains(centre_of(body(app, other))))
            flags |= other == app.plyIdx ? kPartyOnPlate : kObjectOnPlate;
    }
    const bool changed = (flags > kInitialised) != (previous_flags > kInitialised);
    if (flags == previous_flags || (changed && !has_arrived(app, app.plyIdx))) return;
    const bool is_first_update = previous_flags == 0;
    // Another plate may have started its event in the same frame. In that case, this plate's change
    // is handled after that event.
    if (changed && !is_first_update && (is_event_running(app) || is_off_ground(app))) return;
    app.plate_flags[num] = static_cast<std::int8_t>(flags);
    if (!is_first_update ? changed : (flags & kPartyOnPlate) != 0)
        set(app, saved::switch_pressed[app.plyIdx + 1], (flags & kPartyOnPlate) != 0);
    // If something is already on the plate when the party enters the map, no event starts.
    if (!changed || is_first_update) return;
    constexpr int kSwitchChanged = 1, kReachedGoal = 3;
    set(app, saved::event_reason, flags & kObjectOnPlate ? kReachedGoal : kSwitchChanged);
    Scr_event_go_chk_sub(app, num, EventMode::start);
}

}  // namespace seirinki
