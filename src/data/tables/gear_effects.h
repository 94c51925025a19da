#pragma once

namespace seirinki {

/// The effects that a worn piece of equipment can have besides its attack and defence.
enum class GearEffect {
    none = 0,
#define GEAR_EFFECT(number, name) name = number,
#include "data/tables/gear_effects.inc"
#undef GEAR_EFFECT
};

}  // namespace seirinki
