#include "field/actors/talk.h"

#include <algorithm>
#include <array>
#include <cstdlib>
#include <limits>

#include "data/tables/movement.h"
#include "field/actors/behaviour.h"
#include "field/actors/carrying.h"
#include "field/actors/events.h"
#include "field/actors/hits.h"
#include "field/actors/jumps.h"
#include "field/actors/land.h"
#include "field/actors/pair.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

Dot centre_of(const Body& b) { return {b.x + b.w / 2, b.y + b.h / 2}; }

/// Returns the distance between two bodies: half the sum of their distances along both axes.
int distance(const Body& a, const Body& b) {
    const Dot from = centre_of(a), to = centre_of(b);
    return (std::abs(from.x - to.x) + std::abs(from.y - to.y)) / 2;
}

/// Returns the distance between two bodies that touch only at a corner, which is too far for a
/// conversation.
int talking_limit(const Body& a, const Body& b) {
    return (a.w / 2 + b.w / 2 + a.h / 2 + b.h / 2) / 2;
}

/// Finds the nearest object ahead. An object is too far away if it touches the character only at a
/// corner. This limit is computed from the size of the first object that is added, and also applies
/// to the others.
class Nearest {
  public:
    explicit Nearest(const Body& talker) : mine(talker) {}

    void add(int what, const Body& where) {
        if (limit == kUnset) limit = talking_limit(mine, where);
        const int way = distance(mine, where);
        if (way >= limit) return;
        limit = way;
        found = what;
    }

    int found = -1;
    int limit = kUnset;

  private:
    static constexpr int kUnset = std::numeric_limits<int>::max();
    const Body mine;
};

Body goal_body(const GameLib& app, int num) {
    return body_at(app, num, app.gchr_object_x[num], app.gchr_object_y[num]);
}

int thing_to_use(GameLib& app, int num, Dot at, bool vehicles) {
    const int other =
        gctrl_chr_idx_search_sub(app, num, at.x, at.y, {.point_only = true, .no_warps = vehicles});
    if (other < 0 || other >= kFieldCharacters) return -1;
    const int type = app.gchr_char_type[other];
    const bool wanted = lies_flat(type) || (vehicles && type == kind::box);
    return wanted && in_view(app, other, app.gchr_x[other], app.gchr_y[other]) ? other : -1;
}

/// Whether an object on the ground starts its event. The player has to stand on it, not at its
/// edge.
bool thing_answers(const GameLib& app, int num, int other) {
    if (app.gchr_move_type[other] == movement::travels && num == app.plyIdx) {
        return has(app, num, flag::at_floor_object);
    }
    if (other != app.worp_chr_idx || !app.worp_ret) return true;
    const Body warp = goal_body(app, other);
    const Dot from = centre_of(body(app, num)), to = centre_of(warp);
    return std::abs(from.x - to.x) <= warp.w / 2 && std::abs(from.y - to.y) <= warp.h / 2;
}

bool somebody_answers(const GameLib& app, int other, int way) {
    if (app.gchr_char_type[other] == kind::townsperson) return true;
    const int slack = step_length(app) / 2;
    return way <= std::max(app.gchr_atr_size_x[other], app.gchr_atr_size_y[other]) + slack;
}

/// Whether there is an object at a position, such as a counter, a fence or a table. Objects are
/// drawn in the layers above the ground, while walls are part of the ground.
bool thing_stands_at(const GameLib& app, Dot at) {
    const int mx = at.x / kCell, my = at.y / kCell;
    return app.map_ex_data[mx][my] != -1 || app.map_ex_data2[mx][my] != -1;
}

bool can_listen(const GameLib& app, int other) {
    const int type = app.gchr_char_type[other];
    return other != app.plyIdx && other != app.worp_chr_idx && other != app.ply_act_num &&
           gchr_chk_life(app, other) && !has(app, other, flag::hidden) && !lies_flat(type) &&
           type != kind::ghost && type != kind::push_block;
}

/// Whether the player can use a character that is exactly beside the party. This is true for boxes
/// and for characters with a balloon. All others have to be a little further ahead.
bool beckons(const GameLib& app, int other) {
    const int event = app.gchr_eve[other];
    return app.gchr_char_type[other] == kind::box ||
           (event > 0 && get(app, place::event_balloons[event - 1]) != 0);
}

