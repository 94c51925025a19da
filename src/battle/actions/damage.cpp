/*
 * Computes the damage of a hit, the chance of a critical hit, and the stats that other code
 * compares. `calculate_damage` tries metal bodies, fixed damage and joint attacks in that order,
 * and otherwise uses the stat formula with modifiers, critical bonus and random variation. It
 * changes nothing but the seed it is given; `BtlBaceDamageGet` runs it with the game's seed and
 * applies the side effects afterwards. Because the rolls share one seed, adding, removing or
 * reordering a draw changes the results of those that follow.
 */
#include "battle/actions/damage.h"

#include <algorithm>
#include <optional>

#include "battle/action.h"
#include "battle/actions/attack_elements.h"
#include "battle/actions/damage_modifiers.h"
#include "battle/actions/damage_requests.h"
#include "battle/actions/skill_properties.h"
#include "battle/actions/stat_changes.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemies.h"
#include "common/random.h"
#include "data/tables/elements.h"
#include "data/tables/skills.h"
#include "party/equipped_gear.h"
#include "party/formations.h"
#include "party/roster.h"
#include "state/battler_flags.h"
#include "state/game_lib.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

// Replaces the DEF of a metal body once a hit pierces it, since its own base DEF is negative and
// useless in the formula.
constexpr int kMetalDefence = 125;

// A stat is the sum of three parts. Percentage changes from buffs aren't included here; functions
// such as `BtlActStrGet` add them to the sum.
int total_atk(const GameLib& app, int idx) {
    return app.btl_chr_atk[idx] + app.btl_chr_atk2[idx] + app.btl_chr_atk3[idx];
}
int total_mnd(const GameLib& app, int idx) {
    return app.btl_chr_mnd[idx] + app.btl_chr_mnd2[idx] + app.btl_chr_mnd3[idx];
}
int total_mdef(const GameLib& app, int idx) {
    return app.btl_chr_mdef[idx] + app.btl_chr_mdef2[idx] + app.btl_chr_mdef3[idx];
}
int total_def(const GameLib& app, int idx) {
    return app.btl_chr_def[idx] + app.btl_chr_def2[idx] + app.btl_chr_def3[idx];
}

int changed_by_percent(int value, int percent) {
    // The product is formed in 64 bits, because a large value times the percentage could exceed an
    // `int`. A value of 200 with -25 gives 200 * 75 / 100 = 150.
    return static_cast<int>(std::int64_t{value} * (100 + percent) / 100);
}

/// Returns the ATK bonus that some equipment gives in its wearer's first turn: 1 for each enemy
/// that the wearer has defeated.
int first_turn_atk_bonus(const GameLib& app, int idx) {
    if (app.btl_chr_turn[idx] != 1 ||
        !soubi_kouka_chk(app, idx, GearEffect::first_turn_atk_by_kills))
        return 0;
    return get(app, saved::enemies_defeated_by_slot[idx]);
}

/// Returns the attack value, raised by 40 % if the battler is berserk.
int with_berserk_bonus(const GameLib& app, int idx, int attack) {
    // Multiplying before dividing keeps the precision: 12 becomes 12 + 48 / 10 = 16.
    return app.btl_chr_flg2[idx] & battler_flag2::berserk ? attack + attack * 4 / 10 : attack;
}

/// Returns `percent` of `hp` as damage, but at least 1. A guarding party member takes half.
std::int64_t hp_percentage_damage(const GameLib& app, int target, std::int64_t hp, int percent) {
    const auto damage = std::clamp<std::int64_t>(hp * percent / 100, 1, kMaxDamage);
    const bool guarded =
        IsBtlChr(app, target) && (app.btl_chr_flg[target] & battler_flag::guarding);
    return guarded ? damage / 2 : damage;
}

