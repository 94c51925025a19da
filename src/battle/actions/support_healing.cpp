// Support skill effects that heal, revive and cure.

#include <algorithm>
#include <array>

#include "battle/actions/ailments.h"
#include "battle/actions/changes.h"
#include "battle/actions/damage_requests.h"
#include "battle/actions/living.h"
#include "battle/actions/overkill.h"
#include "battle/actions/revival.h"
#include "battle/actions/skill_effect.h"
#include "battle/actions/skill_rows.h"
#include "battle/actions/stat_changes.h"
#include "battle/actions/turn_speed.h"
#include "battle/flow/battlers.h"
#include "battle/flow/messages.h"
#include "common/random.h"
#include "effects/battle_effects.h"
#include "party/roster.h"
#include "party/skills.h"
#include "say/battle.h"
#include "state/battler_marks.h"
#include "state/game_lib.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

int most_hp(const SkillEffect& it) { return it.app.btl_chr_hp_max[it.target]; }
int most_ep(const SkillEffect& it) { return it.app.btl_chr_sp_max[it.target]; }
bool is_down(const SkillEffect& it) { return it.app.btl_chr_hp[it.target] < 1; }
bool target_suffers(const SkillEffect& it, int bits) {
    return it.app.btl_chr_stat[it.target] & bits;
}
void cure(const SkillEffect& it, int bits) { BtlStatusFlgOff(it.app, it.target, bits); }
void cure_all(const SkillEffect& it) { BtlIjouReset(it.app, it.target, false); }
void restore(const SkillEffect& it) { BtlBadStatusClear(it.app, it.target); }

/// Returns a random number from 0 to `most`.
int drawn(const SkillEffect& it, int most) { return srnd(it.app) % (std::max(0, most) + 1); }

/// Returns the percentage that a skill heals: its power, its power plus a random bonus, or its
/// first parameter.
int heal_percent(const SkillEffect& it) {
    if (it.skill.param3 == 99) return it.skill.power + drawn(it, it.skill.param1);
    return it.skill.param3 == 100 ? it.skill.param1 : it.skill.power;
}

std::int64_t raised(const SkillEffect& it, std::int64_t amount) {
    return amount + amount * BtlHealPowUpValue(it.app, it.actor) / 100;
}

int by_strength(const SkillEffect& it) {
    return heal_hp_damage_get(it.app, it.app.selectSkillIdx, it.actor, it.target);
}

/// Cures the target, or revives it if it is a dead party member. Used by skills that refresh
/// everybody. Returns the HP to heal, or 0 after a revival.
int refresh(const SkillEffect& it) {
    if (IsBtlChr(it.app, it.target) && is_down(it)) {
        BtlRevivalSet(it.app, it.target, it.skill.power, 0);
        BtlMessageClear(it.app);
        return 0;
    }
    restore(it);
    cure_all(it);
    return most_hp(it);
}

/// The amount of healing for skills that don't use the usual formula (the user's MND times the
/// skill's power), by effect code.
struct FixedHeal {
    SkillCode code;
    int (*amount)(const SkillEffect& it);
};
constexpr FixedHeal kFixedHeals[] = {
    {SkillCode::heals_fixed_amount, [](const SkillEffect& it) { return it.skill.power; }},
    {SkillCode::heals_by_own_hp,
     [](const SkillEffect& it) {
         return BtlHpCalc(it.app.btl_chr_hp_max[it.actor], it.skill.power);
     }},
    {SkillCode::heals_share,
     [](const SkillEffect& it) { return BtlHpCalc(most_hp(it), heal_percent(it)); }},
    {SkillCode::heals_by_luck,
     [](const SkillEffect& it) {
         return BtlHpCalc(most_hp(it), 1 + drawn(it, it.skill.param1 - 1));
     }},
    {SkillCode::heals_wholly, most_hp},
    {SkillCode::heals_and_cures,
     [](const SkillEffect& it) {
         cure_all(it);
         if (it.skill.power) return 0;
         restore(it);
         return most_hp(it);
     }},
    {SkillCode::heals_by_companions,
     [](const SkillEffect& it) {
         const int more = it.skill.param1 * BtlPlyHitogataCountGet(it.app);
         return BtlHpCalc(most_hp(it), it.skill.power + more);
     }},
    {SkillCode::refreshes_everybody, refresh},
    {SkillCode::heals_then_gives_ep,
     [](const SkillEffect& it) { return BtlHpCalc(most_hp(it), it.skill.param1); }},
};

