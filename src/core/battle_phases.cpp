#include "core/battle_phases.h"

#include <algorithm>
#include <utility>

#include "battle/flow/enemy_groups.h"
#include "battle/flow/game_over.h"
#include "battle/flow/outcome.h"
#include "battle/flow/phases.h"
#include "battle/flow/set_up.h"
#include "battle/flow/start.h"
#include "battle/result/result_steps.h"
#include "core/field_frame.h"
#include "core/host_work.h"
#include "core/loading_sign.h"
#include "core/phases.h"
#include "effects/map_look.h"
#include "features/lure.h"
#include "features/sub_quests.h"
#include "field/actors/character_table.h"
#include "field/actors/saving.h"
#include "field/map/map_names.h"
#include "input/masks.h"
#include "platform/adverts.h"
#include "platform/purse.h"
#include "platform/saves.h"
#include "render/images.h"
#include "render/layers.h"
#include "render/shapes.h"
#include "script/field_lock.h"
#include "script/message.h"
#include "script/transitions.h"
#include "state/game_system.h"
#include "state/save_map.h"
#include "ui/screens/battle/follow.h"

namespace seirinki {
namespace {

/// Image slots for the ground, characters and objects of the field, about 25 MiB in total.
constexpr int kOfField[] = {50, 51, 12, 13, 18, 19, 20};

void black_screen(GameLib& app) { fill_screen(app, 0xff000000); }

/// Draws a black screen, and adds the loading sign if loading takes long.
void wait_on_black(GameLib& app) {
    constexpr int kLong = 50, kPercent = 100;
    black_screen(app);
    const int late = app.sys->host->loading_frames - kLong;
    draw_now_loading(app, app.sysTim, std::clamp(late * 5, 0, kPercent));
}

int on_black(GameLib& app, void (*step)(GameLib&)) {
    wait_on_black(app);
    step(app);
    return kWait;
}

/// Moves the player to the cell it was walking to, and ends the walk.
void stop_player(GameLib& app) {
    const int player = app.plyIdx;
    app.gchr_x[player] = app.gchr_object_x[player];
    app.gchr_y[player] = app.gchr_object_y[player];
    app.next_sroll_init = 1;
    app.sys->route_key_wait = 5;
    clearKeyData(app);
    gctrl_play_pos_set(app, player);
}

void restore_zoom(GameLib& app) {
    constexpr int kCameraFrames = 5;
    const float zoom = std::exchange(app.bk_layer_zoom, 0.0f);
    if (zoom == 0) return;
    app.sys->layer_zoom[1] = zoom;
    cameraReset(app);
    app.sys->camResetCount = kCameraFrames;
}

/// The value of `field_menu_locked` if only a battle has locked the menu.
constexpr int kLockedForBattle = 2;

/// Finishes a battle before the game returns to the field, for example by unlocking the menu and
/// updating sub-quests.
void settle_battle(GameLib& app) {
    if (get(app, place::field_menu_locked) == kLockedForBattle)
        set(app, place::field_menu_locked, 0);
    // Adds the star stones found in chests, and subtracts those spent on revivals.
    if (const int stones = std::exchange(app.btl_shouhi_agp_num, 0)) {
        kakin_dat_add(app, stones, true);
    }
    if (get(app, place::arena_battle) || get(app, place::lure_battle_asked)) {
        set(app, place::save_at_next_stop, 1);
        set(app, place::lure_battle_asked, 0);
    }
    sub_quest_event_chk(app, true, app.get_item_cnt > 0);
    if (app.normalBtlMode) stop_player(app);
    pay_for_lure(app);
    app.btl_result_flg = false;
}

}  // namespace

int battle_start(GameLib& app) {
    PhaBtlInit(app);
    MapNameEffectClear(app);
    MapNameReset(app);
    return kWait;
}

bool settle_won_battle(GameLib& app) {
    constexpr int kUntilField[] = {kPhaseBattle, kPhaseBattleEnd, kPhaseBattleLeft,
                                   kPhaseFieldAgain};
    if (!std::ranges::count(kUntilField, app.gamPha)) return false;
    // A battle that belongs to a scene can't be settled early, because the rest of the scene has to
    // run afterwards. The only exception is the battle with monsters that a statue has summoned:
    // its scene has nothing left to show.
    if (get(app, place::feature_state) && !app.mayose_btl_flg) return false;
    if (app.gamPha == kPhaseBattle && app.btl_pha == battle_phase::won) end_battle(app);
    if (!app.btl_result_flg) return false;
    settle_result(app);
    if (app.gamPha != kPhaseFieldAgain) party_after_battle(app);
    settle_battle(app);
    leave_event(app);
    return !get(app, place::field_menu_locked);
}

void notice_left_battle(GameLib& app) {
    constexpr int kOfBattles[] = {kPhaseBattleScene, kPhaseBattle,        kPhaseBattleLeft,
                                  kPhaseGameOver,    kPhaseGameOverEntry, kPhaseBattleEnd,
                                  kPhaseBattleAgain, kPhaseBattleData,    kPhasePartyModels,
                                  kPhaseEnemies,     kPhasePartyBattlers, kPhaseFirstTurn};
    if (!app.sys->game_btl_flg || std::ranges::count(kOfBattles, app.gamPha)) return;
    leave_battle_for_good(app);
}

int battle_again(GameLib& app) { return on_black(app, PhaBtlRetryInit); }
int battle_scene(GameLib& app) { return on_black(app, PhaBtlInitImg); }
int battle_data(GameLib& app) { return on_black(app, PhaBtlInitData); }

int party_models(GameLib& app) {
    const bool first = !app.mayose_btl_num && !app.btl_retry_flg;
    on_black(app, load_party);
    if (app.gamPha != kPhasePartyBattlers || !first) return kWait;
    ImageEffectOff(app);
    let_images_rest(app, kOfField);
    return kWait;
}

int party_battlers(GameLib& app) {
    on_black(app, PhaBtlInitPlyMake);
    app.gamPha = kPhaseEnemies;
    return kWait;
}

int enemies(GameLib& app) {
    on_black(app, PhaBtlInitEmyMake);
    app.gamPha = kPhaseFirstTurn;
    return kWait;
}

int first_turn(GameLib& app) { return on_black(app, PhaBtlInitData2); }

int battle(GameLib& app) {
    PhaBtlMain(app);
    XdGUI::follow_battle(app);
    game_end_chk(app);
    return kWait;
}

/// Runs the game-over question. The battlefield stays visible behind it.
int game_over(GameLib& app) {
    BtlGameOverCtrl(app);
    if (app.gamPha == kPhaseGameOver) app.sys->stage.draw(app);
    XdGUI::follow_battle(app);
    return kWait;
}

int game_over_set_up(GameLib& app) {
    PhaBtlGameOverInit(app);
    return game_over(app);
}

int battle_end(GameLib& app) {
    RequestShowGameAds(app, TypeGameAds::BattleResult);
    wake_images(app);
    return on_black(app, PhaBtlEndInit);
}
int battle_left(GameLib& app) { return on_black(app, PhaBtlEndCtrl); }

int field_again(GameLib& app) {
    constexpr int kInBattle = 0x20, kBackInScene = 24;
    if (app.genCnt >= 1) {
        if (app.genCnt == 1) draw_woken_images(app);
        wait_on_black(app);
        --app.genCnt;
        return kWait;
    }
    black_screen(app);
    if (get(app, place::field_menu_locked) == kLockedForBattle) efe_set(app, kFadeIn, 10);
    if (message_runs(app)) app.after_battle = kBackInScene;
    ImageEffectSet(app);
    SHARED_DATA& shared = app.sys->shared_data;
    shared.key_spr_not_draw = 0;
    shared.sys_window_flg &= ~kInBattle;
    restore_zoom(app);
    clearKeyData(app);
    settle_battle(app);
    app.mnuFlg = 0;
    app.buttons_rest = 30;
    app.gamPha = app.bk_gamPha = kPhaseField;
    if (app.normalBtlMode && !scene_runs(app)) save_here(app);
    return kWait;
}

}  // namespace seirinki