/// Returns the damage of crushing skills on a target that doesn't guard. For some skills, it
/// depends on the difficulty.
std::int64_t unguarded_crushing_damage(const GameLib& app, const SkillRow& skill) {
    // Values of the first parameter: 0 to 2 = the second parameter is the damage, 3 = the damage
    // depends on the difficulty, others = default damage.
    constexpr int kByDifficulty = 3, kDefaultDamage = 99'999;
    // The difficulty is the index, so the lowest one deals the default damage.
    constexpr int kDamageByDifficulty[] = {kDefaultDamage, 200'000, 999'999, 2'000'000};
    if (skill.param1 >= 0 && skill.param1 < kByDifficulty) return skill.param2;
    if (skill.param1 != kByDifficulty) return kDefaultDamage;
    return kDamageByDifficulty[std::clamp(get(app, saved::difficulty), 0, kVeryHard)];
}

/// Returns the damage of crushing skills. Guarding reduces it to a twentieth.
std::int64_t crushing_damage(const GameLib& app, int target, const SkillRow& skill) {
    constexpr int kGuardDivisor = 20;
    const std::int64_t damage = unguarded_crushing_damage(app, skill);
    // Unlike `hp_percentage_damage`, this honours guarding on both sides. The default 99,999
    // becomes 4,999.
    return app.btl_chr_flg[target] & battler_flag::guarding ? damage / kGuardDivisor : damage;
}

std::int64_t total_party_hp(const GameLib& app) {
    std::int64_t sum = 0;
    // The loop runs over the party's whole side, so the HP of companions counts too.
    for (int idx = 0; idx < app.btl_ply_max; ++idx) sum += app.btl_chr_hp[idx];
    return sum;
}

/// Returns the damage of skills that deal a percentage of the target's HP. Returns no value for
/// other skills, and for enemies in battles started by the story, which are immune.
std::optional<Damage> percentage_damage(const GameLib& app, int target, const SkillRow& skill,
                                        Seed& seed) {
    const int hp = app.btl_chr_hp_write[target];
    const bool is_immune = !app.normalBtlMode && IsBtlEnemy(app, target);
    if (is_immune) {
        // Use up a random number anyway, so that the following rolls are the same as for other
        // targets.
        if (skill.effect1 == SkillCode::hp_reduction_to_1_chance) srnd(seed);
        // No value doesn't mean no damage: `calculate_damage` goes on to the stat formula, so the
        // skill still hits an immune enemy like an ordinary one.
        return {};
    }
    switch (skill.effect1) {
        case SkillCode::current_hp_percent_damage:
            return Damage{hp_percentage_damage(app, target, hp, skill.param1)};
        case SkillCode::max_hp_percent_damage:
            return Damage{
                hp_percentage_damage(app, target, app.btl_chr_hp_max[target], skill.param1)};
        case SkillCode::random_hp_percent_damage: {
            constexpr int kNoRoll = -1;  // 0 adds nothing either, but uses up a random number
            const int random_range = skill.param3;
            const int random_number = random_range == kNoRoll ? 0 : srnd(seed);
            const int extra_percent = random_range > 0 ? random_number % random_range : 0;
            // With a first parameter of 20 and a third of 11, the extra is 0 to 10, so the hit
            // takes 20 to 30 % of the HP. Guarding doesn't reduce it.
            return Damage{std::clamp<std::int64_t>(BtlHpCalc(hp, skill.param1 + extra_percent), 1,
                                                   kMaxDamage)};
        }
        case SkillCode::hp_reduction_to_1_chance:
            // A failed roll returns no value either, so the skill then deals its normal damage.
            if (srnd(seed) % 100 >= skill.param1) return {};
            return Damage{hp - 1, Damage::leaves_one_hp};
        default:
            return {};
    }
}

/// Returns the damage of skills that ignore the user's stats. Returns no value for other skills.
std::optional<Damage> fixed_damage(const GameLib& app, int target, const SkillRow& skill,
                                   Seed& seed) {
    switch (skill.effect1) {
        case SkillCode::crushing_damage:
            return Damage{crushing_damage(app, target, skill)};
        case SkillCode::fixed_damage:
            // Fixed damage is returned as it is: `calculate_damage` applies no modifiers, critical
            // bonus or variation to it.
            return Damage{skill.power};
        case SkillCode::party_hp_damage:
            return Damage{total_party_hp(app) * skill.param1 / 100};
        default:
            return percentage_damage(app, target, skill, seed);
    }
}

