#include "field/actors/player.h"

#include <algorithm>
#include <cstdlib>
#include <optional>
#include <utility>

#include "activities/sub_quests.h"
#include "field/actors/autosave.h"
#include "field/actors/behaviour.h"
#include "field/actors/carrying.h"
#include "field/actors/character_table.h"
#include "field/actors/collisions.h"
#include "field/actors/crossings.h"
#include "field/actors/current_ride.h"
#include "field/actors/events.h"
#include "field/actors/falls.h"
#include "field/actors/field_menu.h"
#include "field/actors/floors.h"
#include "field/actors/followers.h"
#include "field/actors/jumps.h"
#include "field/actors/map_change.h"
#include "field/actors/move_slots.h"
#include "field/actors/pair.h"
#include "field/actors/pending_events.h"
#include "field/actors/press_buffer.h"
#include "field/actors/rails.h"
#include "field/actors/route.h"
#include "field/actors/steps.h"
#include "field/actors/talk.h"
#include "field/actors/tap_walk.h"
#include "field/actors/terrain.h"
#include "field/actors/vehicles.h"
#include "field/actors/walking.h"
#include "field/actors/warps.h"
#include "field/map/encounters.h"
#include "field/map/ground.h"
#include "field/map/map_music.h"
#include "field/map/map_names.h"
#include "field/map/views.h"
#include "input/buttons.h"
#include "input/key_masks.h"
#include "input/keys.h"
#include "input/touches.h"
#include "menu/walk_mode.h"
#include "platform/sound.h"
#include "render/sprite_tables.h"
#include "runtime/devices.h"
#include "script/field_lock.h"
#include "state/event_kinds.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kTalkLockFrames = 5;
constexpr int kTalkCooldownFrames = 22, kRepeatedTalkFrames = 14;
constexpr std::int64_t kMenuKey = std::int64_t{1} << KEY_DIR_MENU;

template <class T>
void count_down(T& value) {
    if (value > 0) --value;
}

int player_index(const GameLib& app) { return app.plyIdx; }

/// Runs the timers that count down even while the player can't control the party. Also updates
/// which character the player controls (`plyIdx`).
void update_timers_and_leader(GameLib& app) {
    CelMoveCntSet(app);
    constexpr int kMaxTapWait = 8;
    app.ply_next_pos_set_wait = std::clamp<std::int16_t>(app.ply_next_pos_set_wait, 0, kMaxTapWait);
    count_down(app.ply_next_pos_set_wait);
    count_down(app.ply_next_pos_wait);
    count_down(app.first_suberi_flg);
    count_down(app.chg_key_flgw);
    count_down(app.talk_cooldown);
    count_down(app.sys->player_old_mov);
    if (app.chg_key_flgw == 0) app.chg_key_flg = 0;
    app.dmg_yuka_chk = 0;
    app.plyIdx = static_cast<std::int8_t>(get(app, saved::pair_leader));
}

/// Stores the warp or event on which the party arrives, so that it isn't triggered before the party
/// has left it.
void store_arrival_event(GameLib& app) {
    if (!app.ply_atr_now_eve_set_flg) return;
    app.ply_atr_now_eve_set_flg = false;
    const PixelPosition at = position_of(app, player_index(app));
    const int character = gctrl_chr_idx_search_sub(app, player_index(app), at.x, at.y);
    if (character < 0) return;
    if (character == app.worp_chr_idx) {
        app.now_hit_worp_idx = static_cast<std::int16_t>(app.worp_hit_idx);
    } else {
        app.now_hit_chr_num = static_cast<std::int16_t>(character);
        app.makParCnt = 0;
    }
}

void turn_to_talker(GameLib& app, int character) {
    const int talker_facing = talk_dir_chk(app, character, player_index(app));
    app.gchr_talk_id = character;
    app.gchr_talk_flg[character] = static_cast<std::int8_t>(talker_facing);
    const PixelPosition from = position_of(app, player_index(app)),
                        to = nearest_cell_of(app, character, from);
    const bool is_large = std::max(body(app, character).w, body(app, character).h) > kCellSize;
    const bool has_turned = is_facing(talker_facing) && !is_diagonal(talker_facing) && !is_large;
    set_facing(
        app, player_index(app),
        has_turned ? opposite_facing(talker_facing) : move_muki_get(from.x, from.y, to.x, to.y));
}

void end_talk(GameLib& app) {
    if (app.gchr_talk_id == -1) return;
    app.gchr_talk_flg[app.gchr_talk_id] = -1;
    app.last_talked_to = std::exchange(app.gchr_talk_id, -1);
    app.talk_cooldown = kTalkCooldownFrames;
}

/// Whether two characters belong to the same switch. A switch may consist of two characters in the
/// same position, one for each of its states.
bool swt_on_off_chr_chk(const GameLib& app, int a, int b) {
    if (a < 0 || b < 0 || position_of(app, a) != position_of(app, b)) return false;
    const auto [off, on] = std::minmax({app.gchr_image_num[a], app.gchr_image_num[b]});
    return off == image::switch_off && on == image::switch_on;
}

