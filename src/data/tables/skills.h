#pragma once

#include "data/table.h"
#include "data/tables/skill_codes.h"

namespace seirinki {

/// The definition of a skill. The defaults are those of a skill that does nothing.
struct SkillRow {
    int learn_rank;  ///< element rank (break skills: break level) at which it is learned
    int cost;        ///< in EP, or in gauge bars for break skills
    int elements;    ///< bits: 0 = fire, 1 = water, 2 = earth, 3 = wind, 4 = light, 5 = dark
    int type;        ///< a `skill_type`
    int range;       ///< a `range_code`, see battle/flow/targets.h
    int hits = 1;
    int wait;   ///< percent added to the user's wait for the next turn
    int power;  ///< percent of the base damage, or of the user's MND for healing
    SkillCode effect1 = SkillCode::none;  ///< first additional effect
    SkillCode effect2 = SkillCode::none;
    int param1;  ///< chance, amount or level for the effects; a passive skill's bonus
    int param2 = -1;
    int param3;  ///< amount or variant of the effects; the stat that a passive skill raises
};

namespace skill_type {
enum {
    damage = 0,             ///< energy damage
    multi_damage = 2,       ///< energy damage in several hits
    multi_strike = 3,       ///< several blows on one target
    multi_strike_area = 4,  ///< several blows spread over a range
    strike = 6,             ///< one blow
    combined = 10,
    weaken_strike = 11,  ///< ailment or weakening by a physical skill
    weaken = 12,         ///< ailment or weakening by an energy skill
    heal = 13,
    heal_strike = 14,  ///< healing by a physical skill
    strengthen = 15,
    special = 16,  ///< guards, stances, summons, splits and unions
    passive = 17,
};
}  // namespace skill_type

/// Ids that battles use for actions other than learnable skills.
namespace special_skill {
inline constexpr int blast = 320, theft = 344, counterattack = 350, all_companions = 999;
}

namespace GDAT {

/// By skill id: 0-101 = elements (17 each: fire, water, wind, earth, light, dark), 102-124 =
/// compound skills, 125-160 = break skills (6 per character), 161-299 = enemy skills.
extern const List<SkillRow> skill_data_tbl;

/// By skill id: the casting motion. 0 = none, 1 = "Magic", 2 = "Attack" (for enemies, see
/// `btlEmyBSkillMotion`).
extern const List<int> skl_hatudou_motion_type;

}  // namespace GDAT

/// Returns the skill with this number. Besides the skills in the table, battles use a few that
/// can't be learned: blasts, counterattacks and thefts. Any other number returns a skill without
/// effect.
SkillRow skill_row(int id);

}  // namespace seirinki
