#include "battle/actions/skill_effects.h"

#include <algorithm>
#include <array>
#include <string>
#include <utility>

#include "battle/actions/damage.h"
#include "battle/actions/damage_requests.h"
#include "battle/actions/drain.h"
#include "battle/actions/evasion.h"
#include "battle/actions/isolation.h"
#include "battle/actions/skill_effect.h"
#include "battle/actions/skill_power.h"
#include "battle/actions/skill_rows.h"
#include "battle/actions/steal.h"
#include "battle/actions/turn_speed.h"
#include "battle/flow/battlers.h"
#include "battle/flow/defeat.h"
#include "battle/flow/enemies.h"
#include "battle/flow/messages.h"
#include "battle/flow/phases.h"
#include "battle/flow/timeline.h"
#include "common/random.h"
#include "effects/battle_effects.h"
#include "party/formations.h"
#include "party/skills.h"
#include "party/worn.h"
#include "say/battle.h"
#include "state/battler_marks.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

/// A skill that is being applied to one target. `base` is the delay in frames until its effects are
/// shown.
struct Application {
    GameLib& app;
    int actor, target, skill;
    SkillRow row;
    int base = 0;

    bool carries(SkillCode code) const { return row.effect1 == code || row.effect2 == code; }
    bool by_luck(int chance) const { return srnd(app) % 100 < chance; }
    bool supports() const { return IsSupportTypeSkill(skill); }
    bool is_energy() const { return app.btl_com_dat == command::energy_skill; }
    void miss() const { MissDrawRequest(app, target, base); }
};

/// Whether a skill misses because its user suffers from darkness. A skill with several hits only
/// misses if all of its hits have missed.
bool misses_in_darkness(const Application& it) {
    const int stat = it.app.btl_chr_stat[it.actor];
    const bool severe = stat & ailment::severe_darkness;
    if (!severe && !(stat & ailment::darkness)) return false;
    if (it.row.type > skill_type::weaken) return false;
    if (IsBtlSkillMultiAttackType(it.skill)) {
        const int aimed = it.app.BtlMultiAttackTargetCnt[it.target];
        return aimed > 0 && aimed == it.app.BtlKurayamiMissCnt[it.target];
    }
    return it.by_luck(severe ? 75 : 50);
}

bool effect_lands(const Application& it) {
    GameLib& app = it.app;
    bool fails = it.carries(SkillCode::seldom_lands) && !it.by_luck(it.row.param2);
    if (!fails && !it.carries(SkillCode::strips_help)) fails = IsBtlKoukaMukou(app, it.target);
    if (misses_in_darkness(it)) fails = true;
    // Battlers never dodge skills of their own side.
    const bool friends = IsBtlChr(app, it.actor) == IsBtlChr(app, it.target);
    const int dodges = friends ? 0 : soubi_kouka_chk(app, it.target, WornEffect::evades_all);
    if (it.by_luck(dodges)) fails = true;
    const bool sure = JinkeiKoukaChk(app, it.target, Formation::normal_attack) ||
                      JinkeiKoukaChk(app, it.target, Formation::dog_nose);
    if (!fails || sure) return true;
    app.attack_hit_flg = false;
    if (!IsBtlSkillMultiAttackType(it.skill)) it.miss();
    return false;
}

/// Applies the target's guards against energy skills. Returns true if they block the whole skill. A
/// mirror redirects the skill to its user. Skills that remove guards ignore all of them.
bool is_blocked(Application& it) {
    GameLib& app = it.app;
    if (!it.is_energy() || it.row.effect1 == SkillCode::strips_guards) return false;
    int& marks3 = app.btl_chr_flg3[it.target];
    if (marks3 & mark3::skill_guard) {
        marks3 &= ~mark3::skill_guard;
        it.miss();
        return true;
    }
    if (it.carries(SkillCode::escapes)) return false;
    if (!turns_energy_away(app, it.actor, it.target)) return false;
    if (app.btl_chr_flg[it.target] & mark::blocks_energy) {
        it.miss();
        return true;
    }
    if (!it.supports() && it.carries(SkillCode::isolates)) return false;
    if (!it.supports() && it.carries(SkillCode::changes_element)) {
        it.miss();
        return true;
    }
    if (it.supports()) BtlReflectEffect(app, it.target, it.base);
    it.target = it.actor;
    it.base += kAfterMirror;
    return false;
}

