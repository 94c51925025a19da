#include "field/actors/pair.h"

#include <utility>

#include "common/travel.h"
#include "data/engine/world.h"
#include "field/actors/carrying.h"
#include "field/actors/character_table.h"
#include "field/actors/crossings.h"
#include "field/actors/followers.h"
#include "field/actors/hits.h"
#include "field/actors/kept_objects.h"
#include "field/actors/rides.h"
#include "field/actors/tap_walk.h"
#include "field/map/ground.h"
#include "field/map/views.h"
#include "party/roster.h"
#include "platform/sound.h"
#include "render/sprite_tables.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kNobody = -1;

Place apart() { return place::player_action_status[1]; }

int partner(const GameLib& app) {
    for (int num = 1; num < app.eveChrCnt; ++num) {
        if (gchr_chk_life(app, num) && app.gchr_spc_type[num] == kPartner) return num;
    }
    return kNobody;
}

void look_like(GameLib& app, int num, int member) {
    app.gchr_image_num[num] = static_cast<std::int16_t>(image::first_hero + member);
}

/// Changes the appearance of the waiting character if it looks like the leader, who can't be in two
/// places.
void look_like_another(GameLib& app, int num) {
    const int leader = get(app, place::leader);
    if (app.gchr_image_num[num] != image::first_hero + leader) return;
    for (int i = 0; i < place::line_up.count; ++i) {
        const int member = GetCharaID(app, i);
        if (member >= 0 && member != leader) return look_like(app, num, member);
    }
}

/// The index of the waiting member in the saved lists of the pair, such as `pair_map`. The member
/// that the player controls has the index 0.
constexpr int kWaits = 1;

/// Returns the map on which a party member waits, or -1 if none does.
int map_of_other(const GameLib& app) {
    const bool waits = get(app, apart()) && get(app, place::pair_map[kWaits]) != 0;
    const bool along = hen_narabi_idx_get(app, get(app, place::pair_waiting_member), -1) >= 0;
    return waits && along ? get(app, place::pair_map[kWaits]) : -1;
}

bool waits_elsewhere(const GameLib& app) {
    const int map = map_of_other(app);
    return map != -1 && map != app.mapNum;
}

void note_who_waits(GameLib& app, int member, Dot at) {
    set(app, apart(), 1);
    set(app, place::pair_waiting_member, member);
    set(app, place::pair_map[kWaits], app.mapNum);
    set(app, place::pair_x[kWaits], at.x);
    set(app, place::pair_y[kWaits], at.y);
}

void wait_here(GameLib& app, int num) {
    lower(app, num, flag::hidden);
    sp_chr_keep(app, num);
    note_who_waits(app, app.gchr_image_num[num] - image::first_hero,
                   {app.gchr_x[num], app.gchr_y[num]});
}

/// If a scene has split the view, makes each half follow one of the two members.
void watch(GameLib& app, int first, int second = -1) {
    if (get(app, place::split_view)) show_views(app, first, second);
}

void stay_here(GameLib& app, int num) {
    const int leader = app.plyIdx;
    move_character(app, num, app.gchr_x[leader], app.gchr_y[leader]);
    app.gchr_height[num] = app.gchr_height[leader];
    face(app, num, 3);
    look_like_another(app, num);
    wait_here(app, num);
    watch(app, leader, num);
}

/// Continues with the other member, on the map where that member has waited. The current member now
/// waits here.
void go_to_other_map(GameLib& app) {
    constexpr int kDown = 3;
    const int leader = app.plyIdx, member = get(app, place::pair_waiting_member);
    travel_to_code(app, get(app, place::pair_map[kWaits]),
                   {get(app, place::pair_x[kWaits]), get(app, place::pair_y[kWaits])}, kDown,
                   Entry::standing);
    for (int i = 0; i < SYSDAT::map_escape_tbl.size(); ++i) {
        if (SYSDAT::map_escape_tbl[i].map == app.worpMap >> 2)
            app.worp_name_bk = static_cast<std::int8_t>(i + 1);
    }
    note_who_waits(app, get(app, place::leader), {app.gchr_x[leader], app.gchr_y[leader]});
    lead_with(app, member);
}

