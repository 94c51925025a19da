/*
 * Carries out what an event asks for through two saved values, the state of the request and the
 * number of the feature. `msg_game_ctrl` is polled while the field is painted: it starts a new
 * request and runs it in the same call, and later calls only run it. A screen lasts until the UI
 * bridge stops running, a battle takes over by a change of `gamPha`, and the review page is done
 * in one call. Screens and the review page end in `finish_feature`, which marks the request as
 * finished.
 */
#include "core/feature_requests.h"

#include <optional>
#include <string>

#include "activities/shop.h"
#include "common/text.h"
#include "core/external_link_phases.h"
#include "effects/bloom.h"
#include "field/map/map_names.h"
#include "input/key_masks.h"
#include "menu/menu_background.h"
#include "platform/sound.h"
#include "runtime/log.h"
#include "script/message_drawing.h"
#include "script/portraits.h"
#include "script/transitions.h"
#include "state/features.h"
#include "state/game_system.h"
#include "state/save_layout.h"
#include "ui/framework/bridge.h"
#include "ui/screens/shop/shop.h"

namespace seirinki {
namespace {

using XdGUI::EPrefab;
using XdGUI::ETransition;
namespace Bridge = XdGUI::Bridge;

void finish_feature(GameLib& app) {
    set(app, saved::feature_request_state, feature_state::finished);
    set(app, saved::requested_feature, 0);
    // Keeps this pass and the next two off the screen, so the event can move on before the next
    // picture.
    app.not_flip_cnt = 2;
}

void set_soft_keys(GameLib& app, int left, int right) {
    app.sftKeyChg = left;
    app.sftKeyChg2 = right;
}

void reset_text_skipping(GameLib& app) {
    set(app, saved::is_skipping_text, 0);
    Bup_skip_reset(app);
}

void start_battle_curtain(GameLib& app) {
    constexpr int kFrames = 24, kAlarm = 33;
    efe_set(app, kCurtain, kFrames);
    app.cptDrw &= ~kDrawWindow;
    snd_req_sub(app, kAlarm, kChannelEffect);
    // A later `feature::retry_battle` overwrites `requested_feature`, so the number of this battle
    // is kept separately for `retry_last_battle`.
    app.bk_HenMsgGamNum = static_cast<std::int16_t>(get(app, saved::requested_feature));
    reset_text_skipping(app);
}

void run_battle_curtain(GameLib& app) {
    if (is_transition_running(app)) disp_efe_ctrl(app);
    // Asked again because `disp_efe_ctrl` may just have ended the curtain. The battle phase is
    // then set in this same frame, without a frame of bare field in between. The request itself
    // stays in the running state.
    if (!is_transition_running(app)) {
        app.gamPha = kPhaseBattleStart;
        ImageEffectOff(app);
        set_soft_keys(app, soft_key_label::none, soft_key_label::none);
    }
    app.cptDrw &= ~(kDrawWindow | kDrawText);
}

/// Returns the screen of a feature that consists of a single screen, or nothing for other features.
/// When the screen closes, the event continues. A screen that opens further pages must have the
/// same layer here as in `ui/screens/page_table.cpp`.
std::optional<XdGUI::ScreenRequest> feature_screen(int kind) {
    // `run_feature` also uses the result to test whether `run_feature_screen` may handle a kind. A
    // further feature with a single screen therefore needs only a case here, as long as it isn't a
    // battle.
    switch (kind) {
        case feature::arena:
            return XdGUI::ScreenRequest{.screen = EPrefab::Game01_Arena02, .layer = 1};
        case feature::member_choice:
            return XdGUI::ScreenRequest{.screen = EPrefab::MemberChoice, .layer = 1};
        case feature::premium_draw:
            return XdGUI::ScreenRequest{.screen = EPrefab::Menu11_ShopGatya_Top, .layer = 2};
        case feature::lure:
        case feature::full_lure:
            return XdGUI::ScreenRequest{.screen = EPrefab::Game01_Call, .layer = 1};
        case feature::thaw_room:
            return XdGUI::ScreenRequest{.screen = EPrefab::Menu06_Hatake, .layer = 1};
        case feature::world_map:
            return XdGUI::ScreenRequest{.screen = EPrefab::Game01_Walk, .layer = 0};
        default:
            return std::nullopt;
    }
}

/// Opens a screen over the field by calling `open`, and shows the back key.
template <class Open>
void open_over_field(GameLib& app, Open open) {
    constexpr int kFadeSpeed = 8;
    if (Bridge::IsRunning(app)) return;
    MapNameReset(app);
    Bridge::SetFadeSpeed(app, kFadeSpeed);
    open();
    set_soft_keys(app, soft_key_label::back, soft_key_label::none);
    app.scr_msg_skip_disp_flg = 0;
    Bridge::BackBtn::Init(app);
    // Stays set while the screen is open; `run_feature_screen` clears it after the screen has
    // closed.
    app.sys->shared_data.key_spr_not_draw = 1;
}

void open_feature_screen(GameLib& app, XdGUI::ScreenRequest screen) {
    screen.trans = ETransition::FadeLayer;
    // The lambda may move from `screen` because `open_over_field` calls it at most once, and
    // before this function returns.
    open_over_field(app, [&] { Bridge::XdGUIBegin(app, std::move(screen)); });
}

void open_shop_feature(GameLib& app) {
    open_over_field(app, [&] {
        shop_req(app, current_trade(app), app.shopID, get(app, saved::shop_level));
        XdGUI::open_shop(app);
    });
}

void run_feature_screen(GameLib& app, int kind) {
    // This is already asked in the call that opened the screen. The bridge must therefore count as
    // running right after the opening, or the request would be finished at once.
    if (Bridge::IsRunning(app)) {
        app.cptDrw |= kScreenOverWindow;
        if (kind == feature::member_choice)
            return;  // the scene stays visible behind the choice of a member
        return kind == feature::thaw_room ? draw_ice_background(app) : draw_menu_back(app, 100);
    }
    if (kind == feature::thaw_room) free_ice_background(app);
    app.cptDrw &= ~kScreenOverWindow;
    app.sys->shared_data.key_spr_not_draw = 0;
    finish_feature(app);
}

void start_feature(GameLib& app, int kind) {
    if (feature::is_battle(kind)) return start_battle_curtain(app);
    switch (kind) {
        case feature::shop:
            return open_shop_feature(app);
        case feature::talk:
            return reset_text_skipping(app);
        default:
            if (const auto screen = feature_screen(kind)) open_feature_screen(app, *screen);
    }
}

void run_feature(GameLib& app, int kind) {
    if (feature::is_battle(kind)) return run_battle_curtain(app);
    switch (kind) {
        case feature::shop:
            // The clean-up has to happen here, because once the bridge has stopped,
            // `run_feature_screen` finishes the request in this same call and the shop isn't
            // visited again.
            if (!Bridge::IsRunning(app)) XdGUI::clean_up_after_shop(app);
            return run_feature_screen(app, kind);
        case feature::review:
            review_jump_set(app);
            set(app, saved::review_opened, 1);
            return finish_feature(app);
        default:
            if (feature_screen(kind)) return run_feature_screen(app, kind);
            rt::log("an event has requested feature " + std::to_string(kind) +
                    ", which doesn't exist");
            // Without this, the state would stay at running and the message would be logged again
            // in every field frame.
            finish_feature(app);
    }
}

/// Replaces the request `feature::retry_battle` with a request for the last battle.
void retry_last_battle(GameLib& app) {
    // `start_feature` is skipped for a retry, so no new curtain or alarm is set. If no transition
    // is running, `run_battle_curtain` enters the battle phase in the same call.
    app.cptDrw &= ~kDrawWindow;
    set(app, saved::requested_feature, app.bk_HenMsgGamNum);
}

}  // namespace

bool msg_game_ctrl(GameLib& app) {
    const int state = get(app, saved::feature_request_state);
    // With nothing to run, true lets `paint_scr` draw its effects as usual.
    if (state != feature_state::requested && state != feature_state::running) return true;
    const int kind = get(app, saved::requested_feature);
    const bool is_new = state == feature_state::requested;
    const bool is_retry = is_new && kind == feature::retry_battle;
    if (is_retry)
        retry_last_battle(app);
    else if (is_new)
        start_feature(app, kind);
    set(app, saved::feature_request_state, feature_state::running);
    // The state must be set to running before this call. `run_feature` may finish the request at
    // once, as for the review page, and setting the state afterwards would overwrite that.
    run_feature(app, get(app, saved::requested_feature));  // a retry has changed the request
    return !is_retry;
}

// Both values are needed: a request for the room that hasn't been started yet doesn't count.
bool in_thaw_room(const GameLib& app) {
    return get(app, saved::feature_request_state) == feature_state::running &&
           get(app, saved::requested_feature) == feature::thaw_room;
}

}  // namespace seirinki