/// Calls `apply` for each of the skill's two effects in order, until it returns false.
template <class Apply>
void for_each_effect(const Application& it, int wait, Apply apply) {
    const std::array<std::pair<SkillCode, int>, 2> codes{
        {{it.row.effect1, it.row.param1}, {it.row.effect2, it.row.param2}}};
    SkillEffect effect{it.app, it.actor, it.target, it.row};
    effect.base = it.base;
    effect.wait = wait;
    for (const auto& [code, value] : codes) {
        effect.code = code;
        effect.value = value;
        effect.missed = false;
        it.app.attack_hit_flg = false;
        if (!apply(effect)) return;
    }
}

/// Applies an effect if one of the tables contains its code. Returns whether the code was found.
bool apply_from(std::initializer_list<std::span<const EffectRow>> tables, SkillEffect& effect) {
    for (const auto table : tables) {
        const auto row = std::ranges::find(table, effect.code, &EffectRow::code);
        if (row == table.end()) continue;
        row->apply(effect);
        return true;
    }
    return false;
}

void support(Application& it) {
    GameLib& app = it.app;
    const bool reaches_things = it.carries(SkillCode::splits) || it.carries(SkillCode::unites) ||
                                it.carries(SkillCode::calls_friends);
    if (is_metal(app, it.target) && !reaches_things) {
        app.attack_hit_flg = false;
        return;
    }
    if (is_blocked(it)) return;
    int wait = 0;
    if (it.row.type == skill_type::heal || it.row.type == skill_type::heal_strike) {
        SkillEffect heal{app, it.actor, it.target, it.row};
        heal.base = it.base;
        heal_by_skill(heal);
        wait = heal.wait;
    }
    for_each_effect(it, wait, [&](SkillEffect& effect) {
        if (!apply_from({kHealingEffects, kRaisingEffects, kSpecialSupport}, effect)) {
            give_stance(effect);
        }
        const int percent = effect.worn(WornEffect::hastens_helped);
        if (percent && IsBtlChr(app, it.target) && it.target != it.actor) {
            BtlKasokuSet(app, it.target, percent);
        }
        return true;
    });
}

/// Opens the target if the skill opens chests or breaks rocks. Returns whether it is such a skill,
/// because these skills deal no damage.
bool opens_things(const Application& it) {
    GameLib& app = it.app;
    if (it.row.effect2 != SkillCode::opens_chest && it.row.effect2 != SkillCode::breaks_rock)
        return false;
    const int kind = IsBtlEnemy(app, it.target) ? app.btl_emy_no[it.target - app.btl_ply_max] : 0;
    if (kind < kFirstSpecialEnemy || kind > kLastMimic) return true;
    app.attack_hit_flg = app.turuhasi_flg = true;
    BtlDeathSet(app, it.target, Defeat::fallen);
    BtlMessageClear(app);
    const bool chest = it.row.effect2 == SkillCode::opens_chest;
    BtlMessageReq2(app, chest ? say::chest_forced_open : say::rock_broken, 120);
    return true;
}

/// Returns the additional damage from the HP that the user has lost or the healing that it has
/// received. Some skills and equipment turn these into damage.
std::int64_t stored_damage(const Application& it) {
    GameLib& app = it.app;
    std::int64_t more = 0;
    if (it.row.effect2 == SkillCode::damage_from_wounds) {
        const int lost = app.btl_chr_hp_max[it.actor] - app.btl_chr_hp_write[it.actor];
        more += std::int64_t{it.row.param2} * lost;
    } else if (it.row.effect1 == SkillCode::damage_from_healing) {
        more += std::int64_t{std::exchange(app.BtlOverHealDamUpValue[it.actor], 0)} * it.row.param1;
    }
    const int rate = soubi_kouka_chk(app, it.actor, WornEffect::healing_becomes_damage);
    if (rate && app.BtlSoubiOverHealDamUpValue[it.actor] > 0) {
        more += std::int64_t{app.BtlSoubiOverHealDamUpValue[it.actor]} * rate;
        app.BtlSoubiOverHealDamUpUse = true;
    }
    return more;
}

/// A hit of a skill before it is queued.
struct SkillHit {
    std::int64_t damage;
    int kind = damage_kind::hp;
    int later = 0;
};

