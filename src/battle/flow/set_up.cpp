/*
 * Leads from the field into a battle, runs it frame by frame and leads back. A set-up step does
 * its part and stores the next phase in gamPha, so the order lies in that chain of values and not
 * in calls. btl_retry_flg and btl_mayose_next_btl_flg tell the steps what a repeated or chained
 * battle may skip, and they are cleared at the end of PhaBtlInitData2(), once the earlier steps
 * have read them. On the way back, members are healed before the party order that start.cpp stored
 * in keep_chr_narabi and keep_chr_tairetu is written back.
 */
#include "battle/flow/set_up.h"

#include <algorithm>

#include "battle/actions/companions.h"
#include "battle/flow/battlers.h"
#include "battle/flow/chains.h"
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
#include "party/boosts.h"
#include "party/elements.h"
#include "party/roster.h"
#include "party/stats.h"
#include "party/worn.h"
#include "platform/sound.h"
#include "state/battler_marks.h"
#include "state/game_system.h"
#include "state/phase.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kWindowInBattle = 0x20;  ///< flag in `sys_window_flg`

/// Whether the scene has to be loaded. A battle that is fought again, or the next one of a chain,
/// uses the scene that is already loaded.
bool is_first(const GameLib& app) { return !app.btl_retry_flg && !app.btl_mayose_next_btl_flg; }

void place_members(GameLib& app) {
    for (int slot = 0; slot < leader_num_get(app); ++slot) {
        const Vec3 place = GetBtlchrPosData(app, cell_of(app, GetCharaID(app, slot)));
        std::copy_n(&place.x, 3, app.btl_chr_pos_dat[slot].begin());
    }
}

/// Whether a battle takes place without any ground, so that battlers have no shadows.
bool floats(GroupNo group) { return group == kLastBattle || group == kPractice; }

// Groups listed in btl_bgm_bos_tbl have their own track, and any other group gets track 1.
int music_of(GroupNo group) {
    const auto own = std::ranges::find(GDAT::btl_bgm_bos_tbl, int{group}, &BattleMusic::group);
    return own == GDAT::btl_bgm_bos_tbl.end() ? 1 : own->music;
}

// Defeats the enemies, whose indices run from btl_ply_max up to btl_chr_max, before the first
// turn. Messages, death time and chest count are cleared after the loop, so that nothing the
// defeats put there remains.
void win_at_once(GameLib& app) {
    BtlInitEveryTurn(app);
    for (int idx = app.btl_ply_max; idx < app.btl_chr_max; ++idx) {
        BtlDeathSet(app, idx, Defeat::at_start);
        app.btl_chr_flg[idx] &= ~mark::falls;
    }
    BtlMessageClear(app);
    clear(app.btldeathTime, app.takara_num);
    close_action(app);
}

/// Restores a member's HP after a battle. Equipment and boosts bought in the secret room also
/// restore some EP.
void heal(GameLib& app, int slot) {
    const int character = GetCharaID(app, slot);
    const int most = chr_para_get(app, character, StatValue::max_ep);
    // Integer percentages: with a maximum of 200, 50 EP left and 10 percent, the member gets 20
    // back and ends with 70. The sum of both sources counts as at most 100 percent, and HP is
    // filled whatever the percentage.
    const int percent = soubi_kouka_chk(app, slot, WornEffect::rests_after_battle, 3) +
                        CheatValueGet(app, Cheat::refill);
    const int ep = std::min(most, get(app, place::ep[character]));
    set(app, place::hp[character], chr_para_get(app, character, StatValue::max_hp));
    set(app, place::ep[character], std::min(most, ep + most * std::min(percent, 100) / 100));
}

void put_party_in_order(GameLib& app) {
    for (int i = 0; i < kPartyBattlers; ++i) {
        set(app, place::line_up[i], app.keep_chr_narabi[i]);
        set(app, place::party_slots[i], app.keep_chr_tairetu[i]);
    }
    PartyDataRestore(app);
    // heal() adds only the percentage of this boost, whereas here any value other than zero fills
    // the EP completely.
    if (!CheatValueGet(app, Cheat::refill)) return;
    for (int slot = 0; slot < leader_num_get(app); ++slot) {
        const int character = GetCharaID(app, slot);
        set(app, place::ep[character], chr_para_get(app, character, StatValue::max_ep));
    }
}

/// Returns control to the event or the player after a battle. An event continues without music
/// unless it requests a track, so that only ambient sounds are heard. The map's music resumes when
/// the event ends, or immediately if the player continues walking.
void go_on(GameLib& app) {
    constexpr int kBattleOver = 1;
    if (get(app, place::feature_state)) {
        set(app, place::feature_state, kBattleOver);
        // The old track has to stop first, or the one that follow_with_music() may start would be
        // silenced with it.
        bgm_stop(app);
        follow_with_music(app);
        app.map_bgm_req_flg = true;
        return;
    }
    app.sftKeyChg = 1;
    app.sftKeyChg2 = 4;
    app.joy_wait = 12;
    map_bgm_req_set(app);
}

}  // namespace

