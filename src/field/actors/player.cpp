#include "field/actors/player.h"

#include <algorithm>
#include <cstdlib>
#include <optional>
#include <utility>

#include "features/sub_quests.h"
#include "field/actors/behaviour.h"
#include "field/actors/carrying.h"
#include "field/actors/character_table.h"
#include "field/actors/crossings.h"
#include "field/actors/events.h"
#include "field/actors/falls.h"
#include "field/actors/field_menu.h"
#include "field/actors/floors.h"
#include "field/actors/followers.h"
#include "field/actors/hits.h"
#include "field/actors/journeys.h"
#include "field/actors/jumps.h"
#include "field/actors/land.h"
#include "field/actors/move_slots.h"
#include "field/actors/pair.h"
#include "field/actors/popups.h"
#include "field/actors/presses.h"
#include "field/actors/rails.h"
#include "field/actors/rides.h"
#include "field/actors/route.h"
#include "field/actors/saving.h"
#include "field/actors/steps.h"
#include "field/actors/talk.h"
#include "field/actors/tap_walk.h"
#include "field/actors/vehicles.h"
#include "field/actors/walking.h"
#include "field/actors/warps.h"
#include "field/map/encounters.h"
#include "field/map/ground.h"
#include "field/map/map_music.h"
#include "field/map/map_names.h"
#include "field/map/views.h"
#include "input/buttons.h"
#include "input/keys.h"
#include "input/touches.h"
#include "menu/walk_mode.h"
#include "platform/sound.h"
#include "runtime/devices.h"
#include "script/field_lock.h"
#include "state/event_kinds.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kTalkLock = 5, kFacingUp = 1, kFacingLeft = 2;
constexpr int kHeardRest = 22, kHeardAgain = 14;
constexpr std::int64_t kMenuKey = std::int64_t{1} << KEY_DIR_MENU;

template <class T>
void count_down(T& value) {
    if (value > 0) --value;
}

int leader(const GameLib& app) { return app.plyIdx; }
Dot place_of(const GameLib& app, int num) { return {app.gchr_x[num], app.gchr_y[num]}; }

bool walks_by_touch(const GameLib& app) { return get(app, place::option_move_mode) < 2; }

/// Runs the timers that count down even while the player can't control the party.
void keep_house(GameLib& app) {
    CelMoveCntSet(app);
    app.ply_next_pos_set_wait = std::clamp<std::int16_t>(app.ply_next_pos_set_wait, 0, 8);
    count_down(app.ply_next_pos_set_wait);
    count_down(app.ply_next_pos_wait);
    count_down(app.first_suberi_flg);
    count_down(app.chg_key_flgw);
    count_down(app.heard_rest);
    count_down(app.sys->player_old_mov);
    if (app.chg_key_flgw == 0) app.chg_key_flg = 0;
    app.dmg_yuka_chk = 0;
    app.plyIdx = static_cast<std::int8_t>(get(app, place::pair_leader));
}

/// Stores the warp or event on which the party arrives, so that it isn't triggered before the party
/// has left it.
void note_arrival_place(GameLib& app) {
    if (!app.ply_atr_now_eve_set_flg) return;
    app.ply_atr_now_eve_set_flg = false;
    const Dot at = place_of(app, leader(app));
    const int there = gctrl_chr_idx_search_sub(app, leader(app), at.x, at.y);
    if (there < 0) return;
    if (there == app.worp_chr_idx) {
        app.now_hit_worp_idx = static_cast<std::int16_t>(app.worp_hit_idx);
    } else {
        app.now_hit_chr_num = static_cast<std::int16_t>(there);
        app.makParCnt = 0;
    }
}

void turn_to_talker(GameLib& app, int other) {
    const int side = talk_dir_chk(app, other, leader(app));
    app.gchr_talk_id = other;
    app.gchr_talk_flg[other] = static_cast<std::int8_t>(side);
    const Dot from = place_of(app, leader(app)), to = nearest_part(app, other, from);
    const bool large = std::max(body(app, other).w, body(app, other).h) > kCell;
    const bool turned = side >= 0 && side < 4 && !large;
    face(app, leader(app), turned ? (side + 2) & 3 : move_muki_get(from.x, from.y, to.x, to.y));
}

