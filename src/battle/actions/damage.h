#pragma once

#include <cstdint>

#include "common/random.h"

namespace seirinki {
struct GameLib;
struct Hit;
struct SkillRow;

// How much a hit hurts. The sums are functions of plain values; what goes into them is collected
// from the battle by `damage_of`.

/// Attack against defence; energy and blows have the same form.
std::int64_t base_damage(std::int64_t attack, std::int64_t defence);

/// What changes a base damage.
struct DamageChanges {
    std::int64_t points = 0;  ///< in percent, all bonuses and guards together
    int element = 0;          ///< in percent, for weaknesses and resistances
    bool by_companion = false;
    bool guarded = false;
};
/// At least 1, at most 999,999,999.
std::int64_t changed_damage(std::int64_t damage, const DamageChanges& changes);

/// Spreads a damage by up to a tenth either way; `drawn` is any number from 0 up.
std::int64_t spread_damage(std::int64_t damage, int drawn);

/// What a hit does, or would do.
struct Damage {
    std::int64_t amount;
    enum Kind {
        fixed,
        slips_off,      ///< metal
        leaves_one_hp,  ///< on purpose
        changed,        ///< by strength and by everything that stands in the battle
        critical,       ///< the same
    } kind = fixed;
};
Damage damage_of(const GameLib& app, const Hit& hit, Seed& luck);

// The same for hits that are dealt: marks show, and what helps only once is used up.

/// Changes a base damage by everything that stands in the battle.
std::int64_t BtlDamageChangeKoukaChk(GameLib& app, const Hit& hit, std::int64_t damage);
/// What a hit of the action does. `count` numbers the blows of a normal attack.
std::int64_t BtlBaceDamageGet(GameLib& app, int user, int target, bool energy, int count = 0);

// Values as they stand now, with all changes.

int BtlActStrGet(GameLib& app, int idx);        ///< nobody calls it yet
int BtlActMndGet(const GameLib& app, int idx);  ///< nobody calls it yet
int BtlActDefGet(const GameLib& app, int idx);  ///< nobody calls it yet
int BtlActSpdGet(GameLib& app, int idx);        ///< nobody calls it yet
/// Defence against a skill.
int BtlTargetDefGet(const GameLib& app, int target, const SkillRow& skill);

/// The chance of a critical hit, in percent.
int BtlCommonCriticalCheck(GameLib& app, int user, int target);
/// Draws whether a skill's hit is critical: `atk_critical_flg`.
void BtlSkillCriticalChk(GameLib& app, int user, int target, bool vibrates);
bool IsCriticalDamage(const GameLib& app, int target, int count);

/// Metal bodies have a defence below 0.
bool is_metal(const GameLib& app, int idx);

}  // namespace seirinki