/// Returns the damage of a hit on a metal body: usually 0 or 1. Returns no value if the hit pierces
/// the metal, so that the normal formula applies. Chests also have metal bodies, but can't be
/// pierced by critical hits or equipment.
std::optional<Damage> metal_body_damage(const GameLib& app, const Hit& hit, const SkillRow& skill,
                                        Seed& seed) {
    // Piercing is tested before the skill's own effects and uses up no random number. For a chest
    // it yields 2 damage instead of opening the way to the normal formula.
    if (hit.is_critical || soubi_kouka_chk(app, hit.user, GearEffect::metal_piercing)) {
        constexpr Damage kChestDamage{2};
        return IsBtlEnemyTakarabako(app, hit.target) ? std::optional(kChestDamage) : std::nullopt;
    }
    if (skill.effect1 == SkillCode::fixed_metal_damage) return Damage{skill.param1};
    if (skill.effect1 == SkillCode::metal_piercing) return {};
    constexpr int kDeflectChance = 70;
    // Drawn before the skill's second effect is looked at, so a sure hit uses up a random number
    // as well. Moving the roll into the condition below would shift the later rolls.
    const bool is_deflected = srnd(seed) % 100 < kDeflectChance;
    return is_deflected && skill.effect2 != SkillCode::sure_hit_on_metal
               ? Damage{0, Damage::deflected}
               : Damage{1};
}

int critical_bonus(const GameLib& app, int user, const SkillRow& skill, Seed& seed) {
    constexpr std::pair<int, GearEffect> kElementEffects[] = {
        {elements::fire, GearEffect::fire_critical_damage},
        {elements::water, GearEffect::water_critical_damage},
        {elements::wind, GearEffect::wind_critical_damage},
        {elements::earth, GearEffect::earth_critical_damage}};
    constexpr int kUsualBonus = 25, kRandomBonusChance = 5;
    // The bonuses are percentages that add up: 25 plus 10 from equipment plus 15 from the raised
    // state makes 50, which turns 200 damage into 300.
    int bonus = kUsualBonus + soubi_kouka_chk(app, user, GearEffect::critical_damage);
    if (skill.effect1 == SkillCode::critical_damage) bonus += skill.param1;
    if (app.btl_chr_flg2[user] & battler_flag2::critical_up) bonus += 15;
    // The elements of a skill are bits, so a skill with both fire and wind receives both bonuses.
    for (const auto& [element, effect] : kElementEffects) {
        if (skill.elements & element) bonus += soubi_kouka_chk(app, user, effect);
    }
    // The number is drawn whether or not the user wears such equipment, which keeps the sequence
    // of rolls independent of it.
    if (srnd(seed) % 100 < kRandomBonusChance)
        bonus += soubi_kouka_chk(app, user, GearEffect::random_critical_damage);
    return bonus;
}

void show_critical_marker(GameLib& app, int target) {
    using namespace damage_kind;
    if (app.btl_com_dat != command::attack) return;
    const int kind = app.isJakutenTuigeki ? follow_up_critical_marker : critical_marker;
    BtlDamageReqCtrl(app, target, {.kind = kind, .frames = kMarkerFrames});
}

/// Returns the damage of a joint attack by two battlers: a percentage of the sum of their current
/// HP.
std::int64_t joint_attack_damage(const GameLib& app, int user, const SkillRow& skill) {
    const int variant = skill.param1;  // reduces the percentage by 0, 20, 30, 40 and so on
    const int percent_reduction = variant > 0 ? 10 * (variant + 1) : 0;
    // Without a valid partner, the attack counts the user's HP alone.
    const int partner_hp =
        is_battler(app.btl_renkei_target) ? app.btl_chr_hp[app.btl_renkei_target] : 0;
    const std::int64_t total_hp = std::int64_t{app.btl_chr_hp[user]} + partner_hp;
    // With 300 and 200 HP, a third parameter of 100 and variant 2, the damage is 500 * (100 - 30)
    // / 100 = 350.
    return std::max<std::int64_t>(1, total_hp * (skill.param3 - percent_reduction) / 100);
}