/// Stores which warp the player is on, and forgets the event on which the party has arrived (see
/// `store_arrival_event`) once the player has left it. Returns false if the player is still on the
/// same warp or event.
bool update_touched_object(GameLib& app, int character) {
    const bool is_warp = character == app.worp_chr_idx;
    if (is_warp && app.now_hit_worp_idx == app.worp_hit_idx) return false;
    app.now_hit_worp_idx = static_cast<std::int16_t>(is_warp ? app.worp_hit_idx : -1);
    if (!is_warp && character >= 0 && character == app.now_hit_chr_num) return false;
    app.now_hit_chr_num = -1;
    return true;
}

/// Starts the event of an object on the ground. Returns false if it has none.
bool start_ground_event(GameLib& app, int object) {
    if (app.gchr_move_type[object] != movement::contact_event)
        return Scr_event_go_chk_sub(app, object, EventMode::start);
    set(app, saved::event_target, object);
    request_event(app, event_kind::contact);
    return true;
}

/// Starts the event of the object that the player has stepped onto, once per arrival. `character`
/// is that object, or -1 if there is none. Returns true if an event or a warp has started.
bool start_touched_event(GameLib& app, int character) {
    if (!update_touched_object(app, character)) return false;
    if (character < 0) {
        app.makParCnt = 0;
        app.bk_talk_id = -1;
        return false;
    }
    constexpr int kEventFrames = 4;  // slippery ground stores no press during this time
    app.scr_move_flg = kEventFrames;
    const bool has_already_started =
        character == app.bk_talk_id || swt_on_off_chr_chk(app, character, app.bk_talk_id);
    if (has_already_started) return false;
    app.bk_talk_id = character;
    set(app, saved::event_initiator, player_index(app));
    if (start_ground_event(app, character)) {
        app.jidou_muki = -1;
        return true;
    }
    app.bk_talk_id = -1;
    // Maps may have no event for their doors. In that case, the journey starts here. If there is an
    // event, it can lock the door or show a message first.
    constexpr int kWalkInMode = 99;
    const bool is_warp = character == app.worp_chr_idx;
    if (is_warp) start_map_change(app, kWalkInMode);
    return is_warp;
}

/// Lets the character that the party is chasing escape. Returns false if there is none.
bool give_up_chase(GameLib& app) {
    for (int num = 1; num < app.eveChrCnt; ++num) {
        if (!catch_character(app, num)) continue;
        set(app, saved::battle_lost, 1);
        return true;
    }
    return false;
}

/// Whether an object on the ground starts its event when the party steps onto it. Only the airship
/// reaches objects in the air, and only those. Floor plates start their events themselves (see
/// `switch_on_chr_chk`).
bool responds_to_step(const GameLib& app, int object) {
    const bool is_airborne = app.gchr_char_type[object] == character_type::airborne;
    return is_airborne == in_airship(app) && app.gchr_move_type[object] != movement::floor_plate;
}

/// Forgets the last press on slippery ground some steps after the party has left such ground.
void count_step_off_slippery_ground(GameLib& app) {
    constexpr int kMaxSteps = 5;
    ++app.not_srip_cnt;
    if (app.not_srip_cnt < kMaxSteps) return;
    app.not_srip_cnt = 0;
    spc_key_init(app);
}

/// Handles the end of a step: starts the event or warp at this position. Returns true if one
/// starts.
bool finish_step(GameLib& app) {
    const int num = player_index(app);
    // An event that appears under the party starts without a step. Otherwise a player who clicks
    // instead of walking would trigger it only later.
    const int event_below = app.m_MoveHitEve;
    const bool has_ended = app.player_walk_end_flg & walk_flag::arrived || event_below >= 0;
    if (!has_ended || app.pshChr != -1) return false;
    app.player_walk_end_flg = 0;
    if (app.worpWalk > 0) --app.worpWalk;
    update_ambient_sound(app);
    app.m_MoveHitEve = -1;
    int character = event_below;
    if (character < 0)
        character = talk_chk(app, num, app.gchr_x[num], app.gchr_y[num], app.gchr_move_muki[num],
                             TalkTarget::ground_events);
    const bool is_landing =
        in_airship(app) && character == app.worp_chr_idx && isAirShipWorpType(app);
    if (is_landing) app.sys->hitAirShipWorp2Char = true;
    if (character > 0 && !is_landing && !responds_to_step(app, character)) character = -1;
    // The party can't leave during a scene. If the party is chasing a character, going to a door
    // ends the chase.
    if (app.scr_msg_wait) return character == app.worp_chr_idx && give_up_chase(app);
    if (start_touched_event(app, character)) return true;
    count_step_off_slippery_ground(app);
    return false;
}