void end_talk(GameLib& app) {
    if (app.gchr_talk_id == -1) return;
    app.gchr_talk_flg[app.gchr_talk_id] = -1;
    app.heard_id = std::exchange(app.gchr_talk_id, -1);
    app.heard_rest = kHeardRest;
}

/// Whether two characters belong to the same switch. A switch may consist of two characters in the
/// same position, one for each of its states.
bool swt_on_off_chr_chk(const GameLib& app, int a, int b) {
    constexpr int kOff = 55, kOn = 56;
    if (a < 0 || b < 0) return false;
    const int one = app.gchr_image_num[a], other = app.gchr_image_num[b];
    return ((one == kOff && other == kOn) || (one == kOn && other == kOff)) &&
           place_of(app, a) == place_of(app, b);
}

/// Starts the event of the object that the player has stepped onto, once per arrival.
bool touch(GameLib& app, int other) {
    const bool warp = other == app.worp_chr_idx;
    if (warp && app.now_hit_worp_idx == app.worp_hit_idx) return false;
    app.now_hit_worp_idx = static_cast<std::int16_t>(warp ? app.worp_hit_idx : -1);
    if (!warp && other >= 0 && other == app.now_hit_chr_num) return false;
    app.now_hit_chr_num = -1;
    if (other < 0) {
        app.makParCnt = 0;
        app.bk_talk_id = -1;
        return false;
    }
    app.scr_move_flg = 4;
    if (other == app.bk_talk_id || swt_on_off_chr_chk(app, other, app.bk_talk_id)) return false;
    app.bk_talk_id = other;
    set(app, place::event_causer, leader(app));
    if (app.gchr_move_type[other] == movement::meets) {
        set(app, place::event_target, other);
        request_event(app, event_kind::contact);
    } else if (!Scr_event_go_chk_sub(app, other, EventStart::go)) {
        app.bk_talk_id = -1;
        // Maps may have no event for their doors. In that case, the journey starts here. If there
        // is an event, it can lock the door or show a message first.
        constexpr int kWalksIn = 99;
        if (warp) set_out(app, kWalksIn);
        return warp;
    }
    app.jidou_muki = -1;
    return true;
}

/// Lets the character that the party is chasing escape. Returns false if there is none.
bool give_up_chase(GameLib& app) {
    for (int num = 1; num < app.eveChrCnt; ++num) {
        if (!catch_walker(app, num)) continue;
        set(app, place::battle_lost, 1);
        return true;
    }
    return false;
}

/// Handles the end of a step: starts the event or warp at this position. Returns true if one
/// starts.
bool arrive(GameLib& app) {
    const int num = leader(app);
    // An event that appears under the party starts without a step. Otherwise a player who clicks
    // instead of walking would trigger it only later.
    const int known = app.m_MoveHitEve;
    if (app.pshChr != -1 || !(app.player_walk_end_flg & 4 || known >= 0)) return false;
    app.player_walk_end_flg = 0;
    if (app.worpWalk > 0) --app.worpWalk;
    follow_with_air(app);
    app.m_MoveHitEve = -1;
    int other = known >= 0 ? known
                           : talk_chk(app, num, app.gchr_x[num], app.gchr_y[num],
                                      app.gchr_move_muki[num], TalkTo::things);
    const bool lands = in_airship(app) && other == app.worp_chr_idx && isAirShipWorpType(app);
    if (lands) app.sys->hitAirShipWorp2Char = true;
    if (other > 0 && !lands) {
        const bool above = app.gchr_char_type[other] == kind::in_the_air;
        if (above != in_airship(app) || app.gchr_move_type[other] == movement::plate) other = -1;
    }
    // The party can't leave during a scene. If the party is chasing a character, going to a door
    // ends the chase.
    if (app.scr_msg_wait) return other == app.worp_chr_idx && give_up_chase(app);
    if (touch(app, other)) return true;
    if (++app.not_srip_cnt >= 5) {
        app.not_srip_cnt = 0;
        spc_key_set(app, 0, 0, KeyQueue::clear);
    }
    return false;
}