std::int64_t stat_based_damage(const GameLib& app, const Hit& hit, const SkillRow& skill,
                               int defence) {
    const int own_atk = total_atk(app, hit.user) + first_turn_atk_bonus(app, hit.user);
    int mnd = total_mnd(app, hit.user), atk = with_berserk_bonus(app, hit.user, own_atk);
    // This share of MND is added first, so it is part of the ATK that the next line may convert.
    // With 300 ATK and a parameter of 50, `atk_scaling` adds 150 to MND.
    atk += mnd * soubi_kouka_chk(app, hit.user, GearEffect::atk_from_mnd) / 100;
    if (skill.effect1 == SkillCode::atk_scaling) mnd += atk * skill.param1 / 100;
    if (skill.effect1 == SkillCode::mnd_scaling) atk += mnd * skill.param1 / 100;
    const bool uses_mnd =
        hit.is_energy || (hit.action.uses_skill() && skill.effect2 == SkillCode::mnd_against_mdef);
    // `defence` already contains armour piercing and the replacement for metal bodies. Both are
    // therefore without effect on attacks that use MND, which are set against the target's MDEF.
    return uses_mnd ? base_damage(mnd, total_mdef(app, hit.target)) : base_damage(atk, defence);
}

std::int64_t with_battle_modifiers(const GameLib& app, const Hit& hit, std::int64_t damage,
                                   Seed& seed) {
    return modified_damage(damage,
                           {.bonus_percent = total_damage_bonus(app, hit, seed),
                            .element_percent = BtlZokuseiDamageChangeChk(app, hit),
                            .by_companion = is_summoned(app, hit.user),
                            .guarded = IsBtlChr(app, hit.target) &&
                                       (app.btl_chr_flg[hit.target] & battler_flag::guarding)});
}

/// Marks one-time bonuses as used and shows the weakness marker. Call for each hit that is dealt.
void apply_hit_side_effects(GameLib& app, const Hit& hit) {
    mark_used_bonuses(app, hit);
    show_weakness_marker(app, hit);
}

}  // namespace

std::int64_t base_damage(std::int64_t attack, std::int64_t defence) {
    // Attack counts squared: 200 against 100 gives 400, and 100 against 100 gives 100. A defence
    // of 0 would divide by zero, so it yields 0, which `modified_damage` later raises to 1.
    return defence ? attack * attack / defence : 0;
}

std::int64_t modified_damage(std::int64_t damage, const DamageModifiers& modifiers) {
    // The limit of -100 stops penalties from turning damage negative. The steps multiply one after
    // another: 400 with a 50 % bonus is 600, by a companion 300, with 100 % for the element 600,
    // and guarded 300. As every step rounds down, a different order can change the result
    // slightly.
    damage += damage * std::max<std::int64_t>(modifiers.bonus_percent, -100) / 100;
    if (modifiers.by_companion) damage /= 2;
    damage += damage * modifiers.element_percent / 100;
    if (modifiers.guarded) damage /= 2;
    return std::clamp<std::int64_t>(damage, 1, kMaxDamage);
}

std::int64_t BtlDamageChangeKoukaChk(GameLib& app, const Hit& hit, std::int64_t damage) {
    damage = with_game_seed(
        app, [&](Seed& seed) { return with_battle_modifiers(app, hit, damage, seed); });
    // Has to follow the calculation, which still reads the one-time bonuses that are marked as
    // used here.
    apply_hit_side_effects(app, hit);
    return damage;
}

std::int64_t vary_damage(std::int64_t damage, int random_number) {
    const std::int64_t tenth = damage / 10;
    // Shifts the damage by up to a tenth either way: for 400 the remainder is 0 to 80, so the
    // result lies between 360 and 440. Below 10 the tenth is 0 and the damage stays the same; the
    // + 1 keeps the divisor from becoming 0.
    const std::int64_t change = random_number % (2 * tenth + 1) - tenth;
    return damage + change;
}