/// Returns the character directly ahead of the party, or -1.
int character_ahead(GameLib& app) {
    const int num = player_index(app);
    const auto [x, y] = position_of(app, num);
    const int ahead = talk_chk(app, num, x, y, app.gchr_move_muki[num], TalkTarget::characters);
    if (ahead >= 0) return ahead;
    return talk_chk(app, num, x, y, app.gchr_muki[num], TalkTarget::characters);
}

/// Returns the character to which the party could speak. If there is none, returns the ship beside
/// the party, or -1. Also updates the vehicle button.
int update_character_ahead(GameLib& app) {
    app.gchr_rinsetu_idx = character_across_table(app);
    if (app.gchr_rinsetu_idx != -1) return app.gchr_rinsetu_idx;
    const int num = player_index(app), character = character_ahead(app);
    if (character >= 0 || !on_world_map(app)) {
        ship_btn_ctrl(app, character);
        return character;
    }
    const int vehicle = talk_chk(app, num, app.gchr_x[num], app.gchr_y[num],
                                 app.gchr_move_muki[num], TalkTarget::vehicles);
    const int ship = vehicle < 0 ? adjacent_ship(app) : -1;
    ship_btn_ctrl(app, vehicle < 0 ? ship : vehicle);
    return ship;
}

/// Whether the party has reached a tapped character, so that the conversation can start. Usually
/// the party has to stand still for this. It can speak to the character across a counter or around
/// a corner, too. Companions don't block the party's way, so it speaks to a tapped companion while
/// still walking. This doesn't apply if a finger that steers the party has only passed over the
/// companion.
bool is_tapped_character_in_reach(GameLib& app) {
    constexpr int kStandFrames = 2;
    const std::optional<int> character = walk_target(app).character;
    if (!character) return false;
    const bool was_tapped = app.sys->route.touch_start.is_set();
    const bool is_tapped_companion =
        app.gchr_move_type[*character] == movement::companion && was_tapped;
    if (!is_tapped_companion && app.cntPlayMoveStop < kStandFrames) return false;
    const PixelPosition at = position_of(app, player_index(app));
    return !is_flat_object(app.gchr_char_type[*character]) &&
           std::ranges::any_of(kStraightFacings, [&](int facing) {
               return talking_distance(app, at, facing, *character) >= 0;
           });
}

/// Whether the walk to a tapped character is over, because the player can speak to that character
/// now.
bool has_reached_tapped_character(GameLib& app, int ahead) {
    const bool met =
        taps_lead_straight(app) &&
        ((ahead > 0 && ahead == walk_target(app).character) || is_tapped_character_in_reach(app));
    return app.sys->route.has_reached_character || met;
}

/// Returns the character to which the player speaks by key or by tap, or -1 if there is none.
int addressed_character(GameLib& app, int ahead, bool tapped) {
    const int character = tapped ? walk_target(app).character.value_or(-1) : ahead;
    const bool responds_to_tap = tapped && has_response(app, character);
    if (responds_to_tap || app.gchr_rinsetu_idx != -1 || !on_foot(app)) return character;
    // Several characters may be in one position. Prefer the one that has something to say.
    const int listener = find_listener(app);
    return listener > 0 ? listener : character;
}

/// Returns whether the party has boarded or left a vehicle, or has begun to.
bool board_or_leave_vehicle(GameLib& app) {
    if (!on_world_map(app)) return false;
    const int previous_request = get(app, saved::event_request);
    GetOffShipCtrl(app);
    const bool rises_or_sinks = app.air_ship_addy != 0;
    if (get(app, saved::event_request) == previous_request && !rises_or_sinks) return false;
    // The finger may still be on the button for boarding and landing. It must not start a walk
    // until it is lifted. Otherwise a party that has just boarded or landed would immediately move
    // towards the finger.
    app.sys->nowTapMoveCancelArea = true;
    return true;
}

/// Whether the player has only just finished speaking to this character. In that case, the key was
/// probably pressed once too often, so the conversation doesn't start again. Also ignores further
/// presses for a moment.
bool ignore_repeated_talk(GameLib& app, int character) {
    if (character != app.last_talked_to || app.talk_cooldown <= 0) return false;
    app.talk_cooldown = kRepeatedTalkFrames;
    ignore_confirm_key(app);
    return true;
}

/// Returns false if the character has no event.
bool start_conversation(GameLib& app, int character) {
    set(app, saved::event_initiator, player_index(app));
    if (!Scr_event_go_chk_sub(app, character, EventMode::start)) return false;
    MapNameEffectClear(app);
    MapNameReset(app);
    turn_to_talker(app, character);
    return true;
}

/// Whether a character is a floor plate, or another object that reacts to what is put on it, such
/// as a basin for water.
bool is_plate(const GameLib& app, int num) {
    return num > 0 && app.gchr_move_type[num] == movement::floor_plate;
}

