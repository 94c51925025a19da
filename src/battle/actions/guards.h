#pragma once

#include "battle/actions/damage_requests.h"

namespace seirinki {

/// A loss of HP, EP or gauge on its way from its source to its target. Guards can change the amount
/// and the target.
struct Blow {
    int target, source;
    DamageRequest request;
};

/// Applies everything that guards the target of a loss: allies that cover it, blocks, mirrors,
/// absorption and conversion. Mirrors and thorns file losses for the attacker.
void pass_guards(GameLib& app, Blow& blow);

}  // namespace seirinki
