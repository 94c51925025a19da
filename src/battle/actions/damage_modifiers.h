#pragma once

#include "common/random.h"

namespace seirinki {
struct GameLib;
struct Hit;
struct SkillRow;

/// Returns the sum of all modifiers of a hit's damage, in percentage points: stat changes,
/// equipment, formations, the skill, status effects, rows and the chain of hits.
int total_damage_bonus(const GameLib& app, const Hit& hit, Seed& seed);
/// Marks the one-time bonuses that a hit uses, so that they end after the action. Call for every
/// hit that is dealt.
void mark_used_bonuses(GameLib& app, const Hit& hit);

/// Returns the damage bonus of a hit that follows `hits` others in a chain, in percent. Some skills
/// increase it.
int BtlComboDamageUpGet(int hits, const SkillRow& skill);
/// Returns the damage bonus for a break skill, in percentage points. It depends on the level that
/// the character has reached with this skill. Every two break skills share a level.
int sp_skill_dam_hosei(const GameLib& app, int party_slot, int skill);

}  // namespace seirinki
