#include "core/feature_requests.h"

#include <string>

#include "core/device_phases.h"
#include "effects/map_look.h"
#include "field/map/map_names.h"
#include "party/roster.h"
#include "platform/sound.h"
#include "render/images.h"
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

void start_arena(GameLib& app) {
    if (!Bridge::has_screen(app, EPrefab::Game01_Arena02)) return;
    open_screen(app, {.screen = EPrefab::Game01_Arena02, .layer = 0, .phase = 1}, 8);
    app.menuBackFadeTime = 8;
}

void run_arena(GameLib& app) {
    if (!Bridge::IsRunning(app)) return not_there_yet(app, "the arena");
    std::int16_t& fade = app.menuBackFadeTime;
    if (fade > 0) --fade;
    if (fade < 0 && ++fade == 0) finish(app);
    app.cptDrw |= kArenaCovers;
}

void start_party_choice(GameLib& app) {
    app.selGrp = app.selSys = app.itemIdx = app.itemIdxSta = 0;
    soft_keys(app, kCancelLabel, 0);
    app.player_max = static_cast<std::int8_t>(player_num_get(app));
    app.selVec = app.selNum = app.selLoopMode = 0;
    app.selXlen = 1;
    app.selMax = 4;
}

void start_premium_draw(GameLib& app) {
    constexpr int kImage = 62, kFirstPattern = 965, kSheet = 21;
    app.selItm = app.selOpt = app.selOdr = app.selBtl = app.selCurSubPos = 0;
    app.selSys = app.selGrp = 1;
    app.genFlg = 0;
    app.itemIdxSta = get(app, place::monster_group);
    set(app, place::monster_group, -1);
    soft_keys(app, 0, 0);
    app.kakin_gatya_level = 0;
    app.kakin_gatya_flg = app.kakin_shop_flg = app.gatya_event_flg = 1;
    app.kakin_img_read = true;
    app.cptDrw |= kDrawCovers;
    image_ptn_set_name_png(app, "set", kImage, "sys05_ptn", kFirstPattern, kSheet);
}

void run_premium_draw(GameLib& app) {
    const bool inside = app.selSys == 1 && app.selItm != 0 && app.selItm != 1 && app.selItm != 7;
    app.sftKeyChg = inside || app.genFlg ? kBackLabel : 0;
    run_menu(app, app.sys->features.premium_draw_ctrl, "the premium draw");
}

void start_lure(GameLib& app) {
    constexpr int kMenuOverField = 0x40000000;
    if (Bridge::IsRunning(app) || !Bridge::has_screen(app, EPrefab::Game01_Call)) return;
    app.mnuFlg |= kMenuOverField;
    Bridge::XdGUIStack(app, {.screen = EPrefab::Menu_Base, .layer = 0});
    open_screen(app, {.screen = EPrefab::Game01_Call, .layer = 1}, 10);
    app.sys->shared_data.key_spr_not_draw = 1;
    set(app, place::log_blocked, 3);
    app.menuBupLoadFlg = true;
}

void run_lure(GameLib& app) {
    if (!Bridge::has_screen(app, EPrefab::Game01_Call))
        return not_there_yet(app, "luring monsters");
    app.cptDrw |= kLureCovers;
    if (Bridge::IsRunning(app)) return;
    const auto begin = app.sys->features.MayoseBattleSet;
    begin ? begin(app, app.mayoseBtlIdx) : not_there_yet(app, "luring monsters");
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
            return start_arena(app);
        case kPartyChoice:
            return start_party_choice(app);
        case kPremiumDraw:
            return start_premium_draw(app);
        case kLure:
        case kLureAgain:
            return start_lure(app);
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
            return run_arena(app);
        case kPartyChoice:
            return run_menu(app, features.party_choice_ctrl, "the choice of a party");
        case kReview:
            review_jump_set(app);
            app.not_flip_cnt = 3;
            return;
        case kPremiumDraw:
            return run_premium_draw(app);
        case kLure:
        case kLureAgain:
            return run_lure(app);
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
