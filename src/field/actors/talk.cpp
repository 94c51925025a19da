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
#include "field/actors/land_types.h"
#include "field/actors/pair.h"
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
int max_talk_distance(const PixelRect& a, const PixelRect& b) {
    return (a.w / 2 + b.w / 2 + a.h / 2 + b.h / 2) / 2;
}

/// Finds the nearest object ahead. An object is too far away if it touches the character only at a
/// corner. This limit is computed from the size of the first object that is added, and also applies
/// to the others.
class NearestSearch {
  public:
    explicit NearestSearch(const PixelRect& talker) : own_body(talker) {}

    void add(int candidate, const PixelRect& area) {
        if (limit == kUnset) limit = max_talk_distance(own_body, area);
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

int usable_ground_object(GameLib& app, int num, PixelPosition at, bool vehicles) {
    const int other = gctrl_chr_idx_search_sub(app, num, at.x, at.y,
                                               {.point_only = true, .ignores_warps = vehicles});
    if (other < 0 || other >= kFieldCharacters) return -1;
    const int type = app.gchr_char_type[other];
    const bool wanted = is_flat_object(type) || (vehicles && type == character_type::box);
    return wanted && is_in_view(app, other, app.gchr_x[other], app.gchr_y[other]) ? other : -1;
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

bool character_responds(const GameLib& app, int other, int distance) {
    if (app.gchr_char_type[other] == character_type::townsperson) return true;
    const int slack = step_length(app) / 2;
    return distance <= std::max(app.gchr_atr_size_x[other], app.gchr_atr_size_y[other]) + slack;
}

/// Whether there is an object at a position, such as a counter, a fence or a table. Objects are
/// drawn in the layers above the ground, while walls are part of the ground.
bool has_object_at(const GameLib& app, PixelPosition at) {
    const int mx = at.x / kCellSize, my = at.y / kCellSize;
    return app.map_ex_data[mx][my] != -1 || app.map_ex_data2[mx][my] != -1;
}

bool can_listen(const GameLib& app, int other) {
    const int type = app.gchr_char_type[other];
    return other != app.plyIdx && other != app.worp_chr_idx && other != app.ply_act_num &&
           gchr_chk_life(app, other) && !has_flags(app, other, character_flag::hidden) &&
           !is_flat_object(type) && type != character_type::intangible &&
           type != character_type::push_block;
}

/// Whether the player can use a character that is exactly beside the party. This is true for boxes
/// and for characters with a balloon. All others have to be a little further ahead.
bool is_usable_from_side(const GameLib& app, int other) {
    const int event = app.gchr_eve[other];
    return app.gchr_char_type[other] == character_type::box ||
           (event > 0 && get(app, saved::event_balloons[event - 1]) != 0);
}

/// Returns the distance of a character that is beside the party and a little ahead of it, or -1. A
/// part of its side has to be next to the party, not just a corner, and there must be no hedge
/// between them. The player can also speak to a companion behind the party: companions don't block
/// the way, so trying to turn to a companion would make the party walk through it.
int distance_beside(GameLib& app, int other) {
    constexpr int kMinAhead = kCellSize / 4, kArmsLength = 20;
    const Direction direction = direction_of(app.gchr_muki[app.plyIdx]);
    const PixelPosition at = {app.gchr_x[app.plyIdx], app.gchr_y[app.plyIdx]};
    const PixelPosition nearest_cell = nearest_cell_of(
        app, other, {at.x + direction.x * kMinAhead, at.y + direction.y * kMinAhead});
    const int x = nearest_cell.x - at.x, y = nearest_cell.y - at.y;
    const auto [near, far] = std::minmax({std::abs(x), std::abs(y)});
    if (app.gchr_move_type[other] == movement::companion)
        return far > kCellSize + kArmsLength ? -1 : near + far;
    const int min_ahead = is_usable_from_side(app, other) ? 0 : kMinAhead;
    if (x * direction.x + y * direction.y < min_ahead || near >= kCellSize ||
        far > kCellSize + kArmsLength)
        return -1;
    const auto has_partial_wall = [&](PixelPosition cell) {
        return isMapAtrHalf(app, map_data_get(app, (cell.x + kCellSize / 2) / kCellSize,
                                              (cell.y + kCellSize / 2) / kCellSize));
    };
    return has_partial_wall(at) || has_partial_wall(nearest_cell) ? -1 : near + far;
}

/// Whether anything happens when the player speaks to a character.
bool has_response(GameLib& app, int other) {
    const int special = app.gchr_spc_type[other];
    return special == kCarriableType || special == kPartnerType ||
           Scr_event_go_chk_sub(app, other, EventMode::check_only);
}

}  // namespace

PixelPosition nearest_cell_of(const GameLib& app, int other, PixelPosition from) {
    const PixelRect them = body(app, other);
    return {std::clamp(from.x, them.x, std::max(them.x, them.x + them.w - kCellSize)),
            std::clamp(from.y, them.y, std::max(them.y, them.y + them.h - kCellSize))};
}

int talking_distance(GameLib& app, PixelPosition at, int facing, int other) {
    constexpr int kArmsLength = 40, kAcrossCounter = 100, kMaxSideDistance = 40, kCounterCost = 20;
    const PixelRect own_body = body_at(app, app.plyIdx, at.x, at.y), other_body = body(app, other);
    const Direction direction = direction_of(facing);
    const PixelPosition from = centre_of(own_body), to = centre_of(other_body);
    const int half_across =
        (direction.x ? own_body.w + other_body.w : own_body.h + other_body.h) / 2;
    const int half_aside = ((direction.x ? other_body.h : other_body.w) - kCellSize) / 2;
    const int ahead = (to.x - from.x) * direction.x + (to.y - from.y) * direction.y;
    const int gap = ahead - half_across;
    const int side_distance = std::max(
        0, std::abs(direction.x ? to.y - from.y : to.x - from.x) - std::max(0, half_aside));
    if (gap < -kArmsLength / 2 || gap > kAcrossCounter || side_distance > kMaxSideDistance)
        return -1;
    const int cost = (std::max(0, gap) + side_distance) / 5;
    const int between = half_across + gap / 2 - (direction.x ? other_body.w : other_body.h) / 2;
    const PixelPosition middle_of_gap = {from.x + direction.x * between,
                                         from.y + direction.y * between};
    const bool open = gap <= 0 || is_passable(app, map_data_get(app, middle_of_gap.x / kCellSize,
                                                                middle_of_gap.y / kCellSize));
    if (gap <= kArmsLength && open) return cost;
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
    const bool next = target == TalkTarget::characters;
    const Direction direction = direction_of(facing);
    const int step = next ? app.gchr_spd[num] : 0;
    const PixelRect probe = body_at(app, num, x + direction.x * step, y + direction.y * step);
    app.worp_ret = 0;
    NearestSearch nearest(body(app, num));
    int corners = next && facing > 3 ? 3 : 2;
    for (const int corner : GDAT::move_point_tbl[facing]) {
        if (corners-- == 0) break;
        const PixelPosition at = probe.corner(corner);
        if (at.x <= -kCellSize || at.y <= -kCellSize) continue;
        const int other = next ? chr_hit_chk_sub(app, num, at, {.same_level_only = true})
                               : usable_ground_object(app, num, at, target == TalkTarget::vehicles);
        if (other > 0) nearest.add(other, target_body(app, other));
    }
    const int found = nearest.found;
    if (found < 0) return -1;
    const bool answers = is_flat_object(app.gchr_char_type[found])
                             ? ground_object_responds(app, num, found)
                             : character_responds(app, found, nearest.limit);
    return answers ? found : -1;
}

int rank_ahead(GameLib& app, int num, int x, int y, int facing) {
    const PixelRect own_body = body_at(app, num, x, y);
    // Use the highest of these bounds, because many tile sheets don't have all three kinds of land.
    const int last = std::max({rank_bound(app, kSea), rank_bound(app, kSlipperyGround),
                               rank_bound(app, kOrdinaryGround)});
    const PixelPosition feet = {own_body.x + own_body.w / 2,
                                own_body.y + own_body.h / 2 + own_body.h / 4};
    const int reach = kCellSize / 2;
    constexpr int kMarkReach = 16;
    NearestSearch nearest(body(app, num));
    int waters = 0, counters = 0;
    bool first = true;
    for (const int corner : GDAT::move_point_tbl2[app.gchr_muki[num] & 3]) {
        const PixelPosition at = own_body.corner(corner),
                            cell = {at.x / kCellSize, at.y / kCellSize};
        const bool leading = first;
        first = false;
        if (map_dat_height_get(app, cell.x, cell.y, -1) < 0) continue;
        const int rank = map_hit_get(app, num, cell.x, cell.y, false, -1);
        if (rank < 1 || rank < rank_bound(app, kWater) || rank > last) continue;
        const PixelRect cell_area = {cell.x * kCellSize, cell.y * kCellSize, kCellSize, kCellSize};
        const int dx = std::abs(centre_of(cell_area).x - feet.x),
                  dy = std::abs(centre_of(cell_area).y - feet.y);
        if (rank <= rank_bound(app, kSea)) {
            if (waters == 0 && (dx > reach || dy > reach)) continue;
            ++waters;
        } else if (rank <= rank_bound(app, kSlipperyGround)) {
            if (counters == 0 && !leading) continue;
            ++counters;
        } else if (dx > kMarkReach || dy > kMarkReach) {
            continue;
        }
        nearest.add(rank, cell_area);
        if (rank > rank_bound(app, kSlipperyGround)) break;
    }
    const int found = nearest.found;
    const bool counter = found > rank_bound(app, kSea) && found <= rank_bound(app, kSlipperyGround);
    const bool sideways = facing == 0 || facing == 2;
    return counter && counters < (sideways ? 4 : 2) ? -1 : found;
}

void switch_on_chr_chk(GameLib& app, int num) {
    constexpr int kInitialised = 1, kPartyOnPlate = 2, kObjectOnPlate = 4;
    const int before = app.plate_flags[num];
    const PixelRect plate = body(app, num);
    // A character on the plate may move a little before it counts as having left.
    const int edge = before > kInitialised ? -8 : 8;
    const PixelRect ground = {plate.x + edge, plate.y + edge, plate.w - 2 * edge,
                              plate.h - 2 * edge};
    int now = kInitialised;
    for (int other = 0; other < app.eveChrCnt; ++other) {
        const int type = app.gchr_char_type[other];
        const bool weighs = other != num && other != app.worp_chr_idx && other != app.ply_act_num &&
                            gchr_chk_life(app, other) &&
                            !has_flags(app, other, character_flag::hidden) &&
                            !is_flat_object(type) && type != character_type::intangible;
        if (!weighs) continue;
        if (ground.contains(centre_of(body(app, other))))
            now |= other == app.plyIdx ? kPartyOnPlate : kObjectOnPlate;
    }
    const bool changed = (now > kInitialised) != (before > kInitialised);
    if (now == before || (changed && !has_arrived(app, app.plyIdx))) return;
    const bool arriving = before == 0;
    // Another plate may have started its event in the same frame. In that case, this plate's change
    // is handled after that event.
    if (changed && !arriving && (is_event_running(app) || is_off_ground(app))) return;
    app.plate_flags[num] = static_cast<std::int8_t>(now);
    if (!arriving ? changed : (now & kPartyOnPlate) != 0)
        set(app, saved::switch_pressed[app.plyIdx + 1], (now & kPartyOnPlate) != 0);
    // If something is already on the plate when the party enters the map, no event starts.
    if (!changed || arriving) return;
    constexpr int kSwitchChanged = 1, kPushedHome = 3;
    set(app, saved::event_reason, now & kObjectOnPlate ? kPushedHome : kSwitchChanged);
    Scr_event_go_chk_sub(app, num, EventMode::start);
}

}  // namespace seirinki
