#pragma once

#include "data/engine/map_rules.h"

namespace seirinki {
struct GameLib;

// Floors that take characters in, and water that shows them upside down. Places are on the screen.

/// How many dots a character sinks into the floor here.
int GetSink(const GameLib& app, int x, int y,
            const List<SYSDAT::SinkingTile>& floors = SYSDAT::map_sink_tbl);

/// Draws the reflection of a cut of image `num` that stands at (x, y), on the water cells below it
/// alone. `trans_mode` turns it as it turns the character.
void CharaShadowDraw(GameLib& app, int num, int x, int y, int px, int py, int w, int h,
                     float scaleW = 1, float scaleH = 1,
                     const List<SYSDAT::MirroringTile>& waters = SYSDAT::map_ref_tbl);

}  // namespace seirinki
