/*
 * Turns a skill number into its definition. Ordinary ids index the big table directly; the few
 * others are searched in a small list of id and row pairs built at compile time. The row is
 * returned by value.
 */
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
    constexpr int kSelfRange = 2, kAutomaticArea = 98;
    return {.type = skill_type::strengthen,
            .range = kSelfRange,
            .wait = 15,
            .effect1 = SkillCode::companion_summon,
            .param1 = kind,
            .param3 = kAutomaticArea};
}

// Fields left out keep the defaults of `SkillRow`, so these skills have one hit and no second
// effect.
constexpr SpecialSkill kSpecialSkills[] = {
    {special_skill::blast, {.power = 100}},
    {special_skill::theft, {}},
    {special_skill::counterattack, {.type = skill_type::strike, .power = 100}},
    // Companions, by kind. 360 and 367 always join the party's side, regardless of who calls them.
    {360, summoning_skill(5)},
    {361, summoning_skill(0)},
    {362, summoning_skill(7)},
    {363, summoning_skill(2)},
    {364, summoning_skill(1)},
    {365, summoning_skill(3)},
    {366, summoning_skill(4)},
    {367, summoning_skill(6)},
    {special_skill::all_companions, summoning_skill(0)},
};

}  // namespace

SkillRow skill_row(int id) {
    // The table wins over the special list, so special ids have to stay beyond its end.
    if (id >= 0 && id < GDAT::skill_data_tbl.size()) return GDAT::skill_data_tbl[id];
    for (const SpecialSkill& skill : kSpecialSkills) {
        if (skill.id == id) return skill.row;
    }
    return {};
}

}  // namespace seirinki
