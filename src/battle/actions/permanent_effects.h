#pragma once

namespace seirinki {
struct GameLib;

/// Gives an enemy the permanent states of its kind: resistances, reflections, counterattacks and
/// similar ones. The variant "グラン" also gets one or two random resistances.
void apply_enemy_traits(GameLib& app, int idx);

/// Gives a battler the states that last for the whole battle: those of an enemy's kind, or those
/// from a party member's equipment. Call at the start of the battle (`at_start`), and after a
/// battler was revived or has lost its states.
void BtlJyouchuuKoukaChk(GameLib& app, int idx, bool at_start = false);

}  // namespace seirinki
