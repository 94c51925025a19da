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

/// The practice battle: its enemy takes little and never falls.
bool is_practice(const GameLib& app);

}  // namespace seirinki
