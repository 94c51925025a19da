#include "field/actors/floors.h"

#include <algorithm>
#include <cstdlib>

#include "field/actors/behaviour.h"
#include "field/actors/character_table.h"
#include "field/actors/crossings.h"
#include "field/actors/events.h"
#include "field/actors/hits.h"
#include "field/actors/kept_objects.h"
#include "field/actors/land.h"
#include "field/actors/tap_walk.h"
#include "platform/sound.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

/// Returns the route of a travelling floor, or null for a floor that always stays in place.
const MapFloor* way_of(const GameLib& app, int num) {
    const int row = app.gchr_think_val[num] - 1;
    return row >= 0 && row < std::ssize(app.flo_thk_tbl) ? &app.flo_thk_tbl[row] : nullptr;
}

bool on_cells(const GameLib& app, int num) {
    return app.gchr_x[num] % kCell == 0 && app.gchr_y[num] % kCell == 0 && arrived(app, num);
}

Dot feet_of(const GameLib& app, int num) {
    const Body feet = body(app, num);
    return {feet.x + feet.w / 2, feet.y + feet.h / 2};
}

/// Whether a floor can carry a character. It doesn't carry characters that belong to the ground,
/// such as a spot that triggers an event.
bool can_ride(const GameLib& app, int num) {
    return gchr_chk_life(app, num) && !lies_flat(app.gchr_char_type[num]) &&
           app.gchr_move_type[num] != movement::travels && num != app.worp_chr_idx &&
           num != app.ply_act_num;
}

/// Whether a character is just stepping onto a floor or off it. The floor waits until the step is
/// over, but it doesn't wait for companions that follow the party.
bool being_boarded(const GameLib& app, int floor) {
    const Body ground = body(app, floor);
    for (int num = 0; num < app.eveChrCnt; ++num) {
        if (!can_ride(app, num) || !body(app, num).overlaps(ground)) continue;
        if (app.gchr_move_type[num] == movement::follows) continue;
        if (!ground.holds(feet_of(app, num)) || !arrived(app, num)) return true;
    }
    return false;
}

void carry(GameLib& app, int num, int dx, int dy) {
    const auto shift = [](std::int16_t& at, int by) { at = static_cast<std::int16_t>(at + by); };
    shift(app.gchr_x[num], dx);
    shift(app.gchr_object_x[num], dx);
    shift(app.gchr_y[num], dy);
    shift(app.gchr_object_y[num], dy);
    if (num < 2) gctrl_play_pos_set(app, num);
}

/// Returns the end of the route to which a floor is travelling now. The floor's facing stores the
/// direction: down = to the far end, up = back to the start.
Dot goal_of(const GameLib& app, int num, const MapFloor& way) {
    return app.gchr_muki[num] == 3 ? Dot{way.to_x * kCell, way.to_y * kCell}
                                   : Dot{way.x * kCell, way.y * kCell};
}

void travel(GameLib& app, int num, const MapFloor& way) {
    if (way.flag && !get(app, place::save_byte(way.flag))) return;
    const Dot at = {app.gchr_x[num], app.gchr_y[num]}, goal = goal_of(app, num, way);
    if (at == goal) {
        app.sys->route_map_num = -1;  // routes can lead across the floor now
        app.gchr_muki[num] = app.gchr_muki[num] == 3 ? 1 : 3;
        app.gchr_wait_cnt[num] = static_cast<std::int16_t>(way.pause);
        return;
    }
    if (app.gchr_wait_cnt[num] > 0) {
        --app.gchr_wait_cnt[num];
        return;
    }
    const bool leaves = on_cells(app, num);
    if (leaves && being_boarded(app, num)) return;
    if (leaves) app.sys->route_map_num = -1;
    const int dx = std::clamp(goal.x - at.x, -way.speed, way.speed);
    const int dy = std::clamp(goal.y - at.y, -way.speed, way.speed);
    const Body ground = body(app, num);
    // Don't push a character that waits at the end of the floor's route.
    const auto ahead = [](int step, int left) { return step == 0 || step * left > 0; };
    for (int rider = 0; rider < app.eveChrCnt; ++rider) {
        const Dot stands = {app.gchr_x[rider], app.gchr_y[rider]};
        if (!can_ride(app, rider) || !ground.holds(feet_of(app, rider)) ||
            !ahead(dx, goal.x - stands.x) || !ahead(dy, goal.y - stands.y))
            continue;
        // If the player is walking to a tapped place, end the walk: its route would lead back to
        // the floor's old position, into the hole.
        if (leaves && rider == app.plyIdx) ply_next_pos_init(app);
        carry(app, rider, dx, dy);
    }
    carry(app, num, dx, dy);
}

