#pragma once

#include "state/engine_records.h"

namespace seirinki {

struct GameLib;

// Some characters float: they rise, bob between 15 and 20 pixels above the ground, and sink back
// from the highest point.

void ResetGchrFloating(GameLib& app, int num);
void StartGchrFloating(GameLib& app, int num);
void ChangePhaseGchrFloating(GameLib& app, int num, PhaseGchrFloating phase);
bool IsEnableGchrFloating(const GameLib& app, int num);
/// Returns the height above the ground, in 1/4096 pixels.
int GetHeightGchrFloating(const GameLib& app, int num);
/// Runs one frame of floating. Call where the character is drawn.
void UpdateGchrFloating(GameLib& app, int num);

}  // namespace seirinki
