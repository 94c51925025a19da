#pragma once

#include "state/types.h"

namespace seirinki {
struct GameLib;

// The map is drawn in layers, and characters in three passes between them: `char_disp_sub2` draws
// those below the middle layer, `char_disp` most of them from the back to the front, and
// `char_disp_sub` those above all layers.

void char_disp_sub2(GameLib& app);
void char_disp(GameLib& app);
void char_disp_sub(GameLib& app);

/// Draws characters again that tall things hide. The upper parts of things are drawn over all
/// characters; a character that stands in front of such a thing is therefore drawn once more on
/// top, and the leader of the party shows through the things that hide it.
void show_covered_people(GameLib& app);

/// Draws what has to cover even the clouds, such as the airship. Called last.
void top_draw_chr_disp(GameLib& app);

/// Draws a character as it looks now.
void gchr_disp(GameLib& app, int num);

/// A picture from a character sheet, and how it is drawn.
struct Figure {
    enum class Shadow { none, person, thing, airship };

    int image = 0;    ///< slot of the sheet
    int pattern = 0;  ///< row of "chr_ptn"
    Vec2 at{};
    int opacity = 100;
    int brightness = 100;
    Shadow shadow = Shadow::none;
    int above_ground = 0;       ///< dots between it and its shadow
    int lowered = 0;            ///< dots cut off at the feet of a kneeling character
    int sunk = 0;               ///< dots cut off at the feet of a character in soft ground
    bool reflected = false;     ///< reflected in still water
    bool lying_shadow = false;  ///< the shadow has the figure's shape, where possible
    Vec2 scale{1, 1};
    Colour colour{1, 1, 1, 1};
};
void draw_chr(GameLib& app, const Figure& figure);
inline constexpr int kMirrored = 4;  ///< added to `trans_mode` to mirror a picture

/// The row of "chr_ptn" that shows a picture with a facing, at a count of its walking animation.
int chr_pat_get(const GameLib& app, int image, int facing, int count);
/// The pattern set of a picture. The sets of the first 80 pictures can change, as the party's do.
int picture_set(const GameLib& app, int image);

/// How many dots a character's picture reaches above its cell. `kPersonAbove` is the value for
/// people.
int drawn_above(const GameLib& app, int num);
inline constexpr int kPersonAbove = 28;

/// Where a place of the map, in dots, is on the screen.
Vec2 on_screen(const GameLib& app, int x, int y);
/// Whether a character, or the cell at (x, y), is near enough to the visible part of the map to be
/// drawn.
bool is_drawn(const GameLib& app, int num);
bool cell_in_view(const GameLib& app, int x, int y);

}  // namespace seirinki
