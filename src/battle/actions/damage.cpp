#include "battle/actions/damage.h"

#include <algorithm>
#include <optional>

#include "battle/action.h"
#include "battle/actions/attack_elements.h"
#include "battle/actions/damage_points.h"
#include "battle/actions/damage_requests.h"
#include "battle/actions/skill_rows.h"
#include "battle/actions/stat_changes.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemies.h"
#include "common/random.h"
#include "data/tables/elements.h"
#include "data/tables/skills.h"
#include "party/formations.h"
#include "party/roster.h"
#include "party/worn.h"
#include "platform/sound.h"
#include "state/battler_marks.h"
#include "state/game_lib.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kMetalDefence = 125;

int atk_of(const GameLib& app, int idx) {
    return app.btl_chr_atk[idx] + app.btl_chr_atk2[idx] + app.btl_chr_atk3[idx];
}
int mnd_of(const GameLib& app, int idx) {
    return app.btl_chr_mnd[idx] + app.btl_chr_mnd2[idx] + app.btl_chr_mnd3[idx];
}
int mdef_of(const GameLib& app, int idx) {
    return app.btl_chr_mdef[idx] + app.btl_chr_mdef2[idx] + app.btl_chr_mdef3[idx];
}
int def_of(const GameLib& app, int idx) {
    return app.btl_chr_def[idx] + app.btl_chr_def2[idx] + app.btl_chr_def3[idx];
}

int changed(int value, int percent) {
    return static_cast<int>(std::int64_t{value} * (100 + percent) / 100);
}

/// Returns the ATK bonus that some equipment gives in its wearer's first turn: 1 for each enemy
/// that the wearer has defeated.
int beaten_enemies(const GameLib& app, int idx) {
    if (app.btl_chr_turn[idx] != 1 ||
        !soubi_kouka_chk(app, idx, WornEffect::first_turn_atk_by_victories))
        return 0;
    return get(app, place::knock_outs[idx]);
}

int with_rage(const GameLib& app, int idx, int attack) {
    return app.btl_chr_flg2[idx] & mark2::berserk ? attack + attack * 4 / 10 : attack;
}

/// Returns `percent` of `hp` as damage, but at least 1. A guarding party member takes half.
std::int64_t hp_share(const GameLib& app, int target, std::int64_t hp, int percent) {
    const auto damage = std::clamp<std::int64_t>(hp * percent / 100, 1, kMostDamage);
    const bool guarded = IsBtlChr(app, target) && (app.btl_chr_flg[target] & mark::guards);
    return guarded ? damage / 2 : damage;
}

/// Returns the damage of crushing skills. Guarding reduces it to a twentieth. For some skills, the
/// damage depends on the difficulty.
std::int64_t crushing_damage(const GameLib& app, int target, const SkillRow& skill) {
    constexpr int kByDifficulty = 3, kGuarded = 20, kCrushing = 99'999;
    constexpr int kDamage[] = {kCrushing, 200'000, 999'999, 2'000'000};
    const int divisor = app.btl_chr_flg[target] & mark::guards ? kGuarded : 1;
    if (skill.param1 >= 0 && skill.param1 < kByDifficulty) return skill.param2 / divisor;
    const int difficulty = std::clamp(get(app, place::difficulty), 0, 3);
    return (skill.param1 == kByDifficulty ? kDamage[difficulty] : kCrushing) / divisor;
}

std::int64_t party_hp(const GameLib& app) {
    std::int64_t sum = 0;
    for (int idx = 0; idx < app.btl_ply_max; ++idx) sum += app.btl_chr_hp[idx];
    return sum;
}

