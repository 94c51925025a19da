#include "core/feature_requests.h"

#include <optional>
#include <string>

#include "common/text.h"
#include "core/device_phases.h"
#include "effects/map_look.h"
#include "features/shop.h"
#include "field/map/map_names.h"
#include "menu/menu_ground.h"
#include "platform/sound.h"
#include "runtime/log.h"
#include "script/message_drawing.h"
#include "script/portraits.h"
#include "script/transitions.h"
#include "state/game_system.h"
#include "state/save_map.h"
#include "ui/framework/bridge.h"
#include "ui/screens/shop/shop.h"

namespace seirinki {
namespace {

using XdGUI::EPrefab;
using XdGUI::ETransition;
namespace Bridge = XdGUI::Bridge;

enum State : int { kFinished = 1, kAsked = 2, kRuns = 3 };

/// Values of `feature_kind`. Any other value, and also `kTalk`, ends the feature at once and writes
/// a line to the log.
enum Feature : int {
    kBattle = 0,
    kShop = 1,
    kStoryBattle = 2,
    kTalk = 4,
    kArena = 5,
    kResume = 7,  ///< starts the last battle again
    kMember = 8,
    kReview = 9,
    kPremiumDraw = 10,
    kLure = 11,
    kLureAgain = 12,
    kWorldMap = 13,
    kThawRoom = 14,
    kEndBattle = 18,
    kOtherBattle = 19,
};

constexpr int kBackLabel = 2;

void finish(GameLib& app) {
    set(app, place::feature_state, kFinished);
    set(app, place::feature_kind, 0);
    app.not_flip_cnt = 2;
}

void soft_keys(GameLib& app, int left, int right) {
    app.sftKeyChg = left;
    app.sftKeyChg2 = right;
}

void forget_skipping(GameLib& app) {
    set(app, place::skip_text, 0);
    Bup_skip_reset(app);
}

void start_battle(GameLib& app) {
    constexpr int kFrames = 24, kAlarm = 33;
    efe_set(app, kCurtain, kFrames);
    app.cptDrw &= ~kDrawWindow;
    snd_req_sub(app, kAlarm, kChannelEffect);
    app.bk_HenMsgGamNum = static_cast<std::int16_t>(get(app, place::feature_kind));
    forget_skipping(app);
}

void run_battle_curtain(GameLib& app) {
    if (transition_runs(app)) disp_efe_ctrl(app);
    if (!transition_runs(app)) {
        app.gamPha = kPhaseBattleStart;
        ImageEffectOff(app);
        soft_keys(app, 0, 0);
    }
    app.cptDrw &= ~(kDrawWindow | kDrawText);
}

/// Returns the screen of a feature that consists of a single screen, or nothing for other features.
/// When the screen closes, the event continues. A screen that opens further pages must have the
/// same layer here as in `ui/screens/page_table.cpp`.
std::optional<XdGUI::Opening> screen_of(int kind) {
    switch (kind) {
        case kArena:
            return XdGUI::Opening{.screen = EPrefab::Game01_Arena02, .layer = 1};
        case kMember:
            return XdGUI::Opening{.screen = EPrefab::MemberChoice, .layer = 1};
        case kPremiumDraw:
            return XdGUI::Opening{.screen = EPrefab::Menu11_ShopGatya_Top, .layer = 2};
        case kLure:
        case kLureAgain:
            return XdGUI::Opening{.screen = EPrefab::Game01_Call, .layer = 1};
        case kThawRoom:
            return XdGUI::Opening{.screen = EPrefab::Menu06_Hatake, .layer = 1};
        case kWorldMap:
            return XdGUI::Opening{.screen = EPrefab::Game01_Walk, .layer = 0};
        default:
            return std::nullopt;
    }
}

/// Opens a screen over the field by calling `open`, and shows the back key.
template <class Open>
void start_pastime(GameLib& app, Open open) {
    constexpr int kFadeSpeed = 8;
    if (Bridge::IsRunning(app)) return;
    MapNameReset(app);
    Bridge::SetFadeSpeed(app, kFadeSpeed);
    open();
    soft_keys(app, kBackLabel, 0);
    app.scr_msg_skip_disp_flg = 0;
    Bridge::BackBtn::Init(app, false);
    app.sys->shared_data.key_spr_not_draw = 1;
}

void start_screen(GameLib& app, XdGUI::Opening screen) {
    screen.trans = ETransition::FadeLayer;
    start_pastime(app, [&] { Bridge::XdGUIBegin(app, std::move(screen)); });
}

void start_shop(GameLib& app) {
    start_pastime(app, [&] {
        shop_req(app, trade_of(app), app.shopID, get(app, place::shop_level));
        XdGUI::show_shop(app);
    });
}

void run_pastime(GameLib& app, int kind) {
    if (Bridge::IsRunning(app)) {
        app.cptDrw |= kScreenCovers;
        if (kind == kMember) return;  // the scene stays visible behind the choice of a member
        return kind == kThawRoom ? draw_ice_back(app) : draw_menu_back(app, 100);
    }
    if (kind == kThawRoom) forget_ice_back(app);
    app.cptDrw &= ~kScreenCovers;
    app.sys->shared_data.key_spr_not_draw = 0;
    finish(app);
}

void start(GameLib& app, int kind) {
    switch (kind) {
        case kBattle:
        case kStoryBattle:
        case kEndBattle:
        case kOtherBattle:
            return start_battle(app);
        case kShop:
            return start_shop(app);
        case kTalk:
            return forget_skipping(app);
        default:
            if (const auto screen = screen_of(kind)) start_screen(app, *screen);
    }
}

void run(GameLib& app, int kind) {
    switch (kind) {
        case kBattle:
        case kStoryBattle:
        case kEndBattle:
        case kOtherBattle:
            return run_battle_curtain(app);
        case kShop:
            if (!Bridge::IsRunning(app)) XdGUI::leave_shop(app);
            return run_pastime(app, kind);
        case kReview:
            review_jump_set(app);
            set(app, place::review_opened, 1);
            return finish(app);
        default:
            if (screen_of(kind)) return run_pastime(app, kind);
            rt::log("an event has requested feature " + std::to_string(kind) +
                    ", which doesn't exist");
            finish(app);
    }
}

/// Replaces the request `kResume` with a request for the last battle.
void resume_battle(GameLib& app) {
    app.cptDrw &= ~kDrawWindow;
    set(app, place::feature_kind, app.bk_HenMsgGamNum);
}

}  // namespace

bool msg_game_ctrl(GameLib& app) {
    const int state = get(app, place::feature_state);
    if (state != kAsked && state != kRuns) return true;
    const bool resumes = state == kAsked && get(app, place::feature_kind) == kResume;
    if (resumes) {
        resume_battle(app);
    } else if (state == kAsked) {
        start(app, get(app, place::feature_kind));
    }
    set(app, place::feature_state, kRuns);
    run(app, get(app, place::feature_kind));
    return !resumes;
}

bool in_thaw_room(const GameLib& app) {
    return get(app, place::feature_state) == kRuns && get(app, place::feature_kind) == kThawRoom;
}

}  // namespace seirinki
