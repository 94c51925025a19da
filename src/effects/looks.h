#pragma once

#include <span>
#include <string_view>

#include "effects/grains.h"

namespace seirinki {

/// Particles of one kind that come out of an effect. Lengths are in heights of a person, times in
/// seconds; x runs to the right and y upwards on the screen.
struct Shower {
    Grain grain;
    int count;
    float start, over;  ///< when the first one comes, and for how long they keep coming
    float life;         ///< of each
    float size, end_size;
    int colour, end_colour;  ///< 0xRRGGBB; they fade at their end
    float around = 0;        ///< they appear within this distance
    float outwards = 0;      ///< speed away from the middle
    float up = 0;            ///< speed upwards
    float fall = 0;          ///< gained downwards in each second
    float spin = 0;          ///< turns a second, either way
    bool light = true;       ///< adds its light; otherwise it covers
    float low = 0;           ///< how far below the effect's place they start
};

/// Where an effect stands if it belongs to a fighter.
enum class Stand { centre, feet };

struct EffectLook {
    std::string_view name;
    std::span<const Shower> streams;
    int sound = 0;  ///< number of an effect sound, 0 none
    Stand stand = Stand::centre;
    bool loops = false;  ///< until somebody ends it
};

/// The look of an effect by its number; numbers without one of their own sparkle.
const EffectLook& look_of_effect(int number);
const EffectLook& look_named(std::string_view name);
std::span<const EffectLook> all_looks();

/// When the last particle is gone.
float seconds_of(const EffectLook& look);

}  // namespace seirinki