/// Returns the distance of a character that is beside the party and a little ahead of it, or -1. A
/// part of its side has to be next to the party, not just a corner, and there must be no hedge
/// between them. The player can also speak to a companion behind the party: companions don't block
/// the way, so trying to turn to a companion would make the party walk through it.
int distance_aside(GameLib& app, int other) {
    constexpr int kAhead = kCell / 4, kArmsLength = 20;
    const Step way = step_towards(app.gchr_muki[app.plyIdx]);
    const Dot at = {app.gchr_x[app.plyIdx], app.gchr_y[app.plyIdx]};
    const Dot there = nearest_part(app, other, {at.x + way.x * kAhead, at.y + way.y * kAhead});
    const int x = there.x - at.x, y = there.y - at.y;
    const auto [near, far] = std::minmax({std::abs(x), std::abs(y)});
    if (app.gchr_move_type[other] == movement::follows)
        return far > kCell + kArmsLength ? -1 : near + far;
    const int least = beckons(app, other) ? 0 : kAhead;
    if (x * way.x + y * way.y < least || near >= kCell || far > kCell + kArmsLength) return -1;
    const auto hedged = [&](Dot cell) {
        return isMapAtrHalf(
            app, map_data_get(app, (cell.x + kCell / 2) / kCell, (cell.y + kCell / 2) / kCell));
    };
    return hedged(at) || hedged(there) ? -1 : near + far;
}

/// Whether anything happens when the player speaks to a character.
bool has_an_answer(GameLib& app, int other) {
    const int special = app.gchr_spc_type[other];
    return special == kCanBeCarried || special == kPartner ||
           Scr_event_go_chk_sub(app, other, EventStart::ask);
}

}  // namespace

Dot nearest_part(const GameLib& app, int other, Dot from) {
    const Body them = body(app, other);
    return {std::clamp(from.x, them.x, std::max(them.x, them.x + them.w - kCell)),
            std::clamp(from.y, them.y, std::max(them.y, them.y + them.h - kCell))};
}

int hearing_distance(GameLib& app, Dot at, int facing, int other) {
    constexpr int kArmsLength = 40, kAcrossCounter = 100, kAside = 40, kCounterPrice = 20;
    const Body mine = body_at(app, app.plyIdx, at.x, at.y), theirs = body(app, other);
    const Step way = step_towards(facing);
    const Dot from = centre_of(mine), to = centre_of(theirs);
    const int half_across = (way.x ? mine.w + theirs.w : mine.h + theirs.h) / 2;
    const int half_aside = ((way.x ? theirs.h : theirs.w) - kCell) / 2;
    const int ahead = (to.x - from.x) * way.x + (to.y - from.y) * way.y;
    const int gap = ahead - half_across;
    const int aside =
        std::max(0, std::abs(way.x ? to.y - from.y : to.x - from.x) - std::max(0, half_aside));
    if (gap < -kArmsLength / 2 || gap > kAcrossCounter || aside > kAside) return -1;
    const int price = (std::max(0, gap) + aside) / 5;
    const int between = half_across + gap / 2 - (way.x ? theirs.w : theirs.h) / 2;
    const Dot middle_of_gap = {from.x + way.x * between, from.y + way.y * between};
    const bool open = gap <= 0 || passable(app, map_data_get(app, middle_of_gap.x / kCell,
                                                             middle_of_gap.y / kCell));
    if (gap <= kArmsLength && open) return price;
    return thing_stands_at(app, middle_of_gap) ? price + kCounterPrice : -1;
}

int listener(GameLib& app) {
    const int player = app.plyIdx, facing = app.gchr_muki[player];
    const Dot at = {app.gchr_x[player], app.gchr_y[player]};
    int found = -1, nearest = std::numeric_limits<int>::max();
    for (int num = 1; num < app.eveChrCnt; ++num) {
        if (!can_listen(app, num)) continue;
        const Step towards = step_towards(facing);
        for (int side = 0; side < 4; ++side) {
            const Step way = step_towards(side);
            // A player with a diagonal facing can speak to characters on both sides.
            if (way.x * towards.x + way.y * towards.y <= 0) continue;
            const int distance = hearing_distance(app, at, side, num);
            if (distance < 0 || distance >= nearest) continue;
            if (!has_an_answer(app, num)) continue;
            nearest = distance;
            found = num;
        }
    }
    return found;
}

int listener_aside(GameLib& app) {
    int found = -1, nearest = std::numeric_limits<int>::max();
    for (int num = 1; num < app.eveChrCnt; ++num) {
        if (!can_listen(app, num)) continue;
        const int distance = distance_aside(app, num);
        if (distance < 0 || distance >= nearest || !has_an_answer(app, num)) continue;
        nearest = distance;
        found = num;
    }
    return found;
}

