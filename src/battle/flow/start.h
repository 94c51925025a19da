#pragma once

// How a battle begins: everything of the last one is forgotten, and the party takes its places.

namespace seirinki {
struct GameLib;

/// The values with which a member of the party goes into battle.
struct ChrParamData {
    int atk, def, mnd, mvit, spd, hp, hp_max, ep, ep_max;
};
ChrParamData GetBtlChrParamData(GameLib& app, int party_slot, int style);

/// Whether the usual rules hold; fights that the story asks for have their own.
bool IsNormalBtl(const GameLib& app);

/// Forgets the last battle. The next battle of a chain keeps the party as it is, and a battle
/// fought again how it began.
void BtlInit(GameLib& app);

/// Makes fighters of the party.
void PhaBtlInitPlyMake(GameLib& app);
/// The party's level as far as battles compare it with that of enemies.
void set_party_level(GameLib& app);
/// Writes everybody's row.
void BtlChrPosSet(GameLib& app);

}  // namespace seirinki