int heal_amount(const SkillEffect& it) {
    for (const FixedHeal& heal : kFixedHeals) {
        if (IsSkillFlgSame(it.app.selectSkillIdx, heal.code)) return heal.amount(it);
    }
    return by_strength(it);
}

/// Revives the target. The percentage of HP is determined by equipment or by the skill.
void revive(const SkillEffect& it) {
    const int own = it.worn(WornEffect::revives_wholly), power = it.skill.power;
    const int percent =
        own ? own
            : power +
                  power * (it.worn(WornEffect::heals_more) + it.worn(WornEffect::gives_more)) / 100;
    BtlRevivalSet(it.app, it.target, std::min(percent, 100), 0);
    if (IsBtlEffectDrawOk(it.app)) BtlMessageClear(it.app);
    if (own) BtlAllParameterUpSet(it.app, it.target, kRank, it.wait);
}

void revive_friend(SkillEffect& it) {
    constexpr int kFullEp = 99, kSooner = 98;
    GameLib& app = it.app;
    const int idx = it.target;
    if (!is_down(it)) {
        app.attack_hit_flg = false;
        return;
    }
    it.hit();
    if (!IsBtlChr(app, idx) || idx == it.actor) {
        BtlRevivalSet(app, idx, it.skill.power, 0);
        if (IsBtlEffectDrawOk(app)) BtlMessageClear(app);
        return;
    }
    revive(it);
    if (it.skill.param3 == kFullEp) {
        app.btl_chr_sp[idx] = app.btl_chr_sp_write[idx] = most_ep(it);
        const int character = GetCharaID(app, idx);
        if (character >= 0) set(app, place::ep[character], most_ep(it));
    }
    if (it.skill.param3 == kSooner) BtlKasokuSet(app, idx, it.skill.param1);
}

/// Cures all ailments of the target and makes it resistant to them.
void cure_for_good(SkillEffect& it) {
    const int suffered = it.app.btl_chr_stat[it.target] & ailment::curable;
    if (suffered) it.tell(say::ailments_healed_and_resisted);
    it.app.btl_chr_flg3[it.target] |= GetIjyouTaiseiFlg(suffered);
    cure_all(it);
}

/// Resets one of the target's lowered stats, picked at random.
void restore_one(SkillEffect& it) {
    int lowered[changing::count], count = 0;
    for (int value = 0; value < changing::count; ++value) {
        if (target_suffers(it, change_bits(value) & ailment::lowered)) lowered[count++] = value;
    }
    it.hit();
    if (count == 0) return;
    set_change(it.app, it.target, lowered[srnd(it.app) % count], 0);
    it.tell(say::one_lowering_healed);
}

void cure_poison_or_paralysis(SkillEffect& it) {
    if (it.skill.param1 == 2) {
        cure(it, ailment::paralysis);
        return it.tell(say::paralysis_healed, 90);
    }
    if (it.skill.param1 != 1) return;
    if (target_suffers(it, ailment::severe_poison)) {
        it.app.btl_chr_stat[it.target] &= ~ailment::severe_poison;
        BtlStatFlgSet(it.app, it.target, ailment::poison);
        return it.tell(say::severe_poison_eased, 90);
    }
    cure(it, ailment::poison);
    it.tell(say::poison_healed, 90);
}

void heal_or_revive(SkillEffect& it) {
    constexpr int kNext = 16;
    const std::int64_t amount = raised(it, by_strength(it));
    it.hit();
    if (is_down(it)) {
        BtlRevivalSet(it.app, it.target, 0, static_cast<int>(amount));
        return;
    }
    it.heal_hp(amount);
    SetOverHealDamUpValue(it.app, it.target, amount);
    it.wait += kNext;
}

