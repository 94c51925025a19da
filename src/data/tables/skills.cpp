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

constexpr SkillRow calls(int kind) {
    return {.type = 15,
            .range = 2,
            .wait = 15,
            .effect1 = SkillCode::calls_companion,
            .param1 = kind,
            .param3 = 98};
}

// Numbers that battles use for actions other than learnable skills.
constexpr SpecialSkill kSpecialSkills[] = {
    {320, {.power = 100}},             // blast of a falling battler
    {344, {}},                         // theft
    {350, {.type = 6, .power = 100}},  // counterattack
    // Companions, by kind. 360 and 367 always join the party's side, regardless of who calls them.
    {360, calls(5)},
    {361, calls(0)},
    {362, calls(7)},
    {363, calls(2)},
    {364, calls(1)},
    {365, calls(3)},
    {366, calls(4)},
    {367, calls(6)},
    {999, calls(0)},  // four at once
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
