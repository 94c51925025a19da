#pragma once

#include <cstdint>
#include <span>
#include <string_view>

#include "battle/actions/counters.h"
#include "data/tables/skills.h"
#include "data/tables/worn_effects.h"

// What the effect codes of skills do. Supporting and attacking skills have separate tables, because
// a code can mean different things for each. This header is for the files with these tables.

namespace seirinki {

/// One effect of a skill, applied to one battler.
struct SkillEffect {
    GameLib& app;
    int actor, target;
    SkillRow skill;
    SkillCode code = SkillCode::none;
    int value = 0;        ///< the parameter that belongs to the code
    int base = 0;         ///< frames until the first effect on this target shows
    int wait = 0;         ///< frames that earlier effects on this target take
    bool missed = false;  ///< shows a miss if the effect doesn't hit

    int at() const { return base + wait; }
    int worn(WornEffect effect) const;
    bool by_luck(int chance) const;
    /// Whether the target is spared: the harshest effects don't work on enemies in boss battles.
    bool spares_target() const;
    bool is_enemy() const;

    void hit() const;
    void tell(std::string_view text, int time = 60) const;
    /// Raises or lowers a value of the target for up to `end` turns, and makes the next effect wait
    /// for `next` frames.
    void change(int value, int amount, int next = 14, int end = 5);
    void heal_hp(std::int64_t amount, int later = 0) const;
    void heal_ep(std::int64_t amount, int later = 0) const;
    /// Gives the target a state for `turns` turns.
    void give(const TimedState& state, int turns) const;
    /// The amount as a change of a value: above 0 to raise, below 0 to lower. One rank (15) becomes
    /// two if the actor wears the equipment for it.
    int raise_amount(int amount) const;
    int lower_amount(int amount) const;
};

/// An effect code and the function that applies it.
struct EffectRow {
    SkillCode code;
    void (*apply)(SkillEffect& it);
};

// Supporting skills.
extern const std::span<const EffectRow> kHealingEffects;
extern const std::span<const EffectRow> kRaisingEffects;
extern const std::span<const EffectRow> kSpecialSupport;
/// Gives the target the guarding or strengthening state that belongs to the code. Returns false if
/// the code has none.
bool give_stance(SkillEffect& it);
/// Restores the HP that healing skills give before their two effects are applied.
void heal_by_skill(SkillEffect& it);

// Attacking skills.
extern const std::span<const EffectRow> kAilmentEffects;
extern const std::span<const EffectRow> kWeakeningEffects;
extern const std::span<const EffectRow> kMovedStates;
extern const std::span<const EffectRow> kHarshEffects;
extern const std::span<const EffectRow> kSpecialAttacks;
/// Whether the code can kill at once; and the chance that it does, in percent.
bool is_instant_death(const SkillEffect& it);
int instant_death_chance(const SkillEffect& it);
/// Called after each effect of an attacking skill: may cast another skill, and shows a hit or a
/// miss on the target.
void close_attack_effect(SkillEffect& it);

}  // namespace seirinki