/// Returns the character to which the party could speak, or -1.
int in_front(GameLib& app) {
    const int num = leader(app);
    app.gchr_rinsetu_idx = across_table(app);
    if (app.gchr_rinsetu_idx != -1) return app.gchr_rinsetu_idx;
    const Dot at = place_of(app, num);
    int ahead = talk_chk(app, num, at.x, at.y, app.gchr_move_muki[num], TalkTo::next);
    if (ahead < 0) ahead = talk_chk(app, num, at.x, at.y, app.gchr_muki[num], TalkTo::next);
    const bool nobody = ahead < 0;
    if (nobody && on_world_map(app))
        ahead = talk_chk(app, num, at.x, at.y, app.gchr_move_muki[num], TalkTo::vehicles);
    const int ship = ahead < 0 && on_world_map(app) ? ship_beside(app) : -1;
    ship_btn_ctrl(app, std::max(ahead, ship));
    return nobody ? ship : ahead;
}

/// Whether the party has reached a tapped character, so that the conversation can start. Usually
/// the party has to stand still for this. It can speak to the character across a counter or around
/// a corner, too. Companions don't block the party's way, so it speaks to a tapped companion while
/// still walking. This doesn't apply if a finger that steers the party has only passed over the
/// companion.
bool hears_at_end(GameLib& app) {
    constexpr int kStands = 2;  // frames
    const int other = app.ply_next_talk_id;
    if (other <= 0 || other >= kFieldCharacters) return false;
    const bool came_down_there = app.sys->route.finger.there();
    const bool follows = app.gchr_move_type[other] == movement::follows && came_down_there;
    if (!follows && app.cntPlayMoveStop < kStands) return false;
    const Dot at = place_of(app, leader(app));
    constexpr int kSides[] = {0, 1, 2, 3};
    return !lies_flat(app.gchr_char_type[other]) && std::ranges::any_of(kSides, [&](int side) {
        return hearing_distance(app, at, side, other) >= 0;
    });
}

/// Whether the walk to a tapped character is over, because the player can speak to that character
/// now.
bool meets_tapped(GameLib& app, int ahead) {
    const bool straight = get(app, place::option_move_mode) == 1;
    const bool met =
        straight && ((ahead > 0 && ahead == app.ply_next_talk_id) || hears_at_end(app));
    return app.sys->route.greets || met;
}

/// Returns the character to which the player speaks by key or by tap, or -1 if there is none.
int spoken_to(GameLib& app, int ahead, bool tapped) {
    const int other = tapped ? app.ply_next_talk_id : ahead;
    // Several characters may be in one position. A tap selects the one that has something to say.
    const bool silent = tapped && app.gchr_spc_type[other] != kCanBeCarried &&
                        app.gchr_spc_type[other] != kPartner &&
                        !Scr_event_go_chk_sub(app, other, EventStart::ask);
    if ((!tapped || silent) && app.gchr_rinsetu_idx == -1 && on_foot(app)) {
        if (const int hears = listener(app); hears > 0) return hears;
    }
    return other;
}

bool board_or_leave(GameLib& app) {
    if (!on_world_map(app)) return false;
    const int before = get(app, place::event_request);
    GetOffShipCtrl(app);
    const bool rises_or_sinks = app.air_ship_addy != 0;
    if (get(app, place::event_request) == before && !rises_or_sinks) return false;
    // The finger may still be on the button for boarding and landing. It must not start a walk
    // until it is lifted. Otherwise a party that has just boarded or landed would immediately move
    // towards the finger.
    app.sys->nowTapMoveCancelArea = true;
    return true;
}

/// Whether the player has only just finished speaking to this character. In that case, the key was
/// probably pressed once too often, so the conversation doesn't start again. Also ignores further
/// presses for a moment.
bool was_heard(GameLib& app, int other) {
    if (other != app.heard_id || app.heard_rest <= 0) return false;
    app.heard_rest = kHeardAgain;
    let_press_on(app);
    return true;
}

bool speak(GameLib& app, int other) {
    set(app, place::event_causer, leader(app));
    if (!Scr_event_go_chk_sub(app, other, EventStart::go)) return false;
    MapNameEffectClear(app);
    MapNameReset(app);
    turn_to_talker(app, other);
    return true;
}

/// Whether a character is a floor plate, or another object that reacts to what is put on it, such
/// as a basin for water.
bool is_plate(const GameLib& app, int num) {
    return num > 0 && num < kFieldCharacters && app.gchr_move_type[num] == movement::plate;
}

