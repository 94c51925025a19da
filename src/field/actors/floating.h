#pragma once

#include "state/engine_records.h"

namespace seirinki {

struct GameLib;

// Some characters float: they rise from the ground and then bob between 15 and 20 pixels above it.
// When the floating ends, they bob up to the highest point once more and sink to the ground from
// there.

void ResetGchrFloating(GameLib& app, int num);
void StartGchrFloating(GameLib& app, int num);
void ChangePhaseGchrFloating(GameLib& app, int num, PhaseGchrFloating phase);
bool IsEnableGchrFloating(const GameLib& app, int num);
/// Returns the height above the ground, in 1/4096 pixels.
int GetHeightGchrFloating(const GameLib& app, int num);
/// Runs one frame of floating. Call where the character is drawn.
void UpdateGchrFloating(GameLib& app, int num);

}  // namespace seirinki