/// Handles the player speaking to a character: lifts it, reunites it with its partner, or starts a
/// conversation. If there is no character ahead, the party boards or leaves a vehicle. Returns
/// false if nothing happens.
bool interact_with(GameLib& app, int character) {
    if (character < 0 || !on_foot(app)) return board_or_leave_vehicle(app);
    switch (app.gchr_spc_type[character]) {
        case kCarriableType:
            lift_character(app, character);
            return true;
        case kPartnerType:
            reunite_with_partner(app);
            return true;
        default:
            app.gchr_rinsetu_idx = -1;
            return ignore_repeated_talk(app, character) || start_conversation(app, character);
    }
}

/// Speaks to a character beside the party that is only partly ahead of it. Called if no character
/// directly ahead has responded to the key. Ignores an extra press right after a conversation.
bool interact_beside(GameLib& app) {
    if (!on_foot(app)) return false;
    if (app.talk_cooldown > 0) {
        app.talk_cooldown = kRepeatedTalkFrames;
        return false;
    }
    const int character = find_listener_beside(app);
    return character > 0 && interact_with(app, character);
}

/// Handles the confirm key, and a tapped character that the party has reached. `ahead` is the
/// character in front of the party, or -1. Returns whether this had an effect.
bool handle_talk(GameLib& app, int ahead) {
    const bool tapped = has_reached_tapped_character(app, ahead);
    const bool is_key_pressed = app.magTrg > 0;  // see `buffer_confirm_key`
    if (!tapped && !is_key_pressed) return false;
    app.magTrg = 0;
    const int character = addressed_character(app, ahead, tapped);
    app.chg_key_flgw = kTalkLockFrames;
    app.jidou_muki = -1;
    const bool has_tapped_plate = tapped && is_plate(app, character);
    if (is_carrying(app) && (character < 0 || has_tapped_plate)) return put_down_carried(app);
    const bool has_effect = interact_with(app, character) || (!tapped && interact_beside(app));
    if (has_effect) ply_next_pos_init(app);
    return has_effect;
}

/// Handles the engine's own menu key, which plays a sound and changes the labels of the soft keys.
/// It doesn't open a menu. Returns true if the key was pressed.
bool handle_engine_menu_key(GameLib& app) {
    if (!(app.joyTrg & kMenuKey)) return false;
    snd_req_sub(app, sound::window, kChannelEffect);
    app.sftKeyChg = soft_key_label::back;
    app.sftKeyChg2 = soft_key_label::none;
    return true;
}

/// Handles a new touch: returns its position on the map, or (-1, -1) if there is none. A finger
/// that touches something drawn above the map is ignored until it is lifted. A finger that steers
/// the party may move over such things.
PixelPosition consume_tap_on_map(GameLib& app) {
    gameSystem& sys = *app.sys;
    const Point at = {sys.all_touch_pos_x, sys.all_touch_pos_y};
    const bool is_new_touch = sys.touch_start().is_set();
    sys.all_touch_pos_x = sys.all_touch_pos_y = -1;
    if (!at.is_set()) return {-1, -1};
    const bool is_steering = sys.route.touch_frame >= sys.tracked_since_frame[sys.steering_finger];
    if (is_over_button(app, at) && !is_steering) {
        sys.nowTapMoveCancelArea = true;
        sys.touch_pos_x[sys.steering_finger] = sys.last_touch_pos_x[sys.steering_finger] = -1;
        ply_next_pos_init(app);
        return {-1, -1};
    }
    return is_new_touch ? map_position(app, at.x, at.y) : PixelPosition{-1, -1};
}

/// For a moment after a warp, ignores the direction keys that would lead the party straight back.
/// Pressing another direction ends this. Returns the other newly pressed keys.
std::int64_t ignore_return_keys(GameLib& app, std::int64_t pressed) {
    if (app.key_dir_wait <= 0) return pressed;
    constexpr std::int64_t opposite_keys[8] = {
        kLeft, kDown, kRight, kUp, kLeft | kDown, kRight | kDown, kRight | kUp, kLeft | kUp};
    const std::int64_t ignored_keys = opposite_keys[app.key_dir_wait_muki & 7];
    pressed &= ~ignored_keys;
    const std::int64_t held_keys = app.joy & app.mov_joy_old & kDirections & ~ignored_keys;
    if (pressed || held_keys) {
        app.key_dir_wait = 0;
    } else {
        app.joy &= ~kDirections;
        app.joyTrg &= ~kDirections;
    }
    return pressed;
}

bool is_auto_walk_enabled(const GameLib& app) { return get(app, saved::option_keep_walking) != 0; }

/// Whether a tap is on the carried character: on the leader, or on what the leader carries above
/// its head.
bool is_tap_on_carried(const GameLib& app, PixelPosition tap) {
    const PixelPosition at = position_of(app, player_index(app));
    return is_carrying(app) && tap.x >= at.x && tap.x < at.x + kCellSize &&
           tap.y >= at.y - kCellSize && tap.y < at.y + kCellSize;
}

