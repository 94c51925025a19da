#pragma once

#include <cstdint>
#include <span>
#include <string_view>

#include "battle/actions/counters.h"
#include "data/tables/skills.h"
#include "data/tables/worn_effects.h"

// What the effect codes of skills do. Supporting and attacking skills have tables of their own, as
// a code means different things in each. This is for the files with those tables.

namespace seirinki {

/// One effect of a skill as it works on one battler.
struct SkillEffect {
    GameLib& app;
    int actor, target;
    SkillRow skill;
    SkillCode code = SkillCode::none;
    int value = 0;        ///< the parameter that belongs to the code
    int base = 0;         ///< frames before anything of this target shows
    int wait = 0;         ///< frames that earlier effects have taken
    bool missed = false;  ///< shows a miss unless it hits

    int at() const { return base + wait; }
    int worn(WornEffect effect) const;
    bool by_luck(int chance) const;
    /// Whether enemies are spared: bosses aren't touched by the nastiest effects.
    bool spares_target() const;
    bool is_enemy() const;

    void hit() const;
    void tell(std::string_view text, int time = 60) const;
    /// Raises or lowers a value of the target and makes the next effect wait.
    void change(int value, int amount, int next = 14, int end = 5);
    void heal_hp(std::int64_t amount, int later = 0) const;
    void heal_ep(std::int64_t amount, int later = 0) const;
    /// Gives the target a state for so many turns.
    void give(const TimedState& state, int turns) const;
    /// 15 counts double when the actor wears the equipment for it.
    int raise_amount(int amount) const;
    int lower_amount(int amount) const;
};

/// A code and what it does.
struct EffectRow {
    SkillCode code;
    void (*apply)(SkillEffect& it);
};

// Supporting skills.
extern const std::span<const EffectRow> kHealingEffects;
extern const std::span<const EffectRow> kRaisingEffects;
extern const std::span<const EffectRow> kSpecialSupport;
/// States that guard or strengthen; true if the code is one of them.
bool give_stance(SkillEffect& it);
/// What skills of the healing types restore before their effects.
void heal_by_skill(SkillEffect& it);

// Attacking skills.
extern const std::span<const EffectRow> kAilmentEffects;
extern const std::span<const EffectRow> kWeakeningEffects;
extern const std::span<const EffectRow> kMovedStates;
extern const std::span<const EffectRow> kHarshEffects;
extern const std::span<const EffectRow> kSpecialAttacks;
/// Whether the code kills at once, and with what chance.
bool is_instant_death(const SkillEffect& it);
int instant_death_chance(const SkillEffect& it);
/// What follows each effect of an attacking skill: another cast, a flinch or a miss to see.
void close_attack_effect(SkillEffect& it);

}  // namespace seirinki
