#pragma once

#include "data/engine/map_rules.h"
#include "render/sprites.h"

namespace seirinki {
struct GameLib;

// Ground that characters sink into, and water that reflects them.

/// A rectangle of map cells whose ground either reflects characters or lets them sink in.
struct Surface {
    int x, y, width, height;
    int depth = 0;          ///< how many pixels characters sink; 0 for reflecting ground
    int ground_type = 0;    ///< type of ground; a shore is drawn where it changes
    bool is_water = false;  ///< true for water, which is lower than its shore

    bool contains(int column, int row) const {
        return column >= x && row >= y && column < x + width && row < y + height;
    }
};
void add_surface(GameLib& app, const Surface& surface);
void clear_surfaces(GameLib& app);  ///< call when another map is loaded

// The following functions take screen positions, not map positions.

/// Returns how many pixels a character at (x, y) sinks into the ground.
int GetSink(const GameLib& app, int x, int y,
            const List<SYSDAT::SinkingTile>& floors = SYSDAT::map_sink_tbl);

/// Distance in pixels from the `y` of `CharaShadowDraw` down to the bottom of the character's
/// sprite.
inline constexpr int kFeetOffset = 50;
/// Draws the reflection of a character at (x, y) whose sprite is a cut of image `num`. The
/// reflection is only visible on water cells below the character. Like the character, it is rotated
/// as set in `GameLib::trans_mode`.
void CharaShadowDraw(GameLib& app, int num, int x, int y, const Cut& cut, Vec2 scale = Vec2(1),
                     const List<SYSDAT::MirroringTile>& waters = SYSDAT::map_ref_tbl,
                     float opacity = 1);

}  // namespace seirinki