/// Handles actions that don't need a step: a tap on the carried character puts it down, and another
/// member can become the leader. Returns true if one of these was done.
bool handle_instant_actions(GameLib& app) {
    const PixelPosition tap = consume_tap_on_map(app);
    if (is_tap_on_carried(app, tap)) {
        // If there is a floor plate above the leader, the player wants to put the character on it,
        // but the character hides the plate. So turn towards the plate first.
        const std::optional<int> tapped = tap_target_at(app, tap).character;
        if (tapped && is_plate(app, *tapped)) set_facing(app, player_index(app), facing::up);
        store_touch_start(app);
        put_down_carried(app);
        return true;
    }
    const bool is_walking = (app.joy & kDirections) || app.ply_next_pos_x != -1;
    if (!handle_leader_change_input(app, is_walking, tap.x, tap.y)) return false;
    // Don't start a walk with the first of two taps on the leader. Otherwise the party would step
    // onto the grid, and the second tap would miss it.
    if (tap.x != -1 && tap_target_at(app, tap) == kTappedGround) store_touch_start(app);
    app.jidou_muki = -1;
    app.joy = app.joyTrg = 0;
    return true;
}

/// Handles a new tap on the map. Returns the facing of newly pressed keys or of the route to a
/// tapped place, or -1 if there is none.
int handle_walk_input(GameLib& app, int speed) {
    std::int64_t pressed = app.joy & ~static_cast<std::int64_t>(app.mov_joy_old) & kDirections;
    if (!uses_pad(app)) {
        const std::int64_t keys = touch_pos_chg_key(app, app.joy & kDirections, speed);
        if (app.ply_next_pos_key) {
            app.jidou_muki = -1;
            pressed = keys;
        }
    }
    pressed = ignore_return_keys(app, pressed);
    const int direction = walking_direction(app, pressed);
    return get(app, saved::walk_input_off) == 1 ? -1 : direction;
}

/// Stops skipping text when the party stands still, so that the next scene isn't skipped as well.
void stop_text_skipping(GameLib& app) {
    set(app, saved::is_skipping_text, 0);
    app.sys->m_IsEnableScriptSkip = false;
}

/// Handles the player's taps and keys. Returns the facing in which they lead, or -1 if there is
/// none. Saves the game when the party stops walking.
int handle_player_input(GameLib& app, int speed) {
    if (handle_instant_actions(app)) return -1;
    const int chosen = handle_walk_input(app, speed);
    const bool continues = is_auto_walk_enabled(app) && app.jidou_muki != -1 && app.IsGchrPlyMove;
    const bool is_walking = chosen >= 0 || continues;
    update_autosave(app, is_walking);
    if (!is_walking) {
        stop_text_skipping(app);
        ClearCheckPlyHeightMLC(app);
    }
    if (chosen >= 0) return chosen;
    const int held_direction = key_vect_get(app, app.joy);
    return held_direction < 0 && is_auto_walk_enabled(app) ? app.jidou_muki : held_direction;
}

/// Returns the facing in which the party walks in this frame, or -1 if it doesn't walk.
int handle_direction_input(GameLib& app, int speed) {
    const bool walks_out_of_warp = app.worpWalk != 0;
    if (walks_out_of_warp) return app.gchr_muki[player_index(app)];
    if (app.movKey) return is_auto_walk_enabled(app) ? app.jidou_muki : -1;
    return handle_player_input(app, speed);
}

/// Turns the player to a new direction. Returns true if the player only turns in this frame: the
/// first turn on the spot takes a frame, so that the player can look around without walking.
bool turn_before_walking(GameLib& app, int direction) {
    const int num = player_index(app);
    if (direction == app.gchr_move_muki[num]) return false;
    set_facing(app, num, direction);
    return app.sys->player_old_mov == 0 && !app.ply_next_pos_key;
}

/// Ends a straight walk to a tapped place if the player hasn't moved for some frames.
void update_straight_walk_timeout(GameLib& app) {
    constexpr int kGiveUpFrames = 6;
    if (!taps_lead_straight(app)) return;
    ++app.ply_next_move_not_cnt;
    if (app.ply_next_move_not_cnt >= kGiveUpFrames) ply_next_pos_init(app);
}

/// If the player holds no key, stops it in front of harmful ground, unless that ground was tapped.
/// Routes to tapped places already avoid such ground.
bool stop_before_harmful_ground(GameLib& app, int direction, int step) {
    const bool tapped = app.ply_next_pos_key != 0;
    const bool is_automatic = !(app.joy & kDirections) && !app.worpWalk && on_foot(app) &&
                              (!tapped || taps_lead_straight(app));
    const PixelPosition from = position_of(app, player_index(app));
    if (!is_automatic || !is_step_into_harm(app, from, from + step * direction_of(direction)))
        return false;
    const PixelPosition goal = {app.ply_next_pos_disp_x, app.ply_next_pos_disp_y};
    if (tapped && should_avoid(app, {goal.x + kCellSize / 2, goal.y + kCellSize / 2})) return false;
    ply_next_pos_init(app);
    app.jidou_muki = -1;
    return true;
}

