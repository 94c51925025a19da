#pragma once

#include "data/texts/fixed_text.h"

namespace seirinki {

/// The texts about a skill that the player can read.
struct SkillText {
    FixedText name;
    Lines<3> setumei;  ///< what it does
    /// A remark about the skill. For compound and break skills, it begins with their kind in
    /// brackets.
    Lines<3> flavor;
};

struct FormationText {
    FixedText name;
    Lines<3> setumei;
};

namespace ISTR {

/// By skill id 0-160: the skills that the party can learn.
extern const List<SkillText> skill_tbl;

inline constexpr Names skill_name_tbl{skill_tbl};
inline constexpr Column skill_setumei_tbl{skill_tbl, &SkillText::setumei};
inline constexpr Column skill_flavor_tbl{skill_tbl, &SkillText::flavor};

/// Names of enemy skills, indexed by skill id - 161.
extern const List<std::string_view> enemy_skill_name_tbl;

/// All formations, indexed by formation 0-20.
extern const List<FormationText> jinkei_tbl;

inline constexpr Names jinkei_name_tbl{jinkei_tbl};
inline constexpr Column jinkei_setumei_tbl{jinkei_tbl, &FormationText::setumei};

}  // namespace ISTR
}  // namespace seirinki
