/*
 * Plays queued damage and healing requests against the displayed HP and EP, one frame at a time. A
 * row in `req_dam_tbl` first counts down its wait, then takes effect on the frame where its
 * elapsed time is still 0, and after that runs out its display time. The sign of the queued amount
 * picks the path: a loss, a gain or a mere symbol. The code changes `btl_chr_hp_write` and
 * `btl_chr_sp_write`, while `btl_chr_hp` is just read, to drop requests for battlers that have
 * none left.
 */
#include "battle/actions/damage_request_update.h"

#include <algorithm>
#include <cstdlib>

#include "battle/actions/damage_requests.h"
#include "battle/actions/overkill.h"
#include "battle/actions/skill_properties.h"
#include "battle/flow/battlers.h"
#include "battle/flow/messages.h"
#include "battle/flow/timeline.h"
#include "battle/motions.h"
#include "common/counted_actions.h"
#include "data/tables/battle_effects.h"
#include "effects/battle_effects.h"
#include "party/equipped_gear.h"
#include "party/gold_and_statistics.h"
#include "state/battler_flags.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

using namespace request_column;

/// A damage request whose delay is over.
struct DueRequest {
    // A negative `actor` is accepted and keeps the hit out of the chain.
    int target, actor, kind;
    std::int64_t amount;  ///< absolute value

    bool is_any_of(std::initializer_list<int> kinds) const {
        return std::ranges::count(kinds, kind) > 0;
    }
    // `ep_gain` isn't included, so the callers that care about it test for it separately.
    bool changes_ep() const {
        return is_any_of({damage_kind::ep, damage_kind::ep_loss, damage_kind::hidden_ep});
    }
};

// Keeps separate records for damage to the party and to enemies, chosen by the target. Equalling a
// record changes nothing.
void BtlMaxDamageSaveChk(GameLib& app, const DueRequest& request) {
    const bool is_taken = IsBtlChr(app, request.target);
    const WideSavedValue max_damage = is_taken ? saved::max_damage_taken : saved::max_damage_dealt;
    if (request.amount <= get(app, max_damage)) return;
    set(app, max_damage, request.amount);
    count_action(app,
                 is_taken ? CountedAction::took_record_damage : CountedAction::dealt_record_damage);
}

void play_recoil(GameLib& app, const DueRequest& request) {
    if (app.btl_chr_stat[request.target] & ailment::petrified) return;
    if (IsBtlEnemy(app, request.target)) {
        if (app.btl_chr_agl[request.target] == 0) return;  // a chest, which doesn't recoil
        return app.sys->stage.animate_enemy(app, request.target - app.btl_ply_max,
                                            enemy_motion::damage);
    }
    // Enemies have returned by now, so these exceptions hold for the party alone.
    if (request.is_any_of({damage_kind::unflinching, damage_kind::redirected,
                           damage_kind::hidden_hp, damage_kind::hidden_ep,
                           damage_kind::unguarded_gauge}))
        return;
    // Battlers of the party never recoil from skills with this code.
    if (IsSkillFlgSame(app.selectSkillIdx, SkillCode::gauge_requirement)) return;
    app.sys->stage.animate_party(app, request.target, party_motion::damage);
}

void reduce_displayed_hp(GameLib& app, const DueRequest& request) {
    int& displayed_hp = app.btl_chr_hp_write[request.target];
    // Without this check, a battler already shown at 0 could get a survival reason and go back to
    // 1.
    if (displayed_hp <= 0) return;
    // With 30 HP shown, a loss of 50 gives 0, not -20.
    displayed_hp = static_cast<int>(std::max<std::int64_t>(0, displayed_hp - request.amount));
    if (displayed_hp > 0) return;
    const SurvivalReason reason =
        survival_reason(app, request.target, request.kind, app.kuisibariWriteFlg);
    if (reason == SurvivalReason::none) return;
    displayed_hp = 1;
    app.kuisibariWriteFlg = false;  // covering all allies saves a battler only once
}

/// Plays the death animation if the hit has reduced the target's HP to 0.
void animate_death_if_defeated(GameLib& app, const DueRequest& request) {
    // Must run after `reduce_displayed_hp`, which puts a battler that survives back to 1.
    if (app.btl_chr_hp_write[request.target] > 0) return;
    if (!IsBtlEnemy(app, request.target)) {
        return app.sys->stage.animate_party(app, request.target, party_motion::death);
    }
    if (app.btl_chr_agl[request.target] == 0) return;  // a chest, which has no death animation
    app.sys->stage.animate_enemy(app, request.target - app.btl_ply_max, enemy_motion::death);
}

/// Adds a hit to the hit chain. If an enemy dealt the hit, the target's equipment may make the
/// target's next turn come sooner.
void BtlDamageHitCountUp(GameLib& app, const DueRequest& request) {
    // Must come first, because a negative actor can't be used as a battler index below.
    if (GDAT::nonHitCountUpDamFlg.contains(request.kind) || request.actor < 0) return;
    BtlComboNumForDrawCtrlAdd(app, GetBtlComboAddNum(app, request.actor, app.selectSkillIdx));
    if (!IsBtlEnemy(app, request.actor)) {
        app.skl_combo_draw_num_max =
            std::max(app.skl_combo_draw_num_max, app.skl_combo_draw_num_sub);
        return Update_Counter(app, saved::best_combo, app.skl_combo_draw_num_sub);
    }
    int& turn_counter = app.btl_act_que_time_cnt[request.target];
    if (turn_counter > 0) {
        // The effect is a percentage of an average turn: with an effect of 20 and an average of
        // 50, the counter drops by 20 * 50 / 100 = 10. The division drops fractions.
        turn_counter -= soubi_kouka_chk(app, request.target, GearEffect::haste_when_hit) *
                        average_turn_length(app) / 100;
    }
}

