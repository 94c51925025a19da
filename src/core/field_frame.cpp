#include "core/field_frame.h"

#include <algorithm>
#include <utility>

#include "common/travel.h"
#include "core/ending.h"
#include "core/feature_requests.h"
#include "core/interrupted_route.h"
#include "core/menu_frame.h"
#include "effects/bloom.h"
#include "effects/requests.h"
#include "field/actors/autosave.h"
#include "field/actors/balloons.h"
#include "field/actors/carrying.h"
#include "field/actors/character_flags.h"
#include "field/actors/crossings.h"
#include "field/actors/floors.h"
#include "field/actors/followers.h"
#include "field/actors/frame.h"
#include "field/actors/jumps.h"
#include "field/actors/map_change.h"
#include "field/actors/move_slots.h"
#include "field/actors/press_buffer.h"
#include "field/actors/steps.h"
#include "field/map/encounters.h"
#include "field/map/ground.h"
#include "field/map/map_drawing.h"
#include "field/map/view_moves.h"
#include "field/map/views.h"
#include "platform/adverts.h"
#include "platform/sound.h"
#include "render/shapes.h"
#include "script/field_lock.h"
#include "script/interpreter.h"
#include "script/message.h"
#include "script/message_drawing.h"
#include "script/news_balloons.h"
#include "script/transitions.h"
#include "script/waiting_scenes.h"
#include "state/event_kinds.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

/// Runs the iris transition that hides a warp, within the map or to another one.
void run_iris(GameLib& app) {
    constexpr int kMainView = 0;
    if (!app.efe_wait_pha) return;
    if (app.efe_wait_pha == iris_step::closed) {
        // The iris opens around the party, so the view needs the party's position.
        v2_scr_push(app, kMainView);
        gctrl_scroll_map(app, app.gchr_x[app.v2_scr_chr], app.gchr_y[app.v2_scr_chr],
                         app.scr_put_dot_size_x, app.scr_put_dot_size_y);
        v2_scr_pop(app, kMainView);
        update_companions(
            app);  // companions and carried objects must be in place when the iris opens
        update_carried(app);
        efe_wait_set(app, iris_step::opening);
    }
    disp_efe_ctrl(app);
}

/// Starts the event of a character that has reached the end of its path (`npc_eve_req`), as soon as
/// the player stands still.
void start_pending_event(GameLib& app) {
    constexpr int kAfterMove = 4;
    const int num = app.plyIdx;
    const bool is_standing =
        app.gchr_x[num] == app.gchr_object_x[num] && app.gchr_y[num] == app.gchr_object_y[num];
    if (app.npc_eve_req == -1 || get(app, saved::event_request) ||
        app.player_walk_end_flg == walk_flag::all || !is_standing)
        return;
    set(app, saved::event_kind, 0);
    set(app, saved::event_target, kNoEventCharacter);
    set(app, saved::event_initiator, std::exchange(app.npc_eve_req, -1));
    set(app, saved::event_request, kAfterMove);
    set(app, saved::event_running, 1);
}

/// Runs a transition and returns true while it keeps the party from moving. The transition of an
/// encounter leads into the battle.
bool run_blocking_transition(GameLib& app) {
    if (app.scr_msg_wait || !is_transition_running(app)) return false;
    disp_efe_ctrl(app);
    if (is_transition_running(app)) return true;
    constexpr int kLeadsToBattle = 1;
    if (std::exchange(app.encounter_transition_mode, 0) == kLeadsToBattle) {
        ImageEffectOff(app);
        app.gamPha = kPhaseBattleStart;
    }
    app.efe_draw_flg = 0;
    return true;
}

/// Lets the party act in a frame in which no event blocks the field. Returns false if nothing else
/// may happen in this frame.
bool update_free_party(GameLib& app) {
    const bool resets_encounters = std::exchange(app.encounter_init_flg, 0) != 0;
    if (resets_encounters && app.map_emy_flg) encounter_init(app);
    if (run_blocking_transition(app)) {
        if (!app.encounter_transition_mode) buffer_early_input(app);
        return false;
    }
    if (!app.scr_msg_wait && has_arrived(app, app.plyIdx) && !is_off_ground(app))
        resume_waiting_scene(app);
    // A scene that has just started by itself keeps the party from acting in this frame. If a menu
    // opened over it now, the scene would never end.
    if (Scr_lock_chk(app)) return true;
    if (!app.scr_msg_wait) resume_interrupted_route(app);
    update_party(app);
    if (app.scr_msg_wait) interrupt_route(app);
    return true;
}

}  // namespace

