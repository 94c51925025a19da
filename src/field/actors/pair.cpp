#include "field/actors/pair.h"

#include <utility>

#include "common/travel.h"
#include "data/engine/world.h"
#include "field/actors/carrying.h"
#include "field/actors/character_table.h"
#include "field/actors/collisions.h"
#include "field/actors/crossings.h"
#include "field/actors/current_ride.h"
#include "field/actors/followers.h"
#include "field/actors/map_change.h"
#include "field/actors/saved_objects.h"
#include "field/actors/tap_walk.h"
#include "field/map/ground.h"
#include "field/map/views.h"
#include "party/roster.h"
#include "platform/sound.h"
#include "render/sprite_tables.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kNoCharacter = -1;

constexpr SavedValue pair_separated_flag = saved::player_action_status[1];

int partner_character(const GameLib& app) {
    for (int num = 1; num < app.eveChrCnt; ++num) {
        if (gchr_chk_life(app, num) && app.gchr_spc_type[num] == kPartnerType) return num;
    }
    return kNoCharacter;
}

void set_member_image(GameLib& app, int num, int member) {
    app.gchr_image_num[num] = static_cast<std::int16_t>(image::first_hero + member);
}

/// Changes the appearance of the waiting character if it looks like the leader, who can't be in two
/// places.
void avoid_leader_image(GameLib& app, int num) {
    const int leader = get(app, saved::leader);
    if (app.gchr_image_num[num] != image::first_hero + leader) return;
    for (int i = 0; i < saved::line_up.count; ++i) {
        const int member = GetCharaID(app, i);
        if (member >= 0 && member != leader) return set_member_image(app, num, member);
    }
}

/// The index of the waiting member in the saved lists of the pair, such as `pair_map`. The member
/// that the player controls has the index 0.
constexpr int kWaitingIndex = 1;

/// Returns the map on which a party member waits, or -1 if none does.
int waiting_member_map(const GameLib& app) {
    const bool waits =
        get(app, pair_separated_flag) && get(app, saved::pair_map[kWaitingIndex]) != 0;
    const bool is_in_party = hen_narabi_idx_get(app, get(app, saved::pair_waiting_member), -1) >= 0;
    return waits && is_in_party ? get(app, saved::pair_map[kWaitingIndex]) : -1;
}

bool is_partner_on_other_map(const GameLib& app) {
    const int map = waiting_member_map(app);
    return map != -1 && map != app.mapNum;
}

void store_waiting_member(GameLib& app, int member, PixelPosition at) {
    set(app, pair_separated_flag, 1);
    set(app, saved::pair_waiting_member, member);
    set(app, saved::pair_map[kWaitingIndex], app.mapNum);
    set(app, saved::pair_x[kWaitingIndex], at.x);
    set(app, saved::pair_y[kWaitingIndex], at.y);
}

void make_partner_wait(GameLib& app, int num) {
    clear_flags(app, num, character_flag::hidden);
    sp_chr_keep(app, num);
    store_waiting_member(app, app.gchr_image_num[num] - image::first_hero, position_of(app, num));
}

/// If a scene has split the view, makes each half follow one of the two members.
void follow_in_split_view(GameLib& app, int first, int second = -1) {
    if (get(app, saved::split_view)) show_views(app, first, second);
}

/// Makes the partner appear at the party's position, where it waits.
void separate_partner(GameLib& app, int num) {
    const int player = app.plyIdx;
    set_character_position(app, num, app.gchr_x[player], app.gchr_y[player]);
    app.gchr_height[num] = app.gchr_height[player];
    set_facing(app, num, facing::down);
    avoid_leader_image(app, num);
    make_partner_wait(app, num);
    follow_in_split_view(app, player, num);
}

/// Continues with the other member, on the map where that member has waited. The current member now
/// waits here.
void switch_to_other_map(GameLib& app) {
    const int player = app.plyIdx, member = get(app, saved::pair_waiting_member);
    travel_to_map_code(
        app, get(app, saved::pair_map[kWaitingIndex]),
        {get(app, saved::pair_x[kWaitingIndex]), get(app, saved::pair_y[kWaitingIndex])},
        facing::down, MapEntry::appear);
    // The place on that map becomes the current one when the map is entered.
    for (int i = 0; i < SYSDAT::map_escape_tbl.size(); ++i) {
        if (SYSDAT::map_escape_tbl[i].map == map_from_code(app.worpMap))
            app.worp_name_bk = static_cast<std::int8_t>(i + 1);
    }
    store_waiting_member(app, get(app, saved::leader), position_of(app, player));
    set_leader(app, member);
}

