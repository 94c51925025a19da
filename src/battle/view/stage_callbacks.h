#pragma once

namespace seirinki {
struct gameSystem;

/// Makes battles visible: connects the functions that the rules call to show something
/// (`BattleStage`) to the functions in this folder.
void connect_battle_view(gameSystem& sys);

}  // namespace seirinki