void fill_between_maps(GameLib& app) {
    constexpr int kWhite = 2;
    const bool is_white = get(app, saved::map_change_colour) == kWhite;
    fill_screen(app, is_white ? 0xffffffff : 0xff000000);
}

void run_scr(GameLib& app) {
    const bool had_moving_characters = app.move_chr_flg, has_message = is_message_open(app);
    run_scr_work_clr(app);
    scr_go(app);
    if (app.eveChrCnt == 0) return;
    const bool locked = Scr_lock_chk(app);
    if (app.mnuFlg) return menu_ctrl(app);
    if (is_scene_running(app)) request_autosave(app);
    run_iris(app);
    if (app.scr_msg_idx == -1 && !app.scr_msg_wait) {
        update_floors(app);
        jidou_yuka_mov_chk(app);
    }
    start_pending_event(app);
    constexpr int kBalloonUpdateFrames = 16;
    if (app.sysTim % kBalloonUpdateFrames == 0) update_event_balloons(app);
    fukidasi_ctrl(app, kBalloonTick);
    fairy_end_ctrl(app);
    // `has_message` is also true in the frame in which a conversation ends: the key press that has
    // ended it must not start anything on the field.
    if (locked || has_message) interrupt_route(app);
    if (!locked) {
        const bool can_continue = update_free_party(app);
        if (!can_continue) return;
    }
    UpdateMultiLevelCrossing(app);
    view_scrl_ctrl(app);
    // If enemies appear or a menu opens, no character starts anything else in this frame. A scene
    // would stop the swirl that leads into the battle, and the party would wait forever for the
    // swirl to end.
    if (!locked && (app.encounter_transition_mode || app.mnuFlg)) return;
    update_characters(app, locked);
    tefe_chase_ctrl(app);
    constexpr bool kIncludePending = false;
    if (had_moving_characters && !chr_move_chk(app, kIncludePending)) app.move_chr_flg = false;
}

void paint_scr(GameLib& app) {
    if (app.eveChrCnt == 0) return fill_between_maps(app);
    gctrl_v2_ctrl_draw(app);
    if (!msg_game_ctrl(app)) return cock_disp(app);
    efe_control(app);
    draw_req_effect(app);
    cock_disp(app);
}

void game_end_chk(GameLib& app) {
    const int request = get(app, saved::map_change_request);
    if (app.efe_wait_pha == iris_step::closing || request == map_request::none) return;
    if (request == map_request::screen_held_next_frame)
        return set(app, saved::map_change_request, map_request::screen_held);
    const bool keeps_music = request == map_request::other_map || request >= map_request::ending;
    if (!keeps_music) bgm_stop(app);
    fill_between_maps(app);
    if (request != map_request::other_map) {
        app.fldNum = app.plaNum = -1;
        set(app, saved::no_save_area, 0);
    }
    switch (request) {
        case map_request::title:
            app.gamPha = kPhaseTitleSetUp;
            RequestShowGameAds(app, TypeGameAds::TitleRet);
            break;
        case map_request::reload:
            cancel_tap_walk(app);
            app.worpWalk = kForcedSteps;
            app.gamPha = kPhaseMapChange;
            break;
        case map_request::other_map:
            if (!Scr_lock_chk(app)) RequestShowGameAds(app, TypeGameAds::MapWarp);
            prepare_map_change(app);
            app.gamPha = kPhaseMapChange;
            break;
        case map_request::story_cleared:
            continue_after_roll(app);
            break;
        case map_request::ending:
        case map_request::alternative_ending:
            app.gamPha = kPhaseStaffRoll;
            app.proPha = 0;
            break;
        default:
            app.not_flip_cnt = 0;
            return;
    }
    set(app, saved::map_change_request, map_request::none);
}

}  // namespace seirinki