Damage calculate_damage(const GameLib& app, const Hit& hit, Seed& seed) {
    const SkillRow skill = skill_row(hit.action.skill);
    int defence = BtlTargetDefGet(app, hit.target, skill);
    if (is_metal(app, hit.target)) {
        // Comes before `fixed_damage`, so a skill with fixed damage is also reduced by a metal
        // body unless the hit pierces it.
        if (const auto damage = metal_body_damage(app, hit, skill, seed)) return *damage;
        defence = kMetalDefence;
    }
    if (const auto damage = fixed_damage(app, hit.target, skill, seed)) return *damage;
    // A joint attack gets the battle modifiers but neither a critical bonus nor variation, and
    // draws no random number for them.
    if (skill.effect1 == SkillCode::joint_attack)
        return {with_battle_modifiers(app, hit, joint_attack_damage(app, hit.user, skill), seed),
                Damage::calculated};
    std::int64_t damage =
        with_battle_modifiers(app, hit, stat_based_damage(app, hit, skill, defence), seed);
    // The critical bonus applies to the damage after modifiers and guarding, and the variation to
    // the result: 400 with a bonus of 25 becomes 500 and then varies between 450 and 550.
    if (hit.is_critical) damage += damage * critical_bonus(app, hit.user, skill, seed) / 100;
    return {std::clamp<std::int64_t>(vary_damage(damage, srnd(seed)), 1, kMaxDamage),
            hit.is_critical ? Damage::critical : Damage::calculated};
}

std::int64_t BtlBaceDamageGet(GameLib& app, int user, int target, AttackKind kind, int hit_index) {
    const Hit hit{current_action(app), user, target, kind == AttackKind::energy,
                  IsCriticalDamage(app, target, hit_index)};
    const Damage damage =
        with_game_seed(app, [&](Seed& seed) { return calculate_damage(app, hit, seed); });
    const bool is_calculated = damage.kind == Damage::calculated || damage.kind == Damage::critical;
    if (damage.kind == Damage::deflected) app.attack_hit_flg = false;
    if (damage.kind == Damage::leaves_one_hp) app.hinshi_hit_flg = true;
    // Damage that bypasses the formula also bypasses the bonuses, so a fixed or deflected hit must
    // not use up a one-time bonus.
    if (is_calculated) apply_hit_side_effects(app, hit);
    if (damage.kind == Damage::critical) show_critical_marker(app, target);
    return damage.amount;
}

int BtlActStrGet(GameLib& app, int idx) {
    // The bonus for defeated enemies is added after the berserk bonus and isn't raised by it, but
    // the percentage change below applies to both.
    const int atk =
        with_berserk_bonus(app, idx, total_atk(app, idx)) + first_turn_atk_bonus(app, idx);
    return changed_by_percent(atk, total_stat_change(app, idx, stat_id::atk));
}

int BtlActMndGet(const GameLib& app, int idx) {
    return changed_by_percent(total_mnd(app, idx), total_stat_change(app, idx, stat_id::mnd));
}

int BtlActDefGet(const GameLib& app, int idx) {
    return changed_by_percent(total_def(app, idx), total_stat_change(app, idx, stat_id::def));
}

int BtlActSpdGet(GameLib& app, int idx) {
    const bool is_at_max = stat_change(app, idx, stat_id::agl) == kMaxStatChange;
    const int extra = is_at_max ? soubi_kouka_chk(app, idx, GearEffect::speed_at_max_agl_buff) : 0;
    // The percentage affects the first part of AGL alone. With parts of 100, 10 and 5 and a change
    // of 20 %, the speed is 120 + 15 = 135.
    const int speed = changed_by_percent(app.btl_chr_agl[idx],
                                         extra + total_stat_change(app, idx, stat_id::agl)) +
                      app.btl_chr_agl2[idx] + app.btl_chr_agl3[idx];
    // Subtracting the half rounds up: 135 becomes 68, and a speed of 1 stays 1.
    return app.btl_chr_flg2[idx] & battler_flag2::half_speed ? speed - speed / 2 : speed;
}

int BtlTargetDefGet(const GameLib& app, int target, const SkillRow& skill) {
    const int defence = total_def(app, target);
    // A parameter of 25 lowers a DEF of 200 to 150.
    return skill.effect1 == SkillCode::def_piercing ? defence - defence * skill.param1 / 100
                                                    : defence;
}

