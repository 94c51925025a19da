#include "field/map/ground.h"

#include <algorithm>

#include "data/engine/tiles.h"
#include "field/actors/bodies.h"
#include "field/actors/character_table.h"
#include "field/actors/followers.h"
#include "field/actors/frame.h"
#include "field/actors/hits.h"
#include "party/roster.h"
#include "party/stats.h"
#include "platform/sound.h"
#include "script/transitions.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kNobody = 230, kNone = -1;

// Hurting floors.

bool hurts(const GameLib& app, Dot at) {
    const PatternRange harm = SYSDAT::map_dmg_ptn_tbl[app.map_png_idx];
    if (harm.first < 0) return false;
    return std::ranges::any_of(ground_patterns(app, at.x, at.y), [&](int pattern) {
        return pattern >= harm.first && pattern <= harm.last;
    });
}

void forget_harm(GameLib& app) { app.yuka_dam_ptn = app.yuka_dam_posx = app.yuka_dam_posy = -1; }

void hurt(GameLib& app, Dot at) {
    constexpr int kShare = 20, kSound = 19;
    if (party_dmg(app, -1, kShare) == 0) return;
    snd_req_sub(app, kSound, kChannelEffect);
    efe_set(app, kFlash, 1, 1, 2);
    app.yuka_dam_ptn = 1;
    app.yuka_dam_posx = static_cast<std::int16_t>(at.x / kCell);
    app.yuka_dam_posy = static_cast<std::int16_t>(at.y / kCell);
}

// Belts.

int slot_of(const GameLib& app, int num) {
    const auto found = std::ranges::find(app.mov_yuka_chk_chr, num);
    return found == app.mov_yuka_chk_chr.end()
               ? kNone
               : static_cast<int>(found - app.mov_yuka_chk_chr.begin());
}

/// The way of the belt under somebody, or -1.
int belt_under(const GameLib& app, int num) {
    constexpr int kMiddle = kCell / 2;
    for (const PatternRange& belt : SYSDAT::MyukaTbl[app.map_png_idx]) {
        for (const int pattern :
             ground_patterns(app, app.gchr_x[num] + kMiddle, app.gchr_y[num] + kMiddle)) {
            if (pattern >= belt.first && pattern <= belt.last) return (pattern - belt.first) & 3;
        }
    }
    return kNone;
}

std::int16_t nearest_cell(int at) {
    return static_cast<std::int16_t>((at + kCell / 2) / kCell * kCell);
}

void step_off(GameLib& app, int slot, int num) {
    app.mov_yuka_x[slot] = app.mov_yuka_y[slot] = 0;
    lower(app, num, flag::knocked_back | flag::frozen);
    if (app.fairy_narabi[0] != -1 && get(app, place::ride_state) == 0) fairy_init(app);
}

/// Goes on by a cell. Who comes from the side is first put on the belt's line.
void carry(GameLib& app, int slot, int num, int way) {
    const bool across = way % 2 == 0;
    std::int16_t& beside = across ? app.gchr_object_y[num] : app.gchr_object_x[num];
    if (!has(app, num, flag::knocked_back)) {
        beside = nearest_cell(beside);
        if ((across ? app.gchr_y[num] : app.gchr_x[num]) % kCell != 0) return;
    }
    const Step ahead = step_towards(way);
    app.mov_yuka_x[slot] = static_cast<std::int16_t>(ahead.x * kCell);
    app.mov_yuka_y[slot] = static_cast<std::int16_t>(ahead.y * kCell);
    app.gchr_move_muki[num] = static_cast<std::int8_t>(way);
    app.gchr_object_x[num] = nearest_cell(app.gchr_object_x[num] + app.mov_yuka_x[slot]);
    app.gchr_object_y[num] = nearest_cell(app.gchr_object_y[num] + app.mov_yuka_y[slot]);
    app.gchr_spd[num] = static_cast<std::int16_t>(2 * step_length(app));
    raise(app, num, flag::knocked_back | flag::frozen);
    if (num != app.plyIdx) return;
    app.sftKeyChg = app.sftKeyChg2 = 0;
    app.jidou_muki = -1;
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
        std::ranges::copy(app.map_dat_put_parts[static_cast<std::size_t>(pattern)], found.begin());
    }
    return found;
}

void DamageYukaCtrl(GameLib& app) {
    if (!app.dmg_yuka_chk || app.mnuFlg) return;
    app.dmg_yuka_chk = 0;
    if (app.map_png_idx < 0) return forget_harm(app);
    const int x = app.gchr_x[app.plyIdx], y = app.gchr_y[app.plyIdx];
    const std::array<Dot, 4> feet{
        {{x + 18, y + 20}, {x + 41, y + 20}, {x + 18, y + 40}, {x + 41, y + 40}}};
    const auto* harm = std::ranges::find_if(feet, [&](Dot at) { return hurts(app, at); });
    if (harm == feet.end()) return forget_harm(app);
    if (app.yuka_dam_ptn == -1) return hurt(app, *harm);
    const bool same_cell = std::ranges::any_of(feet, [&](Dot at) {
        return at.x / kCell == app.yuka_dam_posx && at.y / kCell == app.yuka_dam_posy;
    });
    if (!same_cell) forget_harm(app);
}

int party_dmg(GameLib& app, int character, int percent) {
    int hurt = 0;
    for (int i = 0; i < place::line_up.count; ++i) {
        const int member = GetCharaID(app, i);
        if (member < 0 || (character != -1 && member != character)) continue;
        const int loss = std::max(1, chr_para_get(app, member, StatValue::max_hp) * percent / 100);
        set(app, place::hp[member], std::max(1, get(app, place::hp[member]) - loss));
        ++hurt;
    }
    return hurt;
}

void mov_yuka_chk_init(GameLib& app) {
    app.mov_yuka_chk_chr = {static_cast<std::int16_t>(app.plyIdx), kNobody};
    app.mov_yuka_x.fill(0);
    app.mov_yuka_y.fill(0);
}

bool mov_yuka_ctrl_chr_set(GameLib& app, int num) {
    if (slot_of(app, num) != kNone) return true;
    const int free = slot_of(app, kNobody);
    if (free == kNone) return false;
    app.mov_yuka_chk_chr[free] = static_cast<std::int16_t>(num);
    return true;
}

void mov_yuka_ctrl_chr_clr(GameLib& app, int num) {
    const int slot = slot_of(app, num);
    if (slot == kNone) return;
    app.mov_yuka_chk_chr[slot] = kNobody;
    app.mov_yuka_x[slot] = app.mov_yuka_y[slot] = 0;
}

bool mov_yuka_chk(const GameLib& app, int num) {
    const int slot = slot_of(app, num);
    if (slot == kNone || get(app, place::map) < 1) return false;
    return app.mov_yuka_x[slot] || app.mov_yuka_y[slot];
}

void jidou_yuka_mov_chk(GameLib& app) {
    if (get(app, place::map) < 1 || app.map_png_idx < 0) return;
    for (int slot = 0; slot < std::ssize(app.mov_yuka_chk_chr); ++slot) {
        const int num = app.mov_yuka_chk_chr[slot];
        if (num >= kFieldCharacters || !arrived(app, num) || has(app, num, flag::scripted))
            continue;
        const int way = belt_under(app, num);
        const bool carried = has(app, num, flag::knocked_back) && mov_yuka_chk(app, num);
        if (way == kNone && !carried) continue;
        if (num == app.plyIdx) forget_tap(app);
        if (way == kNone)
            step_off(app, slot, num);
        else
            carry(app, slot, num, way);
    }
}

}  // namespace seirinki