/// Makes the new leader continue below a bridge if it has waited there.
void update_crossing_level(GameLib& app) {
    const int num = app.plyIdx, level = GetGchrHeightLow(app, num);
    const MLCData* bridge = GetMLCData(app, app.gchr_x[num], app.gchr_y[num]);
    if (bridge && level < bridge->height) return enter_crossing(app, level);
    app.sys->m_IsMultiLevelCrossing = false;
    set(app, saved::crossing_level, 0);
}

void jump_view_to_leader(GameLib& app) {
    gctrl_char_view_change(app, app.plyIdx);
    jump_to_target(app);
}

bool can_separate(const GameLib& app) {
    return on_foot(app) && !is_carrying(app) && app.rail < 0 && app.ply_act_flg < 1 &&
           !mov_yuka_chk(app, app.plyIdx) && !get(app, saved::leader_switch_locked) &&
           !get(app, saved::leader_switch_disabled);
}

}  // namespace

bool is_pair_separated(const GameLib& app) {
    return get(app, pair_separated_flag) && partner_character(app) != kNoCharacter;
}

void set_up_partner(GameLib& app, int num, bool was_restored) {
    const bool elsewhere = is_partner_on_other_map(app);
    if (elsewhere || (was_restored && !get(app, pair_separated_flag))) {
        set_flags(app, num, character_flag::hidden);
        sp_chr_keep(app, num);
        return follow_in_split_view(app, app.plyIdx);
    }
    if (!was_restored && waiting_member_map(app) == app.mapNum) {
        set_member_image(app, num, get(app, saved::pair_waiting_member));
        set_character_position(app, num, get(app, saved::pair_x[kWaitingIndex]),
                               get(app, saved::pair_y[kWaitingIndex]));
    }
    avoid_leader_image(app, num);
    make_partner_wait(app, num);
    follow_in_split_view(app, app.plyIdx, num);
}

void store_partner(GameLib& app) {
    const int num = partner_character(app);
    if (num != kNoCharacter && !has_flags(app, num, character_flag::hidden))
        make_partner_wait(app, num);
}

void reunite_with_partner(GameLib& app) {
    const int num = partner_character(app);
    if (num == kNoCharacter) return;
    set_flags(app, num, character_flag::hidden);
    set(app, pair_separated_flag, 0);
    follow_in_split_view(app, app.plyIdx);
    snd_req_sub(app, sound::confirm, kChannelEffect);
    ply_next_pos_init(app);
}

void ply_main_chg(GameLib& app) {
    const int player = app.plyIdx, partner = partner_character(app);
    if (partner == kNoCharacter || !get(app, pair_separated_flag)) return;
    if (is_partner_on_other_map(app)) return switch_to_other_map(app);
    const int member = app.gchr_image_num[partner] - image::first_hero;
    set_member_image(app, partner, get(app, saved::leader));
    set_leader(app, member);

    const int x = app.gchr_x[player], y = app.gchr_y[player], facing = app.gchr_muki[player];
    set_character_position(app, player, app.gchr_x[partner], app.gchr_y[partner]);
    set_character_position(app, partner, x, y);
    set_facing(app, player, app.gchr_muki[partner]);
    set_facing(app, partner, facing);
    std::swap(app.gchr_height[player], app.gchr_height[partner]);
    make_partner_wait(app, partner);
    // The two characters have swapped positions, but each half of the screen keeps showing the same
    // member.
    follow_in_split_view(app, get(app, saved::view_characters[1]),
                         get(app, saved::view_characters[0]));
    update_crossing_level(app);

    ply_next_pos_init(app);
    // The finger that requested the change is now over another part of the map, and must not count
    // as a tap there.
    app.sys->nowTapMoveCancelArea = true;
    app.ply_atr_now_eve_set_flg = true;  // the event there has already been triggered
    app.yuka_dam_ptn = 1;                // and the ground there has already caused damage
    fairy_init(app);
    jump_view_to_leader(app);
}

bool separate_or_switch(GameLib& app) {
    const int partner = partner_character(app);
    if (partner == kNoCharacter) return false;
    // Now the key has no effect. It mustn't change the leader either, as on other maps.
    if (!can_separate(app) || !has_arrived(app, app.plyIdx)) return true;
    snd_req_sub(app, sound::confirm, kChannelEffect);
    if (get(app, pair_separated_flag)) {
        ply_main_chg(app);
    } else {
        separate_partner(app, partner);
    }
    return true;
}

void update_pair_collision(GameLib& app) {
    const int partner = partner_character(app);
    if (partner == kNoCharacter) return;
    // After the two members have separated, the leader first has to walk out of the other member's
    // position. They don't collide until then.
    const bool is_overlapping = body(app, partner).overlaps(body(app, app.plyIdx));
    if (is_overlapping) {
        set_flags2(app, partner, character_flag2::no_collision);
    } else {
        clear_flags2(app, partner, character_flag2::no_collision);
    }
}

}  // namespace seirinki