/// Handles the player speaking to a character: lifts it, reunites it with its partner, or starts a
/// conversation. If there is no character ahead, the party boards or leaves a vehicle. Returns
/// false if nothing happens.
bool answer(GameLib& app, int other) {
    if (other < 0 || !on_foot(app)) return board_or_leave(app);
    if (app.gchr_spc_type[other] == kCanBeCarried) return lift(app, other), true;
    if (app.gchr_spc_type[other] == kPartner) return meet_partner(app), true;
    app.gchr_rinsetu_idx = -1;
    return was_heard(app, other) || speak(app, other);
}

/// Speaks to a character beside the party that is only partly ahead of it. Called if no character
/// directly ahead has responded to the key. Ignores an extra press right after a conversation.
bool answer_aside(GameLib& app) {
    if (!on_foot(app)) return false;
    if (app.heard_rest > 0) {
        app.heard_rest = kHeardAgain;
        return false;
    }
    const int other = listener_aside(app);
    return other > 0 && answer(app, other);
}

bool talk(GameLib& app, int ahead) {
    const bool tapped = meets_tapped(app, ahead);
    if (!tapped && app.magTrg <= 0) return false;
    app.magTrg = 0;
    const int other = spoken_to(app, ahead, tapped);
    app.chg_key_flgw = kTalkLock;
    app.jidou_muki = -1;
    if ((other < 0 || (tapped && is_plate(app, other))) && carries(app)) return set_down(app);
    const bool answered = answer(app, other) || (!tapped && answer_aside(app));
    if (answered) ply_next_pos_init(app);
    return answered;
}

/// Handles the engine's own menu key, which plays a sound and changes the labels of the soft keys.
/// It doesn't open a menu. Returns true if the key was pressed.
bool open_menu(GameLib& app) {
    if (!(app.joyTrg & kMenuKey)) return false;
    snd_req_sub(app, sound::window, kChannelEffect);
    app.sftKeyChg = 2;
    app.sftKeyChg2 = 0;
    return true;
}

/// Returns the position on the map that a finger has just touched, or (-1, -1). A finger that
/// touches something drawn above the map is ignored until it is lifted. A finger that steers the
/// party may move over such things.
Dot tap_on_map(GameLib& app) {
    gameSystem& sys = *app.sys;
    const Point at = {sys.all_touch_pos_x, sys.all_touch_pos_y};
    const bool begins = sys.came_down().there();
    sys.all_touch_pos_x = sys.all_touch_pos_y = -1;
    if (!at.there()) return {-1, -1};
    const bool leads = sys.route.finger_came >= sys.tracked_since[sys.guide];
    if (on_a_button(app, at) && !leads) {
        sys.nowTapMoveCancelArea = true;
        sys.touch_pos_x[sys.guide] = sys.last_touch_pos_x[sys.guide] = -1;
        ply_next_pos_init(app);
        return {-1, -1};
    }
    return begins ? dot_of_map(app, at.x, at.y) : Dot{-1, -1};
}

/// For a moment after a warp, ignores the direction keys that would lead the party straight back.
/// Pressing another direction ends this.
void refuse_way_back(GameLib& app, std::int64_t& pressed) {
    if (app.key_dir_wait <= 0) return;
    constexpr std::int64_t back[8] = {kLeft,         kDown,          kRight,       kUp,
                                      kLeft | kDown, kRight | kDown, kRight | kUp, kLeft | kUp};
    const std::int64_t refused = back[app.key_dir_wait_muki & 7];
    pressed &= ~refused;
    const std::int64_t held = app.joy & app.mov_joy_old & kDirections & ~refused;
    if (pressed || held) {
        app.key_dir_wait = 0;
    } else {
        app.joy &= ~kDirections;
        app.joyTrg &= ~kDirections;
    }
}

bool keeps_walking(const GameLib& app) { return get(app, place::option_keep_walking) != 0; }

/// Whether a tap is on the carried character: on the leader, or on what the leader carries above
/// its head.
bool taps_load(const GameLib& app, Dot tap) {
    const Dot at = place_of(app, leader(app));
    return carries(app) && tap.x >= at.x && tap.x < at.x + kCell && tap.y >= at.y - kCell &&
           tap.y < at.y + kCell;
}

