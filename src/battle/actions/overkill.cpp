#include "battle/actions/overkill.h"

#include <algorithm>

#include "battle/actions/damage_requests.h"
#include "battle/flow/battlers.h"
#include "party/equipped_gear.h"
#include "state/battler_flags.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

bool is_overkilled(const GameLib& app, int idx) {
    return app.dam_keep_tbl[idx] >= app.btl_chr_hp[idx];
}

/// Restores EP of the actor for an overkill hit if its equipment has this effect.
void restore_ep_for_overkill(GameLib& app, int actor) {
    constexpr int kIntervalFrames = 20;
    const int percent = soubi_kouka_chk(app, actor, GearEffect::ep_recovery_on_overkill);
    if (!percent) return;
    app.btl_damage_point = BtlHpCalc(app.btl_chr_sp_max[actor], percent);
    BtlDamageReqCtrl_O(app, actor,
                       {.amount = app.btl_damage_point,
                        .kind = damage_kind::ep,
                        .wait = app.BtlOverKillHealWait + kDamageFrames});
    app.BtlOverKillHealWait += kIntervalFrames;
}

}  // namespace

void BtlTotalDamageSet(GameLib& app, int idx, std::int64_t amount) {
    if (amount > 0 && is_overkilled(app, idx)) return;
    auto& total_damage = app.dam_keep_tbl[idx];
    total_damage = std::min(total_damage - amount, kMaxDamage);
}

void BtlOverKillChk(GameLib& app, int idx, int kind) {
    using namespace damage_kind;
    if (BtlNonDeathChk(app, idx) || kind == redirected || kind == never_reflected) return;
    const bool overkilled = is_overkilled(app, idx);
    if (kind == non_lethal || kind == non_lethal_hit || kind == non_lethal_critical) {
        if (app.over_kill_num[idx] == 0 && overkilled) {
            app.dam_keep_tbl[idx] = app.btl_chr_hp[idx] - 1;
        }
        return;
    }
    if (!overkilled) return;
    ++app.over_kill_num[idx];
    restore_ep_for_overkill(app, acting_battler(app));
}

bool BtlNonDeathChk(const GameLib& app, int idx) {
    return (app.btl_chr_flg[idx] & battler_flag::substitute) ||
           soubi_kouka_chk(app, idx, GearEffect::immortality, 1);
}

void SetOverHealDamUpValue(GameLib& app, int idx, std::int64_t healing) {
    if (!IsBtlChr(app, idx) || healing <= 0) return;
    const auto add = [&](int& sum) { sum = static_cast<int>(std::min(sum + healing, kMaxDamage)); };
    add(app.BtlOverHealDamUpValue[idx]);
    if (soubi_kouka_chk(app, idx, GearEffect::received_healing_as_damage))
        add(app.BtlSoubiOverHealDamUpValue[idx]);
}

void BtlSoubiKoukaHealSet(GameLib& app, int idx, int percent, int wait) {
    constexpr int kEpDelayFrames = 20;
    BtlDamageReqCtrl(app, idx,
                     {.amount = BtlHpCalc(app.btl_chr_hp_max[idx], percent), .wait = wait});
    BtlDamageReqCtrl(app, idx,
                     {.amount = BtlHpCalc(app.btl_chr_sp_max[idx], percent),
                      .kind = damage_kind::ep,
                      .wait = wait + kEpDelayFrames});
}

}  // namespace seirinki