/// Stops the player at the edge of a hole. The player falls only after pushing towards the hole for
/// a moment.
bool stop_at_hole_edge(GameLib& app, int direction, int step, PixelPosition before) {
    constexpr int kPushFrames = 12, kLeapSteps = 4;
    const int num = player_index(app);
    const auto next_terrain = [&] {
        return terrain_ahead(app, num, app.gchr_object_x[num], app.gchr_object_y[num], direction);
    };
    if (!on_foot(app) || is_carried_by_floor(app, num) || !is_hole(app, next_terrain()))
        return false;
    set_character_position(app, num, before.x, before.y);
    update_straight_walk_timeout(app);
    if (stop_automatic_walk(app)) return true;
    ++app.cntPlayMoveStop;
    if (app.cntPlayMoveStop < kPushFrames) return true;
    app.cntPlayMoveStop = 0;
    gctrl_gchr_move(app, num, direction, kLeapSteps * step, kLeapSteps * step);
    return true;
}

void count_standstill(GameLib& app, bool moved) {
    constexpr int kMiniMapDelay = 16, kLevelUpdateFrame = 4;
    int& stopped_frames = app.cntPlayMoveStop;
    if (moved) {
        stopped_frames = 0;
        app.mini_map_wait = kMiniMapDelay;
        return;
    }
    shorten_slide_press(app);
    if (stopped_frames < kLevelUpdateFrame) {
        ++stopped_frames;
        if (stopped_frames == kLevelUpdateFrame) chr_height_set(app, player_index(app));
    }
    update_straight_walk_timeout(app);
}

/// Moves a player who stands only half in a door fully into it. Players usually slide sideways into
/// a gap by themselves, but a door in a wall isn't a gap.
void move_into_door(GameLib& app, int direction, int step, int speed) {
    const int num = player_index(app);
    const PixelPosition at = position_of(app, num);
    const bool is_horizontal = direction_of(direction).x != 0;
    const int adjacent_door =
        is_horizontal ? map_worp_chk(app, at.x, at.y - 1) : map_worp_chk(app, at.x - 1, at.y);
    if (adjacent_door < 0 || app.worp_muki[adjacent_door] != direction || !has_arrived(app, num))
        return;
    gctrl_gchr_move(app, num, is_horizontal ? facing::up : facing::left, step, speed);
}

/// Lets the player go through a door in which it already stands, for example after loading a save,
/// by continuing to push. Such a door isn't triggered by itself.
void push_through_door(GameLib& app, int direction, int step, int speed) {
    const int num = player_index(app);
    const PixelPosition at = position_of(app, num);
    const int door = map_worp_chk(app, at.x, at.y);
    if (door < 0) return move_into_door(app, direction, step, speed);
    if (app.now_hit_worp_idx < 0 || app.worp_muki[door] != direction) return;
    app.now_hit_worp_idx = -1;
    app.player_walk_end_flg |= walk_flag::arrived;
}

void store_slippery_push(GameLib& app, int direction, int step) {
    const int num = player_index(app);
    const int terrain =
        terrain_ahead(app, num, app.gchr_object_x[num], app.gchr_object_y[num], direction);
    if (is_slippery(app, terrain)) spc_key_set(app, app.joy & kDirections, 2 * kCellSize / step);
}

/// Makes a step in this direction, if nothing is in the way. `wanted_speed` is the speed at which
/// the player wants to walk.
void take_step(GameLib& app, int direction, int wanted_speed) {
    const int num = player_index(app);
    app.player_walk_end_flg |= walk_flag::walked;
    ply_pos_correct(app, num, wanted_speed);
    // The correction may have changed the player's pace.
    const int step = step_length(app), speed = chr_mov_spd_get(app);
    // This position is on the grid. A step that starts off the grid would go through walls.
    const PixelPosition before = position_of(app, num);
    gctrl_gchr_move(app, num, direction, step, speed);
    set(app, saved::player_facing, app.gchr_muki[num]);
    if (stop_at_hole_edge(app, direction, step, before)) return;
    const bool moved = position_of(app, num) != before;
    count_standstill(app, moved);
    // At the corner of a wall, a straight walk would move back and forth forever.
    const bool moved_back = position_of(app, num) == PixelPosition{app.ply_old_x, app.ply_old_y};
    if (moved && moved_back && app.ply_next_pos_key) update_straight_walk_timeout(app);
    if (!moved) push_through_door(app, direction, step, speed);
    if (app.scr_move_flg == 0) store_slippery_push(app, direction, step);
}

