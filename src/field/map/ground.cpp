#include "field/map/ground.h"

#include <algorithm>

#include "data/engine/tiles.h"
#include "field/actors/behaviour.h"
#include "field/actors/bodies.h"
#include "field/actors/character_table.h"
#include "field/actors/floors.h"
#include "field/actors/followers.h"
#include "field/actors/frame.h"
#include "field/actors/health.h"
#include "field/actors/hits.h"
#include "field/actors/land.h"
#include "field/actors/move_slots.h"
#include "field/actors/rides.h"
#include "field/actors/steps.h"
#include "field/actors/talk.h"
#include "field/actors/tap_walk.h"
#include "party/roster.h"
#include "party/stats.h"
#include "party/worn.h"
#include "platform/sound.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kNone = -1;

// Damaging floors.

bool any_in(const PatternRange& range, const Array<int, 4>& patterns) {
    return range.first >= 0 && std::ranges::any_of(patterns, [&](int pattern) {
               return pattern >= range.first && pattern <= range.last;
           });
}

/// Whether an object covers the ground at this position and so protects from a damaging floor.
bool covered(const GameLib& app, Dot at) {
    for (int num = 0; num < app.eveChrCnt; ++num) {
        if (num == app.plyIdx || num == app.worp_chr_idx || !gchr_chk_life(app, num)) continue;
        if (!has(app, num, flag::hidden) && body(app, num).holds(at)) return true;
    }
    return false;
}

/// Returns the four points under a character that are checked for a damaging floor.
std::array<Dot, 4> feet_at(Dot at) {
    const auto [x, y] = at;
    return {{{x + 18, y + 20}, {x + 41, y + 20}, {x + 18, y + 40}, {x + 41, y + 40}}};
}

void forget_harm(GameLib& app) { app.yuka_dam_ptn = app.yuka_dam_posx = app.yuka_dam_posy = -1; }

void hurt(GameLib& app, Dot at) {
    constexpr int kShare = 20, kSound = 19;
    if (party_dmg(app, -1, kShare) == 0) return;
    snd_req_sub(app, kSound, kChannelEffect);
    app.yuka_dam_ptn = 1;
    app.yuka_dam_posx = static_cast<std::int16_t>(at.x / kCell);
    app.yuka_dam_posy = static_cast<std::int16_t>(at.y / kCell);
}

// Belts and ice. While the ground moves a character, `ground_way` is the direction plus 1, and
// these flags stop the character's other actions.
constexpr std::uint32_t kOnBelt = flag::knocked_back | flag::frozen;
constexpr std::uint32_t kOnIce = flag::scripted | flag::frozen;
constexpr std::int8_t kStandsFirm = -1;

Dot middle_of(const GameLib& app, int num) {
    return {app.gchr_x[num] + kCell / 2, app.gchr_y[num] + kCell / 2};
}

int belt_under(const GameLib& app, int num) { return belt_at(app, middle_of(app, num)); }
bool on_ice(const GameLib& app, int num) { return ice_at(app, middle_of(app, num)); }

/// Whether the ground can move a character or object. False while something else is moving it.
bool can_be_carried(GameLib& app, int num) {
    const int type = app.gchr_char_type[num];
    return gchr_chk_life(app, num) && arrived(app, num) && !lies_flat(type) &&
           app.ground_way[num] != kStandsFirm && type != kind::ghost && num != app.worp_chr_idx &&
           num != app.ply_act_num && num != app.pshChr && !move_play_chk(app, num);
}

int nearest_cell(int at) { return (at + kCell / 2) / kCell * kCell; }
/// Returns the next cell boundary in the direction `way`, or the nearest one if `way` is 0.
int next_cell(int at, int way) {
    if (way > 0) return (at / kCell + 1) * kCell;
    return way < 0 ? (at + kCell - 1) / kCell * kCell - kCell : nearest_cell(at);
}

void let_go(GameLib& app, int num, std::uint32_t flags) {
    app.ground_way[num] = 0;
    lower(app, num, flags);
    if (app.gchr_char_type[num] == kind::push_block) block_rests(app, num);
    if (num != app.plyIdx) return;
    if (app.fairy_narabi[0] != -1 && on_foot(app)) fairy_init(app);
    resume_way(app);
}