/// Handles actions that don't need a step: a tap on the carried character puts it down, and another
/// member can become the leader. Returns true if one of these was done.
bool acts_on_the_spot(GameLib& app) {
    const Dot tap = tap_on_map(app);
    if (taps_load(app, tap)) {
        // If there is a floor plate above the leader, the player wants to put the character on it,
        // but the character hides the plate. So turn towards the plate first.
        if (is_plate(app, what_is_at(app, tap))) face(app, leader(app), kFacingUp);
        note_finger(app);
        set_down(app);
        return true;
    }
    const bool walks = (app.joy & kDirections) || app.ply_next_pos_x != -1;
    if (!ask_for_change(app, walks, tap.x, tap.y)) return false;
    // Don't start a walk with the first of two taps on the leader. Otherwise the party would step
    // onto the grid, and the second tap would miss it.
    if (tap.x != -1 && what_is_at(app, tap) == kTappedGround) note_finger(app);
    app.jidou_muki = -1;
    app.joy = app.joyTrg = 0;
    return true;
}

/// Handles a new tap on the map. Returns the facing of newly pressed keys or of the route to a
/// tapped place, or -1 if there is none.
int chosen_direction(GameLib& app, int speed) {
    std::int64_t pressed = app.joy & ~static_cast<std::int64_t>(app.mov_joy_old) & kDirections;
    if (walks_by_touch(app)) {
        std::int64_t keys = app.joy & kDirections;
        touch_pos_chg_key(app, keys, speed);
        if (app.ply_next_pos_key) {
            app.jidou_muki = -1;
            pressed = keys;
        }
    }
    refuse_way_back(app, pressed);
    const int direction = walking_direction(app, pressed);
    return get(app, place::walk_input_off) == 1 ? -1 : direction;
}

/// Stops skipping text when the party stands still, so that the next scene isn't skipped as well.
void come_to_rest(GameLib& app) {
    set(app, place::skip_text, 0);
    app.sys->m_IsEnableScriptSkip = false;
    ClearCheckPlyHeightMLC(app);
}

/// Handles the player's taps and keys. Returns the facing in which they lead, or -1 if there is
/// none. Saves the game when the party stops walking.
int follow_player(GameLib& app, int speed) {
    if (acts_on_the_spot(app)) return -1;
    const int chosen = chosen_direction(app, speed);
    const bool keeps_on = keeps_walking(app) && app.jidou_muki != -1 && app.IsGchrPlyMove;
    const bool walks = chosen >= 0 || keeps_on;
    save_after_walk(app, walks);
    if (!walks) come_to_rest(app);
    if (chosen >= 0) return chosen;
    const int held = key_vect_get(app, app.joy);
    return held < 0 && keeps_walking(app) ? app.jidou_muki : held;
}

int direction_of_frame(GameLib& app, int speed) {
    if (app.worpWalk) return app.gchr_muki[leader(app)];
    if (app.movKey) return keeps_walking(app) ? app.jidou_muki : -1;
    return follow_player(app, speed);
}

/// Whether the player only turns in this frame. The first turn on the spot takes a frame, so that
/// the player can look around without walking.
bool turns_only(GameLib& app, int direction) {
    const int num = leader(app);
    if (direction == app.gchr_move_muki[num]) return false;
    face(app, num, direction);
    return app.sys->player_old_mov == 0 && !app.ply_next_pos_key;
}

/// Ends a straight walk to a tapped place if the player hasn't moved for some frames.
void give_up_straight_way(GameLib& app) {
    constexpr int kGivesUp = 6;
    if (get(app, place::option_move_mode) == 1 && ++app.ply_next_move_not_cnt >= kGivesUp) {
        ply_next_pos_init(app);
    }
}

/// If the player holds no key, stops it in front of harmful ground, unless that ground was tapped.
/// Routes to tapped places already avoid such ground.
bool stops_before_harm(GameLib& app, int direction, int step) {
    const bool tapped = app.ply_next_pos_key != 0;
    const bool alone = !(app.joy & kDirections) && !app.worpWalk && on_foot(app) &&
                       (!tapped || get(app, place::option_move_mode) == 1);
    const Dot from = place_of(app, leader(app));
    const Step way = step_towards(direction);
    if (!alone || !steps_into_harm(app, from, {from.x + step * way.x, from.y + step * way.y}))
        return false;
    const Dot goal = {app.ply_next_pos_disp_x, app.ply_next_pos_disp_y};
    if (tapped && shunned_at(app, {goal.x + kCell / 2, goal.y + kCell / 2})) return false;
    ply_next_pos_init(app);
    app.jidou_muki = -1;
    return true;
}