void walk_party(GameLib& app) {
    const int num = player_index(app), speed = chr_mov_spd_get(app);
    if (step_length(app) == 0) return;
    app.gchr_think_cnt[num] = 0;
    const int direction = handle_direction_input(app, speed);
    if (UpdateRailMove(app)) return;
    set(app, saved::player_facing, app.gchr_muki[num]);
    if (direction < 0) {
        app.gchr_stp_cnt[num] = app.ply_jmp_cnt = 0;
        app.cntPlayMoveStop = 0;
        return;
    }
    if (turn_before_walking(app, direction) || stop_before_harmful_ground(app, direction, speed))
        return;
    if (is_auto_walk_enabled(app) && !app.ply_next_pos_key) {
        app.jidou_muki = static_cast<std::int8_t>(direction);
    }
    take_step(app, direction, speed);
}

/// Handles the zoom of the map. Returns true if this takes up the frame. When the player wants to
/// do something, the map first returns to its normal size. A tap is handled at once, for the place
/// that the player saw there.
bool handle_zoom(GameLib& app) {
    gameSystem& sys = *app.sys;
    if (sys.pinch_flg) {
        apply_pinch_zoom(app);
        return true;
    }
    const bool is_tapping = sys.touch_start().is_set() && !has_second_finger(app);
    const bool has_input = app.joyTrg || (app.joy & kDirections) || is_tapping;
    if (!has_input) return false;
    constexpr int kZoomFrames = 6;
    const bool has_started_zoom = zoom_to_default(app, kZoomFrames);
    if (!has_started_zoom || is_tapping) return false;
    ply_next_pos_init(app);
    app.joy = app.joyTrg = app.joyNowTrg = 0;
    app.magTrg = 0;
    return true;
}

/// Ends the chase of a character that runs around until it is caught, and returns whether it did.
/// The party catches the character by the confirm key beside it, or by a tap on it. If the party
/// walks far away, it has given up, and `battle_lost` reports that to the scene.
bool try_catch_character(GameLib& app) {
    constexpr int kKeyReach = 100, kTapReach = 88, kEscapeDistance = 14 * kCellSize;
    const std::optional<PixelPosition> tap =
        is_finger_on_button(app) ? std::nullopt : current_click(app);
    const auto is_near = [&](int num, PixelPosition at, int reach) {
        return std::abs(app.gchr_x[num] - at.x) + std::abs(app.gchr_y[num] - at.y) < reach;
    };
    for (int num = 1; num < app.eveChrCnt; ++num) {
        const bool key_pressed =
            app.joyNowTrg & kSelect && is_near(num, position_of(app, player_index(app)), kKeyReach);
        const bool tapped =
            tap && is_near(num, {tap->x - kCellSize / 2, tap->y - kCellSize / 2}, kTapReach);
        const bool gave_up = !is_near(num, position_of(app, player_index(app)), kEscapeDistance);
        const bool ends_chase = key_pressed || tapped || gave_up;
        if (!ends_chase || !catch_character(app, num)) continue;
        set(app, saved::battle_lost, gave_up);
        return true;
    }
    return false;
}

/// Runs everything that the party does while no script moves it.
void update_player_actions(GameLib& app) {
    const int num = player_index(app);
    if (on_world_map(app)) {
        set(app, saved::map_marker_x, app.gchr_x[num]);
        set(app, saved::map_marker_y, app.gchr_y[num]);
    }
    set(app, saved::leader_flag_bit, num + 1);
    if (app.iniMesFlg) {  // the map begins with a message or another event
        request_event(app, app.iniMesFlg == 1 ? event_kind::talk : event_kind::map_entry);
        app.iniMesFlg = 0;
        return;
    }
    app.worpWalkOld = app.worpWalk;
    if (finish_step(app) || app.encounter_transition_mode) return;
    end_talk(app);
    const int character = update_character_ahead(app);
    if (app.scr_msg_wait) {  // in this scene, the player walks in order to catch a character
        if (try_catch_character(app)) return;
        handle_pace_key(app);
        return walk_party(app);
    }
    if (handle_zoom(app)) return;
    if (FieldMenuCtrl(app) || handle_engine_menu_key(app)) return;
    if (!app.worpWalk && handle_talk(app, character)) return;
    walk_party(app);
}

/// Ends the walk to a tapped place when any key is pressed, even between two corners of the route.
/// While the player steers by keys, a finger that rests on the screen doesn't start a walk.
void end_route_on_key(GameLib& app) {
    const bool on_the_way = app.ply_next_pos_x != -1 || app.ply_next_pos_y != -1;
    if (on_the_way && (app.joy | app.joyTrg | bar_and_map_keys(app))) ply_next_pos_init(app);
    if (!uses_pad(app) && app.joy & kDirections && is_long_touch(app))
        app.sys->nowTapMoveCancelArea = true;
}

