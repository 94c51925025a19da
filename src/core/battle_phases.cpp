#include "core/battle_phases.h"

#include <algorithm>
#include <utility>

#include "activities/magic_statue.h"
#include "activities/sub_quests.h"
#include "battle/flow/enemy_groups.h"
#include "battle/flow/field_transition.h"
#include "battle/flow/game_over.h"
#include "battle/flow/outcome.h"
#include "battle/flow/phases.h"
#include "battle/flow/start.h"
#include "battle/result/result_steps.h"
#include "core/field_frame.h"
#include "core/host_state.h"
#include "core/loading_sign.h"
#include "core/phases.h"
#include "effects/bloom.h"
#include "field/actors/autosave.h"
#include "field/actors/character_table.h"
#include "field/map/map_names.h"
#include "field/map/views.h"
#include "input/key_masks.h"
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
#include "state/save_layout.h"
#include "state/window_flags.h"
#include "ui/screens/battle/phase_sync.h"

namespace seirinki {
namespace {

/// Image slots for the ground, characters and objects of the field, about 25 MiB in total.
constexpr int kFieldImageSlots[] = {50, 51, 12, 13, 18, 19, 20};

void draw_black_screen(GameLib& app) { fill_screen(app, 0xff000000); }

/// Draws a black screen, and adds the loading sign if loading takes long.
void draw_loading_screen(GameLib& app) {
    constexpr int kSignDelayFrames = 50, kAlphaPerFrame = 5, kMaxAlpha = 100;
    draw_black_screen(app);
    const int visible_frames = app.sys->host->loading_frames - kSignDelayFrames;
    draw_now_loading(app, app.sysTim, std::clamp(visible_frames * kAlphaPerFrame, 0, kMaxAlpha));
}

int run_loading_step(GameLib& app, void (*step)(GameLib&)) {
    draw_loading_screen(app);
    step(app);
    return kNoNextPhase;
}

/// Moves the player to the cell it was walking to, and ends the walk.
void stop_player(GameLib& app) {
    const int player = app.plyIdx;
    app.gchr_x[player] = app.gchr_object_x[player];
    app.gchr_y[player] = app.gchr_object_y[player];
    app.next_sroll_init = 1;  // the view jumps to the player instead of gliding
    app.sys->route_key_wait = 5;
    clearKeyData(app);
    gctrl_play_pos_set(app, player);
}

void restore_zoom(GameLib& app) {
    constexpr int kCameraFrames = 5;
    const float zoom = std::exchange(app.bk_layer_zoom, 0.0f);
    if (zoom == 0) return;
    app.sys->layer_zoom[kMapLayer] = zoom;
    cameraReset(app);
    app.sys->camResetCount = kCameraFrames;
}

/// The value of `field_menu_locked` if only a battle has locked the menu.
constexpr int kLockedForBattle = 2;

/// Finishes a battle before the game returns to the field, for example by unlocking the menu and
/// updating sub-quests.
void finish_battle(GameLib& app) {
    if (get(app, saved::field_menu_locked) == kLockedForBattle)
        set(app, saved::field_menu_locked, 0);
    // Adds the star stones found in chests, and subtracts those spent on revivals.
    if (const int stones = std::exchange(app.btl_shouhi_agp_num, 0)) {
        kakin_dat_add(app, stones, kStoreNow);
    }
    if (get(app, saved::arena_battle) || get(app, saved::lure_battle_requested)) {
        set(app, saved::autosave_pending, 1);
        set(app, saved::lure_battle_requested, 0);
    }
    constexpr bool kAfterBattle = true;
    const bool has_dropped_items = app.get_item_cnt > 0;
    sub_quest_event_chk(app, kAfterBattle, has_dropped_items);
    if (app.normalBtlMode) stop_player(app);
    pay_for_lure(app);
    app.btl_result_flg = false;
}

}  // namespace

int start_battle(GameLib& app) {
    PhaBtlInit(app);
    MapNameEffectClear(app);
    MapNameReset(app);
    return kNoNextPhase;
}

bool finish_won_battle(GameLib& app) {
    constexpr int kPhasesBeforeField[] = {kPhaseBattle, kPhaseBattleEnd, kPhaseBattleExit,
                                          kPhaseFieldReturn};
    if (!std::ranges::count(kPhasesBeforeField, app.gamPha)) return false;
    // A battle that belongs to a scene can't be settled early, because the rest of the scene has to
    // run afterwards. The only exception is the battle with monsters that a statue has summoned:
    // its scene has nothing left to show.
    if (get(app, saved::feature_request_state) && !app.mayose_btl_flg) return false;
    if (app.gamPha == kPhaseBattle && app.btl_pha == battle_phase::victory) end_battle(app);
    if (!app.btl_result_flg) return false;
    apply_result(app);
    if (app.gamPha != kPhaseFieldReturn) restore_party_after_battle(app);
    finish_battle(app);
    end_event(app);
    return !get(app, saved::field_menu_locked);
}

void clean_up_abandoned_battle(GameLib& app) {
    constexpr int kBattlePhases[] = {kPhaseBattleScene, kPhaseBattle,        kPhaseBattleExit,
                                     kPhaseGameOver,    kPhaseGameOverEntry, kPhaseBattleEnd,
                                     kPhaseBattleRetry, kPhaseBattleData,    kPhasePartyModels,
                                     kPhaseEnemies,     kPhasePartyBattlers, kPhaseFirstTurn};
    if (!app.sys->game_btl_flg || std::ranges::count(kBattlePhases, app.gamPha)) return;
    abort_battle(app);
}

int prepare_battle(GameLib& app) { return run_loading_step(app, PhaBtlRetryInit); }
int load_battlefield(GameLib& app) { return run_loading_step(app, PhaBtlInitImg); }
int init_battle_data(GameLib& app) { return run_loading_step(app, PhaBtlInitData); }

int init_party_models(GameLib& app) {
    const bool is_follow_up_battle = app.mayose_btl_num != 0;
    const bool comes_from_field = !is_follow_up_battle && !app.btl_retry_flg;
    run_loading_step(app, load_party_models);
    const bool is_loaded = app.gamPha == kPhasePartyBattlers;
    if (!is_loaded || !comes_from_field) return kNoNextPhase;
    // The field isn't visible during the battle.
    ImageEffectOff(app);
    release_images(app, kFieldImageSlots);
    return kNoNextPhase;
}

int create_party_battlers(GameLib& app) {
    run_loading_step(app, PhaBtlInitPlyMake);
    app.gamPha = kPhaseEnemies;
    return kNoNextPhase;
}

int create_enemies(GameLib& app) {
    run_loading_step(app, PhaBtlInitEmyMake);
    app.gamPha = kPhaseFirstTurn;
    return kNoNextPhase;
}

int prepare_first_turn(GameLib& app) { return run_loading_step(app, PhaBtlInitData2); }

int run_battle(GameLib& app) {
    PhaBtlMain(app);
    XdGUI::update_battle_screens(app);
    game_end_chk(app);
    return kNoNextPhase;
}

/// Runs the game-over question. The battlefield stays visible behind it.
int run_game_over(GameLib& app) {
    BtlGameOverCtrl(app);
    if (app.gamPha == kPhaseGameOver) app.sys->stage.draw_frame(app);
    XdGUI::update_battle_screens(app);
    return kNoNextPhase;
}

int open_game_over(GameLib& app) {
    PhaBtlGameOverInit(app);
    return run_game_over(app);
}

int start_battle_end(GameLib& app) {
    RequestShowGameAds(app, TypeGameAds::BattleResult);
    reload_images(app);
    return run_loading_step(app, PhaBtlEndInit);
}
int run_battle_end(GameLib& app) { return run_loading_step(app, PhaBtlEndCtrl); }

int resume_field(GameLib& app) {
    constexpr int kFadeInTime = 10, kSceneFadeFrames = 24, kButtonBarCooldownFrames = 30;
    int& loading_frames = app.genCnt;  // the screen stays black while the images are loaded
    if (loading_frames >= 1) {
        if (loading_frames == 1) preload_released_images(app);
        draw_loading_screen(app);
        --loading_frames;
        return kNoNextPhase;
    }
    draw_black_screen(app);
    if (get(app, saved::field_menu_locked) == kLockedForBattle) efe_set(app, kFadeIn, kFadeInTime);
    if (is_message_open(app)) app.after_battle_fade_frames = kSceneFadeFrames;
    ImageEffectSet(app);
    SHARED_DATA& shared = app.sys->shared_data;
    shared.key_spr_not_draw = 0;
    shared.sys_window_flg &= ~window_flag::field_covered;
    restore_zoom(app);
    clearKeyData(app);
    finish_battle(app);
    app.mnuFlg = 0;
    app.button_bar_cooldown = kButtonBarCooldownFrames;
    app.gamPha = app.bk_gamPha = kPhaseField;
    if (app.normalBtlMode && !is_scene_running(app)) autosave_on_map(app);
    return kNoNextPhase;
}

}  // namespace seirinki