/// Adjusts the hit of a skill that drains EP or the break gauge instead of HP.
void turn_into_drain(const Application& it, SkillHit& hit) {
    constexpr int kEp = 1, kGauge = 2, kHurtsToo = 100, kShare = 99;
    GameLib& app = it.app;
    const bool closed = IsMagicReflectAndMukouFlg(app, it.target);
    const auto share = [&](std::int64_t of) {
        return std::max<std::int64_t>(1, of * it.row.param2 / 100);
    };
    if (it.row.param1 == kEp && it.row.param3 == kHurtsToo) {
        if (!closed) {
            BtlDamageReqCtrl_O(app, it.target, {.amount = -hit.damage});
            hit.damage = share(hit.damage);
        }
        hit.kind = damage_kind::skill_ep;
        hit.later = kDamageFrames;
    } else if (it.row.param1 == kEp && it.row.param3 == kShare) {
        hit.damage = closed ? 0 : share(app.btl_chr_sp_max[it.target]);
        hit.kind = damage_kind::skill_ep;
    } else if (it.row.param1 == kGauge) {
        hit.damage = closed ? 0 : std::max(1, it.row.param2 * kBreakBar);
        hit.kind = damage_kind::gauge;
    }
}

void mark_critical(const Application& it, SkillHit& hit) {
    using namespace damage_kind;
    const bool critical = it.app.atk_critical_flg;
    if (critical) {
        const int mark = it.app.isJakutenTuigeki ? follow_up_critical_mark : critical_mark;
        BtlDamageReqCtrl(it.app, it.target, {.kind = mark, .time = kMarkFrames});
        hit.kind = damage_kind::critical;
        hit.later = kAfterMark;
    }
    if (it.carries(SkillCode::spares)) hit.kind = critical ? spares_critical : spares;
}

/// Deals the damage of a skill that has a single hit.
void strike_by_skill(const Application& it) {
    GameLib& app = it.app;
    app.atk_critical_flg = false;
    const bool can_be_critical = it.row.effect1 != SkillCode::may_leave_one_hp;
    if (can_be_critical) BtlSkillCriticalChk(app, it.actor, it.target, true);
    SkillHit hit{BtlSkillDamageGet(app, it.target) + stored_damage(it)};
    if (can_be_critical) mark_critical(it, hit);
    if (it.carries(SkillCode::drains)) turn_into_drain(it, hit);
    const std::int64_t filed = BtlDamageReqCtrl_O(
        app, it.target, {.amount = -hit.damage, .kind = hit.kind, .wait = it.base + hit.later});
    if (filed) BtlComboNumAdd(app, it.actor);
    app.isBtlDamageReq = true;
    if (app.atk_kaihi_cnt > 0) app.atk_kaihi_flg = true;
    if (it.carries(SkillCode::drains)) app.btl_chr_drain_damage[it.target] = filed;
    app.btl_damage_point = 0;
}

/// Gives the user the benefits of an attack skill: states, additional hits in the hit chain, or
/// another action.
void strengthen_actor(const Application& it) {
    GameLib& app = it.app;
    const auto give = [&](const TimedState& state, int turns) {
        word_of(app, it.actor, state.word) |= state.bits;
        BtlStatusCounterSet(app, it.actor, state.counter, turns, turns);
    };
    if (it.carries(SkillCode::lengthens_chain) && !std::exchange(app.oneChkKoukaFlg, true)) {
        BtlComboNumForDrawCtrlAdd(app, it.row.param1, true);
        BtlMessageReq2(app, say::more_hits(std::to_string(it.row.param1)), 90);
    }
    if (it.carries(SkillCode::sure_critical_next))
        give({counter::critical, Word::marks2, mark2::critical}, 2);
    if (it.carries(SkillCode::likelier_critical_next))
        give({counter::critical_chance, Word::marks2, mark2::critical_chance}, 2);
    if (it.carries(SkillCode::guards_user_once)) {
        BtlReflectAndMukouFlgReset(app, it.actor);
        constexpr int kGuards = mark3::no_energy_once | mark3::blow_guard_once;
        give({counter::guard, Word::marks3, kGuards}, kForGood);
    }
    if (it.carries(SkillCode::acts_again_on_first_turn) && app.btl_chr_turn[it.actor] == 1)
        app.two_active_flg = true;
}