void update_player_control(GameLib& app) {
    if (!is_scene_running(app)) {
        end_party_actions(app);
        const bool has_started_event =
            !is_off_ground(app) && (PopUpMessageSet(app) || sub_quest_event_set(app));
        if (has_started_event) return;
        set(app, saved::screen_fill, 0);  // only scenes can keep the screen dark
    }
    update_timers_and_leader(app);
    if (move_play_chk(app, player_index(app))) return;
    store_arrival_event(app);
    if (update_airship(app)) return;
    if (TopChrChgCtrl(app)) return buffer_buttons(app);
    if (update_player_fall(app)) return;
    app.sftKeyChg = soft_key_label::menu;
    app.sftKeyChg2 = soft_key_label::map;
    end_route_on_key(app);
    buffer_confirm_key(app);
    if (update_leader_movement(app)) {
        buffer_click(app);
        buffer_buttons(app);
        buffer_pace_key(app);
    } else {
        apply_buffered_buttons(app);
        update_player_actions(app);
        if (app.sys->route_key_wait == 0) app.sys->buffered_input.click = {};
    }
    const bool can_ground_hurt = has_arrived(app, player_index(app)) && !is_scene_running(app);
    if (can_ground_hurt) app.dmg_yuka_chk = 1;
    DamageYukaCtrl(app);
}

/// After an event, moves the party to a free corner of the route grid, because routes start there.
/// After loading a save, the party stays where it is, even if the position triggers an event on
/// every arrival.
void align_to_route_grid(GameLib& app) {
    const bool after_event =
        app.event_after_chk_time > 0 && app.scr_msg_idx == -1 && app.scr_msg_wait == 0;
    if (!after_event || app.game_load_tap || !taps_find_routes(app)) return;
    const int num = player_index(app), cell = route_cell_size(app);
    if (!has_arrived(app, num) || is_carried_by_floor(app, num)) return;
    // Prefers the corner ahead, because going back would trigger the same event again.
    const Direction direction = direction_of(app.gchr_muki[num]);
    const int to_next_corner = cell - 1, to_previous_corner = 0;  // before rounding down
    for (const int offset : {to_next_corner, to_previous_corner}) {
        const PixelPosition corner = {
            round_down(app.gchr_x[num] + (direction.x > 0 ? offset : 0), cell),
            round_down(app.gchr_y[num] + (direction.y > 0 ? offset : 0), cell)};
        if (!can_stand(app, num, corner) ||
            is_blocked(app, mov_hit_chk(app, num, corner.x, corner.y, app.gchr_muki[num])))
            continue;
        set_target(app, num, corner);
        return;
    }
}

/// Turns off the on-screen pad when the player clicks on the map, if the game had turned the pad on
/// by itself. A player who began with touch may use the mouse later.
void hide_pad_on_mouse_click(GameLib& app) {
    const Point touch_point = app.sys->touch_start();
    const bool by_mouse = app.sys->devices && app.sys->devices->touches().empty();
    const bool on_map =
        touch_point.is_set() && !is_finger_on_button(app) && !is_over_button(app, touch_point);
    if (by_mouse && on_map && !is_scene_running(app)) disable_auto_enabled_pad(app);
}

/// Updates what depends on the player's movement in this frame. `before` is the player's previous
/// position.
void handle_movement(GameLib& app, PixelPosition before) {
    app.game_load_tap = false;
    // Moving a few pixels, to the grid and back, doesn't count as leaving the character that has
    // just spoken.
    if (app.talk_cooldown == 0) app.last_talked_to = -1;
    if (app.joy & kDirections)
        app.confirm_cooldown = 0;  // walking makes the confirm key work again
    constexpr int kStandingDelay = 3;
    app.ply_move_wait = kStandingDelay;
    app.ply_old_x = static_cast<std::int16_t>(before.x);
    app.ply_old_y = static_cast<std::int16_t>(before.y);
    // A player who is carried by a belt, slides or jumps meets no enemies. Otherwise a save made
    // after the battle would continue in the middle of the ledge.
    constexpr std::uint32_t kInvoluntaryMovement =
        character_flag::knocked_back | character_flag::scripted;
    if (!has_flags(app, player_index(app), kInvoluntaryMovement) && !is_jumping(app))
        encounter_chk(app);
}

}  // namespace

void gctrl_player_main(GameLib& app) {
    hide_pad_on_mouse_click(app);
    align_to_route_grid(app);
    count_down(app.event_after_chk_time);
    count_down(app.key_dir_wait);
    const PixelPosition before = position_of(app, player_index(app));
    update_player_control(app);
    app.IsGchrPlyMove = position_of(app, player_index(app)) != before;
    if (app.IsGchrPlyMove) {
        handle_movement(app, before);
    } else {
        count_down(app.ply_move_wait);
    }
}

bool is_on_pending_event(GameLib& app) {
    if (app.ply_atr_now_eve_set_flg) return false;
    const PixelPosition at = position_of(app, player_index(app));
    const int character = gctrl_chr_idx_search_sub(app, player_index(app), at.x, at.y);
    return character >= 0 && character != app.worp_chr_idx && character != app.now_hit_chr_num &&
           character != app.bk_talk_id;
}

}  // namespace seirinki