/// Turns a block in a hole into a floor, on which characters can walk.
void fill_hole(GameLib& app, int num) {
    constexpr float kBelow = 0.72F;
    constexpr int kSinks = 8;
    app.gchr_char_type[num] = kind::ghost;
    app.gchr_move_type[num] = movement::travels;
    app.gchr_color[num] = {kBelow, kBelow, kBelow, 1};
    app.gchr_ofs_y[num] = kSinks;
    raise(app, num, flag::no_shadow | flag::frozen);
    kotei_flo_req(app, num);
}

bool over_hole(GameLib& app, int num) {
    const Dot at = feet_of(app, num);
    return is_hole(app, map_hit_get(app, num, at.x / kCell, at.y / kCell, false, -1));
}

}  // namespace

void kotei_flo_req(GameLib& app, int num) {
    if (std::ranges::find(app.kotei_flo_num, num) != app.kotei_flo_num.end()) return;
    app.kotei_flo_num.push_back(static_cast<std::int16_t>(num));
    app.sys->route_map_num = -1;
    const auto begins_here = [&](const MapFloor& way) {
        return way.x * kCell == app.gchr_make_x[num] && way.y * kCell == app.gchr_make_y[num];
    };
    const auto way = std::ranges::find_if(app.flo_thk_tbl, begins_here);
    app.gchr_think_val[num] = 0;
    if (way == app.flo_thk_tbl.end()) return;
    app.gchr_think_val[num] = static_cast<std::int16_t>(way - app.flo_thk_tbl.begin() + 1);
    app.gchr_wait_cnt[num] = static_cast<std::int16_t>(way->pause);
    app.gchr_muki[num] = 3;
    sp_chr_req(app, num);
}

void kotei_flo_free(GameLib& app, int num) {
    if (std::erase(app.kotei_flo_num, num)) app.sys->route_map_num = -1;
}

bool kotei_flo_chk(const GameLib& app, int mx, int my) {
    return std::ranges::any_of(app.kotei_flo_num, [&](int num) {
        return on_cells(app, num) && body(app, num).holds({mx * kCell, my * kCell});
    });
}

int mov_flo_dis_chk(const GameLib& app, int num) {
    const Dot at = feet_of(app, num);
    const auto under = std::ranges::find_if(
        app.kotei_flo_num, [&](int floor) { return floor != num && body(app, floor).holds(at); });
    return under == app.kotei_flo_num.end() ? -1 : *under;
}

void block_comes(GameLib& app, int num) {
    sp_chr_req(app, num);
    if (over_hole(app, num)) fill_hole(app, num);
}

bool block_rests(GameLib& app, int num) {
    constexpr int kBlock = 2, kPushedHome = 3;
    const bool falls = over_hole(app, num);
    if (falls) {
        fill_hole(app, num);
        snd_req_sub(app, sound::landing, kChannelEffect);
    }
    sp_chr_hensu_set(app, num);
    if (falls) return false;
    const int goal = squ_hit_chk(app, num, app.gchr_object_x[num], app.gchr_object_y[num], true);
    // A floor plate detects by itself what is on it.
    if (goal < 0 || app.gchr_move_type[goal] == movement::plate) return false;
    set(app, place::acting_character, kBlock);
    set(app, place::event_reason, kPushedHome);
    set(app, place::event_causer, num);
    return Scr_event_go_chk_sub(app, goal, EventStart::go);
}

void run_floors(GameLib& app) {
    for (const int num : app.kotei_flo_num) {
        if (const MapFloor* way = way_of(app, num)) travel(app, num, *way);
    }
}

int ferry_under(GameLib& app, int num) {
    const int floor = mov_flo_dis_chk(app, num);
    return floor >= 0 && way_of(app, floor) && over_hole(app, floor) ? floor : -1;
}

bool travels_on_floor(const GameLib& app, int num) {
    const int floor = mov_flo_dis_chk(app, num);
    return floor >= 0 && way_of(app, floor) && !on_cells(app, floor);
}

}  // namespace seirinki
