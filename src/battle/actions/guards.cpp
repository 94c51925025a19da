#include "battle/actions/guards.h"

#include <algorithm>
#include <utility>

#include "battle/actions/counters.h"
#include "battle/actions/damage.h"
#include "battle/actions/skill_rows.h"
#include "battle/actions/skill_use.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemies.h"
#include "battle/flow/enemy_areas.h"
#include "common/random.h"
#include "data/tables/elements.h"
#include "data/tables/skills.h"
#include "effects/battle_effects.h"
#include "party/worn.h"
#include "state/battler_marks.h"
#include "state/game_lib.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

using damage_kind::returned;

/// How much of the loss the guards have blocked so far.
enum class Guarded { no, partly, wholly };

std::int64_t percent_of(std::int64_t amount, int percent) { return amount * percent / 100; }

/// Whether a hit can be reflected. Hits that were already reflected can't, and neither can some
/// other kinds.
bool can_return(int kind) {
    return kind != damage_kind::unflinching && kind != returned && kind != damage_kind::unreturned;
}

void send_back(GameLib& app, const Blow& blow, std::int64_t amount) {
    if (amount >= 0) return;
    BtlDamageReqCtrl_O(app, blow.source,
                       {.amount = amount, .kind = returned, .wait = blow.request.wait});
}

/// Reflects the whole loss to its source. The mirror effect is shown on the target, and the source
/// loses HP some frames later.
void throw_back(GameLib& app, Blow& blow) {
    BtlReflectEffect(app, blow.target, blow.request.wait);
    const std::int64_t amount = std::exchange(blow.request.amount, 0);
    blow.request.wait += IsBtlEffectDrawOk(app) ? kAfterMirror : 0;
    send_back(app, blow, amount);
}

/// Reflects a part of the loss, as thorns do. If the source has a metal body, it only loses 1 HP.
void send_part_back(GameLib& app, const Blow& blow, int percent) {
    if (!percent || !can_return(blow.request.kind)) return;
    send_back(app, blow,
              is_metal(app, blow.source) ? -1 : percent_of(blow.request.amount, percent));
}

bool by_luck(GameLib& app, int chance) { return srnd(app) % 100 < chance; }

/// Applies the guards that work against any kind of hit.
void block(GameLib& app, Blow& blow) {
    const int idx = blow.target;
    auto& amount = blow.request.amount;
    if (IsBtlSkillUse(app) && skill_row(app.selectSkillIdx).effect1 == SkillCode::strips_guards)
        return;
    const bool alone = app.tag_set_idx_max == 1;
    if (app.btl_chr_flg[idx] & mark::blocks_damage) {
        amount = 0;
    } else if ((IsBtlEnemy(app, idx) && (app.btl_chr_flg[idx] & mark::guards)) ||
               (alone && soubi_kouka_chk(app, idx, WornEffect::single_hits_do_1))) {
        amount = -1;
    } else if (const int chance = soubi_kouka_chk(app, idx, WornEffect::evades_all)) {
        if (!by_luck(app, chance)) return;
        amount = 0;
        ++app.atk_kaihi_cnt;
    } else if (IsBtlEnemy(app, idx) && IsBtlEmyAreaFront(app, idx, app.btl_chr_area[idx])) {
        amount = -1;
    }
}

/// Whether the hit is blocked by a guard that only lasts for a limited number of hits. If so, uses
/// up one of these hits.
bool uses_counted_guard(GameLib& app, int idx) {
    if (!(app.btl_chr_flg3[idx] & mark3::no_hits)) return false;
    BtlStatusCounterCtrl(app, idx, {counter::guard, Word::marks3, mark3::no_hits});
    return true;
}

void use_single_mirror(GameLib& app, int idx, int mark) {
    if (app.btl_chr_flg[idx] & mark) {
        app.btl_chr_flg[idx] &= ~(mark::reflects_energy | mark::reflects_blow);
    }
}

void use_single_guard(GameLib& app, int idx) {
    app.btl_chr_flg3[idx] &= ~(mark3::no_energy_once | mark3::blow_guard_once);
}

Guarded guard_blow(GameLib& app, Blow& blow) {
    const int idx = blow.target, marks3 = app.btl_chr_flg3[idx];
    if (marks3 & mark3::blow_guard_once) {
        use_single_guard(app, idx);
        if (by_luck(app, 50)) return Guarded::wholly;
        blow.request.amount = -1;
        return Guarded::partly;
    }
    if (IsBtlEnemy(app, idx) &&
        (app.monster_dat_tbl[idx - app.btl_ply_max][enemy_row::flags] & enemy_trait::no_blows)) {
        return Guarded::wholly;
    }
    if (by_luck(app, soubi_kouka_chk(app, idx, WornEffect::may_ignore_blows))) {
        blow.request.kind = damage_kind::guarded;
        return Guarded::wholly;
    }
    if ((marks3 & mark3::no_blows) || uses_counted_guard(app, idx)) return Guarded::wholly;
    if ((app.btl_chr_flg2[idx] & mark2::blows_do_1) &&
        skill_row(app.selectSkillIdx).effect2 != SkillCode::passes_dullness) {
        blow.request.amount = -1;
        return Guarded::partly;
    }
    return Guarded::no;
}