void start_loss(GameLib& app, const DueRequest& request) {
    play_recoil(app, request);
    if (request.kind != damage_kind::hidden_hp) {
        app.dam_bar_write_flg[request.target] = true;
        BtlMaxDamageSaveChk(app, request);
    }
    // These kinds end here, with no change to HP or EP, no hit for the chain and nothing added to
    // the total.
    if (is_gauge_kind(request.kind) || request.kind == damage_kind::ep_gain) return;
    if (request.changes_ep()) {
        int& displayed_ep = app.btl_chr_sp_write[request.target];
        displayed_ep = static_cast<int>(std::max<std::int64_t>(0, displayed_ep - request.amount));
    } else {
        reduce_displayed_hp(app, request);
        animate_death_if_defeated(app, request);
    }
    BtlDamageHitCountUp(app, request);
    // EP losses have counted as hits by now, but stay out of the damage total.
    if (!request.changes_ep() &&
        !request.is_any_of({damage_kind::non_lethal, damage_kind::redirected})) {
        app.sys->stage.add_total_damage(app, request.amount);
    }
}

void start_gain(GameLib& app, const DueRequest& request) {
    // The sum is made in 64 bits before it is limited: 90 shown plus 30 with a limit of 100 gives
    // 100.
    const auto increase = [&](int& displayed, int limit) {
        displayed = static_cast<int>(std::min<std::int64_t>(limit, displayed + request.amount));
    };
    if (request.is_any_of({damage_kind::ep, damage_kind::ep_gain, damage_kind::hidden_ep})) {
        return increase(app.btl_chr_sp_write[request.target], app.btl_chr_sp_max[request.target]);
    }
    // Healing can't raise a battler whose displayed HP is 0. The EP gains above aren't held back
    // by this.
    if (app.btl_chr_hp_write[request.target] <= 0) return;
    app.dam_bar_write_flg[request.target] = true;
    // A gauge gain just makes the bar appear.
    if (!is_gauge_kind(request.kind)) {
        increase(app.btl_chr_hp_write[request.target], app.btl_chr_hp_max[request.target]);
    }
}

/// Starts showing a request. `amount` is the signed amount: negative for a loss, 0 for a marker.
void start_request(GameLib& app, const DueRequest& request, std::int64_t amount) {
    // The sign has to come separately, since `request.amount` has lost it.
    if (amount < 0) return start_loss(app, request);
    if (amount > 0) return start_gain(app, request);
    app.sys->stage.show_hit_symbol(app, request.target, request.kind);
}

// Ends a row without freeing it: `target` stays set, and `BtlDamageReq` takes rows whose target is
// -1. The negative remaining time makes `update_request` skip the row.
void reset_display(GameLib& app, std::size_t index) {
    auto& row = app.req_dam_tbl[index];
    row[remaining_frames] = -1;
    row[elapsed_frames] = row[wait] = 0;
}

void update_request(GameLib& app, std::size_t index) {
    auto& row = app.req_dam_tbl[index];
    if (row[target] == -1 || row[remaining_frames] < 0) return;
    // Applies to waiting rows too, so a request dropped here before it starts never reaches the
    // displayed values.
    if (app.btl_chr_hp[row[target]] < 1) return reset_display(app, index);
    app.draw_dam_num_chk = true;
    const int step = battle_speed(app);
    // Without battle effects, numbers run out twice as fast, while waits keep their normal speed.
    const int display_step = IsBtlEffectDrawOk(app) ? step : 2 * step;
    // The frame that uses up the wait still returns, so the request starts on the next one. A wait
    // of 3 with a step of 2 goes to 1, then -1, and the third call starts it.
    if (row[wait] >= 1) {
        app.draw_dam_draw_taiki_chk = true;
        row[wait] = static_cast<std::int16_t>(row[wait] - step);
        return;
    }
    const std::int64_t amount = app.req_dam_tbl_num[index];
    if (row[elapsed_frames] == 0)
        start_request(app, {row[target], row[actor], row[kind], std::abs(amount)}, amount);
    // Moving past 0 is what stops the request from being applied again, and what ends its pending
    // state for `is_request_pending`.
    row[elapsed_frames] = static_cast<std::int16_t>(row[elapsed_frames] + step);
    row[remaining_frames] = static_cast<std::int16_t>(row[remaining_frames] - display_step);
    // A remaining time of exactly 0 still gets one more frame.
    if (row[remaining_frames] < 0) reset_display(app, index);
}

}  // namespace

// The flags are cleared first because `update_request` can only set them.
void update_damage_requests(GameLib& app) {
    app.draw_dam_num_chk = app.draw_dam_draw_taiki_chk = false;
    // Wait while the banner for a surprise attack is shown.
    if (app.sensei_msg_wait > 0) {
        // Waits and display times stand still meanwhile, including on the frame that brings this
        // counter to 0.
        --app.sensei_msg_wait;
    } else {
        // `BtlDamageReq` keeps `dam_req_idx_max` at least one past the highest row it has filled.
        for (int i = 0; i < app.dam_req_idx_max; ++i)
            update_request(app, static_cast<std::size_t>(i));
    }
    app.sys->stage.update_damage_numbers(app);
}

}  // namespace seirinki