void kill(const Application& it) {
    GameLib& app = it.app;
    app.attack_hit_flg = true;
    if (app.isActOver) {
        app.btl_chr_flg2[it.target] |= mark2::doomed;
    } else {
        BtlDeathSet(app, it.target, Defeat::fallen);
    }
    BtlMessageClear(app);
    BtlMessageReq(app, say::instant_defeat, {}, 90);
}

/// Applies one effect of an attack skill. Returns false if the effect has killed the target.
bool apply_attack_effect(const Application& it, SkillEffect& effect) {
    GameLib& app = it.app;
    apply_from({kAilmentEffects, kHarshEffects}, effect);
    const int delay = app.atk_critical_flg ? effect.worn(WornEffect::critical_delays) : 0;
    if (delay) {
        BtlSoubiKouchokuSet(app, it.target, delay);
    } else if (is_instant_death(effect)) {
        if (effect.by_luck(instant_death_chance(effect))) {
            kill(it);
            return false;
        }
        effect.missed = true;
    } else {
        apply_from({kWeakeningEffects, kMovedStates, kSpecialAttacks}, effect);
    }
    close_attack_effect(effect);
    return true;
}

/// Applies an attack skill to the target. Returns true if one of its effects has killed the target,
/// so that no further effects apply.
bool attack(Application& it) {
    GameLib& app = it.app;
    if (it.row.type <= skill_type::combined && !opens_things(it)) {
        app.attack_hit_flg = true;
        if (!IsBtlSkillMultiAttackType(it.skill)) strike_by_skill(it);
        if (it.carries(SkillCode::drains)) {
            app.btl_pha = battle_phase::action;
            app.btlAction = action::drain;
        }
    }
    strengthen_actor(it);
    if (it.carries(SkillCode::steals)) BtlSkillStealSet(app, it.target, it.row.param1);
    if (is_metal(app, it.target)) {
        const bool reaches = it.carries(SkillCode::steals) || it.carries(SkillCode::pierces_metal);
        if (it.row.type > skill_type::combined && !reaches) it.miss();
        return false;
    }
    if (is_blocked(it)) return false;
    bool killed = false;
    for_each_effect(it, 0, [&](SkillEffect& effect) {
        killed = !apply_attack_effect(it, effect);
        return !killed;
    });
    if (!killed && IsBtlChr(app, it.actor) && app.BtlTurnIjouRankUpCount > 0) {
        const int delay = soubi_kouka_chk(app, -1, WornEffect::severe_ailments_delay) *
                          app.BtlTurnIjouRankUpCount;
        if (delay) BtlSoubiKouchokuSet(app, it.target, delay);
        app.BtlTurnIjouRankUpCount = 0;
    }
    return killed;
}

}  // namespace

bool turns_energy_away(const GameLib& app, int actor, int idx) {
    const bool mirror = (app.btl_chr_flg2[idx] & mark2::mirror) && idx != actor;
    return mirror || (app.btl_chr_flg[idx] & mark::blocks_energy);
}

bool reaches_fallen(int skill) {
    return IsSkillFlgSame(skill, SkillCode::revives) ||
           IsSkillFlgSame(skill, SkillCode::refreshes_everybody) ||
           IsSkillFlgSame(skill, SkillCode::revives_or_cures) ||
           IsSkillFlgSame(skill, SkillCode::revives_or_heals);
}

void BtlSkillKoukaSet(GameLib& app, int idx) {
    constexpr int kNextReturned = 10;
    Application it{app, acting_battler(app), idx, app.selectSkillIdx,
                   skill_row(app.selectSkillIdx)};
    if (app.btl_chr_hp[idx] < 1 && !reaches_fallen(it.skill)) return;
    app.Attack_Target = idx;
    app.btl_chr_flg[it.actor] &= ~mark::prepared;
    if (app.btlAction != action::drain) app.btl_pha = battle_phase::action_over;
    if (idx == it.actor && app.reflect_cnt != 0 && app.reflect_cnt >= app.reflect_cnt_keep) {
        it.base = kNextReturned * app.reflect_cnt_keep++;
    }
    if (!effect_lands(it)) return;
    if (it.row.type > skill_type::weaken) {
        if (it.supports()) support(it);
    } else if (attack(it)) {
        return;
    }
    if (!app.doubleMagicFlg && !app.two_active_flg) BtlActOrderTblSet(app);
}

}  // namespace seirinki