int talk_chk(GameLib& app, int num, int x, int y, int facing, TalkTo whom) {
    if (facing < 0 || facing > 7) return -1;
    const bool next = whom == TalkTo::next;
    const Step way = step_towards(facing);
    const int step = next ? app.gchr_spd[num] : 0;
    const Body probe = body_at(app, num, x + way.x * step, y + way.y * step);
    app.worp_ret = 0;
    Nearest nearest(body(app, num));
    int corners = next && facing > 3 ? 3 : 2;
    for (const int corner : GDAT::move_point_tbl[facing]) {
        if (corners-- == 0) break;
        const Dot at = probe.corner(corner);
        if (at.x <= -kCell || at.y <= -kCell) continue;
        const int other = next ? chr_hit_chk_sub(app, num, at, {.own_level = true})
                               : thing_to_use(app, num, at, whom == TalkTo::vehicles);
        if (other > 0) nearest.add(other, goal_body(app, other));
    }
    const int found = nearest.found;
    if (found < 0) return -1;
    const bool answers = lies_flat(app.gchr_char_type[found])
                             ? thing_answers(app, num, found)
                             : somebody_answers(app, found, nearest.limit);
    return answers ? found : -1;
}

int land_ahead(GameLib& app, int num, int x, int y, int facing) {
    const Body mine = body_at(app, num, x, y);
    // Use the highest of these bounds, because many tile sheets don't have all three kinds of land.
    const int last = std::max({bound(app, kSea), bound(app, kCounter), bound(app, kMark)});
    const Dot feet = {mine.x + mine.w / 2, mine.y + mine.h / 2 + mine.h / 4};
    const int reach = kCell / 2;
    constexpr int kMarkReach = 16;
    Nearest nearest(body(app, num));
    int waters = 0, counters = 0;
    bool first = true;
    for (const int corner : GDAT::move_point_tbl2[app.gchr_muki[num] & 3]) {
        const Dot at = mine.corner(corner), cell = {at.x / kCell, at.y / kCell};
        const bool leading = first;
        first = false;
        if (map_dat_height_get(app, cell.x, cell.y, -1) < 0) continue;
        const int rank = map_hit_get(app, num, cell.x, cell.y, false, -1);
        if (rank < 1 || rank < bound(app, kWater) || rank > last) continue;
        const Body there = {cell.x * kCell, cell.y * kCell, kCell, kCell};
        const int dx = std::abs(centre_of(there).x - feet.x),
                  dy = std::abs(centre_of(there).y - feet.y);
        if (rank <= bound(app, kSea)) {
            if (waters == 0 && (dx > reach || dy > reach)) continue;
            ++waters;
        } else if (rank <= bound(app, kCounter)) {
            if (counters == 0 && !leading) continue;
            ++counters;
        } else if (dx > kMarkReach || dy > kMarkReach) {
            continue;
        }
        nearest.add(rank, there);
        if (rank > bound(app, kCounter)) break;
    }
    const int found = nearest.found;
    const bool counter = found > bound(app, kSea) && found <= bound(app, kCounter);
    const bool sideways = facing == 0 || facing == 2;
    return counter && counters < (sideways ? 4 : 2) ? -1 : found;
}

void switch_on_chr_chk(GameLib& app, int num) {
    constexpr int kKnown = 1, kParty = 2, kThing = 4;
    const int before = app.pressed[num];
    const Body plate = body(app, num);
    // A character on the plate may move a little before it counts as having left.
    const int edge = before > kKnown ? -8 : 8;
    const Body ground = {plate.x + edge, plate.y + edge, plate.w - 2 * edge, plate.h - 2 * edge};
    int now = kKnown;
    for (int other = 0; other < app.eveChrCnt; ++other) {
        const int type = app.gchr_char_type[other];
        const bool weighs = other != num && other != app.worp_chr_idx && other != app.ply_act_num &&
                            gchr_chk_life(app, other) && !has(app, other, flag::hidden) &&
                            !lies_flat(type) && type != kind::ghost;
        if (!weighs) continue;
        if (ground.holds(centre_of(body(app, other)))) now |= other == app.plyIdx ? kParty : kThing;
    }
    const bool changed = (now > kKnown) != (before > kKnown);
    if (now == before || (changed && !arrived(app, app.plyIdx))) return;
    const bool arriving = before == 0;
    // Another plate may have started its event in the same frame. In that case, this plate's change
    // is handled after that event.
    if (changed && !arriving && (event_runs(app) || off_the_ground(app))) return;
    app.pressed[num] = static_cast<std::int8_t>(now);
    if (!arriving ? changed : (now & kParty) != 0)
        set(app, place::switch_pressed[app.plyIdx + 1], (now & kParty) != 0);
    // If something is already on the plate when the party enters the map, no event starts.
    if (!changed || arriving) return;
    constexpr int kSwitchChanged = 1, kPushedHome = 3;
    set(app, place::event_reason, now & kThing ? kPushedHome : kSwitchChanged);
    Scr_event_go_chk_sub(app, num, EventStart::go);
}

}  // namespace seirinki
