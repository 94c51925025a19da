#pragma once

namespace seirinki {
struct GameLib;

/// Gives an enemy the states that belong to its kind: resistances, mirrors, counterattacks and the
/// like. A large variant also gets two random resistances.
void apply_enemy_traits(GameLib& app, int idx);

/// Gives a battler the states that it has for the whole battle: those of an enemy's kind, or those
/// that a member's equipment keeps up. Called when the battle starts, and again when a battler has
/// been revived or has lost its states (`at_start` false).
void BtlJyouchuuKoukaChk(GameLib& app, int idx, bool at_start);

}  // namespace seirinki
