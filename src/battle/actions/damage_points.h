#pragma once

#include "common/random.h"

namespace seirinki {
struct GameLib;
struct Hit;
struct SkillRow;

/// Everything that changes the damage of a hit, in percent points: changed values, equipment,
/// formations, the skill itself, states, rows and the chain of hits.
int damage_points(const GameLib& app, const Hit& hit, Seed& luck);
/// Uses up the bonuses that count for one hit only. Called for every hit that is dealt.
void spend_bonuses(GameLib& app, const Hit& hit);

/// The damage bonus for a chain of `hits` hits, in percent. Some skills get more of it.
int BtlComboDamageUpGet(int hits, const SkillRow& skill);
/// The damage bonus for a character's level in the tier of a break skill, in percentage points.
int sp_skill_dam_hosei(const GameLib& app, int party_slot, int skill);

}  // namespace seirinki