/// Returns the damage of skills that ignore the user's stats and deal a percentage of HP or a fixed
/// amount. Returns no value for other skills.
std::optional<Damage> fixed_damage(const GameLib& app, int target, const SkillRow& skill,
                                   Seed& luck) {
    const int hp = app.btl_chr_hp_write[target];
    const bool hurts_all = app.normalBtlMode || IsBtlChr(app, target);
    switch (skill.effect1) {
        case SkillCode::crushes:
            return Damage{crushing_damage(app, target, skill)};
        case SkillCode::does_fixed_damage:
            return Damage{skill.power};
        case SkillCode::hp_of_party:
            return Damage{party_hp(app) * skill.param1 / 100};
        default:
            break;
    }
    if (!hurts_all) {
        // Use up a random number anyway, so that the following rolls are the same as for other
        // targets.
        if (skill.effect1 == SkillCode::may_leave_one_hp) srnd(luck);
        return {};
    }
    switch (skill.effect1) {
        case SkillCode::takes_share:
            return Damage{hp_share(app, target, hp, skill.param1)};
        case SkillCode::takes_share_of_most:
            return Damage{hp_share(app, target, app.btl_chr_hp_max[target], skill.param1)};
        case SkillCode::takes_share_by_luck: {
            const int drawn = skill.param3 == -1 ? 0 : srnd(luck);
            const int more = skill.param3 > 0 ? drawn % skill.param3 : 0;
            return Damage{
                std::clamp<std::int64_t>(BtlHpCalc(hp, skill.param1 + more), 1, kMostDamage)};
        }
        case SkillCode::may_leave_one_hp:
            if (srnd(luck) % 100 >= skill.param1) return {};
            return Damage{hp - 1, Damage::leaves_one_hp};
        default:
            return {};
    }
}

/// Returns the damage of a hit on a metal body. Returns no value if the hit pierces the metal, so
/// that the normal formula applies.
std::optional<Damage> damage_to_metal(const GameLib& app, const Hit& hit, const SkillRow& skill,
                                      Seed& luck) {
    if (hit.critical || soubi_kouka_chk(app, hit.user, WornEffect::breaks_metal)) {
        return IsBtlEnemyTakarabako(app, hit.target) ? std::optional(Damage{2}) : std::nullopt;
    }
    if (skill.effect1 == SkillCode::pierces_metal) return Damage{skill.param1};
    if (skill.effect1 == SkillCode::cuts_metal) return {};
    const bool hits = srnd(luck) % 100 >= 70;
    if (hits || skill.effect2 == SkillCode::never_misses_metal) return Damage{1};
    return Damage{0, Damage::slips_off};
}

int critical_bonus(const GameLib& app, int user, const SkillRow& skill, Seed& luck) {
    constexpr std::pair<int, WornEffect> kElements[] = {
        {elements::fire, WornEffect::stronger_fire_criticals},
        {elements::water, WornEffect::stronger_water_criticals},
        {elements::wind, WornEffect::stronger_wind_criticals},
        {elements::earth, WornEffect::stronger_earth_criticals}};
    int bonus = 25 + soubi_kouka_chk(app, user, WornEffect::stronger_criticals);
    if (skill.effect1 == SkillCode::stronger_critical) bonus += skill.param1;
    if (app.btl_chr_flg2[user] & mark2::critical_up) bonus += 15;
    for (const auto& [element, effect] : kElements) {
        if (skill.elements & element) bonus += soubi_kouka_chk(app, user, effect);
    }
    return srnd(luck) % 100 <= 4 ? bonus + soubi_kouka_chk(app, user, WornEffect::lucky_criticals)
                                 : bonus;
}

void show_critical(GameLib& app, int target) {
    using namespace damage_kind;
    if (app.btl_com_dat != command::attack) return;
    const int kind = app.isJakutenTuigeki ? follow_up_critical_mark : critical_mark;
    BtlDamageReqCtrl(app, target, {.kind = kind, .time = kMarkFrames});
}

/// Returns the damage of a joint attack by two battlers: a percentage of the sum of their current
/// HP.
std::int64_t union_damage(const GameLib& app, int user, const SkillRow& skill) {
    const int percent = skill.param3 - (skill.param1 > 0 ? skill.param1 * 10 + 10 : 0);
    const int partner =
        is_battler(app.btl_renkei_target) ? app.btl_chr_hp[app.btl_renkei_target] : 0;
    const std::int64_t sum = (std::int64_t{app.btl_chr_hp[user]} + partner) * percent;
    return sum > -100 && sum < 100 ? 1 : sum / 100;
}