/// Makes the new leader continue below a bridge if it has waited there.
void take_level(GameLib& app) {
    const int num = app.plyIdx, level = GetGchrHeightLow(app, num);
    const MLCData* bridge = GetMLCData(app, app.gchr_x[num], app.gchr_y[num], false);
    if (bridge && level < bridge->height) return enter_crossing(app, level);
    app.sys->m_IsMultiLevelCrossing = false;
    set(app, place::crossing_level, 0);
}

void look_there(GameLib& app) {
    constexpr int kNowhere = -9999;
    gctrl_char_view_change(app, app.plyIdx);
    app.next_sroll_init = 2;
    app.scr_x = app.scr_y = kNowhere;
}

bool free_to_part(const GameLib& app) {
    return on_foot(app) && !carries(app) && app.rail < 0 && app.ply_act_flg < 1 &&
           !mov_yuka_chk(app, app.plyIdx) && !get(app, place::pair_change_locked) &&
           !get(app, place::pair_switch_off);
}

}  // namespace

bool parted(const GameLib& app) { return get(app, apart()) && partner(app) != kNobody; }

void partner_comes(GameLib& app, int num, bool known) {
    const bool elsewhere = waits_elsewhere(app);
    if (elsewhere || (known && !get(app, apart()))) {
        raise(app, num, flag::hidden);
        sp_chr_keep(app, num);
        return watch(app, app.plyIdx);
    }
    if (!known && map_of_other(app) == app.mapNum) {
        look_like(app, num, get(app, place::pair_waiting_member));
        move_character(app, num, get(app, place::pair_x[kWaits]), get(app, place::pair_y[kWaits]));
    }
    look_like_another(app, num);
    wait_here(app, num);
    watch(app, app.plyIdx, num);
}

void leave_partner(GameLib& app) {
    const int num = partner(app);
    if (num != kNobody && !has(app, num, flag::hidden)) wait_here(app, num);
}

void meet_partner(GameLib& app) {
    const int num = partner(app);
    if (num == kNobody) return;
    raise(app, num, flag::hidden);
    set(app, apart(), 0);
    watch(app, app.plyIdx);
    snd_req_sub(app, sound::confirm, kChannelEffect);
    ply_next_pos_init(app);
}

void ply_main_chg(GameLib& app) {
    const int leader = app.plyIdx, other = partner(app);
    if (other == kNobody || !get(app, apart())) return;
    if (waits_elsewhere(app)) return go_to_other_map(app);
    const int member = app.gchr_image_num[other] - image::first_hero;
    look_like(app, other, get(app, place::leader));
    lead_with(app, member);

    const int x = app.gchr_x[leader], y = app.gchr_y[leader], facing = app.gchr_muki[leader];
    move_character(app, leader, app.gchr_x[other], app.gchr_y[other]);
    move_character(app, other, x, y);
    face(app, leader, app.gchr_muki[other]);
    face(app, other, facing);
    std::swap(app.gchr_height[leader], app.gchr_height[other]);
    wait_here(app, other);
    // The two characters have swapped positions, but each half of the screen keeps showing the same
    // member.
    watch(app, get(app, place::view_characters[1]), get(app, place::view_characters[0]));
    take_level(app);

    ply_next_pos_init(app);
    // The finger that requested the change is now over another part of the map, and must not count
    // as a tap there.
    app.sys->nowTapMoveCancelArea = true;
    app.ply_atr_now_eve_set_flg = true;  // the event there has already been triggered
    app.yuka_dam_ptn = 1;                // and the ground there has already caused damage
    fairy_init(app);
    look_there(app);
}

bool part_or_change(GameLib& app) {
    const int other = partner(app);
    if (other == kNobody) return false;
    if (!free_to_part(app) || !arrived(app, app.plyIdx)) return true;
    snd_req_sub(app, sound::confirm, kChannelEffect);
    if (get(app, apart())) {
        ply_main_chg(app);
    } else {
        stay_here(app, other);
    }
    return true;
}

void run_pair(GameLib& app) {
    const int other = partner(app);
    if (other == kNobody) return;
    // After the two members have separated, the leader first has to walk out of the other member's
    // position. They don't collide until then.
    const bool same_place = body(app, other).overlaps(body(app, app.plyIdx));
    if (same_place) {
        app.gchr_flg2[other] |= flag2::no_collision;
    } else {
        app.gchr_flg2[other] &= ~flag2::no_collision;
    }
}

}  // namespace seirinki
