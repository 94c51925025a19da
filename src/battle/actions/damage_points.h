#pragma once

#include "common/random.h"

namespace seirinki {
struct GameLib;
struct Hit;
struct SkillRow;

/// Everything that changes the damage of a hit, in percent points: changed values, equipment,
/// formations, the skill itself, states, rows and the chain of hits.
int damage_points(const GameLib& app, const Hit& hit, Seed& luck);
/// Some of it helps once: a hit that is dealt uses that up.
void spend_bonuses(GameLib& app, const Hit& hit);

/// What the chain of hits adds, in percent; for some skills it counts more.
int BtlComboDamageUpGet(int hits, const SkillRow& skill);
/// What a character's level in a break skill's tier adds.
int sp_skill_dam_hosei(const GameLib& app, int party_slot, int skill);

}  // namespace seirinki
