#include "battle/flow/turn_start.h"

#include <algorithm>
#include <utility>

#include "battle/actions/isolation.h"
#include "battle/actions/living_battlers.h"
#include "battle/actions/status_reset.h"
#include "battle/auto/auto_battle.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemy_actions.h"
#include "battle/flow/enemy_targets.h"
#include "battle/flow/messages.h"
#include "battle/formations.h"
#include "common/clear.h"
#include "common/random.h"
#include "data/tables/enemy_behaviour.h"
#include "effects/battle_effects.h"
#include "party/equipped_gear.h"
#include "party/roster.h"
#include "party/skills.h"
#include "state/battler_flags.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

/// Fills a part of a member's break gauge or, with some equipment and some luck, all of it.
void fill_break_gauge(GameLib& app, int idx) {
    constexpr int kBaseGain = 2;
    const bool fills_gauge =
        srnd(app) % 100 < soubi_kouka_chk(app, idx, GearEffect::gauge_refill_chance);
    if (!fills_gauge) {
        const int factor = soubi_kouka_chk(app, idx, GearEffect::gauge_gain_factor);
        return BtlBpAdd(app, idx, kBaseGain * std::max(1, factor));
    }
    if (const int weapon = GetCharaWeaponItemID(app, GetCharaID(app, idx)); weapon != -1) {
        BtlItemKoukaMesageSet(app, weapon);
        app.turnInitMsgFlg = true;  // so that the check of ailments doesn't clear the message
    }
    BtlBpAdd(app, idx, kFullBreakGauge);
}

void begin_party_turn(GameLib& app, int idx) {
    app.btl_kakuri_chk = BtlChrKakuriChk(app, idx);
    if (IsBtlPlayer(app, idx) && !app.btl_kakuri_chk) fill_break_gauge(app, idx);
    if (std::exchange(app.IsBtlSkillPosChange, false)) NowBtlJinkeiTypeSet(app);
    plan_enemy_actions(app);
}

/// Counts for how many turns each fallen enemy has been defeated.
void count_defeated_turns(GameLib& app) {
    for (int idx = app.btl_ply_max; idx < app.btl_chr_max; ++idx) {
        if (app.btl_chr_hp[idx] < 1) ++app.btl_chr_death_turn[idx - app.btl_ply_max];
    }
}

/// Every third turn, an enemy may change how it chooses its targets.
void begin_enemy_turn(GameLib& app, int idx) {
    const int enemy_index = idx - app.btl_ply_max;
    if (IsBtlEmyDeathCounterAdd(app.btl_emy_no[enemy_index])) count_defeated_turns(app);
    constexpr int kTurnsPerTargetingMode = 3;
    const int target_row = GDAT::btl_emy_thk_tbl[app.btl_emy_thk[enemy_index]].target_row;
    if (app.btl_chr_turn[idx] % kTurnsPerTargetingMode == 0 && target_row)
        choose_targeting_mode(app, enemy_index);
}

/// Counts and starts a turn.
void begin_new_turn(GameLib& app, int idx) {
    ++app.btl_chr_turn[idx];
    if (IsBtlChr(app, idx)) {
        begin_party_turn(app, idx);
    } else if (!app.isActOver) {
        begin_enemy_turn(app, idx);
    }
    reset_state<OneTurn>(app);
    ++app.btl_all_trun;
    app.turn_critical_up_flg[idx] = false;
    if (!app.action_two_flg[idx]) app.turnQuickSkillUseFlg = false;
}

void reset_hits(GameLib& app) {
    constexpr int kContinueFrames = 30;
    if (app.bcombo_ply_flg2) {  // the turn continues a combo
        app.BtlSkillActionDataSetFlg = false;
        app.btlCountTime = kContinueFrames;
        app.moji_time = kContinueFrames;
        return;
    }
    clear(app.dam_keep_tbl, app.over_kill_num, app.skill_act_flg);
    const bool is_message_permanent = app.btl_msg_log_time < 0;
    if (is_message_permanent) BtlMessageClear(app);
}

void clear_effect_requests(GameLib& app) {
    SHARED_DATA& shared = app.sys->shared_data;
    shared.effect_req_cnt = 0;
    BtlEffectWaitClear(app);
}

}  // namespace

void BtlInitEveryTurn(GameLib& app) {
    const int actor = acting_battler(app);
    BtlAutoChangeChk(app);
    if (!app.chr_move_flg) app.sys->stage.reset_positions(app);
    reset_state<OneAction>(app);
    clear(app.selBtl, app.selBtlBk, app.selUse, app.itemIdx, app.itemIdxSta,
          app.btl_act_end_kouka_chk);
    // Forget bonuses that were used in counterattacks. Otherwise, a battler that charges up in this
    // turn would lose its new bonus immediately.
    app.BtlNextDamUpFlg = {};
    const bool is_continuing =
        (app.btl_chr_flg[actor] & battler_flag::skill_prepared) || app.bcombo_ply_flg2;
    if (!is_continuing) begin_new_turn(app, actor);

    BtlComboResetChk(app);
    BtlStatChgEfeReqFlgReset(app);
    app.keep_act_chr_idx = static_cast<std::int8_t>(actor);
    reset_hits(app);
    clear_effect_requests(app);
}

}  // namespace seirinki
