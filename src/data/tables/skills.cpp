#include "data/tables/skills.h"

namespace seirinki::GDAT {

// clang-format off

// clang-format on

}  // namespace seirinki::GDAT

namespace seirinki {
namespace {

struct SpecialSkill {
    int id;
    SkillRow row;
};

constexpr SkillRow summoning_skill(int kind) {
    return {.type = 15,
            .range = 2,
            .wait = 15,
            .effect1 = SkillCode::companion_summon,
            .param1 = kind,
            .param3 = 98};
}

// Numbers that battles use for actions other than learnable skills.
constexpr SpecialSkill kSpecialSkills[] = {
    {320, {.power = 100}},             // blast of a falling battler
    {344, {}},                         // theft
    {350, {.type = 6, .power = 100}},  // counterattack
    // Companions, by kind. 360 and 367 always join the party's side, regardless of who calls them.
    {360, summoning_skill(5)},
    {361, summoning_skill(0)},
    {362, summoning_skill(7)},
    {363, summoning_skill(2)},
    {364, summoning_skill(1)},
    {365, summoning_skill(3)},
    {366, summoning_skill(4)},
    {367, summoning_skill(6)},
    {999, summoning_skill(0)},  // four at once
};

}  // namespace

SkillRow skill_row(int id) {
    if (id >= 0 && id < GDAT::skill_data_tbl.size()) return GDAT::skill_data_tbl[id];
    for (const SpecialSkill& skill : kSpecialSkills) {
        if (skill.id == id) return skill.row;
    }
    return {};
}

}  // namespace seirinki
