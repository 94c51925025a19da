#pragma once

namespace seirinki {

/// What a skill can do besides damage and healing. A code means roughly the same for supporting and
/// for attacking skills, but each type of skill has its own rules for it.
enum class SkillCode {
    none = -1,
#define SKILL_CODE(number, name) name = number,
#include "data/tables/skill_codes.inc"
#undef SKILL_CODE
};

}  // namespace seirinki
