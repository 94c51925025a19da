#pragma once

#include <cstdint>
#include <span>
#include <string_view>

#include "battle/actions/stat_changes.h"
#include "battle/actions/status_counters.h"
#include "data/tables/gear_effects.h"
#include "data/tables/skills.h"

// Implements the effect codes of skills. Support skills and attack skills have separate tables,
// because the same code can have a different meaning for each. Only include this header in files
// that define or use these tables.

namespace seirinki {

/// An effect of a skill that is applied to one battler.
struct SkillEffect {
    GameLib& app;
    int actor, target;
    SkillRow skill;
    SkillCode code = SkillCode::none;
    int value = 0;            ///< the parameter of the effect code
    int base_wait = 0;        ///< frames until the first effect on this target is shown
    int wait = 0;             ///< additional delay in frames, from earlier effects on this target
    bool shows_miss = false;  ///< whether to show a miss if the effect fails

    int total_wait() const { return base_wait + wait; }
    int gear_bonus(GearEffect effect) const;
    bool roll_chance(int chance) const;
    /// Whether the target is an enemy in a battle started by the story. Such enemies are immune to
    /// the strongest effects.
    bool is_enemy_in_story_battle() const;
    bool is_target_enemy() const;
    /// Whether this is the first effect of a skill whose second effect is `modifier`. Such a code
    /// has no effect of its own and only changes how the first one works.
    bool is_modified_by(SkillCode modifier) const {
        return skill.effect1 == code && skill.effect2 == modifier;
    }

    void mark_as_hit() const;
    void show_message(std::string_view text, int frames = 60) const;
    /// Raises or lowers a stat of the target for up to `max_turns` turns, and delays the next
    /// effect by `delay_frames` frames.
    void change_stat(int stat, int amount, int delay_frames = kStatChangeFrames, int max_turns = 5);
    void heal_hp(std::int64_t amount, int extra_wait = 0) const;
    void heal_ep(std::int64_t amount, int extra_wait = 0) const;
    /// Gives the target a timed state that lasts `turns` turns.
    void give_state(const TimedState& state, int turns) const;
    /// Returns the amount as a stat change: positive to raise, negative to lower. If the actor
    /// wears the right equipment, one rank (15) becomes two.
    int stat_increase(int amount) const;
    int stat_reduction(int amount) const;
};

/// For effects that apply only once per action, regardless of the number of targets. Returns true
/// if no such effect has been applied in this action yet. Further calls in this action return
/// false.
bool claim_once_per_action(GameLib& app);

/// Lets the actor act once more. Some skills let it act before any other extra action that it has.
void give_extra_action(SkillEffect& effect);

/// Maps an effect code to the function that applies it.
struct EffectHandler {
    SkillCode code;
    void (*apply)(SkillEffect& effect);
};

// Support skills.
extern const std::span<const EffectHandler> kHealingEffects;
extern const std::span<const EffectHandler> kStatRaisingEffects;
extern const std::span<const EffectHandler> kSpecialSupportEffects;
/// Gives the target the guard or bonus state of the effect code. Returns false if the code has
/// none.
bool give_support_state(SkillEffect& effect);
/// Heals the target by the amount that a healing skill restores. Called before the skill's two
/// effects are applied.
void apply_skill_healing(SkillEffect& effect);

// Attack skills.
extern const std::span<const EffectHandler> kAilmentEffects;
extern const std::span<const EffectHandler> kWeakeningEffects;
extern const std::span<const EffectHandler> kStateTransferEffects;
extern const std::span<const EffectHandler> kEarlySpecialEffects;
extern const std::span<const EffectHandler> kLateSpecialEffects;
/// `is_instant_death` returns whether the effect code can kill instantly. `instant_death_chance`
/// returns how likely it does so, in percent.
bool is_instant_death(const SkillEffect& effect);
int instant_death_chance(const SkillEffect& effect);
/// Finishes an effect of an attack skill: may cast another skill, and shows a hit or a miss on the
/// target. Call after each effect.
void finish_attack_effect(SkillEffect& effect);

}  // namespace seirinki
