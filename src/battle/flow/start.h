#pragma once

// The beginning of a battle: clears the data of the last one, and creates the party's battlers.

namespace seirinki {
struct GameLib;

/// The values with which a member of the party goes into battle.
struct ChrParamData {
    int atk, def, mnd, mvit, spd, hp, hp_max, ep, ep_max;
};
ChrParamData GetBtlChrParamData(GameLib& app, int party_slot, int style);

/// Whether the battle follows the usual rules. Battles that the story starts have their own.
bool IsNormalBtl(const GameLib& app);

/// Clears the data of the last battle. The next battle of a chain keeps the party as it is, and a
/// battle that is fought again keeps how it opened (first strike or surprise).
void BtlInit(GameLib& app);

/// Creates the battlers of the party.
void PhaBtlInitPlyMake(GameLib& app);
/// Sets the party's average level, which battles compare with the level of enemies.
void set_party_level(GameLib& app);
/// Sets the row of every battler (`btl_chr_pos`).
void BtlChrPosSet(GameLib& app);

}  // namespace seirinki
