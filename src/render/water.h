#pragma once

#include "data/engine/map_rules.h"
#include "render/sprites.h"

namespace seirinki {
struct GameLib;

// Floors that characters sink into, and water that mirrors them.

/// A rectangle of map cells whose ground either mirrors characters or lets them sink in.
struct Surface {
    int x, y, width, height;
    int depth = 0;       ///< dots that characters sink; 0 for ground that mirrors
    int ground = 0;      ///< kind of ground; there is a shore where it changes
    bool water = false;  ///< water, which lies lower than its shore

    bool holds(int column, int row) const {
        return column >= x && row >= y && column < x + width && row < y + height;
    }
};
void add_surface(GameLib& app, const Surface& surface);
void clear_surfaces(GameLib& app);  ///< call it when another map is loaded

// Positions from here on are on the screen, not on the map.

/// How many dots a character at (x, y) sinks into the floor.
int GetSink(const GameLib& app, int x, int y,
            const List<SYSDAT::SinkingTile>& floors = SYSDAT::map_sink_tbl);

/// Dots from the y that `CharaShadowDraw` takes down to the lower end of the character's picture.
inline constexpr int kStandsAbove = 50;
/// Draws the reflection of a character that stands at (x, y) and is shown by a cut of image `num`.
/// It only appears on the water cells below the character. `trans_mode` turns the reflection as it
/// turns the character.
void CharaShadowDraw(GameLib& app, int num, int x, int y, const Cut& cut, Vec2 scale = Vec2(1),
                     const List<SYSDAT::MirroringTile>& waters = SYSDAT::map_ref_tbl,
                     float opacity = 1);

}  // namespace seirinki
