/*
 * Draws random skills from a range of those a character has learned, and picks a character's
 * element from the growth data.
 */
#include "battle/actions/learned_skills.h"

#include <array>

#include "battle/actions/skill_rows.h"
#include "common/random.h"
#include "data/tables/growth.h"
#include "data/tables/skills.h"
#include "party/skills.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

template <class Fits>
int draw_learned(GameLib& app, CharacterNo character, int first, int count, Fits fits) {
    std::array<int, kPartySkills> found{};
    int number = 0;
    // The second bound keeps skill numbers, and so the writes to `found`, within kPartySkills.
    for (int skill = first; skill < first + count && skill < kPartySkills; ++skill) {
        if (IsSkillMaster(app, character, skill) && fits(skill)) found[number++] = skill;
    }
    // With nothing found, the modulo is skipped, as it would divide by zero.
    return number ? found[srnd(app) % number] : -1;
}

}  // namespace

int random_learned_attack(GameLib& app, CharacterNo character, int block) {
    constexpr int kBlock = 17;
    // Block 2, for example, covers skills 34 to 50.
    return draw_learned(app, character, block * kBlock, kBlock,
                        [](int skill) { return skill_row(skill).type <= skill_type::combined; });
}

int GetRandomButuriSkillHatudouID(GameLib& app, CharacterNo character, int first, int count) {
    return draw_learned(app, character, first, count, [](int) { return true; });
}

int GetBtlActChrZoku(GameLib& app, CharacterNo character) {
    constexpr int kHero = 0;
    if (character < 0) return -1;
    // Only the hero uses up a random number here; rolls from 50 up pick the second element.
    const bool second = character == kHero && srnd(app) % 100 >= 50;
    return GDAT::init_ply_data[character].elements[second];
}

}  // namespace seirinki
