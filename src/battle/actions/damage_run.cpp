/*
 * Plays the queued damage and healing requests on screen, step by step on each frame.
 * `run_damage_requests` passes the rows of `req_dam_tbl` to `run`, which counts down the delay,
 * starts the change through `begin_due`, and then lets the display time run out. The sign of the
 * amount in `req_dam_tbl_num` selects a loss, a gain or a bare marker. The points that change here
 * are the displayed ones, `btl_chr_hp_write` and `btl_chr_sp_write`, while the real `btl_chr_hp`
 * is just read.
 */
#include "battle/actions/damage_run.h"

#include <algorithm>
#include <cstdlib>

#include "battle/actions/damage_requests.h"
#include "battle/actions/overkill.h"
#include "battle/actions/skill_rows.h"
#include "battle/flow/battlers.h"
#include "battle/flow/messages.h"
#include "battle/flow/timeline.h"
#include "battle/motions.h"
#include "common/deeds.h"
#include "data/tables/battle_effects.h"
#include "effects/battle_effects.h"
#include "party/counters.h"
#include "party/worn.h"
#include "state/battler_marks.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

using namespace request_column;

/// A damage request whose delay is over.
struct Due {
    int target, actor, kind;
    std::int64_t amount;  ///< absolute value

    bool is(std::initializer_list<int> kinds) const { return std::ranges::count(kinds, kind) > 0; }
    bool moves_energy() const {
        return is({damage_kind::ep, damage_kind::skill_ep, damage_kind::silent_ep});
    }
};

// Party targets count towards the record for damage taken, all others towards damage dealt.
// Equalling the old record changes nothing.
void BtlMaxDamageSaveChk(GameLib& app, const Due& due) {
    const bool taken = IsBtlChr(app, due.target);
    const WidePlace record = taken ? place::most_damage_taken : place::most_damage_dealt;
    if (due.amount <= get(app, record)) return;
    set(app, record, due.amount);
    did(app, taken ? Deed::took_most : Deed::dealt_most);
}

void recoil(GameLib& app, const Due& due) {
    if (app.btl_chr_stat[due.target] & ailment::rock) return;
    if (IsBtlEnemy(app, due.target)) {
        if (app.btl_chr_agl[due.target] == 0) return;  // a chest, which doesn't recoil
        return app.sys->stage.animate_enemy(app, due.target - app.btl_ply_max,
                                            enemy_motion::damage);
    }
    if (due.is({damage_kind::unflinching, damage_kind::returned, damage_kind::silent_hp,
                damage_kind::silent_ep, damage_kind::unguarded_gauge}))
        return;
    if (IsSkillFlgSame(app.selectSkillIdx, SkillCode::needs_gauge)) return;
    app.sys->stage.animate_party(app, due.target, party_motion::damage);
}

/// Whether the target keeps at least 1 HP regardless of the damage.
bool endures(const GameLib& app, const Due& due) {
    if (due.is({damage_kind::gentle, damage_kind::spares, damage_kind::spares_critical}))
        return true;
    if (BtlNonDeathChk(app, due.target)) return true;
    if (app.kuisibariWriteFlg && (app.btl_chr_flg[due.target] & mark::covers_all)) return true;
    return app.BtlNotDeathFlg[due.target] &&
           soubi_kouka_chk(app, due.target, WornEffect::endures_once);
}

void lose_points(GameLib& app, const Due& due) {
    int& shown = app.btl_chr_hp_write[due.target];
    // A target already shown with 0 HP stays there. Otherwise, a later hit could lift it back to 1
    // through `endures`.
    if (shown <= 0) return;
    // With 50 HP shown and 80 damage, this gives 0, and a target that endures is then set to 1.
    shown = static_cast<int>(std::max<std::int64_t>(0, shown - due.amount));
    if (shown > 0 || !endures(app, due)) return;
    shown = 1;
    // Uses up the `covers_all` protection in `endures`, whichever reason has saved the target.
    app.kuisibariWriteFlg = false;
}

/// Plays the death animation if the hit has reduced the target's HP to 0.
void fall(GameLib& app, const Due& due) {
    if (app.btl_chr_hp_write[due.target] > 0) return;
    if (!IsBtlEnemy(app, due.target)) {
        return app.sys->stage.animate_party(app, due.target, party_motion::death);
    }
    if (app.btl_chr_agl[due.target] == 0) return;  // a chest, which has no death animation
    app.sys->stage.animate_enemy(app, due.target - app.btl_ply_max, enemy_motion::death);
}

