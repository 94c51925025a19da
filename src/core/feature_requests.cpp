#include "core/feature_requests.h"

#include <string>

#include "core/device_phases.h"
#include "effects/map_look.h"
#include "field/map/map_names.h"
#include "party/roster.h"
#include "platform/sound.h"
#include "runtime/log.h"
#include "script/message_drawing.h"
#include "script/portraits.h"
#include "script/transitions.h"
#include "state/game_system.h"
#include "state/save_map.h"
#include "ui/framework/bridge.h"

namespace seirinki {
namespace {

using XdGUI::EPrefab;
using XdGUI::ETransition;
namespace Bridge = XdGUI::Bridge;

enum State : int { kFinished = 1, kAsked = 2, kRuns = 3 };

/// `feature_kind`; the others wait for somebody else to end them.
enum Feature : int {
    kBattle = 0,
    kShop = 1,
    kStoryBattle = 2,
    kTalk = 4,
    kArena = 5,
    kResume = 7,  ///< the battle from before
    kPartyChoice = 8,
    kReview = 9,
    kPremiumDraw = 10,
    kLure = 11,
    kLureAgain = 12,
    kWorldMap = 13,
    kLastBattle = 18,
    kOtherBattle = 19,
};

constexpr int kBackLabel = 2, kCancelLabel = 3;
constexpr int kArenaCovers = 0x40000, kLureCovers = 0x400000, kDrawCovers = 0x4000000;

void finish(GameLib& app) {
    set(app, place::feature_state, kFinished);
    set(app, place::feature_kind, 0);
    app.not_flip_cnt = 2;
}

/// Without the room that makes it, the event goes on as if it were over.
void not_there_yet(GameLib& app, const char* what) {
    rt::log_once(std::string(what) + " is not there yet: the event goes on");
    finish(app);
}

void run_menu(GameLib& app, void (*control)(GameLib&), const char* what) {
    control ? control(app) : not_there_yet(app, what);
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
    app.map_rewrite_flg = 1;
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

/// A screen over the field, with the key that leads back.
void open_screen(GameLib& app, XdGUI::Opening screen, int fade_speed) {
    screen.trans = ETransition::FadeLayer;
    Bridge::SetFadeSpeed(app, fade_speed);
    Bridge::XdGUIBegin(app, std::move(screen));
    soft_keys(app, kBackLabel, 0);
    app.scr_msg_skip_disp_flg = 0;
    Bridge::BackBtn::Init(app, false);
}

/// A pastime is one screen; the event goes on when it has closed.
void start_pastime(GameLib& app, XdGUI::Opening screen) {
    if (Bridge::IsRunning(app)) return;
    open_screen(app, std::move(screen), 8);
    app.sys->shared_data.key_spr_not_draw = 1;
    app.menuBupLoadFlg = true;
}

void run_pastime(GameLib& app, int covers) {
    app.cptDrw |= covers;
    if (Bridge::IsRunning(app)) return;
    app.sys->shared_data.key_spr_not_draw = 0;
    app.menuBupLoadFlg = false;
    finish(app);
}

void start_party_choice(GameLib& app) {
    app.selGrp = app.selSys = app.itemIdx = app.itemIdxSta = 0;
    soft_keys(app, kCancelLabel, 0);
    app.player_max = static_cast<std::int8_t>(player_num_get(app));
    app.selVec = app.selNum = app.selLoopMode = 0;
    app.selXlen = 1;
    app.selMax = 4;
}

void start_world_map(GameLib& app) {
    soft_keys(app, kBackLabel, 0);
    MapNameReset(app);
    app.sys->shared_data.key_spr_not_draw = 1;
    if (const auto open = app.sys->features.menu_warp_init) open(app);
}

void start(GameLib& app, int kind) {
    switch (kind) {
        case kBattle:
        case kStoryBattle:
        case kLastBattle:
        case kOtherBattle:
            return start_battle(app);
        case kShop:
            if (const auto open = app.sys->features.menu_shop_init)
                open(app, get(app, place::monster_group));
            return;
        case kTalk:
            return forget_skipping(app);
        case kArena:
            return start_pastime(app, {.screen = EPrefab::Game01_Arena02, .layer = 1});
        case kPartyChoice:
            return start_party_choice(app);
        case kPremiumDraw:
            return start_pastime(app, {.screen = EPrefab::Menu11_ShopGatya_Top, .layer = 2});
        case kLure:
        case kLureAgain:
            return start_pastime(app, {.screen = EPrefab::Game01_Call, .layer = 1});
        case kWorldMap:
            return start_world_map(app);
        default:
            return;
    }
}

void run(GameLib& app, int kind) {
    const FeaturesForEvents& features = app.sys->features;
    switch (kind) {
        case kBattle:
        case kStoryBattle:
        case kLastBattle:
        case kOtherBattle:
            return run_battle_curtain(app);
        case kShop:
            app.sftKeyChg = kBackLabel;
            return run_menu(app, features.menu_shop_ctrl, "the shop");
        case kArena:
            return run_pastime(app, kArenaCovers);
        case kPartyChoice:
            return run_menu(app, features.party_choice_ctrl, "the choice of a party");
        case kReview:
            review_jump_set(app);
            app.not_flip_cnt = 3;
            return;
        case kPremiumDraw:
            return run_pastime(app, kDrawCovers);
        case kLure:
        case kLureAgain:
            return run_pastime(app, kLureCovers);
        case kWorldMap:
            return run_menu(app, features.world_map_ctrl, "the map of the world");
        default:
            return not_there_yet(app, "a feature that an event asked for");
    }
}

/// The battle from before goes on in its old place.
void resume_battle(GameLib& app) {
    app.map_rewrite_flg = 1;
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

}  // namespace seirinki