/// Stops the player at the edge of a hole. The player falls only after pushing towards the hole for
/// a moment.
bool stands_at_brink(GameLib& app, int direction, int step, Dot before) {
    constexpr int kPushes = 12, kLeap = 4;
    const int num = leader(app);
    const auto land = [&] {
        return land_ahead(app, num, app.gchr_object_x[num], app.gchr_object_y[num], direction);
    };
    if (!on_foot(app) || travels_on_floor(app, num) || !is_hole(app, land())) return false;
    move_character(app, num, before.x, before.y);
    give_up_straight_way(app);
    if (end_keeping_on(app) || ++app.cntPlayMoveStop < kPushes) return true;
    app.cntPlayMoveStop = 0;
    gctrl_gchr_move(app, num, direction, kLeap * step, kLeap * step);
    return true;
}

void count_standstill(GameLib& app, bool moved) {
    int& still = app.cntPlayMoveStop;
    if (moved) {
        still = 0;
        app.mini_map_wait = 16;
        return;
    }
    spc_key_set(app, 0, 0, KeyQueue::shorten);
    if (still < 4 && ++still == 4) chr_height_set(app, leader(app));
    give_up_straight_way(app);
}

/// Lets the player go through a door in which it already stands, for example after loading a save,
/// by continuing to push. Such a door isn't triggered by itself. If the player stands only half in
/// a door, this function first moves the player fully into it. Players usually slide sideways into
/// a gap by themselves, but a door in a wall isn't a gap.
void push_through_door(GameLib& app, int direction, int step, int speed) {
    const int num = leader(app);
    const Dot at = place_of(app, num);
    const int door = map_worp_chk(app, at.x, at.y);
    if (door < 0) {
        const bool sideways = step_towards(direction).x != 0;
        const int beside = map_worp_chk(app, at.x - !sideways, at.y - sideways);
        if (beside < 0 || app.worp_muki[beside] != direction || !arrived(app, num)) return;
        return gctrl_gchr_move(app, num, sideways ? kFacingUp : kFacingLeft, step, speed);
    }
    if (app.now_hit_worp_idx < 0 || app.worp_muki[door] != direction) return;
    app.now_hit_worp_idx = -1;
    app.player_walk_end_flg |= 4;
}

void push_on_slippery_ground(GameLib& app, int direction, int step) {
    const int num = leader(app);
    const int land =
        land_ahead(app, num, app.gchr_object_x[num], app.gchr_object_y[num], direction);
    if (land <= bound(app, kSea) || land > bound(app, kCounter)) return;
    spc_key_set(app, app.joy & kDirections, 2 * kCell / step, KeyQueue::push);
}

void walk(GameLib& app) {
    const int num = leader(app);
    int step = step_length(app), speed = chr_mov_spd_get(app);
    if (step == 0) return;
    app.gchr_think_cnt[num] = 0;
    const int direction = direction_of_frame(app, speed);
    if (UpdateRailMove(app)) return;
    set(app, place::player_facing, app.gchr_muki[num]);
    if (direction < 0) {
        app.gchr_stp_cnt[num] = app.ply_jmp_cnt = 0;
        app.cntPlayMoveStop = 0;
        return;
    }
    if (turns_only(app, direction) || stops_before_harm(app, direction, speed)) return;
    if (keeps_walking(app) && !app.ply_next_pos_key) {
        app.jidou_muki = static_cast<std::int8_t>(direction);
    }
    app.player_walk_end_flg |= 1;
    ply_pos_correct(app, num, speed);
    step = step_length(app);
    speed = chr_mov_spd_get(app);
    // This position is on the grid. A step that starts off the grid would go through walls.
    const Dot before = place_of(app, num);
    gctrl_gchr_move(app, num, direction, step, speed);
    set(app, place::player_facing, app.gchr_muki[num]);
    if (stands_at_brink(app, direction, step, before)) return;
    const bool moved = place_of(app, num) != before;
    count_standstill(app, moved);
    // At the corner of a wall, a straight walk would move back and forth forever.
    const bool returns = place_of(app, num) == Dot{app.ply_old_x, app.ply_old_y};
    if (moved && returns && app.ply_next_pos_key) give_up_straight_way(app);
    if (!moved) push_through_door(app, direction, step, speed);
    if (app.scr_move_flg == 0) push_on_slippery_ground(app, direction, step);
}