constexpr EffectRow kHealingRows[] = {
    {SkillCode::revives_or_heals, heal_or_revive},
    {SkillCode::heals_share_besides,
     [](SkillEffect& it) {
         it.heal_hp(raised(it, BtlHpCalc(most_hp(it), heal_percent(it))));
         it.hit();
         it.wait += 20;
     }},
    {SkillCode::gives_ep,
     [](SkillEffect& it) {
         const int more = it.skill.param3 == 100 ? drawn(it, it.skill.param2 - 1) : 0;
         it.heal_ep(raised(it, BtlHpCalc(most_ep(it), it.skill.power + more)));
         it.hit();
         it.wait += 20;
     }},
    {SkillCode::heals_and_gives_ep,
     [](SkillEffect& it) {
         it.heal_hp(raised(it, BtlHpCalc(most_hp(it), it.skill.power)));
         it.heal_ep(raised(it, BtlHpCalc(most_ep(it), it.skill.param1)), 20);
         it.hit();
         it.wait += 40;
     }},
    {SkillCode::gives_members_ep,
     [](SkillEffect& it) {
         if (is_summoned(it.app, it.target)) return;
         it.heal_ep(BtlHpCalc(most_ep(it), it.skill.param1));
         it.hit();
         it.wait += 20;
     }},
    {SkillCode::heals_by_own_hp,
     [](SkillEffect& it) {
         it.heal_hp(BtlHpCalc(most_hp(it), it.skill.param1));
         it.hit();
     }},
    {SkillCode::cures_then_heals,
     [](SkillEffect& it) {
         cure_all(it);
         const int uses =
             SkillUseCountGetChr(it.app, GetCharaID(it.app, it.actor), it.app.selectSkillIdx);
         if (uses >= it.skill.param3) restore(it);
         it.heal_hp(BtlHpCalc(most_hp(it), it.skill.power));
         it.hit();
         it.wait += 28;
     }},
    {SkillCode::cures_and_restores,
     [](SkillEffect& it) {
         restore(it);
         cure_all(it);
         if (it.skill.power == 1) it.heal_hp(most_hp(it));
         it.hit();
         it.tell(say::ailments_and_weakness_healed);
         it.wait = 16;
     }},
    {SkillCode::revives, revive_friend},
    {SkillCode::revives_or_cures,
     [](SkillEffect& it) {
         it.hit();
         if (is_down(it)) return revive(it);
         BtlIjouRandamReset(it.app, it.target, true);
     }},
    {SkillCode::cures_worst_ailments,
     [](SkillEffect& it) {
         cure(it, ailment::severe_poison | ailment::poison | ailment::paralysis | ailment::sleep);
         it.hit();
         it.tell(say::poison_paralysis_sleep_healed);
     }},
    {SkillCode::restores_and_may_cure,
     [](SkillEffect& it) {
         restore(it);
         if (it.skill.power) cure_all(it);
         it.hit();
         it.tell(it.skill.power ? say::ailments_and_lowerings_healed : say::lowerings_healed);
     }},
    {SkillCode::cures_ailments,
     [](SkillEffect& it) {
         cure_all(it);
         it.hit();
         it.tell(say::ailments_healed);
     }},
    {SkillCode::restores_and_cures,
     [](SkillEffect& it) {
         restore(it);
         cure_all(it);
         it.hit();
         it.tell(say::ailments_and_lowerings_healed);
     }},
    {SkillCode::cures_for_good, cure_for_good},
    {SkillCode::cures_one_ailment,
     [](SkillEffect& it) {
         it.hit();
         BtlIjouRandamReset(it.app, it.target, true);
     }},
    {SkillCode::restores_one_value, restore_one},
    {SkillCode::restores_values,
     [](SkillEffect& it) {
         it.hit();
         if (!target_suffers(it, ailment::lowered)) return;
         restore(it);
         it.tell(say::lowerings_healed);
     }},
    {SkillCode::cures_poison_or_paralysis, cure_poison_or_paralysis},
    {SkillCode::restores_at_last_hp,
     [](SkillEffect& it) {
         cure_all(it);
         restore(it);
         it.heal_hp(most_hp(it));
         it.heal_ep(most_ep(it), 16);
         it.wait += 32;
     }},
};

}  // namespace

const std::span<const EffectRow> kHealingEffects{kHealingRows};

void heal_by_skill(SkillEffect& it) {
    constexpr int kNext = 16;
    GameLib& app = it.app;
    const std::int64_t amount = raised(it, heal_amount(it));
    const std::int64_t healed =
        BtlDamageReqCtrl_O(app, it.target, {.amount = amount, .wait = it.base});
    app.isBtlDamageReq = true;
    app.btl_damage_point = 0;
    it.hit();
    it.wait = kNext;
    if (IsSkillFlgSame(app.selectSkillIdx, SkillCode::heals_then_gives_ep)) {
        BtlDamageReqCtrl(app, it.target,
                         {.amount = BtlHpCalc(most_ep(it), it.skill.param2),
                          .kind = damage_kind::ep,
                          .time = 40,
                          .wait = it.base + kNext});
        it.wait += kNext;
    }
    SetOverHealDamUpValue(app, it.target, healed);
    const int more = it.worn(WornEffect::healing_raises);
    if (!more) return;
    const int value = BtlRandomChgStatsGet(app, it.target, Movable::up);
    if (value != -1) it.change(value, more);
}

}  // namespace seirinki
