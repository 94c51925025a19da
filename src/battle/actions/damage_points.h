#pragma once

namespace seirinki {
struct GameLib;

/// One hit and who deals it.
struct Hit {
    int user, target;
    bool energy;
};

/// Everything that changes the damage of a hit, in percent points: changed values, equipment,
/// formations, the skill itself, states, rows and the chain of hits.
int damage_points(GameLib& app, const Hit& hit);

/// What the chain of hits adds, in percent.
int BtlComboDamageUpGet(const GameLib& app, int hits, bool for_damage);
/// What a character's level in a break skill's tier adds.
int sp_skill_dam_hosei(const GameLib& app, int party_slot, int skill);

}  // namespace seirinki
