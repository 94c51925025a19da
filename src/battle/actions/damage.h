#pragma once

#include <cstdint>

#include "common/random.h"

namespace seirinki {
struct GameLib;
struct Hit;
struct SkillRow;

// Calculates the damage of a hit. The formulas are functions of plain numbers; `calculate_damage`
// collects these numbers from the battle.

/// Returns the base damage of an attack value against a defence value. Physical attacks and energy
/// skills use the same formula.
std::int64_t base_damage(std::int64_t attack, std::int64_t defence);

/// The modifiers of a hit's base damage.
struct DamageModifiers {
    std::int64_t bonus_percent = 0;  ///< in percent, the sum of all bonuses and reductions
    int element_percent = 0;         ///< in percent, from weaknesses and resistances
    bool by_companion = false;
    bool guarded = false;
};
/// Applies the modifiers to the base damage. The result is between 1 and 999,999,999.
std::int64_t modified_damage(std::int64_t damage, const DamageModifiers& modifiers);

/// Varies the damage randomly by up to 10 % in either direction. `random_number` is any random
/// number >= 0.
std::int64_t vary_damage(std::int64_t damage, int random_number);

/// The damage that a hit deals or would deal.
struct Damage {
    std::int64_t amount;
    enum Kind {
        fixed,
        deflected,      ///< no damage, because the target has a metal body
        leaves_one_hp,  ///< the skill leaves the target with 1 HP
        calculated,     ///< calculated from the stats of both battlers and the state of the battle
        critical,       ///< like `calculated`, but a critical hit
    } kind = fixed;
};
Damage calculate_damage(const GameLib& app, const Hit& hit, Seed& seed);

// The following functions are only for hits that are actually dealt: they also show markers and use
// up bonuses that apply only once.

/// Applies all modifiers of the current battle to the base damage.
std::int64_t BtlDamageChangeKoukaChk(GameLib& app, const Hit& hit, std::int64_t damage);
enum class AttackKind { physical, energy };
/// Returns the damage of one hit of the current action. `hit_index` is the index of the hit in a
/// normal attack, starting at 0.
std::int64_t BtlBaceDamageGet(GameLib& app, int user, int target, AttackKind kind,
                              int hit_index = 0);

// Current stats of a battler, including all changes.

int BtlActStrGet(GameLib& app, int idx);        ///< not called yet
int BtlActMndGet(const GameLib& app, int idx);  ///< not called yet
int BtlActDefGet(const GameLib& app, int idx);  ///< not called yet
int BtlActSpdGet(GameLib& app, int idx);        ///< not called yet
/// Returns the target's DEF against a skill. Some skills ignore a part of it.
int BtlTargetDefGet(const GameLib& app, int target, const SkillRow& skill);

/// Returns the chance of a critical hit, in percent. Uses up `battler_flag2::next_critical_likely`,
/// so call this only once per roll.
int BtlCommonCriticalCheck(GameLib& app, int user, int target);
/// Rolls whether a skill's hit is critical and sets `atk_critical_flg`.
void BtlSkillCriticalChk(GameLib& app, int user, int target);
bool IsCriticalDamage(const GameLib& app, int target, int hit_index);

/// Whether a battler has a metal body, which takes almost no damage from most hits. Metal bodies
/// have a negative DEF.
bool is_metal(const GameLib& app, int idx);

}  // namespace seirinki
