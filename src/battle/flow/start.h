#pragma once

// The start of a battle: clears the data of the last battle, and creates the party's battlers.

namespace seirinki {
struct GameLib;

/// The stats with which a party member enters a battle.
struct ChrParamData {
    int atk, def, mnd, mvit, spd, hp, hp_max, ep, ep_max;
};
ChrParamData GetBtlChrParamData(GameLib& app, int party_slot, int style);

/// Whether the story has started this battle as a battle of this kind, such as
/// `feature::losable_battle`.
bool is_story_battle(const GameLib& app, int kind);
/// Whether the battle uses the normal rules. Battles started by the story have their own.
bool IsNormalBtl(const GameLib& app);

/// Clears the data of the last battle. The next battle of a chain keeps the state of the party, and
/// a battle that is fought again keeps its opening (first strike or surprise).
void BtlInit(GameLib& app);

/// Creates the battlers of the party.
void PhaBtlInitPlyMake(GameLib& app);
/// Sets the party's average level, which battles compare with the level of the enemies.
void set_party_level(GameLib& app);
/// Sets the row of every battler (`btl_chr_pos`).
void BtlChrPosSet(GameLib& app);

}  // namespace seirinki
