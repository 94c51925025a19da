#include "battle/actions/turn_effects.h"

#include <algorithm>
#include <utility>

#include "battle/actions/ailment_kinds.h"
#include "battle/actions/ailments.h"
#include "battle/actions/counters.h"
#include "battle/actions/damage_commit.h"
#include "battle/actions/damage_requests.h"
#include "battle/actions/isolation.h"
#include "battle/actions/overkill.h"
#include "battle/actions/poses.h"
#include "battle/actions/stat_changes.h"
#include "battle/actions/turn_gifts.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemies.h"
#include "battle/flow/messages.h"
#include "battle/flow/phases.h"
#include "battle/flow/targets.h"
#include "common/random.h"
#include "data/tables/skills.h"
#include "effects/battle_effects.h"
#include "party/formations.h"
#include "party/names.h"
#include "party/skills.h"
#include "party/worn.h"
#include "say/battle.h"
#include "state/battler_marks.h"
#include "state/game_lib.h"
#include "state/message_marks.h"

namespace seirinki {
namespace {

/// The steps at the start of a turn (`btlStatusChkPha`).
namespace step {
enum : int {
    begin = 0,
    announced = 1,
    skip = 2,
    gather = 3,
    recover = 5,
    suffer = 6,
    count = 7,
    hand_over = 8
};
}

int trait_of(const GameLib& app, int idx, int bits) {
    if (!IsBtlEnemy(app, idx)) return 0;
    return app.monster_dat_tbl[idx - app.btl_ply_max][enemy_row::flags] & bits;
}

void clear_message(GameLib& app) {
    if (std::exchange(app.statMsgClearFlg, false) && !app.turnInitMsgFlg) BtlMessageClear(app);
    app.turnInitMsgFlg = false;
}

void end_turn(GameLib& app, int frames) {
    app.btl_pha = battle_phase::turn_over;
    app.btlPhaEndChk = 0;
    app.btlCountTime = static_cast<std::int16_t>(frames);
    app.unableActFlg = true;
}

void lose_turn(GameLib& app, int reason, int frames = 24) {
    if (reason) app.btl_moji_flg = reason;
    app.btl_pha = battle_phase::action_over;
    app.unableActFlg = true;
    app.btlCountTime = static_cast<std::int16_t>(frames);
    app.moji_time = frames;
    app.statMsgClearFlg = false;
    if (reason != message_mark::asleep) app.konran_bousou_flg = false;
}

/// Whether ailments and other states take effect now. They usually don't if the battler acts for
/// the second time, or if it only carries out a skill that it has already chosen
/// (`mark::prepared`).
bool IsBtlStatusChk(const GameLib& app) {
    const int actor = acting_battler(app);
    const bool prepared = app.btl_chr_flg[actor] & mark::prepared;
    if (app.daishouFastTurnFlg || (prepared && app.IsBtlNotMahiKouka)) return false;
    if (suffers(app, actor, ailment::paralysis | ailment::rock) || app.btl_chr_vector[actor])
        return true;
    if (app.chr_act_two_chk_flg[actor] || app.two_active_end_flg) return false;
    return app.eventSkillSetFlg || !prepared;
}

/// Picks new random costs for the skills of a confused party member. Called in each of its turns.
void BtlKonranMpInit(GameLib& app, int idx) {
    if (!IsBtlPlayer(app, idx) || !suffers(app, idx, ailment::confusion)) return;
    for (auto& price : app.konranMpData)
        price = static_cast<std::int16_t>(srnd(app) % std::max(1, app.btl_chr_sp_max[idx]) + 1);
}

void begin_turn(GameLib& app) {
    const int actor = acting_battler(app);
    const bool prepared = app.btl_chr_flg[actor] & mark::prepared;
    app.statMsgClearFlg = true;
    if (prepared && skill_row(app.btl_chr_skill[actor]).effect1 == SkillCode::announced) {
        app.btlStatusChkPha = step::announced;
    } else {
        const bool counts = IsBtlStatusChk(app);
        if (counts && !prepared) BtlKonranMpInit(app, actor);
        app.btlStatusChkPha = counts ? step::gather : step::skip;
    }
}

/// Shows the name of a skill that is announced one turn before it takes effect, and ends the turn.
void announce_prepared(GameLib& app) {
    constexpr int kTold = 50;
    const int actor = acting_battler(app);
    app.selectSkillIdx = app.btl_chr_skill[actor];
    const std::string name = get_pname_chg(app, GetSkillName(app.selectSkillIdx));
    const bool speaks = skill_row(app.selectSkillIdx).power == 0;
    BtlMessageReq(app, speaks ? BtlChrNameGet(app, actor, false) + "は" : "", name, kTold);
    app.btl_chr_flg[actor] &= ~mark::of_turn;
    end_turn(app, kTold);
    BtlChrStatusMotionChk(app, actor);
    if (!trait_of(app, actor, enemy_trait::quick_skills)) app.other_flg |= action_mark::skill_wait;
}

bool is_shown(const GameLib& app) { return IsBtlEffectDrawEnd(app) && !app.draw_dam_num_chk; }

/// Waits until all queued damage requests have been shown, then applies them. Returns false until
/// then.
bool settle(GameLib& app, int mark) {
    if (!(app.other_flg & mark)) return true;
    if (!is_shown(app)) return false;
    BtlDamageCommit(app, true);
    app.other_flg &= ~mark;
    app.btl_pha = battle_phase::status_check;
    return true;
}

void recover_by_turn(GameLib& app) {
    const bool waited = app.other_flg & action_mark::recovers;
    if (!settle(app, action_mark::recovers)) return;
    if (!waited && file_turn_gifts(app, acting_battler(app))) {
        app.other_flg |= action_mark::recovers;
        return;
    }
    app.btlStatusChkPha = step::suffer;
}

/// Queues the damage of poison, which always leaves at least 1 HP.
bool strike_poison(GameLib& app, int idx) {
    constexpr int kWait = 6;
    const int hp = app.btl_chr_hp_write[idx], poisoner = app.btl_poison_set_chr[idx];
    if (hp < 2) return false;
    std::int64_t damage = GetPoisonDamage(app, idx, poisoner);
    if (poisoner != -1 && IsBtlChr(app, poisoner)) {
        damage += damage *
                  (soubi_kouka_chk(app, poisoner, WornEffect::poison_damage) +
                   soubi_kouka_chk(app, -1, WornEffect::poison_and_counter_damage)) /
                  100;
    }
    const int most = poisoner == -1                              ? 99'999
                     : suffers(app, idx, ailment::severe_poison) ? 30'000
                                                                 : 10'000;
    damage = std::min<std::int64_t>(std::clamp<std::int64_t>(damage, 1, most), hp - 1);
    if (soubi_kouka_chk(app, idx, WornEffect::frail)) damage = 1;
    BtlDamageReqCtrl(app, idx, {.amount = -damage, .kind = damage_kind::gentle, .wait = kWait});
    return true;
}

bool suffer_poison(GameLib& app, int idx) {
    for (const int bits : {ailment::poison, ailment::severe_poison}) {
        if (!suffers(app, idx, bits)) continue;
        if (!BtlStatusCounterCtrl(app, idx, {counter::poison, Word::status, bits})) {
            return strike_poison(app, idx);
        }
    }
    app.btl_poison_set_chr[idx] = -1;
    return false;
}

/// Queues the EP loss that some equipment causes every turn.
bool suffer_ep_loss(GameLib& app, int idx, int wait) {
    const int percent = soubi_kouka_chk(app, idx, WornEffect::costs_ep_by_turn);
    if (!percent) return false;
    BtlDamageReqCtrl(app, idx,
                     {.amount = -std::max(1, BtlHpCalc(app.btl_chr_sp_max[idx], percent)),
                      .kind = damage_kind::skill_ep,
                      .wait = wait});
    return true;
}

/// Queues the HP loss that a battler suffers every turn in exchange for raised stats. When only 1
/// HP is left, the stats return to normal.
bool suffer_burn(GameLib& app, int idx, int wait) {
    if (!(app.btl_chr_flg[idx] & mark::hurt_at_turn) || app.hinsiHpFlg) return false;
    const int left = app.btl_chr_hp_write[idx] - 1;
    int damage = BtlHpCalc(app.btl_chr_hp_max[idx], app.HpTurnDamNum[idx]);
    app.HpTurnDamFlg = damage < left;
    if (!app.HpTurnDamFlg) {
        damage = left;
        app.hinsiHpFlg = true;
        app.btl_chr_flg[idx] &= ~mark::hurt_at_turn;
        app.btl_chr_add_agl2[idx] = app.btl_chr_add_str2[idx] = 0;
        app.btl_chr_add_def2[idx] = app.btl_chr_add_mnd2[idx] = 0;
    }
    if (damage >= 1) {
        BtlDamageReqCtrl(app, idx, {.amount = -damage, .kind = damage_kind::gentle, .wait = wait});
    }
    return true;
}

bool file_losses(GameLib& app, int idx) {
    constexpr int kFirst = 6, kNext = 20;
    int wait = kFirst;
    const auto filed = [&](bool any) {
        if (any) wait += kNext;
        return any;
    };
    const bool poison = filed(suffer_poison(app, idx));
    const bool ep = filed(suffer_ep_loss(app, idx, wait));
    return suffer_burn(app, idx, wait) || poison || ep;
}

void suffer(GameLib& app) {
    constexpr int kLightFrames = 20;
    const int actor = acting_battler(app);
    if (!(app.other_flg & action_mark::turn_start)) {
        if (file_losses(app, actor)) {
            app.other_flg |= action_mark::turn_start;
        } else {
            app.btlStatusChkPha = step::count;
        }
        return;
    }
    if (!settle(app, action_mark::turn_start)) return;
    if (std::exchange(app.skl_effect_on, false)) app.ambient_light_chg_tim = kLightFrames;
    app.btlStatusChkPha = step::count;
    if (app.btl_chr_hp[actor] > 0) return;
    app.btl_pha = battle_phase::turn_over;
    app.btlPhaEndChk = 0;
    app.other_flg |= action_mark::no_wait_change;
    app.renzoku_koudou_cnt = 0;
}

/// The states that are counted down in each turn of their battler, in this order.
constexpr TimedState kTurnStates[] = {
    {counter::guard, Word::marks, mark::reflects_energy | mark::reflects_blow},
    {counter::guard, Word::marks3, mark3::no_energy_once | mark3::blow_guard_once},
    {counter::blocks_energy, Word::marks, mark::blocks_energy},
    {counter::blocks_damage, Word::marks, mark::blocks_damage},
    {40, Word::marks2, 0x4},
    {counter::critical_up, Word::marks2, mark2::critical_up},
    {counter::hunted, Word::marks2, mark2::hunted},
    {counter::critical_chance, Word::marks2, mark2::critical_chance},
    {counter::half_speed, Word::marks2, mark2::half_speed},
    {counter::energy_up, Word::marks2, mark2::energy_up},
    {counter::critical, Word::marks2, mark2::critical},
    {counter::double_damage, Word::marks3, mark3::double_damage},
    {counter::less_damage, Word::marks3, mark3::less_damage},
    {counter::berserk, Word::marks2, mark2::berserk},
    {counter::counters, Word::marks, mark::counters},
    {counter::mirror, Word::marks2, mark2::mirror | mark2::blow_mirror},
    {counter::does_1, Word::marks2, mark2::blows_do_1 | mark2::energy_does_1},
    {counter::no_ailments, Word::marks, mark::no_ailments},
    {counter::reckless, Word::marks, mark::reckless},
    {counter::cautious, Word::marks3, mark3::cautious},
    {counter::always_critical, Word::marks2, mark2::always_critical},
    {counter::no_blows, Word::marks3, mark3::no_blows},
    {23, Word::marks, 0x800000},
    {counter::covers_all, Word::marks, mark::covers_all},
    {counter::covers_front, Word::marks, mark::covers_front},
    {counter::covers_two_rows, Word::marks, mark::covers_two_rows},
    {counter::next_damage_up, Word::marks3, mark3::next_damage_up},
    {counter::no_energy, Word::marks3, mark3::no_energy},
    {counter::provoked, Word::marks3, mark3::provoked},
};

/// Counts down a state by one turn if the battler has it. Returns true if the state has ended.
bool run_down(GameLib& app, int idx, const TimedState& state) {
    return (word_of(app, idx, state.word) & state.bits) && BtlStatusCounterCtrl(app, idx, state);
}

void run_down_states(GameLib& app, int idx) {
    const bool single_mirror = app.btl_chr_flg[idx] & (mark::reflects_energy | mark::reflects_blow);
    for (const TimedState& state : kTurnStates) {
        const bool second_guard = state.counter == counter::guard && state.word == Word::marks3;
        if (second_guard && single_mirror) continue;
        if (!run_down(app, idx, state)) continue;
        if (state.counter == counter::less_damage) app.BtlDamDownValue[idx] = 0;
        if (state.counter == counter::next_damage_up) app.BtlNextDamUpValue[idx] = 0;
    }
}

/// Counts down raised and lowered stats. Some equipment heals its wearer when a raised stat returns
/// to normal.
void run_down_changes(GameLib& app, int idx) {
    constexpr int kOrder[] = {changing::atk, changing::def, changing::mnd, changing::mdef,
                              changing::agl};
    constexpr int kNext = 40;
    int wait = 0;
    for (const int value : kOrder) {
        const bool raised = change_of(app, idx, value) > 0;
        const int bits = change_bits(value);
        if (!run_down(app, idx, {kChangeCounters[value], Word::status, bits}) || !raised) continue;
        if (const int percent = soubi_kouka_chk(app, idx, WornEffect::heals_when_raises_end)) {
            BtlSoubiKoukaHealSet(app, idx, percent, wait);
            wait += kNext;
        }
    }
    if (!std::exchange(app.NextStatDeleteFlg[idx], false)) return;
    for (const int value : {changing::atk, changing::agl}) {
        if (change_of(app, idx, value) <= 0) continue;
        set_change(app, idx, value, 0);
        BtlStatusCounterSet(app, idx, kChangeCounters[value], 0, 0);
    }
}

/// Counts down all ailments except poison (see `suffer_poison`), paralysis and sleep (see `hold`).
void run_down_ailments(GameLib& app, int idx) {
    for (const AilmentKind& kind : kAilmentKinds) {
        if (!kind.runs_down) continue;
        for (const int bits : {kind.bit(), kind.severe})
            run_down(app, idx, {kind.counter, Word::status, bits});
    }
}

/// Counts down the states that prevent a battler from acting. If one of them hasn't ended, the
/// battler loses its turn. Paralysis only does this with a chance of 50 %.
void hold(GameLib& app, int idx) {
    const auto lasts = [&](const TimedState& state) {
        return (word_of(app, idx, state.word) & state.bits) &&
               !BtlStatusCounterCtrl(app, idx, state);
    };
    if (suffers(app, idx, ailment::paralysis) && !app.IsBtlNotMahiKouka &&
        lasts({counter::paralysis, Word::status, ailment::paralysis})) {
        if (srnd(app) % 100 < 50) {
            lose_turn(app, message_mark::paralysed);
        } else {
            app.IsBtlNotMahiKouka = true;
        }
    }
    if (lasts({counter::rock, Word::status, ailment::rock})) lose_turn(app, message_mark::rock);
    if (lasts({counter::sleep, Word::status, ailment::sleep})) lose_turn(app, message_mark::asleep);
    if (lasts({counter::flinched, Word::marks3, mark3::flinched})) {
        app.btl_chr_flg3[idx] &= ~mark3::flinched;
        lose_turn(app, message_mark::flinched);
    }
}

/// May make a battler lose its turn because of the party's formation: one formation freezes
/// enemies, another one makes a party member search for items.
void hold_by_formation(GameLib& app, int idx) {
    constexpr int kTold = 90, kAnybody = -1;
    const Formation now{app.btl_jinkei_type};
    const bool enemy = IsBtlEnemy(app, idx);
    if (now != (enemy ? Formation::nightmare : Formation::power_steal) ||
        !JinkeiKoukaChk(app, 0, now))
        return;
    const int chance = enemy ? jinkei_kouka_up_chk(app, kAnybody, app.normalBtlMode ? 25 : 1)
                             : jinkei_kouka_up_chk(app, idx, 10);
    if (srnd(app) % 100 >= chance) return;
    BtlMessageReq(app,
                  (enemy ? say::is_rigid : say::looks_for_loot)(BtlChrNameGet(app, idx, false)), {},
                  kTold);
    lose_turn(app, 0);
}

/// Makes a battler start the battle with a shadow attack on a random enemy if its equipment has
/// this effect.
void strike_first(GameLib& app, int idx) {
    constexpr int kShadowSkill = 999;
    if (app.btl_chr_turn[idx] != 1 ||
        !soubi_kouka_chk(app, idx, WornEffect::starts_with_shadow_strike))
        return;
    const int enemies = std::max(1, app.btl_chr_max - app.btl_ply_max);
    const int target =
        BtlChangeDeathTarget(app, app.btl_ply_max + srnd(app) % enemies, Instead::random);
    app.selBtl = 1;
    app.btlAction = action::skill;
    app.btl_com_dat = command::energy_skill;
    app.selectSkillIdx = app.btl_chr_skill[idx] = kShadowSkill;
    app.Attack_Target = target;
    app.btl_chr_flg[idx] |= mark::prepared;
    app.btl_chr_skill_tag[idx] = static_cast<std::int8_t>(app.btl_chr_area[target]);
    app.btl_pha = battle_phase::command;
    app.first_turn_shadow_flg = true;
}

/// Checks the remaining reasons why a battler can't act. Only called if the battler hasn't already
/// lost its turn.
void find_other_reasons(GameLib& app, int idx) {
    constexpr int kReleasedLimiter = 130, kTold = 60;
    if (app.btl_chr_vector[idx]) {
        turn_forward(app, idx);
        app.btl_pha = battle_phase::action_over;
        app.unableActFlg = app.chr_hanten_reset_flg = true;
    } else if (app.active_taiki[idx] >= 1) {
        if (--app.active_taiki[idx] == 0 && trait_of(app, idx, enemy_trait::acts_twice)) {
            app.btl_chr_flg2[idx] |= mark2::two_actions;
        }
        BtlMessageReq(app, say::recoil_lasts(GetSkillName(kReleasedLimiter)), {}, kTold);
        lose_turn(app, 0, kTold);
    } else if (IsBtlEnemy(app, idx) && app.btl_chr_agl[idx] == 0 &&
               IsBtlEnemyTakarabako(app, idx)) {
        BtlMessageReq(app, say::does_not_stir(BtlEmyNameGet(app, idx)), {}, kTold);
        end_turn(app, kTold);
        app.moji_time = kTold;
        app.statMsgClearFlg = false;
    } else {
        app.act_chr_idx = static_cast<std::int16_t>(idx);
    }
}

void tell_reason(GameLib& app, int idx) {
    struct Reason {
        int bit;
        const Sentence<1>& sentence;
    };
    constexpr Reason kReasons[] = {{message_mark::paralysed, say::is_paralysed},
                                   {message_mark::flinched, say::has_flinched},
                                   {message_mark::asleep, say::is_asleep}};
    for (const Reason& reason : kReasons) {
        if (!(app.btl_moji_flg & reason.bit)) continue;
        return BtlMessageReq(app, reason.sentence(BtlChrNameGet(app, idx, false)), {}, 60);
    }
}

void hand_turn_over(GameLib& app) {
    constexpr int kFrames = 30, kGuards = mark::guards | mark::covers_all;
    const int actor = acting_battler(app);
    app.BtlSkillActionDataSetFlg = false;
    app.btl_pha = battle_phase::command;
    app.btlCountTime = kFrames;
    app.moji_time = kFrames;
    if (IsBtlChrActionTurn(app)) app.btl_chr_flg[actor] &= ~kGuards;
    BtlChrStatusMotionChk(app, actor);
    const bool rampages = suffers(app, actor, ailment::rampage | ailment::severe_rampage);
    if (rampages && !app.IsBtlBousouChk)
        app.BtlBousouIgnoreFlg[actor] = IsBtlStatBousouChk(app, actor);
    app.IsBtlBousouChk = true;
    clear_message(app);
}

void count(GameLib& app) {
    const int actor = acting_battler(app);
    run_down_states(app, actor);
    run_down_changes(app, actor);
    run_down_ailments(app, actor);
    strike_first(app, actor);
    hold(app, actor);
    hold_by_formation(app, actor);
    if (!app.unableActFlg) find_other_reasons(app, actor);
    tell_reason(app, actor);
    if (!app.unableActFlg) {
        app.btlStatusChkPha = step::hand_over;
        return hand_turn_over(app);
    }
    app.btl_chr_flg[actor] &= ~mark::of_turn;
    BtlChrStatusMotionChk(app, actor);
    clear_message(app);
}

}  // namespace

int GetPoisonDamage(const GameLib& app, int idx, int poisoner) {
    if (poisoner == -1) return 0;
    return BtlHpCalc(app.btl_chr_hp_max[idx], suffers(app, idx, ailment::severe_poison) ? 10 : 5);
}

void BtlStatusChk(GameLib& app) {
    app.btl_com_dat = command::enemy;
    switch (app.btlStatusChkPha) {
        case step::begin:
            return begin_turn(app);
        case step::announced:
            return announce_prepared(app);
        case step::skip:
            BtlComboResetChk(app);
            app.act_chr_idx = static_cast<std::int16_t>(acting_battler(app));
            app.btlStatusChkPha = step::hand_over;
            [[fallthrough]];
        case step::hand_over:
            return hand_turn_over(app);
        case step::gather:
            if (std::exchange(app.BtlInitKoukaDamFlg, false)) {
                app.btl_pha = battle_phase::wait_for_effects;
                return;
            }
            app.btlStatusChkPha = step::recover;
            [[fallthrough]];
        case step::recover:
            recover_by_turn(app);
            if (app.btlStatusChkPha != step::suffer) return;
            [[fallthrough]];
        case step::suffer:
            suffer(app);
            if (app.btlStatusChkPha != step::count || app.btl_pha != battle_phase::status_check)
                return;
            [[fallthrough]];
        default:
            return count(app);
    }
}

}  // namespace seirinki
