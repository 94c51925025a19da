#pragma once

#include "data/engine/map_rules.h"
#include "render/sprites.h"

namespace seirinki {
struct GameLib;

// Floors that take characters in, and water that shows them upside down.

/// Cells of a map's ground that mirrors people, or into which they sink so many dots.
struct Surface {
    int x, y, width, height;
    int depth = 0;       ///< 0 mirrors
    int ground = 0;      ///< tells one from another beside it
    bool water = false;  ///< lies lower than its shore

    bool holds(int column, int row) const {
        return column >= x && row >= y && column < x + width && row < y + height;
    }
};
void add_surface(GameLib& app, const Surface& surface);
void clear_surfaces(GameLib& app);  ///< when another map comes

// From here on places are on the screen.

/// How many dots a character sinks into the floor here.
int GetSink(const GameLib& app, int x, int y,
            const List<SYSDAT::SinkingTile>& floors = SYSDAT::map_sink_tbl);

inline constexpr int kStandsAbove = 50;  ///< the end of its picture
/// Draws the reflection of a cut of image `num` that stands at (x, y), on the water cells below it
/// alone. `trans_mode` turns it as it turns the character.
void CharaShadowDraw(GameLib& app, int num, int x, int y, const Cut& cut, Vec2 scale = Vec2(1),
                     const List<SYSDAT::MirroringTile>& waters = SYSDAT::map_ref_tbl,
                     float opacity = 1);

}  // namespace seirinki