/// Handles the zoom of the map. Returns true if this takes up the frame. When the player wants to
/// do something, the map first returns to its normal size. A tap is handled at once, for the place
/// that the player saw there.
bool looks_around(GameLib& app) {
    gameSystem& sys = *app.sys;
    if (sys.pinch_flg) {
        follow_pinch(app);
        return true;
    }
    const bool taps = sys.came_down().there() && !fingers_together(app);
    const bool asks = app.joyTrg || (app.joy & kDirections) || taps;
    constexpr int kFrames = 6;
    if (!asks || !end_zoom(app, kFrames) || taps) return false;
    ply_next_pos_init(app);
    app.joy = app.joyTrg = app.joyNowTrg = 0;
    app.magTrg = 0;
    return true;
}

/// Whether the party catches a character that runs around until it is caught: by the confirm key
/// beside it, or by a tap on it. If the party walks far away, it has given up, and `battle_lost`
/// reports that to the scene.
bool catches_somebody(GameLib& app) {
    constexpr int kBeside = 100, kOnThem = 88, kOutOfSight = 14 * kCell;
    const std::optional<Dot> tap = presses_button(app) ? std::nullopt : clicked_now(app);
    const auto near = [&](int num, Dot at, int reach) {
        return std::abs(app.gchr_x[num] - at.x) + std::abs(app.gchr_y[num] - at.y) < reach;
    };
    for (int num = 1; num < app.eveChrCnt; ++num) {
        const bool asked =
            app.joyNowTrg & kSelect && near(num, place_of(app, leader(app)), kBeside);
        const bool tapped = tap && near(num, {tap->x - kCell / 2, tap->y - kCell / 2}, kOnThem);
        const bool gave_up = !near(num, place_of(app, leader(app)), kOutOfSight);
        if ((asked || tapped || gave_up) && catch_walker(app, num)) {
            set(app, place::battle_lost, gave_up);
            return true;
        }
    }
    return false;
}

/// Runs everything that the party does while no script moves it.
void play(GameLib& app) {
    const int num = leader(app);
    if (on_world_map(app)) {
        set(app, place::map_marker_x, app.gchr_x[num]);
        set(app, place::map_marker_y, app.gchr_y[num]);
    }
    set(app, place::acting_character, num + 1);
    if (app.iniMesFlg) {
        request_event(app, app.iniMesFlg == 1 ? event_kind::talk : event_kind::entry);
        app.iniMesFlg = 0;
        return;
    }
    app.worpWalkOld = app.worpWalk;
    if (arrive(app) || app.map_effect_mode) return;
    end_talk(app);
    const int other = in_front(app);
    if (app.scr_msg_wait && catches_somebody(app)) return;
    if (app.scr_msg_wait) {
        change_pace(app);
        return walk(app);
    }
    if (looks_around(app)) return;
    if (FieldMenuCtrl(app) || open_menu(app)) return;
    if (!app.worpWalk && talk(app, other)) return;
    walk(app);
}

/// Ends the walk to a tapped place when any key is pressed, even between two corners of the route.
/// While the player steers by keys, a finger that rests on the screen doesn't start a walk.
void keys_end_route(GameLib& app) {
    const bool on_the_way = app.ply_next_pos_x != -1 || app.ply_next_pos_y != -1;
    if (on_the_way && (app.joy | app.joyTrg | bar_and_map_keys(app))) ply_next_pos_init(app);
    if (walks_by_touch(app) && app.joy & kDirections && finger_stays(app))
        app.sys->nowTapMoveCancelArea = true;
}

