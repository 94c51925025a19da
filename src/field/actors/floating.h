#pragma once

#include "state/engine_records.h"

namespace seirinki {

struct GameLib;

// Some characters float: they rise, bob between 15 and 20 dots, and sink back from a crest.

void ResetGchrFloating(GameLib& app, int num);
void StartGchrFloating(GameLib& app, int num);
void ChangePhaseGchrFloating(GameLib& app, int num, PhaseGchrFloating phase);
bool IsEnableGchrFloating(const GameLib& app, int num);
/// In 1/4096 dots.
int GetHeightGchrFloating(const GameLib& app, int num);
/// One frame; whoever draws the character calls it.
void UpdateGchrFloating(GameLib& app, int num);

}  // namespace seirinki
