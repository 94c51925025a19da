#pragma once

#include <cstdint>

#include "common/random.h"

namespace seirinki {
struct GameLib;
struct Hit;
struct SkillRow;

// Calculates the damage of a hit. The formulas are functions of plain values; `damage_of` collects
// these values from the battle.

/// The damage of an attack value against a defence value. Energy and blows use the same formula.
std::int64_t base_damage(std::int64_t attack, std::int64_t defence);

/// Everything that changes the base damage of a hit.
struct DamageChanges {
    std::int64_t points = 0;  ///< in percent, all bonuses and guards together
    int element = 0;          ///< in percent, for weaknesses and resistances
    bool by_companion = false;
    bool guarded = false;
};
/// Applies the changes to a base damage. The result is at least 1 and at most 999,999,999.
std::int64_t changed_damage(std::int64_t damage, const DamageChanges& changes);

/// Varies a damage by up to a tenth up or down. `drawn` is any random number from 0 up.
std::int64_t spread_damage(std::int64_t damage, int drawn);

/// The damage that a hit does, or would do.
struct Damage {
    std::int64_t amount;
    enum Kind {
        fixed,
        slips_off,      ///< no damage: the hit slips off a metal body
        leaves_one_hp,  ///< the skill takes all HP but one
        changed,        ///< calculated from the values of both battlers and the state of the battle
        critical,       ///< calculated like `changed`, and critical
    } kind = fixed;
};
Damage damage_of(const GameLib& app, const Hit& hit, Seed& luck);

// The next functions are for hits that are really dealt: they also show marks, and use up bonuses
// that count only once.

/// Applies everything in the current battle that raises or lowers a base damage.
std::int64_t BtlDamageChangeKoukaChk(GameLib& app, const Hit& hit, std::int64_t damage);
/// The damage of one hit of the current action. `count` is the number of the blow in a normal
/// attack, from 0.
std::int64_t BtlBaceDamageGet(GameLib& app, int user, int target, bool energy, int count = 0);

// Values of a battler as they are now, with all changes.

int BtlActStrGet(GameLib& app, int idx);        ///< nobody calls it yet
int BtlActMndGet(const GameLib& app, int idx);  ///< nobody calls it yet
int BtlActDefGet(const GameLib& app, int idx);  ///< nobody calls it yet
int BtlActSpdGet(GameLib& app, int idx);        ///< nobody calls it yet
/// The target's DEF against a skill, which may ignore a part of it.
int BtlTargetDefGet(const GameLib& app, int target, const SkillRow& skill);

/// The chance of a critical hit, in percent.
int BtlCommonCriticalCheck(GameLib& app, int user, int target);
/// Draws whether a skill's hit is critical and sets `atk_critical_flg`. With `vibrates`, the device
/// vibrates for a critical hit.
void BtlSkillCriticalChk(GameLib& app, int user, int target, bool vibrates);
bool IsCriticalDamage(const GameLib& app, int target, int count);

/// Whether a battler has a metal body, on which most hits do next to nothing. Metal bodies have a
/// defence below 0.
bool is_metal(const GameLib& app, int idx);

}  // namespace seirinki