void control(GameLib& app) {
    const bool free = !scene_runs(app);
    if (free) free_party(app);
    if (free && !off_the_ground(app) && (PopUpMessageSet(app) || sub_quest_event_set(app))) return;
    if (free) set(app, place::screen_fill, 0);  // only scenes can keep the screen dark
    keep_house(app);
    if (move_play_chk(app, leader(app))) return;
    note_arrival_place(app);
    if (airship_moves(app)) return;
    if (TopChrChgCtrl(app)) return keep_buttons(app);
    if (player_falls(app)) return;
    app.sftKeyChg = 1;
    app.sftKeyChg2 = 4;
    keys_end_route(app);
    note_confirm_key(app);
    if (leader_is_busy(app)) {
        keep_click(app);
        keep_buttons(app);
        keep_pace_key(app);
    } else {
        press_kept_buttons(app);
        play(app);
        if (app.sys->route_key_wait == 0) app.sys->presses.click = {};
    }
    if (arrived(app, leader(app)) && !scene_runs(app)) app.dmg_yuka_chk = 2;
    DamageYukaCtrl(app);
}

/// After an event, moves the party to a free corner of the route grid, because routes start there.
/// After loading a save, the party stays where it is, even if the position triggers an event on
/// every arrival.
void align_for_route(GameLib& app) {
    const bool after_event =
        app.event_after_chk_time > 0 && app.scr_msg_idx == -1 && app.scr_msg_wait == 0;
    if (!after_event || app.game_load_tap || get(app, place::option_move_mode) != 0) return;
    const int num = leader(app), cell = route_cell(app);
    if (!arrived(app, num) || travels_on_floor(app, num)) return;
    // Prefers the corner ahead, because going back would trigger the same event again.
    const Step way = step_towards(app.gchr_muki[num]);
    for (const int rest : {cell - 1, 0}) {
        const Dot corner = {on_grid(app.gchr_x[num] + (way.x > 0 ? rest : 0), cell),
                            on_grid(app.gchr_y[num] + (way.y > 0 ? rest : 0), cell)};
        if (!may_stand(app, num, corner) ||
            blocked(app, mov_hit_chk(app, num, corner.x, corner.y, app.gchr_muki[num])))
            continue;
        app.gchr_object_x[num] = static_cast<std::int16_t>(corner.x);
        app.gchr_object_y[num] = static_cast<std::int16_t>(corner.y);
        return;
    }
}

/// Turns off the on-screen pad when the player clicks on the map, if the game had turned the pad on
/// by itself. A player who began with touch may use the mouse later.
void hear_first_mouse(GameLib& app) {
    const Point there = app.sys->came_down();
    const bool by_mouse = app.sys->devices && app.sys->devices->touches().empty();
    const bool on_map = there.there() && !presses_button(app) && !on_a_button(app, there);
    if (by_mouse && on_map && !scene_runs(app)) lay_given_pad_aside(app);
}

}  // namespace

void gctrl_player_main(GameLib& app) {
    hear_first_mouse(app);
    align_for_route(app);
    count_down(app.event_after_chk_time);
    count_down(app.key_dir_wait);
    const Dot before = place_of(app, leader(app));
    control(app);
    app.IsGchrPlyMove = place_of(app, leader(app)) != before;
    if (app.IsGchrPlyMove) {
        app.game_load_tap = false;
        // Moving a few pixels, to the grid and back, doesn't count as leaving the character that
        // has just spoken.
        if (app.heard_rest == 0) app.heard_id = -1;
        if (app.joy & kDirections) app.read_rest = 0;  // walking makes the confirm key work again
        app.ply_move_wait = 3;
        app.ply_old_x = static_cast<std::int16_t>(before.x);
        app.ply_old_y = static_cast<std::int16_t>(before.y);
        // A player who is carried by a belt, slides or jumps meets no enemies. Otherwise a save
        // made after the battle would continue in the middle of the ledge.
        constexpr std::uint32_t kCarried = flag::knocked_back | flag::scripted;
        if (!has(app, leader(app), kCarried) && !jumping(app)) encounter_chk(app);
    } else {
        count_down(app.ply_move_wait);
    }
}

bool next_scene_underfoot(GameLib& app) {
    if (app.ply_atr_now_eve_set_flg) return false;
    const Dot at = place_of(app, leader(app));
    const int there = gctrl_chr_idx_search_sub(app, leader(app), at.x, at.y);
    return there >= 0 && there != app.worp_chr_idx && there != app.now_hit_chr_num &&
           there != app.bk_talk_id;
}

}  // namespace seirinki