void send(GameLib& app, int num, Dot to, int way, std::uint32_t flags) {
    app.gchr_move_muki[num] = static_cast<std::int8_t>(way);
    app.gchr_object_x[num] = static_cast<std::int16_t>(to.x);
    app.gchr_object_y[num] = static_cast<std::int16_t>(to.y);
    app.gchr_spd[num] = static_cast<std::int16_t>(2 * step_length(app));
    app.ground_way[num] = static_cast<std::int8_t>(way + 1);
    raise(app, num, flags);
    if (num != app.plyIdx) return;
    app.sftKeyChg = app.sftKeyChg2 = 0;
    app.jidou_muki = -1;
}

/// Moves a character one cell along its belt. A character who enters from the side is first aligned
/// with the belt. A character whose path is blocked can walk off the belt.
void ride_belt(GameLib& app, int num) {
    const bool carried = has(app, num, kOnBelt) && app.ground_way[num];
    const int way = belt_under(app, num);
    if (way == kNone) {
        if (carried) let_go(app, num, kOnBelt);
        return;
    }
    const Step ahead = step_towards(way);
    const Dot line = {ahead.x ? app.gchr_x[num] : nearest_cell(app.gchr_x[num]),
                      ahead.y ? app.gchr_y[num] : nearest_cell(app.gchr_y[num])};
    const Dot to = {next_cell(line.x, ahead.x), next_cell(line.y, ahead.y)};
    if (blocked(app, mov_hit_chk(app, num, to.x, to.y, way, Test::question))) {
        if (carried) let_go(app, num, kOnBelt);
        return;
    }
    if (line != Dot{app.gchr_x[num], app.gchr_y[num]}) {
        app.gchr_object_x[num] = static_cast<std::int16_t>(line.x);
        app.gchr_object_y[num] = static_cast<std::int16_t>(line.y);
        return;
    }
    send(app, num, to, way, kOnBelt);
}

/// Whether the player has reached an object with an event. This stops the slide.
bool event_here(GameLib& app, int num) {
    if (num != app.plyIdx) return false;
    const int thing = talk_chk(app, num, app.gchr_x[num], app.gchr_y[num], app.gchr_move_muki[num],
                               TalkTo::things);
    return thing > 0 && app.gchr_move_type[thing] != movement::plate;
}

/// Makes a character slide from cell to cell until the ice ends or an obstacle is in the way.
void slide(GameLib& app, int num) {
    const bool slides = has(app, num, flag::scripted) && app.ground_way[num];
    const bool pushed_off = num == app.plyIdx && app.IsGchrPlyMove && on_foot(app);
    if (!slides && !pushed_off) return;
    if (!on_ice(app, num) || event_here(app, num)) {
        if (slides) let_go(app, num, kOnIce);
        return;
    }
    const int wanted = slides ? app.ground_way[num] - 1 : app.gchr_move_muki[num];
    const Step both = step_towards(wanted);
    // Nobody slides diagonally. A character who comes onto the ice diagonally slides to the left or
    // right or, if the way there is blocked, up or down.
    for (const Step ahead : {Step{both.x, 0}, Step{0, both.y}}) {
        if (!ahead.x && !ahead.y) continue;
        const int way = ahead.x ? 1 - ahead.x : 2 + ahead.y;
        const Dot to = {next_cell(app.gchr_x[num], ahead.x), next_cell(app.gchr_y[num], ahead.y)};
        if (blocked(app, mov_hit_chk(app, num, to.x, to.y, way, Test::question))) continue;
        return send(app, num, to, way, kOnIce);
    }
    if (slides) let_go(app, num, kOnIce);
}

}  // namespace

Array<int, 4> ground_patterns(const GameLib& app, int x, int y) {
    Array<int, 4> found{kNone, kNone, kNone, kNone};
    const int mx = x / kCell, my = y / kCell;
    if (x < 0 || y < 0 || mx >= app.map_size_x || my >= app.map_size_y) return found;
    const int pattern = app.map_data_put[mx][my] & 0xffff;
    if (!app.map_convert_flg) {
        found[0] = pattern;
    } else if (pattern < std::ssize(app.map_dat_put_parts)) {
        std::ranges::copy(app.map_dat_put_parts[pattern], found.begin());
    }
    return found;
}

int belt_at(const GameLib& app, Dot at) {
    if (app.map_png_idx < 0 || get(app, place::map) < 1) return kNone;
    for (const PatternRange& belt : SYSDAT::MyukaTbl[app.map_png_idx]) {
        for (const int pattern : ground_patterns(app, at.x, at.y)) {
            if (pattern >= belt.first && pattern <= belt.last) return (pattern - belt.first) & 3;
        }
    }
    return kNone;
}

