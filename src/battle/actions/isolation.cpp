/*
 * Takes a battler out of the fight by storing its HP and setting its live HP to 0, then puts the
 * HP back when the turn counter runs out or the battle ends. The check at the start of a turn
 * either ends the isolation or skips the turn by jumping to the after-action phase. Small helpers
 * for rampages, state flags and a delayed vibration follow, each working on the shared battle
 * state.
 */
#include "battle/actions/isolation.h"

#include <cstdint>

#include "battle/actions/living_battlers.h"
#include "battle/actions/status_counters.h"
#include "battle/actions/status_reset.h"
#include "battle/flow/after_action_phase.h"
#include "battle/flow/battlers.h"
#include "battle/flow/messages.h"
#include "battle/flow/phases.h"
#include "battle/formations.h"
#include "common/random.h"
#include "messages/battle.h"
#include "platform/sound.h"
#include "state/battler_flags.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

constexpr int kFadeFrames = 30;

void return_from_isolation(GameLib& app, int idx) {
    app.btl_chr_hp[idx] = app.btl_chr_hp_write[idx] = app.btl_chr_hp_keep[idx];
    NowBtlJinkeiTypeSet(app);  // restore the formation bonuses, which the isolation had ended
    app.sys->stage.fade_opacity(app, idx, 100, kFadeFrames);
}

}  // namespace

// The HP must be stored before they are set to 0. For the same reason the battler must not be
// isolated already, as a second call would store 0 as the HP to return with.
void BtlChrKakuriSet(GameLib& app, int idx) {
    constexpr int kTurns = 5;
    app.btl_chr_hp_keep[idx] = app.btl_chr_hp[idx];
    app.btl_chr_hp[idx] = app.btl_chr_hp_write[idx] = 0;
    BtlChangeParameterClear(app, idx, PersistentStates::keep);
    app.btl_chr_flg3[idx] |= battler_flag3::isolated;
    BtlStatusCounterSet(app, idx, counter::isolated, kTurns, kTurns);
    app.sys->stage.fade_opacity(app, idx, 0, kFadeFrames);
}

bool BtlChrKakuriChk(GameLib& app, int idx) {
    constexpr int kTurnFrames = 24;
    if (!is_isolated(app, idx)) return false;
    if (BtlStatusCounterCtrl(app, idx,
                             {counter::isolated, FlagWord::flags3, battler_flag3::isolated})) {
        // The countdown lasts as long as the fade-in. The battler can act in this same turn,
        // because the function returns false.
        app.btl_kakuri_end_flg = true;
        app.btl_kakuri_end_time = kFadeFrames;
        return_from_isolation(app, idx);
        return false;
    }
    BtlMessageReq(app, message::is_isolated(BtlChrNameGet(app, idx, true)), {}, 60);
    app.btlCountTime = kTurnFrames;
    app.moji_time = kTurnFrames;
    app.btl_pha = battle_phase::after_action;
    app.btlPhaEndChk = after_action_step::begin;
    return true;
}

// Starting from 30, the flag stays true for 29 calls and becomes false on the 30th.
void BtlChrKakuriEndCtrl(GameLib& app) {
    --app.btl_kakuri_end_time;
    app.btl_kakuri_end_flg = app.btl_kakuri_end_time > 0;
}

// Enemies have indexes from `btl_ply_max` upwards, so they are left out. No turn counter has run
// out here, so the flag is removed by hand, and no fade-in countdown is started.
void bring_back_isolated_members(GameLib& app) {
    for (int idx = 0; idx < app.btl_ply_max; ++idx) {
        if (!is_isolated(app, idx)) continue;
        app.btl_chr_flg3[idx] &= ~battler_flag3::isolated;
        return_from_isolation(app, idx);
    }
}

bool IsBtlStatBousouChk(GameLib& app, int idx) {
    const int status = app.btl_chr_stat[idx];
    if (status & ailment::severe_rampage) return true;
    // Draws a new random number on each call, so ask once per turn and keep the answer. Rolls of 0
    // to 49 mean a rampage.
    return (status & ailment::rampage) && srnd(app) % 100 < 50;
}

void BtlChrFlgSet(GameLib& app, int idx, int bits) {
    app.btl_chr_flg[idx] |= bits;
    app.attack_hit_flg = true;
}
void BtlChrFlgSet2(GameLib& app, int idx, int bits) {
    app.btl_chr_flg2[idx] |= bits;
    app.attack_hit_flg = true;
}
void BtlChrFlgSet3(GameLib& app, int idx, int bits) {
    app.btl_chr_flg3[idx] |= bits;
    app.attack_hit_flg = true;
}

void BtlReflectAndMukouFlgReset(GameLib& app, int idx) {
    app.btl_chr_flg[idx] &= ~(battler_flag::reflects_energy | battler_flag::blocks_energy |
                              battler_flag::blocks_damage | battler_flag::reflects_physical_hit);
    app.btl_chr_flg2[idx] &= ~(battler_flag2::energy_mirror | battler_flag2::physical_mirror);
    app.btl_chr_flg3[idx] &= ~(battler_flag3::skill_immune_once | battler_flag3::absorbs_fire |
                               battler_flag3::absorbs_water | battler_flag3::absorbs_wind |
                               battler_flag3::physical_immune | battler_flag3::energy_immune_once |
                               battler_flag3::physical_guard_once | battler_flag3::hit_immune);
}

void BtlCritiaclVibrationReq(GameLib& app, int wait) {
    // Replaces a pending request. The wait must fit into 0 to 255, and 0 means no vibration.
    app.btlCritiaclVibrationWait = static_cast<std::uint8_t>(wait);
}

void BtlCritiaclVibrationCtrl(GameLib& app) {
    constexpr int kVibrationFrames = 3;
    if (app.btlCritiaclVibrationWait == 0) return;
    // With a wait of 3, the vibration starts on the third call.
    if (--app.btlCritiaclVibrationWait == 0) vib_time_set(app, kVibrationFrames);
}

}  // namespace seirinki
