#include "battle/actions/turn_effects.h"

#include <algorithm>
#include <utility>

#include "battle/actions/ailment_kinds.h"
#include "battle/actions/ailments.h"
#include "battle/actions/companions.h"
#include "battle/actions/damage_commit.h"
#include "battle/actions/damage_requests.h"
#include "battle/actions/isolation.h"
#include "battle/actions/overkill.h"
#include "battle/actions/poses.h"
#include "battle/actions/stat_changes.h"
#include "battle/actions/status_counters.h"
#include "battle/actions/turn_gains.h"
#include "battle/commands/menu.h"
#include "battle/flow/after_action_phase.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemies.h"
#include "battle/flow/messages.h"
#include "battle/flow/phases.h"
#include "battle/flow/targets.h"
#include "common/random.h"
#include "data/tables/skills.h"
#include "effects/battle_effects.h"
#include "messages/battle.h"
#include "party/equipped_gear.h"
#include "party/formations.h"
#include "party/names.h"
#include "party/skills.h"
#include "state/battler_flags.h"
#include "state/game_lib.h"
#include "state/message_flags.h"

namespace seirinki {
namespace {

void clear_status_message(GameLib& app) {
    if (std::exchange(app.statMsgClearFlg, false) && !app.turnInitMsgFlg) BtlMessageClear(app);
    app.turnInitMsgFlg = false;
}

void end_turn(GameLib& app, int frames) {
    app.btl_pha = battle_phase::after_action;
    app.btlPhaEndChk = after_action_step::begin;
    app.btlCountTime = static_cast<std::int16_t>(frames);
    app.unableActFlg = true;
}

constexpr int kNoReason = 0;
/// Makes the battler whose turn it is lose that turn. `reason` is a `message_flag`, or `kNoReason`
/// if the reason has already been shown.
void lose_turn(GameLib& app, int reason, int frames = 24) {
    if (reason != kNoReason) app.btl_moji_flg = reason;
    app.btl_pha = battle_phase::after_effects;
    app.unableActFlg = true;
    app.btlCountTime = static_cast<std::int16_t>(frames);
    app.moji_time = frames;
    app.statMsgClearFlg = false;
    if (reason != message_flag::asleep) app.konran_bousou_flg = false;
}

/// Whether ailments and other states take effect now. They usually don't if the battler acts for
/// the second time, or if it only carries out a skill that it has already chosen
/// (`battler_flag::skill_prepared`).
bool IsBtlStatusChk(const GameLib& app) {
    const int actor = acting_battler(app);
    const bool prepared = app.btl_chr_flg[actor] & battler_flag::skill_prepared;
    const bool is_immediate_action = app.daishouFastTurnFlg;
    const bool has_overcome_paralysis = app.IsBtlNotMahiKouka;
    if (is_immediate_action || (prepared && has_overcome_paralysis)) return false;
    // These states prevent every action, even a second or a prepared one.
    const bool is_turned_away = app.btl_chr_vector[actor];
    if (is_turned_away || has_status(app, actor, ailment::paralysis | ailment::petrified))
        return true;
    const bool is_second_action = app.chr_act_two_chk_flg[actor] || app.two_active_end_flg;
    const bool has_chosen_skill = prepared && !app.eventSkillSetFlg;  // not set by an event
    return !is_second_action && !has_chosen_skill;
}

/// Picks new random costs for the skills of a confused party member. Called in each of its turns.
void BtlKonranMpInit(GameLib& app, int idx) {
    if (!IsBtlPlayer(app, idx) || !has_status(app, idx, ailment::confusion)) return;
    for (auto& cost : app.konranMpData)
        cost = static_cast<std::int16_t>(srnd(app) % std::max(1, app.btl_chr_sp_max[idx]) + 1);
}

void begin_turn(GameLib& app) {
    const int actor = acting_battler(app);
    const bool prepared = app.btl_chr_flg[actor] & battler_flag::skill_prepared;
    app.statMsgClearFlg = true;
    if (prepared && skill_row(app.btl_chr_skill[actor]).effect1 == SkillCode::delayed_cast) {
        app.btlStatusChkPha = status_step::announce_skill;
    } else {
        const bool applies_states = IsBtlStatusChk(app);
        if (applies_states && !prepared) BtlKonranMpInit(app, actor);
        app.btlStatusChkPha =
            applies_states ? status_step::wait_for_effects : status_step::skip_states;
    }
}

/// Shows the name of a skill that is announced one turn before it takes effect, and ends the turn.
/// For skills that have no power, the message also names the user.
void announce_prepared_skill(GameLib& app) {
    constexpr int kMessageFrames = 50;
    const int actor = acting_battler(app);
    app.selectSkillIdx = app.btl_chr_skill[actor];
    const std::string name = get_pname_chg(app, GetSkillName(app.selectSkillIdx));
    const bool names_user = skill_row(app.selectSkillIdx).power == 0;
    BtlMessageReq(app, names_user ? BtlChrNameGet(app, actor) + "は" : "", name, kMessageFrames);
    app.btl_chr_flg[actor] &= ~battler_flag::turn_flags;
    end_turn(app, kMessageFrames);
    BtlChrStatusMotionChk(app, actor);
    if (!(enemy_traits(app, actor) & enemy_trait::no_skill_delay))
        app.other_flg |= action_flag::skill_wait;
}

bool is_display_finished(const GameLib& app) {
    return IsBtlEffectDrawEnd(app) && !app.draw_dam_num_chk;
}

/// Waits until all queued damage requests have been shown, then applies them and clears `flag`.
/// Returns whether this has happened.
bool finish_queued_damage(GameLib& app, int flag) {
    if (!is_display_finished(app)) return false;
    BtlDamageCommit(app, DamageCause::turn_start);
    app.other_flg &= ~flag;
    app.btl_pha = battle_phase::status_check;  // `BtlDamageCommit` has ended this phase
    return true;
}

/// Applies what the battler gains at the start of its turn. Returns true once the gains have been
/// shown.
bool apply_turn_gains(GameLib& app) {
    if (app.other_flg & action_flag::showing_recovery)
        return finish_queued_damage(app, action_flag::showing_recovery);
    if (!queue_turn_gains(app, acting_battler(app))) return true;
    app.other_flg |= action_flag::showing_recovery;
    return false;
}

/// Queues the damage of poison, which always leaves at least 1 HP. Returns false if there is no HP
/// to lose.
bool queue_poison_damage(GameLib& app, int idx) {
    constexpr int kWait = 6;
    const int hp = app.btl_chr_hp_write[idx], poisoner = app.btl_poison_set_chr[idx];
    if (hp < 2) return false;
    std::int64_t damage = GetPoisonDamage(app, idx, poisoner);
    if (poisoner != -1 && IsBtlChr(app, poisoner)) {
        damage += damage *
                  (soubi_kouka_chk(app, poisoner, GearEffect::poison_damage) +
                   soubi_kouka_chk(app, kAllMembers, GearEffect::poison_and_counter_damage)) /
                  100;
    }
    const int max_damage = has_status(app, idx, ailment::severe_poison) ? 30'000 : 10'000;
    damage = std::min<std::int64_t>(std::clamp<std::int64_t>(damage, 1, max_damage), hp - 1);
    if (soubi_kouka_chk(app, idx, GearEffect::frailty)) damage = 1;
    BtlDamageReqCtrl(app, idx, {.amount = -damage, .kind = damage_kind::non_lethal, .wait = kWait});
    return true;
}

/// Counts down poison. Queues its damage if it hasn't ended; returns whether it did so.
bool update_poison(GameLib& app, int idx) {
    for (const int bits : {ailment::poison, ailment::severe_poison}) {
        if (!has_status(app, idx, bits)) continue;
        if (!BtlStatusCounterCtrl(app, idx, {counter::poison, FlagWord::status, bits})) {
            return queue_poison_damage(app, idx);
        }
    }
    app.btl_poison_set_chr[idx] = -1;
    return false;
}

/// Queues the EP loss that some equipment causes every turn. Returns whether there is any.
bool queue_ep_loss(GameLib& app, int idx, int wait) {
    const int percent = soubi_kouka_chk(app, idx, GearEffect::ep_loss_per_turn);
    if (!percent) return false;
    BtlDamageReqCtrl(app, idx,
                     {.amount = -std::max(1, BtlHpCalc(app.btl_chr_sp_max[idx], percent)),
                      .kind = damage_kind::ep_loss,
                      .wait = wait});
    return true;
}

/// Ends the state in which a battler has raised stats and loses HP every turn.
void end_turn_damage(GameLib& app, int idx) {
    app.hinsiHpFlg = true;
    app.btl_chr_flg[idx] &= ~battler_flag::damaged_each_turn;
    app.btl_chr_add_agl2[idx] = app.btl_chr_add_str2[idx] = 0;
    app.btl_chr_add_def2[idx] = app.btl_chr_add_mnd2[idx] = 0;
}

/// Queues the HP loss that a battler suffers every turn in exchange for raised stats. When only 1
/// HP is left, this state ends. Returns whether the battler was in this state, even if it had no HP
/// to lose.
bool queue_turn_damage(GameLib& app, int idx, int wait) {
    if (!(app.btl_chr_flg[idx] & battler_flag::damaged_each_turn) || app.hinsiHpFlg) return false;
    const int max_loss = app.btl_chr_hp_write[idx] - 1;
    const int full_damage = BtlHpCalc(app.btl_chr_hp_max[idx], app.HpTurnDamNum[idx]);
    const int damage = std::min(full_damage, max_loss);
    const bool leaves_one_hp = full_damage >= max_loss;
    if (leaves_one_hp) end_turn_damage(app, idx);
    app.HpTurnDamFlg = !leaves_one_hp;
    if (damage >= 1) {
        BtlDamageReqCtrl(app, idx,
                         {.amount = -damage, .kind = damage_kind::non_lethal, .wait = wait});
    }
    return true;
}

/// Queues all losses of a battler, one after another. Returns whether there are any.
bool queue_turn_losses(GameLib& app, int idx) {
    constexpr int kFirstDelayFrames = 6, kIntervalFrames = 20;
    int wait = kFirstDelayFrames;
    const bool has_poison_damage = update_poison(app, idx);
    if (has_poison_damage) wait += kIntervalFrames;
    const bool has_ep_loss = queue_ep_loss(app, idx, wait);
    if (has_ep_loss) wait += kIntervalFrames;
    const bool has_turn_damage = queue_turn_damage(app, idx, wait);
    return has_poison_damage || has_ep_loss || has_turn_damage;
}

/// Ends the turn of a battler that has died of its losses.
void end_turn_of_defeated(GameLib& app) {
    app.btl_pha = battle_phase::after_action;
    app.btlPhaEndChk = after_action_step::begin;
    app.other_flg |= action_flag::actor_is_gone;
    app.renzoku_koudou_cnt = 0;
}

/// Applies what the battler loses at the start of its turn. Returns true once the losses have been
/// shown. If the battler has died of them, its turn is over.
bool apply_turn_losses(GameLib& app) {
    constexpr int kLightFrames = 20;
    const int actor = acting_battler(app);
    if (!(app.other_flg & action_flag::turn_start)) {
        if (!queue_turn_losses(app, actor)) return true;
        app.other_flg |= action_flag::turn_start;
        return false;
    }
    if (!finish_queued_damage(app, action_flag::turn_start)) return false;
    if (std::exchange(app.skl_effect_on, false)) app.ambient_light_chg_tim = kLightFrames;
    if (app.btl_chr_hp[actor] < 1) end_turn_of_defeated(app);
    return true;
}

/// The states that are counted down in each turn of their battler, in this order.
constexpr TimedState kTurnStates[] = {
    {counter::guard, FlagWord::flags,
     battler_flag::reflects_energy | battler_flag::reflects_physical_hit},
    {counter::guard, FlagWord::flags3,
     battler_flag3::energy_immune_once | battler_flag3::physical_guard_once},
    {counter::blocks_energy, FlagWord::flags, battler_flag::blocks_energy},
    {counter::blocks_damage, FlagWord::flags, battler_flag::blocks_damage},
    {counter::stronger_if_repeated, FlagWord::flags2, battler_flag2::stronger_if_repeated},
    {counter::critical_up, FlagWord::flags2, battler_flag2::critical_up},
    {counter::hunted, FlagWord::flags2, battler_flag2::hunted},
    {counter::critical_chance, FlagWord::flags2, battler_flag2::next_critical_likely},
    {counter::half_speed, FlagWord::flags2, battler_flag2::half_speed},
    {counter::energy_damage_up, FlagWord::flags2, battler_flag2::energy_damage_up},
    {counter::critical, FlagWord::flags2, battler_flag2::critical},
    {counter::double_damage, FlagWord::flags3, battler_flag3::double_damage},
    {counter::damage_reduced, FlagWord::flags3, battler_flag3::damage_reduced},
    {counter::berserk, FlagWord::flags2, battler_flag2::berserk},
    {counter::counterattacks, FlagWord::flags, battler_flag::counterattacks},
    {counter::mirror, FlagWord::flags2,
     battler_flag2::energy_mirror | battler_flag2::physical_mirror},
    {counter::damage_is_one, FlagWord::flags2,
     battler_flag2::takes_1_physical_damage | battler_flag2::takes_1_energy_damage},
    {counter::ailment_immune, FlagWord::flags, battler_flag::ailment_immune},
    {counter::reckless, FlagWord::flags, battler_flag::reckless},
    {counter::cautious, FlagWord::flags3, battler_flag3::cautious},
    {counter::always_critical, FlagWord::flags2, battler_flag2::always_critical},
    {counter::physical_immune, FlagWord::flags3, battler_flag3::physical_immune},
    {counter::covers_all, FlagWord::flags, battler_flag::covers_all},
    {counter::covers_front, FlagWord::flags, battler_flag::covers_front},
    {counter::covers_two_rows, FlagWord::flags, battler_flag::covers_two_rows},
    {counter::next_damage_up, FlagWord::flags3, battler_flag3::next_damage_up},
    {counter::energy_immune, FlagWord::flags3, battler_flag3::energy_immune},
    {counter::provoked, FlagWord::flags3, battler_flag3::provoked},
};

/// Counts down a state by one turn if the battler has it. Returns true if the state has ended.
bool count_down_state(GameLib& app, int idx, const TimedState& state) {
    return (flag_word(app, idx, state.word) & state.bits) && BtlStatusCounterCtrl(app, idx, state);
}

void count_down_states(GameLib& app, int idx) {
    // One-time mirrors and guards share a counter, which must only advance once per turn.
    const bool has_one_time_mirror = app.btl_chr_flg[idx] & (battler_flag::reflects_energy |
                                                             battler_flag::reflects_physical_hit);
    for (const TimedState& state : kTurnStates) {
        const bool is_one_time_guard =
            state.counter == counter::guard && state.word == FlagWord::flags3;
        if (is_one_time_guard && has_one_time_mirror) continue;
        if (!count_down_state(app, idx, state)) continue;
        if (state.counter == counter::damage_reduced) app.BtlDamDownValue[idx] = 0;
        if (state.counter == counter::next_damage_up) app.BtlNextDamUpValue[idx] = 0;
    }
}

/// Counts down raised and lowered stats. Some equipment heals its wearer when a raised stat returns
/// to normal.
void count_down_stat_changes(GameLib& app, int idx) {
    constexpr int kOrder[] = {stat_id::atk, stat_id::def, stat_id::mnd, stat_id::mdef,
                              stat_id::agl};
    constexpr int kIntervalFrames = 40;
    int wait = 0;
    for (const int stat : kOrder) {
        const bool raised = stat_change(app, idx, stat) > 0;
        const int bits = stat_change_flags(stat);
        if (!count_down_state(app, idx, {kStatCounters[stat], FlagWord::status, bits}) || !raised)
            continue;
        if (const int percent = soubi_kouka_chk(app, idx, GearEffect::heal_on_buff_end)) {
            BtlSoubiKoukaHealSet(app, idx, percent, wait);
            wait += kIntervalFrames;
        }
    }
}

/// Ends the raised ATK and AGL of a battler if its equipment has used them for a damage bonus.
void end_used_stat_changes(GameLib& app, int idx) {
    if (!std::exchange(app.NextStatDeleteFlg[idx], false)) return;
    for (const int stat : {stat_id::atk, stat_id::agl}) {
        if (stat_change(app, idx, stat) <= 0) continue;
        set_stat_change(app, idx, stat, 0);
        reset_counter(app, idx, kStatCounters[stat]);
    }
}

/// Counts down all ailments except poison (see `update_poison`), paralysis and sleep (see
/// `update_incapacitating_states`).
void count_down_ailments(GameLib& app, int idx) {
    for (const AilmentKind& kind : kAilmentKinds) {
        if (!kind.counts_down_automatically) continue;
        for (const int bits : {kind.bit(), kind.severe_flag})
            count_down_state(app, idx, {kind.counter, FlagWord::status, bits});
    }
}

/// Counts down the states that prevent a battler from acting. If one of them hasn't ended, the
/// battler loses its turn. Paralysis only does this with a chance of 50 %.
void update_incapacitating_states(GameLib& app, int idx) {
    // Counts down a state by one turn. Returns whether the battler has the state and it hasn't
    // ended.
    const auto count_down = [&](const TimedState& state) {
        return (flag_word(app, idx, state.word) & state.bits) &&
               !BtlStatusCounterCtrl(app, idx, state);
    };
    if (has_status(app, idx, ailment::paralysis) && !app.IsBtlNotMahiKouka &&
        count_down({counter::paralysis, FlagWord::status, ailment::paralysis})) {
        if (srnd(app) % 100 < 50) {
            lose_turn(app, message_flag::paralysed);
        } else {
            app.IsBtlNotMahiKouka = true;  // the battler can act this turn despite its paralysis
        }
    }
    if (count_down({counter::petrified, FlagWord::status, ailment::petrified}))
        lose_turn(app, message_flag::petrified);
    if (count_down({counter::sleep, FlagWord::status, ailment::sleep}))
        lose_turn(app, message_flag::asleep);
    if (count_down({counter::flinched, FlagWord::flags3, battler_flag3::flinched})) {
        app.btl_chr_flg3[idx] &= ~battler_flag3::flinched;
        lose_turn(app, message_flag::flinched);
    }
}

/// Makes a battler lose its turn with this chance, in percent, if the party uses the formation.
void roll_turn_loss(GameLib& app, int idx, Formation formation, int chance,
                    const Sentence<1>& sentence) {
    constexpr BattlerIndex kAnyMember = 0;  // `idx` may be an enemy, which has no formation
    if (!JinkeiKoukaChk(app, kAnyMember, formation) || srnd(app) % 100 >= chance) return;
    BtlMessageReq(app, sentence(BtlChrNameGet(app, idx)), {}, 90);
    lose_turn(app, kNoReason);
}

/// One formation may freeze enemies, another one may make a party member search for items.
void apply_formation_turn_loss(GameLib& app, int idx) {
    if (IsBtlEnemy(app, idx)) {
        const int chance = jinkei_kouka_up_chk(app, kAllMembers, app.normalBtlMode ? 25 : 1);
        roll_turn_loss(app, idx, Formation::nightmare, chance, message::is_rigid);
    } else {
        const int chance = jinkei_kouka_up_chk(app, idx, 10);
        roll_turn_loss(app, idx, Formation::power_steal, chance, message::looks_for_loot);
    }
}

/// Makes a battler summon companions in its first turn if its equipment has this effect.
void start_opening_summon(GameLib& app, int idx) {
    if (app.btl_chr_turn[idx] != 1 || !soubi_kouka_chk(app, idx, GearEffect::opening_shadow_strike))
        return;
    const int enemy_count = std::max(1, app.btl_chr_max - app.btl_ply_max);
    const int target = BtlChangeDeathTarget(app, app.btl_ply_max + srnd(app) % enemy_count,
                                            TargetReplacement::random);
    app.selBtl = menu_command::skill;
    app.btlAction = action::skill;
    app.btl_com_dat = command::energy_skill;
    app.selectSkillIdx = app.btl_chr_skill[idx] = kFourCompanionsSkill;
    app.Attack_Target = target;
    app.btl_chr_flg[idx] |= battler_flag::skill_prepared;
    app.btl_chr_skill_tag[idx] = static_cast<std::int8_t>(app.btl_chr_area[target]);
    app.btl_pha = battle_phase::command;
    app.first_turn_shadow_flg = true;
}

/// Makes a battler that is turned away lose its turn by turning round.
void turn_round(GameLib& app, int idx) {
    face_opponents(app, idx);
    app.btl_pha = battle_phase::after_effects;
    app.unableActFlg = app.chr_hanten_reset_flg = true;
}

/// Makes a battler that is exhausted from a series of actions lose one of its turns.
void recover_from_action_series(GameLib& app, int idx) {
    constexpr int kLimiterSkill = 130, kMessageFrames = 60;
    --app.active_taiki[idx];
    const bool has_recovered = app.active_taiki[idx] == 0;
    if (has_recovered && (enemy_traits(app, idx) & enemy_trait::double_action)) {
        app.btl_chr_flg2[idx] |= battler_flag2::two_actions;
    }
    BtlMessageReq(app, message::recoil_lasts(GetSkillName(kLimiterSkill)), {}, kMessageFrames);
    lose_turn(app, kNoReason, kMessageFrames);
}

void skip_turn_of_chest(GameLib& app, int idx) {
    constexpr int kMessageFrames = 60;
    BtlMessageReq(app, message::does_not_stir(BtlEmyNameGet(app, idx)), {}, kMessageFrames);
    end_turn(app, kMessageFrames);
    app.moji_time = kMessageFrames;
    app.statMsgClearFlg = false;
}

/// Starts the turn of a battler that hasn't lost it to an ailment, unless there is another reason
/// why it can't act.
void start_turn_if_able(GameLib& app, int idx) {
    const bool is_turned_away = app.btl_chr_vector[idx];
    const bool is_chest =
        IsBtlEnemy(app, idx) && app.btl_chr_agl[idx] == 0 && IsBtlEnemyTakarabako(app, idx);
    if (is_turned_away) return turn_round(app, idx);
    if (app.active_taiki[idx] >= 1) return recover_from_action_series(app, idx);
    if (is_chest) return skip_turn_of_chest(app, idx);
    app.act_chr_idx = static_cast<std::int16_t>(idx);
}

void show_lost_turn_reason(GameLib& app, int idx) {
    struct Reason {
        int bit;
        const Sentence<1>& sentence;
    };
    constexpr Reason kReasons[] = {{message_flag::paralysed, message::is_paralysed},
                                   {message_flag::flinched, message::has_flinched},
                                   {message_flag::asleep, message::is_asleep}};
    for (const Reason& reason : kReasons) {
        if (!(app.btl_moji_flg & reason.bit)) continue;
        return BtlMessageReq(app, reason.sentence(BtlChrNameGet(app, idx)), {}, 60);
    }
}

void start_command_phase(GameLib& app) {
    constexpr int kFrames = 30, kGuards = battler_flag::guarding | battler_flag::covers_all;
    const int actor = acting_battler(app);
    app.BtlSkillActionDataSetFlg = false;
    app.btl_pha = battle_phase::command;
    app.btlCountTime = kFrames;
    app.moji_time = kFrames;
    if (IsBtlChrActionTurn(app)) app.btl_chr_flg[actor] &= ~kGuards;
    BtlChrStatusMotionChk(app, actor);
    const bool rampages = has_status(app, actor, ailment::rampage | ailment::severe_rampage);
    if (rampages && !app.IsBtlBousouChk)  // roll only once per turn
        app.BtlBousouIgnoreFlg[actor] = IsBtlStatBousouChk(app, actor);
    app.IsBtlBousouChk = true;
    clear_status_message(app);
}

void update_turn_states(GameLib& app) {
    const int actor = acting_battler(app);
    count_down_states(app, actor);
    count_down_stat_changes(app, actor);
    end_used_stat_changes(app, actor);
    count_down_ailments(app, actor);
    start_opening_summon(app, actor);
    update_incapacitating_states(app, actor);
    apply_formation_turn_loss(app, actor);
    if (!app.unableActFlg) start_turn_if_able(app, actor);
    show_lost_turn_reason(app, actor);
    if (!app.unableActFlg) {
        app.btlStatusChkPha = status_step::start_command;
        return start_command_phase(app);
    }
    app.btl_chr_flg[actor] &= ~battler_flag::turn_flags;
    BtlChrStatusMotionChk(app, actor);
    clear_status_message(app);
}

}  // namespace

int GetPoisonDamage(const GameLib& app, int idx, int poisoner) {
    if (poisoner == -1) return 0;
    return BtlHpCalc(app.btl_chr_hp_max[idx],
                     has_status(app, idx, ailment::severe_poison) ? 10 : 5);
}

void BtlStatusChk(GameLib& app) {
    app.btl_com_dat = command::undecided;
    switch (app.btlStatusChkPha) {
        case status_step::begin:
            return begin_turn(app);
        case status_step::announce_skill:
            return announce_prepared_skill(app);
        case status_step::skip_states:
            BtlComboResetChk(app);
            app.act_chr_idx = static_cast<std::int16_t>(acting_battler(app));
            app.btlStatusChkPha = status_step::start_command;
            [[fallthrough]];
        case status_step::start_command:
            return start_command_phase(app);
        case status_step::wait_for_effects:
            // Equipment may have cost HP at the start of the battle. Apply this damage first.
            if (std::exchange(app.BtlInitKoukaDamFlg, false)) {
                app.btl_pha = battle_phase::status_damage;
                return;
            }
            app.btlStatusChkPha = status_step::apply_gains;
            [[fallthrough]];
        case status_step::apply_gains:
            if (!apply_turn_gains(app)) return;
            app.btlStatusChkPha = status_step::apply_losses;
            [[fallthrough]];
        case status_step::apply_losses:
            if (!apply_turn_losses(app)) return;
            app.btlStatusChkPha = status_step::count_down_states;
            if (app.btl_pha != battle_phase::status_check) return;  // the battler has died
            [[fallthrough]];
        default:
            return update_turn_states(app);
    }
}

}  // namespace seirinki