int BtlCommonCriticalCheck(GameLib& app, int user, int target) {
    constexpr int kUsualRate = 3, kLikelyRate = 63;
    const auto gear_bonus = [&](GearEffect effect) { return soubi_kouka_chk(app, user, effect); };
    int& flags2 = app.btl_chr_flg2[user];
    int rate = kUsualRate;
    // The first matching case sets the base rate. The formation, `critical_up` and metal bonuses
    // below are added to each of them, so the result can exceed 100, which acts like 100 in the
    // roll.
    if (flags2 & (battler_flag2::critical | battler_flag2::always_critical)) {
        rate = 100;
    } else if (flags2 & battler_flag2::next_critical_likely) {
        // The state is used up by asking for the rate, not by landing a critical hit, so an extra
        // call would waste it. It survives while one of the certain states above takes precedence.
        flags2 &= ~battler_flag2::next_critical_likely;
        rate = kLikelyRate;
    } else if (gear_bonus(GearEffect::critical_at_max_buffs) && IsStatusAllRankChk(app, user)) {
        rate = 100;
    } else if (IsBtlPlayer(app, user)) {
        rate += gear_bonus(GearEffect::critical_chance) +
                gear_bonus(GearEffect::critical_chance_doubled_on_attack) +
                (app.turn_critical_up_flg[user] ? 30 : 0);
        if (gear_bonus(GearEffect::critical_at_full_hp) &&
            app.btl_chr_hp[user] == app.btl_chr_hp_max[user])
            rate += 100;
    }
    if (JinkeiKoukaChk(app, user, Formation::dog_nose)) rate += jinkei_kouka_up_chk(app, user, 25);
    if (flags2 & battler_flag2::critical_up) rate += 15;
    return is_metal(app, target) ? rate + gear_bonus(GearEffect::critical_chance_on_metal) : rate;
}

void BtlSkillCriticalChk(GameLib& app, int user, int target) {
    const SkillRow skill = skill_row(app.selectSkillIdx);
    int rate = BtlCommonCriticalCheck(app, user, target);
    const bool is_metal_target =
        is_metal(app, target) || (app.btl_chr_flg2[target] & battler_flag2::metal_body);
    // The third parameter is a percentage of the maximum HP: with 30 and 1,000 HP, the target must
    // have fewer than 300. The value matters just for the skills that check it below.
    const bool has_low_hp =
        app.btl_chr_hp_write[target] < BtlHpCalc(app.btl_chr_hp_max[target], skill.param3);
    const bool is_slowest = stat_change(app, target, stat_id::agl) == -kMaxStatChange;
    const SkillCode code = skill.effect1;
    // The first parameter is added once, even if both effects of the skill match.
    if (code == SkillCode::critical_chance || skill.effect2 == SkillCode::critical_chance ||
        (code == SkillCode::critical_chance_on_metal && is_metal_target) ||
        (code == SkillCode::critical_chance_on_low_hp_target && has_low_hp) ||
        (code == SkillCode::critical_chance_on_max_agl_debuff && is_slowest)) {
        rate += skill.param1;
    }
    // Assigns instead of adding, so the bonuses collected so far are dropped and the skill's own
    // rate counts alone.
    if (code == SkillCode::final_action_critical_chance && app.isActOver) rate = skill.param1;
    // Has to stay the last change to the rate, because it overrides the others. The roll below
    // still takes place and uses up its random number.
    if (IsKoteiDamageSkl(app, app.selectSkillIdx, target)) rate = 0;  // fixed damage
    app.atk_critical_flg = srnd(app) % 100 < rate;
}

bool IsCriticalDamage(const GameLib& app, int target, int hit_index) {
    // These two flags hold for the whole action and make every hit critical. Otherwise the
    // target's list decides by hit, and an index outside it, such as -1, counts as not critical.
    if ((app.other_flg & action_flag::critical_hit) || app.atk_critical_flg) return true;
    const auto& critical_hits = app.nor_atk_cri_flg[target];
    return hit_index >= 0 && hit_index < static_cast<int>(critical_hits.size()) &&
           critical_hits[hit_index];
}

// A negative base DEF is the mark of a metal body, so code that lowers `btl_chr_def` below 0 would
// turn an ordinary battler into one. The flag `metal_body` isn't considered here;
// `BtlSkillCriticalChk` tests it separately.
bool is_metal(const GameLib& app, int idx) { return app.btl_chr_def[idx] < 0; }

}  // namespace seirinki
