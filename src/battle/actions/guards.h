#pragma once

#include "battle/actions/damage_requests.h"

namespace seirinki {

/// A loss of HP, EP or break gauge before it is queued. Guards can change its amount and its
/// target.
struct IncomingDamage {
    int target, source;
    DamageRequest request;
};

/// Applies everything that protects the target from a loss: allies that take the hit, blocks,
/// reflections, absorption and conversion. Reflections and thorns queue damage for the attacker.
void apply_guards(GameLib& app, IncomingDamage& damage);

}  // namespace seirinki
