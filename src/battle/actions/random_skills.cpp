#include "battle/actions/random_skills.h"

#include <array>

#include "battle/actions/skill_properties.h"
#include "common/random.h"
#include "data/tables/growth.h"
#include "data/tables/skills.h"
#include "party/skills.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

/// Returns a random skill that the character has learned, out of the `count` skills from `first` on
/// for which `fits` returns true. Returns -1 if there is none.
template <class Fits>
int random_learned_skill(GameLib& app, CharacterId character, int first, int count, Fits fits) {
    std::array<int, kPartySkills> candidates{};
    int candidate_count = 0;
    for (int skill = first; skill < first + count && skill < kPartySkills; ++skill) {
        if (IsSkillMaster(app, character, skill) && fits(skill))
            candidates[candidate_count++] = skill;
    }
    return candidate_count ? candidates[srnd(app) % candidate_count] : -1;
}

}  // namespace

int random_learned_attack(GameLib& app, CharacterId character, int element) {
    constexpr int kSkillsPerElement = 17;
    return random_learned_skill(app, character, element * kSkillsPerElement, kSkillsPerElement,
                                IsDamageTypeSkill);
}

int GetRandomButuriSkillHatudouID(GameLib& app, CharacterId character, int first, int count) {
    return random_learned_skill(app, character, first, count, [](int) { return true; });
}

int GetBtlActChrZoku(GameLib& app, CharacterId character) {
    constexpr CharacterId kHero = 0;  // the only character with two elements
    if (character < 0) return -1;
    const bool uses_second_element = character == kHero && srnd(app) % 100 >= 50;
    const auto& elements = GDAT::init_ply_data[character].elements;
    return uses_second_element ? elements[1] : elements[0];
}

}  // namespace seirinki