/// Adds a hit to the hit chain. If an enemy dealt the hit, the target's equipment may make the
/// target's next turn come sooner.
void BtlDamageHitCountUp(GameLib& app, const Due& due) {
    if (GDAT::nonHitCountUpDamFlg.contains(due.kind) || due.actor < 0) return;
    BtlComboNumForDrawCtrlAdd(app, GetBtlComboAddNum(app, due.actor, app.selectSkillIdx), false);
    if (!IsBtlEnemy(app, due.actor)) {
        app.skl_combo_draw_num_max =
            std::max(app.skl_combo_draw_num_max, app.skl_combo_draw_num_sub);
        return Update_Counter(app, place::best_combo, app.skl_combo_draw_num_sub);
    }
    int& counter = app.btl_act_que_time_cnt[due.target];
    if (counter > 0) {
        // If the turn length is 200 and the equipment gives 10, the counter drops by 10 * 200 /
        // 100 = 20. This may take it below 0.
        counter -=
            soubi_kouka_chk(app, due.target, WornEffect::spurred_by_hits) * turn_length(app) / 100;
    }
}

void take_loss(GameLib& app, const Due& due) {
    recoil(app, due);
    if (due.kind != damage_kind::silent_hp) {
        app.dam_bar_write_flg[due.target] = true;
        BtlMaxDamageSaveChk(app, due);
    }
    // The gauge itself isn't changed here. `ep_gain` has to leave here too: `moves_energy` doesn't
    // include it, so its loss would be taken from the HP below.
    if (is_gauge_kind(due.kind) || due.kind == damage_kind::ep_gain) return;
    if (due.moves_energy()) {
        int& shown = app.btl_chr_sp_write[due.target];
        shown = static_cast<int>(std::max<std::int64_t>(0, shown - due.amount));
    } else {
        lose_points(app, due);
        // Has to follow `lose_points`, which may have kept the target at 1 HP.
        fall(app, due);
    }
    BtlDamageHitCountUp(app, due);
    if (!due.moves_energy() && !due.is({damage_kind::gentle, damage_kind::returned})) {
        app.sys->stage.add_damage(app, due.amount);
    }
}

void take_gain(GameLib& app, const Due& due) {
    const auto raise = [&](int& shown, int most) {
        shown = static_cast<int>(std::min<std::int64_t>(most, shown + due.amount));
    };
    if (due.is({damage_kind::ep, damage_kind::ep_gain, damage_kind::silent_ep})) {
        return raise(app.btl_chr_sp_write[due.target], app.btl_chr_sp_max[due.target]);
    }
    // Healing doesn't revive a target that is shown with 0 HP. EP gains have already been handled
    // above, whatever the HP.
    if (app.btl_chr_hp_write[due.target] <= 0) return;
    app.dam_bar_write_flg[due.target] = true;
    if (!is_gauge_kind(due.kind)) {
        raise(app.btl_chr_hp_write[due.target], app.btl_chr_hp_max[due.target]);
    }
}

void begin_due(GameLib& app, const Due& due, std::int64_t amount) {
    if (amount < 0) return take_loss(app, due);
    if (amount > 0) return take_gain(app, due);
    app.sys->stage.show_mark(app, due.target, due.kind);
}

// Stops the display but keeps the target, kind and amount of the row. The negative frame count
// makes `run` skip the row from now on.
void end_display(GameLib& app, std::size_t entry) {
    auto& row = app.req_dam_tbl[entry];
    row[frames] = -1;
    row[shown] = row[wait] = 0;
}

void run(GameLib& app, std::size_t entry) {
    auto& row = app.req_dam_tbl[entry];
    if (row[target] == -1 || row[frames] < 0) return;
    // Checks the real HP, so further hits are still shown on a target whose displayed HP has just
    // reached 0.
    if (app.btl_chr_hp[row[target]] < 1) return end_display(app, entry);
    app.draw_dam_num_chk = true;
    const int step = speed_step(app);
    if (row[wait] >= 1) {
        app.draw_dam_draw_taiki_chk = true;
        row[wait] = static_cast<std::int16_t>(row[wait] - step);
        return;
    }
    const std::int64_t amount = app.req_dam_tbl_num[entry];
    // `row[shown]` grows right after this, so the points change once per request and not on each
    // frame.
    if (row[shown] == 0)
        begin_due(app, {row[target], row[actor], row[kind], std::abs(amount)}, amount);
    row[shown] = static_cast<std::int16_t>(row[shown] + step);
    // Numbers pass twice as fast while battle effects are off. With a step of 1, a count of 28
    // falls below 0 on the 29th call, or on the 15th with effects off.
    row[frames] =
        static_cast<std::int16_t>(row[frames] - (IsBtlEffectDrawOk(app) ? step : 2 * step));
    if (row[frames] < 0) end_display(app, entry);
}

}  // namespace

void run_damage_requests(GameLib& app) {
    app.draw_dam_num_chk = app.draw_dam_draw_taiki_chk = false;
    // While this countdown runs, no request advances and both flags stay false.
    if (app.sensei_msg_wait > 0) {
        --app.sensei_msg_wait;
    } else {
        for (int i = 0; i < app.dam_req_idx_max; ++i) run(app, static_cast<std::size_t>(i));
    }
    app.sys->stage.count_damage(app);
}

}  // namespace seirinki
