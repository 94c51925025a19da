#include "battle/actions/isolation.h"

#include <cstdint>

#include "battle/actions/changes.h"
#include "battle/actions/counters.h"
#include "battle/flow/battlers.h"
#include "battle/flow/messages.h"
#include "battle/flow/phases.h"
#include "battle/formations.h"
#include "common/random.h"
#include "platform/sound.h"
#include "say/battle.h"
#include "state/battler_marks.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

constexpr int kFadeFrames = 30;

void come_back(GameLib& app, int idx) {
    app.btl_chr_hp[idx] = app.btl_chr_hp_write[idx] = app.btl_chr_hp_keep[idx];
    NowBtlJinkeiTypeSet(app);  // restore the formation bonuses, which the isolation had ended
    app.sys->stage.fade(app, idx, 100, kFadeFrames);
}

}  // namespace

void BtlChrKakuriSet(GameLib& app, int idx) {
    constexpr int kTurns = 5;
    app.btl_chr_hp_keep[idx] = app.btl_chr_hp[idx];
    app.btl_chr_hp[idx] = app.btl_chr_hp_write[idx] = 0;
    BtlChangeParameterClear(app, idx, true);
    app.btl_chr_flg3[idx] |= mark3::isolated;
    BtlStatusCounterSet(app, idx, counter::isolated, kTurns, kTurns);
    app.sys->stage.fade(app, idx, 0, kFadeFrames);
}

bool BtlChrKakuriChk(GameLib& app, int idx) {
    constexpr int kHold = 24;
    if (!(app.btl_chr_flg3[idx] & mark3::isolated)) return false;
    if (BtlStatusCounterCtrl(app, idx, {counter::isolated, Word::marks3, mark3::isolated})) {
        app.btl_kakuri_end_flg = true;
        app.btl_kakuri_end_time = kFadeFrames;
        come_back(app, idx);
        return false;
    }
    BtlMessageReq(app, say::is_isolated(BtlChrNameGet(app, idx, true)), {}, 60);
    app.btlCountTime = kHold;
    app.moji_time = kHold;
    app.btl_pha = battle_phase::turn_over;
    app.btlPhaEndChk = 0;
    return true;
}

void BtlChrKakuriEndCtrl(GameLib& app) { app.btl_kakuri_end_flg = --app.btl_kakuri_end_time > 0; }

void bring_back_isolated(GameLib& app) {
    for (int idx = 0; idx < app.btl_ply_max; ++idx) {
        if (!(app.btl_chr_flg3[idx] & mark3::isolated)) continue;
        app.btl_chr_flg3[idx] &= ~mark3::isolated;
        come_back(app, idx);
    }
}

bool IsBtlStatBousouChk(GameLib& app, int idx) {
    const int stat = app.btl_chr_stat[idx];
    if (stat & ailment::severe_rampage) return true;
    return (stat & ailment::rampage) && srnd(app) % 100 < 50;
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
    app.btl_chr_flg[idx] &=
        ~(mark::reflects_energy | mark::blocks_energy | mark::blocks_damage | mark::reflects_blow);
    app.btl_chr_flg2[idx] &= ~(mark2::mirror | mark2::blow_mirror);
    app.btl_chr_flg3[idx] &=
        ~(mark3::skill_guard | mark3::absorbs_fire | mark3::absorbs_water | mark3::absorbs_wind |
          mark3::no_blows | mark3::no_energy_once | mark3::blow_guard_once | mark3::no_hits);
}

void BtlCritiaclVibrationReq(GameLib& app, int wait) {
    app.btlCritiaclVibrationWait = static_cast<std::uint8_t>(wait);
}

void BtlCritiaclVibrationCtrl(GameLib& app) {
    constexpr int kLength = 3;
    if (app.btlCritiaclVibrationWait == 0) return;
    if (--app.btlCritiaclVibrationWait == 0) vib_time_set(app, kLength);
}

}  // namespace seirinki
