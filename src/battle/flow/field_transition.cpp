#include "battle/flow/field_transition.h"

#include <algorithm>

#include "battle/actions/companions.h"
#include "battle/flow/battle_series.h"
#include "battle/flow/battlers.h"
#include "battle/flow/defeat.h"
#include "battle/flow/messages.h"
#include "battle/flow/opening_effects.h"
#include "battle/flow/phases.h"
#include "battle/flow/retry.h"
#include "battle/flow/start.h"
#include "battle/flow/timeline.h"
#include "battle/flow/turn_start.h"
#include "battle/positions.h"
#include "common/clear.h"
#include "common/random.h"
#include "data/tables/encounters.h"
#include "field/actors/route.h"
#include "field/actors/tap_walk.h"
#include "field/map/map_music.h"
#include "field/map/views.h"
#include "input/key_masks.h"
#include "party/boosts.h"
#include "party/elements.h"
#include "party/equipped_gear.h"
#include "party/roster.h"
#include "party/stats.h"
#include "platform/sound.h"
#include "state/battler_flags.h"
#include "state/features.h"
#include "state/game_system.h"
#include "state/phase.h"
#include "state/save_layout.h"
#include "state/window_flags.h"

namespace seirinki {
namespace {

/// Whether the scene has to be loaded. A battle that is fought again, or the next one of a chain,
/// uses the scene that is already loaded.
bool needs_scene(const GameLib& app) { return !app.btl_retry_flg && !app.btl_mayose_next_btl_flg; }

void place_members(GameLib& app) {
    for (int slot = 0; slot < leader_num_get(app); ++slot) {
        const int cell = grid_cell(app, GetCharaID(app, slot));
        set_home_position(app, slot, GetBtlchrPosData(app, cell));
    }
}

/// Whether a battle takes place without any ground, so that battlers have no shadows.
bool has_no_ground(EnemyGroupId group) {
    return group == kFinalBattleGroup || group == kPracticeGroup;
}

int battle_music(EnemyGroupId group) {
    constexpr int kNormalMusic = 1;
    const auto entry = std::ranges::find(GDAT::btl_bgm_bos_tbl, int{group}, &BattleMusic::group);
    return entry == GDAT::btl_bgm_bos_tbl.end() ? kNormalMusic : entry->music;
}

void win_instantly(GameLib& app) {
    BtlInitEveryTurn(app);
    for (int idx = app.btl_ply_max; idx < app.btl_chr_max; ++idx) {
        BtlDeathSet(app, idx, DefeatReason::instant_win);
        app.btl_chr_flg[idx] &= ~battler_flag::fading_out;
    }
    BtlMessageClear(app);
    clear(app.btldeathTime, app.takara_num);
    start_after_action_phase(app);
}

/// Restores a member's HP after a battle. Equipment and boosts bought in the secret room also
/// restore some EP.
void heal_after_battle(GameLib& app, int slot) {
    const int character = GetCharaID(app, slot);
    const int ep_limit = chr_para_get(app, character, StatValue::max_ep);
    const int percent =
        soubi_kouka_chk(app, slot, GearEffect::ep_recovery_after_battle, gear_sum::include_absent) +
        CheatValueGet(app, Cheat::refill);
    const int ep = std::min(ep_limit, get(app, saved::ep[character]));
    set(app, saved::hp[character], chr_para_get(app, character, StatValue::max_hp));
    set(app, saved::ep[character],
        std::min(ep_limit, ep + ep_limit * std::min(percent, 100) / 100));
}

void restore_party_order_and_ep(GameLib& app) {
    for (int i = 0; i < kPartyBattlers; ++i) {
        set(app, saved::line_up[i], app.keep_chr_narabi[i]);
        set(app, saved::party_slots[i], app.keep_chr_tairetu[i]);
    }
    PartyDataRestore(app);
    if (!CheatValueGet(app, Cheat::refill)) return;
    for (int slot = 0; slot < leader_num_get(app); ++slot) {
        const int character = GetCharaID(app, slot);
        set(app, saved::ep[character], chr_para_get(app, character, StatValue::max_ep));
    }
}

/// Returns control to the event or the player after a battle. An event continues without music
/// unless it requests a track, so that only ambient sounds are heard. The map's music resumes when
/// the event ends, or immediately if the player continues walking.
void return_control(GameLib& app) {
    constexpr int kIgnoredKeyFrames = 12;
    if (get(app, saved::feature_request_state)) {
        set(app, saved::feature_request_state, feature_state::finished);
        bgm_stop(app);
        update_area_music(app);
        app.map_bgm_req_flg = true;
        return;
    }
    app.sftKeyChg = soft_key_label::menu;
    app.sftKeyChg2 = soft_key_label::map;
    app.joy_wait = kIgnoredKeyFrames;
    map_bgm_req_set(app);
}

}  // namespace

void PhaBtlInit(GameLib& app) {
    gameSystem& sys = *app.sys;
    clear(app.btl_mayose_next_btl_flg, app.mayose_btl_num, app.mayose_btl_chk_keep,
          app.mayose_btl_flg, app.mayose_btl_retry_flg, app.btl_result_flg);
    PartyDataBackup(app);
    route_ctrl_init(app, RouteReset::all);
    ply_next_pos_init(app);
    sys.shared_data.key_spr_not_draw = 1;
    sys.shared_data.sys_window_flg |= window_flag::field_covered;
    app.player_max = static_cast<std::int8_t>(tairetu_num_get(app));
    SetChrUseZokuTbl(app);
    BtlRetryInit(app);
    app.shadowOffBtlFlg = has_no_ground(get(app, saved::monster_group));
    // Save the zoom of the map, which is restored after the battle.
    float& map_zoom = sys.layer_zoom[kMapLayer];
    if (map_zoom != 1) app.bk_layer_zoom = map_zoom;
    map_zoom = 1;
    app.gamPha = kPhaseBattleRetry;
}

void PhaBtlRetryInit(GameLib& app) {
    constexpr int kMenuLocked = 2;
    app.sys->stage.unload_scene(app);
    app.jidou_muki = -1;
    if (!get(app, saved::field_menu_locked)) set(app, saved::field_menu_locked, kMenuLocked);
    set(app, saved::screen_fill, 0);
    app.gamPha = kPhaseBattleScene;
}

void PhaBtlInitImg(GameLib& app) {
    if (needs_scene(app)) {
        const int speed = get(app, saved::option_battle_speed) + 1;
        app.sys->ply_speed = app.sys->old_ply_speed = static_cast<float>(speed);
        if (!app.sys->stage.load_scene(app)) return;
    }
    app.gamPha = kPhaseBattleData;
}

void PhaBtlInitData(GameLib& app) {
    BtlInit(app);
    if (!app.btl_mayose_next_btl_flg) place_members(app);
    start_or_advance_chain(app);
    app.sys->game_btl_flg = true;
    app.gamPha = kPhasePartyModels;
}

void load_party_models(GameLib& app) {
    constexpr bool kIsLoaded = false;
    const int slot = app.ply_model_load_idx;
    if (slot < kPartyBattlers) {
        ++app.ply_model_load_idx;
        if (GetCharaID(app, slot) >= 0) app.sys->BtlPlyObjLoad(app, slot, kIsLoaded);
        return;
    }
    app.ply_model_load_idx = 0;
    app.gamPha = kPhasePartyBattlers;
}

void PhaBtlInitData2(GameLib& app) {
    constexpr int kNoAmbience = -1;
    const bool is_first_battle = app.mayose_btl_chk < 1;  // of a chain, or the only one
    if (is_first_battle) BtlChrPosSet(app);
    BtlActQueInit(app);
    PhaBtlInitKoukaChk(app);
    if (is_instant_win(app)) win_instantly(app);
    app.sys->stage.start_scene(app);
    app.keep_bgm_no = static_cast<std::int8_t>(battle_music(get(app, saved::monster_group)));
    snd_stop(app, kChannelJingle);  // such as the jingle of a box in which an enemy was hidden
    bgm_req(app, app.keep_bgm_no);
    play_ambience(app, kNoAmbience);
    for (int idx = 0; idx < BtlPlayerMaxGet(app); ++idx) {
        if (app.btl_chr_hp[idx] < 1) BtlDeathSet(app, idx, DefeatReason::already_defeated);
    }
    BtlActQueCtrl(app);
    show_earlier_companions(app);
    add_lent_companion(app);
    BtlActOrderTblSet(app);
    BtlActTblCopy(app);
    clear(app.btl_retry_flg, app.btl_mayose_next_btl_flg, app.now_loading_type);
    app.not_flip_cnt = 1;
    app.gamPha = kPhaseBattle;
}

void PhaBtlMain(GameLib& app) {
    btl_main_ctrl(app);
    app.sys->stage.draw_frame(app);
    srnd(app);  // makes the next random event also depend on when the player acts
}

void abort_battle(GameLib& app) {
    app.sys->game_btl_flg = false;
    app.battle_flg = app.battle_end_flg = false;
    app.sys->stage.unload_scene(app);
}

void PhaBtlEndInit(GameLib& app) {
    app.sys->game_btl_flg = false;
    app.sys->stage.unload_scene(app);
    app.gamPha = kPhaseBattleExit;
}

void restore_party_after_battle(GameLib& app) {
    for (int slot = 0; slot < leader_num_get(app); ++slot) heal_after_battle(app, slot);
    restore_party_order_and_ep(app);
}

void PhaBtlEndCtrl(GameLib& app) {
    constexpr int kFramesToField = 5;
    snd_stop(app, kChannelEffect);
    return_control(app);
    restore_party_after_battle(app);
    clear(app.result_start_flg, app.battle_end_flg, app.SyousaiSel);
    app.sys->ply_speed = app.sys->old_ply_speed = 1;
    app.genCnt = kFramesToField;
    app.gamPha = kPhaseFieldReturn;
}

}  // namespace seirinki