/// Reflects a physical attack if the target has a state or equipment with this effect. Otherwise,
/// thorns may hurt the attacker, and the attacker's equipment may weaken the target.
void mirror_blow(GameLib& app, Blow& blow) {
    constexpr int kMostWeakened = 9;
    const int idx = blow.target;
    const bool mirrors = by_luck(app, soubi_kouka_chk(app, idx, WornEffect::may_mirror_blows, 1)) ||
                         (app.btl_chr_flg2[idx] & mark2::blow_mirror) ||
                         (app.btl_chr_flg[idx] & mark::reflects_blow);
    if (mirrors && can_return(blow.request.kind)) {
        use_single_mirror(app, idx, mark::reflects_blow);
        return throw_back(app, blow);
    }
    if (app.btl_chr_flg[idx] & mark::thorns) {
        BtlStatusCounterCtrl(app, idx, {counter::thorns, Word::marks, mark::thorns});
        send_part_back(app, blow, 50);
    }
    const int weakens = soubi_kouka_chk(app, blow.source, WornEffect::blows_weaken);
    if (IsBtlEnemy(app, idx) && app.paraDownSum[idx] <= kMostWeakened && weakens > 0) {
        app.paraDownVaule = static_cast<std::int16_t>(weakens);
        app.btl_chr_flg3[idx] |= mark3::weakened;
    }
}

Guarded guard_energy(GameLib& app, Blow& blow) {
    const int idx = blow.target, marks3 = app.btl_chr_flg3[idx];
    if (marks3 & mark3::no_energy_once) {
        use_single_guard(app, idx);
        return Guarded::wholly;
    }
    if (uses_counted_guard(app, idx) || (marks3 & mark3::no_energy)) return Guarded::wholly;
    if (by_luck(app, soubi_kouka_chk(app, idx, WornEffect::may_ignore_energy))) {
        blow.request.kind = damage_kind::guarded;
        return Guarded::wholly;
    }
    if (app.btl_chr_flg[idx] & mark::blocks_energy) {
        app.btl_kouka_mukou[idx] = true;
        return Guarded::wholly;
    }
    if (app.btl_chr_flg2[idx] & mark2::energy_does_1) {
        blow.request.amount = -1;
        return Guarded::partly;
    }
    const int elements = skill_row(app.selectSkillIdx).elements;
    const bool natural =
        elements & (elements::fire | elements::water | elements::earth | elements::wind);
    return natural && soubi_kouka_chk(app, idx, WornEffect::ignores_natural_elements)
               ? Guarded::wholly
               : Guarded::no;
}

void mirror_energy(GameLib& app, Blow& blow) {
    const int idx = blow.target;
    const bool mirrors =
        by_luck(app, soubi_kouka_chk(app, idx, WornEffect::may_mirror_energy, 1)) ||
        (app.btl_chr_flg2[idx] & mark2::mirror) || (app.btl_chr_flg[idx] & mark::reflects_energy);
    if (!mirrors || !can_return(blow.request.kind)) {
        return send_part_back(app, blow, soubi_kouka_chk(app, idx, WornEffect::energy_thorns, 1));
    }
    use_single_mirror(app, idx, mark::reflects_energy);
    throw_back(app, blow);
}

/// Applies the guards against the kind of the current command (physical or energy). Damage that
/// gets through may be reflected.
void guard_command(GameLib& app, Blow& blow) {
    const bool body = app.btl_com_dat == command::attack || app.btl_com_dat == command::body_skill;
    const bool energy = app.btl_com_dat == command::energy_skill || uses_attack_item(app);
    if (!body && (!energy || blow.request.kind == returned)) return;
    const Guarded guarded = body ? guard_blow(app, blow) : guard_energy(app, blow);
    if (guarded == Guarded::wholly) {
        blow.request.amount = 0;
    } else if (body) {
        mirror_blow(app, blow);
    } else {
        mirror_energy(app, blow);
    }
    if (guarded != Guarded::no &&
        soubi_kouka_chk(app, blow.target, WornEffect::counters_when_guarded)) {
        app.soubi_mcounter_flg = true;
    }
}

/// A state that turns attacks of one element into healing: its bit, the element of skills that it
/// absorbs, and the element of enemies whose attacks it absorbs.
struct Absorption {
    int mark, skill_element, enemy_element;
};
constexpr Absorption kAbsorptions[] = {{mark3::absorbs_fire, elements::fire, element::fire},
                                       {mark3::absorbs_water, elements::water, element::water},
                                       // This state absorbs wind skills of the party. Of the
                                       // enemies' attacks, it absorbs those of earth enemies.
                                       {mark3::absorbs_wind, elements::wind, element::earth}};

