#include "field/actors/talk.h"

#include <algorithm>
#include <array>
#include <cstdlib>
#include <limits>

#include "data/tables/movement.h"
#include "field/actors/events.h"
#include "field/actors/hits.h"
#include "field/actors/land.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kFloorObject = 5;

Dot middle(const Body& b) { return {b.x + b.w / 2, b.y + b.h / 2}; }

/// Half of the way along both axes.
int distance(const Body& a, const Body& b) {
    const Dot from = middle(a), to = middle(b);
    return (std::abs(from.x - to.x) + std::abs(from.y - to.y)) / 2;
}

/// Two whose bodies touch only at a corner are this far apart: too far to talk.
int talking_limit(const Body& a, const Body& b) {
    return (a.w / 2 + b.w / 2 + a.h / 2 + b.h / 2) / 2;
}

/// The nearest of what was found ahead, within the limit that the first one sets.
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

int thing_at(GameLib& app, int num, Dot at, bool vehicles) {
    const int other =
        gctrl_chr_idx_search_sub(app, num, at.x, at.y, {.point_only = true, .no_warps = vehicles});
    if (other < 0 || other >= kFieldCharacters) return -1;
    const int type = app.gchr_char_type[other];
    const bool wanted = lies_flat(type) || (vehicles && type == kind::box);
    return wanted && in_view(app, other, app.gchr_x[other], app.gchr_y[other]) ? other : -1;
}

/// Events on the ground begin when one stands on them, not at their edge.
bool thing_answers(const GameLib& app, int num, int other) {
    if (app.gchr_move_type[other] == kFloorObject && num == app.plyIdx) {
        return has(app, num, flag::at_floor_object);
    }
    if (other != app.worp_chr_idx || !app.worp_ret) return true;
    const Body warp = goal_body(app, other);
    const Dot from = middle(body(app, num)), to = middle(warp);
    return std::abs(from.x - to.x) <= warp.w / 2 && std::abs(from.y - to.y) <= warp.h / 2;
}

bool somebody_answers(const GameLib& app, int other, int way) {
    if (app.gchr_char_type[other] == kind::townsperson) return true;
    const int slack = step_length(app) / 2;
    const bool far =
        way > app.gchr_atr_size_x[other] + slack && way > app.gchr_atr_size_y[other] + slack;
    return !far || app.gchr_weight[other] % 10 != 0;
}

}  // namespace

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
                               : thing_at(app, num, at, whom == TalkTo::vehicles);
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
    const int last_kind = bound(app, kMark) > 0 ? kMark : kCounter;
    const Dot feet = {mine.x + mine.w / 2, mine.y + mine.h / 2 + mine.h / 4};
    const int reach = kCell / 2 - (num < 2 && app.now_mov_flg > 0 ? step_length(app) : 0);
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
        if (rank < 1 || rank < bound(app, kWater) || rank > bound(app, last_kind)) continue;
        const Body there = {cell.x * kCell, cell.y * kCell, kCell, kCell};
        const int dx = std::abs(middle(there).x - feet.x), dy = std::abs(middle(there).y - feet.y);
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
    const int player = app.plyIdx;
    const bool rests = player < 2 && app.ply_fmov_x[player] == app.gchr_x[player] * 65536 &&
                       app.ply_fmov_y[player] == app.gchr_y[player] * 65536;
    if (!rests) return;
    // Who stands on it may move a little before it counts as left.
    const Place pressed = place::switch_pressed[player + 1];
    const bool before = get(app, pressed);
    const Body plate = body(app, num), feet = body(app, player);
    const int reach = (before ? 80 : 50) * ((plate.w + feet.w) / 2) / 100;
    const bool now = gchr_chk_life(app, player) && !has(app, player, flag::hidden) &&
                     distance(plate, feet) <= reach;
    if (now == before) return;
    set(app, pressed, now);
    constexpr int kSwitchChanged = 1;
    set(app, place::event_reason, kSwitchChanged);
    Scr_event_go_chk_sub(app, num, EventStart::go);
}

}  // namespace seirinki