bool ice_at(const GameLib& app, Dot at) {
    if (app.map_png_idx < 0 || get(app, place::map) < 1) return false;
    const auto ice = SYSDAT::KyukaTbl[app.map_png_idx];
    const Array<int, 4> here = ground_patterns(app, at.x, at.y);
    return std::ranges::any_of(ice, [&](const PatternRange& range) { return any_in(range, here); });
}

bool slips_on_ice(const GameLib& app) {
    return app.map_png_idx >= 0 && get(app, place::map) > 0 &&
           SYSDAT::KyukaTbl[app.map_png_idx].size() > 0 &&
           soubi_kouka_chk(app, -1, WornEffect::never_slips) == 0;
}

bool hurting_ground(const GameLib& app, Dot at) {
    return app.map_png_idx >= 0 &&
           any_in(SYSDAT::map_dmg_ptn_tbl[app.map_png_idx], ground_patterns(app, at.x, at.y));
}
bool harm_at(const GameLib& app, Dot at) { return hurting_ground(app, at) && !covered(app, at); }

bool shunned_at(const GameLib& app, Dot at) {
    for (int num = 1; num < app.eveChrCnt; ++num) {
        const bool shunned = static_cast<std::uint32_t>(app.gchr_flg2[num]) & flag2::shunned;
        if (shunned && gchr_chk_life(app, num) && body(app, num).holds(at)) return true;
    }
    return harm_at(app, at);
}

bool steps_into_harm(const GameLib& app, Dot from, Dot to) {
    const auto hurts = [&](Dot at) {
        return std::ranges::any_of(feet_at(at), [&](Dot foot) { return shunned_at(app, foot); });
    };
    return hurts(to) && !hurts(from);
}

void DamageYukaCtrl(GameLib& app) {
    if (!app.dmg_yuka_chk || app.mnuFlg) return;
    app.dmg_yuka_chk = 0;
    if (app.map_png_idx < 0) return forget_harm(app);
    const std::array<Dot, 4> feet = feet_at({app.gchr_x[app.plyIdx], app.gchr_y[app.plyIdx]});
    const auto* harm = std::ranges::find_if(feet, [&](Dot at) { return harm_at(app, at); });
    if (harm == feet.end()) return forget_harm(app);
    if (app.yuka_dam_ptn == -1) return hurt(app, *harm);
    const bool same_cell = std::ranges::any_of(feet, [&](Dot at) {
        return at.x / kCell == app.yuka_dam_posx && at.y / kCell == app.yuka_dam_posy;
    });
    if (!same_cell) forget_harm(app);
}

int party_dmg(GameLib& app, int character, int percent) {
    int hurt = 0, shown = 0;
    for (int i = 0; i < place::line_up.count; ++i) {
        const int member = GetCharaID(app, i);
        if (member < 0 || (character != -1 && member != character)) continue;
        const int loss = std::max(1, chr_para_get(app, member, StatValue::max_hp) * percent / 100);
        const int before = get(app, place::hp[member]);
        if (before <= 0) continue;  // otherwise the minimum of 1 HP would revive defeated members
        set(app, place::hp[member], std::max(1, before - loss));
        if (hurt++ == 0 || member == get(app, place::leader)) shown = loss;
    }
    if (hurt > 0) show_harm(app, shown);
    return hurt;
}

void set_carried_by_ground(GameLib& app, int num, bool carried) {
    if (carried == (app.ground_way[num] != kStandsFirm)) return;
    if (mov_yuka_chk(app, num)) let_go(app, num, kOnBelt | kOnIce);
    app.ground_way[num] = carried ? 0 : kStandsFirm;
}
bool mov_yuka_chk(const GameLib& app, int num) { return app.ground_way[num] > 0; }

void push_onto_ice(GameLib& app, int num, int way) {
    if (get(app, place::map) < 1 || app.map_png_idx < 0 || !on_ice(app, num)) return;
    app.ground_way[num] = static_cast<std::int8_t>(way + 1);
    raise(app, num, kOnIce);
}

void jidou_yuka_mov_chk(GameLib& app) {
    if (get(app, place::map) < 1 || app.map_png_idx < 0) return;
    const bool sure_footed = !slips_on_ice(app);
    for (int num = 0; num < app.eveChrCnt; ++num) {
        if (!can_be_carried(app, num)) continue;
        if (!has(app, num, flag::scripted)) ride_belt(app, num);
        if (arrived(app, num) && !(num == app.plyIdx && sure_footed)) slide(app, num);
    }
}

}  // namespace seirinki