bool absorbs(GameLib& app, const Blow& blow) {
    int& marks3 = app.btl_chr_flg3[blow.target];
    if (IsBtlChr(app, blow.source)) {
        const bool energy = app.btl_com_dat == command::energy_skill || uses_attack_item(app);
        const int elements = energy ? skill_row(app.selectSkillIdx).elements : 0;
        return IsBtlEnemy(app, blow.target) &&
               std::ranges::any_of(kAbsorptions, [&](const Absorption& it) {
                   return (marks3 & it.mark) && (elements & it.skill_element);
               });
    }
    const int element = app.btl_emy_zoku[blow.source - app.btl_ply_max];
    const bool taken = std::ranges::any_of(kAbsorptions, [&](const Absorption& it) {
        return (marks3 & it.mark) && element == it.enemy_element;
    });
    if (taken) {
        for (const Absorption& it : kAbsorptions) marks3 &= ~it.mark;
    }
    return taken;
}

/// Turns a loss into a gain of HP or EP if a state or the equipment of the target has this effect.
void convert(GameLib& app, Blow& blow) {
    constexpr int kLater = 12;
    DamageRequest& request = blow.request;
    int& marks2 = app.btl_chr_flg2[blow.target];
    const bool heals = marks2 & mark2::damage_heals;
    marks2 &= ~mark2::damage_heals;
    if (absorbs(app, blow) || heals) {
        if (request.kind == damage_kind::hit) app.nor_atk_heel_flg = true;
        request.kind = damage_kind::hp;
        request.amount = -request.amount;
        return;
    }
    if (IsBtlChr(app, blow.source)) return;
    if (marks2 & mark2::damage_gives_ep) {
        marks2 &= ~mark2::damage_gives_ep;
        request.kind = damage_kind::ep;
        request.amount = -request.amount;
        return;
    }
    const std::int64_t healed = -percent_of(
        request.amount, soubi_kouka_chk(app, blow.target, WornEffect::damage_heals_part));
    if (healed > 0) {
        BtlDamageReqCtrl(app, blow.target,
                         {.amount = healed, .time = request.time, .wait = request.wait + kLater});
    }
}

/// Makes a rampaging attacker lose HP in proportion to the damage of its own attack.
void hurt_rampager(GameLib& app, const Blow& blow, std::int64_t amount) {
    const int stat = app.btl_chr_stat[blow.source];
    if (!(stat & (ailment::rampage | ailment::severe_rampage))) return;
    if (app.btl_com_dat != command::attack || !can_return(blow.request.kind)) return;
    const bool severe = (stat & ailment::severe_rampage) &&
                        !soubi_kouka_chk(app, blow.source, WornEffect::gentle_rampage);
    send_back(app, blow, percent_of(amount, severe ? 30 : 15));
}

/// Applies the consequences of an actual HP loss: a petrified battler loses all HP, attacker and
/// target may gain something, and a rampaging attacker hurts itself.
void strike_guarded(GameLib& app, Blow& blow) {
    constexpr int kLater = 12;
    const int idx = blow.target;
    if (app.btl_chr_stat[idx] & ailment::rock) blow.request.amount = -app.btl_chr_hp_max[idx];
    if (const int percent = soubi_kouka_chk(app, blow.source, WornEffect::damage_gives_ep)) {
        BtlDamageReqCtrl(
            app, blow.source,
            {.amount = std::max<std::int64_t>(1, percent_of(-blow.request.amount, percent)),
             .kind = damage_kind::ep,
             .wait = blow.request.wait + kLater});
    }
    const std::int64_t amount = blow.request.amount;
    convert(app, blow);
    hurt_rampager(app, blow, amount);
}

}  // namespace

void pass_guards(GameLib& app, Blow& blow) {
    auto& amount = blow.request.amount;
    if (const int cover = GetChangeKabauidx(app, blow.target); cover != -1) blow.target = cover;
    block(app, blow);
    if (amount && blow.request.kind != damage_kind::skill_ep &&
        soubi_kouka_chk(app, blow.target, WornEffect::frail)) {
        amount = -1;
    }
    if (amount && is_practice(app) && IsBtlEnemy(app, blow.target)) {
        amount = std::min<std::int64_t>(amount / 100, -1);
    }
    if (amount) guard_command(app, blow);
    if (amount) send_part_back(app, blow, soubi_kouka_chk(app, blow.target, WornEffect::thorns));
    if (amount && IsHpDamageType(blow.request.kind) &&
        blow.request.kind != damage_kind::silent_hp) {
        strike_guarded(app, blow);
    }
}

}  // namespace seirinki