std::int64_t damage_by_strength(const GameLib& app, const Hit& hit, const SkillRow& skill,
                                int defence) {
    int mnd = mnd_of(app, hit.user);
    int atk = with_rage(app, hit.user, atk_of(app, hit.user) + beaten_enemies(app, hit.user)) +
              mnd * soubi_kouka_chk(app, hit.user, WornEffect::mind_adds_to_blows, 1) / 100;
    if (skill.effect1 == SkillCode::atk_adds) mnd += atk * skill.param1 / 100;
    if (skill.effect1 == SkillCode::mnd_adds) atk += mnd * skill.param1 / 100;
    const bool by_mind =
        hit.energy || (hit.action.uses_skill() && skill.effect2 == SkillCode::mnd_strikes_mdef);
    return by_mind ? base_damage(mnd, mdef_of(app, hit.target)) : base_damage(atk, defence);
}

std::int64_t changed_by_battle(const GameLib& app, const Hit& hit, std::int64_t damage,
                               Seed& luck) {
    return changed_damage(damage, {.points = damage_points(app, hit, luck),
                                   .element = BtlZokuseiDamageChangeChk(app, hit),
                                   .by_companion = is_summoned(app, hit.user),
                                   .guarded = IsBtlChr(app, hit.target) &&
                                              (app.btl_chr_flg[hit.target] & mark::guards)});
}

/// Marks one-time bonuses as used and shows the weakness marker. Call for each hit that is dealt.
void leave_traces(GameLib& app, const Hit& hit) {
    spend_bonuses(app, hit);
    show_weakness(app, hit);
}

}  // namespace

std::int64_t base_damage(std::int64_t attack, std::int64_t defence) {
    return defence ? attack * attack / defence : 0;
}

std::int64_t changed_damage(std::int64_t damage, const DamageChanges& changes) {
    damage += damage * std::max<std::int64_t>(changes.points, -100) / 100;
    if (changes.by_companion) damage /= 2;
    damage += damage * changes.element / 100;
    if (changes.guarded) damage /= 2;
    return std::clamp<std::int64_t>(damage, 1, kMostDamage);
}

std::int64_t BtlDamageChangeKoukaChk(GameLib& app, const Hit& hit, std::int64_t damage) {
    damage = with_luck(app, [&](Seed& luck) { return changed_by_battle(app, hit, damage, luck); });
    leave_traces(app, hit);
    return damage;
}

std::int64_t spread_damage(std::int64_t damage, int drawn) {
    const std::int64_t tenth = damage / 10;
    return damage + drawn % (2 * tenth + 1) - tenth;
}

Damage damage_of(const GameLib& app, const Hit& hit, Seed& luck) {
    const SkillRow skill = skill_row(hit.action.skill);
    int defence = BtlTargetDefGet(app, hit.target, skill);
    if (is_metal(app, hit.target)) {
        if (const auto damage = damage_to_metal(app, hit, skill, luck)) return *damage;
        defence = kMetalDefence;
    }
    if (const auto damage = fixed_damage(app, hit.target, skill, luck)) return *damage;
    if (skill.effect1 == SkillCode::union_of_two)
        return {changed_by_battle(app, hit, union_damage(app, hit.user, skill), luck),
                Damage::changed};
    std::int64_t damage =
        changed_by_battle(app, hit, damage_by_strength(app, hit, skill, defence), luck);
    if (hit.critical) damage += damage * critical_bonus(app, hit.user, skill, luck) / 100;
    return {std::clamp<std::int64_t>(spread_damage(damage, srnd(luck)), 1, kMostDamage),
            hit.critical ? Damage::critical : Damage::changed};
}

std::int64_t BtlBaceDamageGet(GameLib& app, int user, int target, bool energy, int count) {
    const Hit hit{action_now(app), user, target, energy, IsCriticalDamage(app, target, count)};
    const Damage damage = with_luck(app, [&](Seed& luck) { return damage_of(app, hit, luck); });
    if (damage.kind == Damage::slips_off) app.attack_hit_flg = false;
    if (damage.kind == Damage::leaves_one_hp) app.hinshi_hit_flg = true;
    if (damage.kind >= Damage::changed) leave_traces(app, hit);
    if (damage.kind == Damage::critical) show_critical(app, target);
    return damage.amount;
}

int BtlActStrGet(GameLib& app, int idx) {
    const int atk = with_rage(app, idx, atk_of(app, idx)) + beaten_enemies(app, idx);
    return changed(atk, rank_of(app, idx, changing::atk));
}

