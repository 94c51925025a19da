#pragma once

#include <vector>

namespace seirinki {

// What is seen and when it hurts, by skill and, after the skills, by item.

/// Numbers from here on ask for all effects of a skill or item: `kSkillEffects + skill`, and
/// `kSkillEffects + kSkillWorks + item`.
inline constexpr int kSkillEffects = 5100;
inline constexpr int kSkillWorks = 300;

struct WorkEffect {
    int number;
    int wait = 0;  ///< frames
    float size = 1;
};
std::vector<WorkEffect> work_effects(int index);

/// Frames from the beginning of the effects to the damage of a hit, from 0.
int work_damage_wait(int index, int hit);

}  // namespace seirinki
