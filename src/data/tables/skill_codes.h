#pragma once

namespace seirinki {

/// What a skill can do besides damage and healing. A code means much the same whether its skill
/// helps or attacks, but each kind has rules of its own for it.
enum class SkillCode {
    none = -1,
#define SKILL_CODE(number, name) name = number,
#include "data/tables/skill_codes.inc"
#undef SKILL_CODE
};

}  // namespace seirinki