int BtlActMndGet(const GameLib& app, int idx) {
    return changed(mnd_of(app, idx), rank_of(app, idx, changing::mnd));
}

int BtlActDefGet(const GameLib& app, int idx) {
    return changed(def_of(app, idx), rank_of(app, idx, changing::def));
}

int BtlActSpdGet(GameLib& app, int idx) {
    const bool at_top = change_of(app, idx, changing::agl) == kTopRank;
    const int more = at_top ? soubi_kouka_chk(app, idx, WornEffect::more_top_speed) : 0;
    const int speed = changed(app.btl_chr_agl[idx], more + rank_of(app, idx, changing::agl)) +
                      app.btl_chr_agl2[idx] + app.btl_chr_agl3[idx];
    return app.btl_chr_flg2[idx] & mark2::half_speed ? speed - speed / 2 : speed;
}

int BtlTargetDefGet(const GameLib& app, int target, const SkillRow& skill) {
    const int defence = def_of(app, target);
    return skill.effect1 == SkillCode::pierces_def ? defence - defence * skill.param1 / 100
                                                   : defence;
}

int BtlCommonCriticalCheck(GameLib& app, int user, int target) {
    constexpr int kByCharge = 63;
    const auto worn = [&](WornEffect effect) { return soubi_kouka_chk(app, user, effect); };
    int& marks = app.btl_chr_flg2[user];
    int rate = 3;
    if (marks & (mark2::critical | mark2::always_critical)) {
        rate = 100;
    } else if (marks & mark2::critical_chance) {
        marks &= ~mark2::critical_chance;
        rate = kByCharge;
    } else if (worn(WornEffect::critical_at_top_of_all) && IsStatusAllRankChk(app, user)) {
        rate = 100;
    } else if (IsBtlPlayer(app, user)) {
        rate += worn(WornEffect::more_criticals) + worn(WornEffect::more_criticals_of_all) +
                (app.turn_critical_up_flg[user] ? 30 : 0);
        if (worn(WornEffect::critical_when_healthy) &&
            app.btl_chr_hp[user] == app.btl_chr_hp_max[user])
            rate += 100;
    }
    if (JinkeiKoukaChk(app, user, Formation::dog_nose)) rate += jinkei_kouka_up_chk(app, user, 25);
    if (marks & mark2::critical_up) rate += 15;
    return app.btl_chr_def[target] < 0 ? rate + worn(WornEffect::critical_to_metal) : rate;
}

void BtlSkillCriticalChk(GameLib& app, int user, int target, bool vibrates) {
    constexpr int kVibration = 6;
    const SkillRow skill = skill_row(app.selectSkillIdx);
    int rate = BtlCommonCriticalCheck(app, user, target);
    const bool metal =
        app.btl_chr_def[target] < 0 || (app.btl_chr_flg2[target] & mark2::metal_like);
    const bool weak =
        app.btl_chr_hp_write[target] < BtlHpCalc(app.btl_chr_hp_max[target], skill.param3);
    const bool slow = change_of(app, target, changing::agl) == -kTopRank;
    const SkillCode code = skill.effect1;
    if (code == SkillCode::likelier_critical || skill.effect2 == SkillCode::likelier_critical ||
        (code == SkillCode::likelier_critical_on_metal && metal) ||
        (code == SkillCode::likelier_critical_on_weak && weak) ||
        (code == SkillCode::likelier_critical_on_slowest && slow)) {
        rate += skill.param1;
    }
    if (code == SkillCode::critical_at_end && app.isActOver) rate = skill.param1;
    if (IsKoteiDamageSkl(app, app.selectSkillIdx, target)) rate = 0;
    app.atk_critical_flg = srnd(app) % 100 < rate;
    if (app.atk_critical_flg && vibrates) vib_time_set(app, kVibration);
}

bool IsCriticalDamage(const GameLib& app, int target, int count) {
    if ((app.other_flg & action_mark::all_critical) || app.atk_critical_flg) return true;
    const auto& blows = app.nor_atk_cri_flg[target];
    return count >= 0 && count < static_cast<int>(blows.size()) && blows[count];
}

bool is_metal(const GameLib& app, int idx) { return app.btl_chr_def[idx] < 0; }

}  // namespace seirinki