void PhaBtlInit(GameLib& app) {
    gameSystem& sys = *app.sys;
    clear(app.btl_mayose_next_btl_flg, app.mayose_btl_num, app.mayose_btl_chk_keep,
          app.mayose_btl_flg, app.mayose_btl_retry_flg, app.btl_result_flg);
    // Counterpart of PartyDataRestore() in put_party_in_order(). Battles fought again and later
    // battles of a chain begin at PhaBtlRetryInit(), so this backup still dates from leaving the
    // field.
    PartyDataBackup(app);
    route_ctrl_init(app, Forget::everything);
    ply_next_pos_init(app);
    sys.shared_data.key_spr_not_draw = 1;
    sys.shared_data.sys_window_flg |= kWindowInBattle;
    app.player_max = static_cast<std::int8_t>(tairetu_num_get(app));
    SetChrUseZokuTbl(app);
    BtlRetryInit(app);
    app.shadowOffBtlFlg = floats(get(app, place::monster_group));
    // A field zoom of 2 is kept in bk_layer_zoom while the battle uses 1. If the zoom is 1
    // already, bk_layer_zoom keeps its earlier value.
    if (sys.layer_zoom[1] != 1) app.bk_layer_zoom = sys.layer_zoom[1];
    sys.layer_zoom[1] = 1;
    app.gamPha = kPhaseBattleAgain;
}

void PhaBtlRetryInit(GameLib& app) {
    constexpr int kMenuLocked = 2;
    app.sys->stage.close(app);
    app.jidou_muki = -1;
    // A lock that is already set keeps its own value.
    if (!get(app, place::field_menu_locked)) set(app, place::field_menu_locked, kMenuLocked);
    set(app, place::screen_fill, 0);
    app.gamPha = kPhaseBattleScene;
}

void PhaBtlInitImg(GameLib& app) {
    if (is_first(app)) {
        const int speed = get(app, place::option_battle_speed) + 1;
        app.sys->ply_speed = app.sys->old_ply_speed = static_cast<float>(speed);
        // While the scene is still loading, gamPha stays the same, so this step runs again in the
        // next frame.
        if (!app.sys->stage.load_scene(app)) return;
    }
    app.gamPha = kPhaseBattleData;
}

void PhaBtlInitData(GameLib& app) {
    // BtlInit() resets the state of the chain when a new one may begin, so set_chain() has to come
    // after it.
    BtlInit(app);
    if (!app.btl_mayose_next_btl_flg) place_members(app);
    set_chain(app);
    app.sys->game_btl_flg = true;
    app.gamPha = kPhasePartyModels;
}

void load_party(GameLib& app) {
    // The index advances by one per call, also for an empty slot. After the last slot, one more
    // call resets it to 0 for the next battle and moves on.
    const int slot = app.ply_model_load_idx++;
    if (slot < kPartyBattlers) {
        if (GetCharaID(app, slot) >= 0) app.sys->BtlPlyObjLoad(app, slot, false);
        return;
    }
    app.ply_model_load_idx = 0;
    app.gamPha = kPhasePartyBattlers;
}

void PhaBtlInitData2(GameLib& app) {
    if (app.mayose_btl_chk < 1) BtlChrPosSet(app);
    BtlActQueInit(app);
    PhaBtlInitKoukaChk(app);
    if (is_won_at_once(app)) win_at_once(app);
    app.sys->stage.open(app);
    app.keep_bgm_no = static_cast<std::int8_t>(music_of(get(app, place::monster_group)));
    snd_stop(app, kChannelJingle);  // such as the jingle of a box in which an enemy was hidden
    bgm_req(app, app.keep_bgm_no);
    air_req(app, -1);
    for (int idx = 0; idx < BtlPlayerMaxGet(app); ++idx) {
        // Members who enter the battle without HP are registered as defeated here, as creating
        // them has only copied their HP.
        if (app.btl_chr_hp[idx] < 1) BtlDeathSet(app, idx, Defeat::was_down);
    }
    BtlActQueCtrl(app, false, true);
    companions_go_along(app);
    companion_comes_on_loan(app);
    BtlActOrderTblSet(app);
    BtlActTblCopy(app);
    // Cleared last, because loading the scene, BtlInit() and creating the party all depend on
    // these flags.
    clear(app.btl_retry_flg, app.btl_mayose_next_btl_flg, app.now_loading_type);
    app.not_flip_cnt = 1;
    app.gamPha = kPhaseBattle;
}

void PhaBtlMain(GameLib& app) {
    btl_main_ctrl(app);
    app.sys->stage.draw(app);
    // The number is discarded. Drawing it moves the random sequence on once per frame, so later
    // results also depend on the time that has passed.
    srnd(app);
}

// Sets no phase and restores nothing of the party, so the caller has to choose what comes next.
void leave_battle_for_good(GameLib& app) {
    app.sys->game_btl_flg = false;
    app.battle_flg = app.battle_end_flg = false;
    app.sys->stage.close(app);
}

void PhaBtlEndInit(GameLib& app) {
    app.sys->game_btl_flg = false;
    app.sys->stage.close(app);
    app.gamPha = kPhaseBattleLeft;
}

void party_after_battle(GameLib& app) {
    // Healing goes by the slots of the battle, so it has to precede the return to the old order.
    for (int slot = 0; slot < leader_num_get(app); ++slot) heal(app, slot);
    put_party_in_order(app);
}

void PhaBtlEndCtrl(GameLib& app) {
    constexpr int kFramesToField = 5;
    snd_stop(app, kChannelEffect);
    go_on(app);
    party_after_battle(app);
    clear(app.result_start_flg, app.battle_end_flg, app.SyousaiSel);
    // Takes back the battle speed that PhaBtlInitImg() derived from the option.
    app.sys->ply_speed = app.sys->old_ply_speed = 1;
    app.genCnt = kFramesToField;
    app.gamPha = kPhaseFieldAgain;
}

}  // namespace seirinki
