#pragma once

namespace seirinki {
struct gameSystem;

/// Makes battles visible from now on: connects the functions by which the rules have something
/// shown (`BattleStage`) with those of this folder.
void connect_battle_view(gameSystem& sys);

}  // namespace seirinki
