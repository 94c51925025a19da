#pragma once

#include "battle/actions/damage_requests.h"

namespace seirinki {

/// A loss on its way from whoever strikes to whoever takes it.
struct Blow {
    int target, source;
    DamageRequest request;
};

/// Takes a loss through everything that guards its target: allies who cover it, blocks, mirrors,
/// absorption and conversion. Mirrors and thorns file losses for the attacker.
void pass_guards(GameLib& app, Blow& blow);

}  // namespace seirinki
