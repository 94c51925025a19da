#pragma once

#include "state/types.h"

namespace seirinki {
struct GameLib;

// The map is drawn in layers, and characters in three passes between them: those below its middle
// layer, then most of them from the back to the front, then those above everything.

void char_disp_sub2(GameLib& app);
void char_disp(GameLib& app);
void char_disp_sub(GameLib& app);

/// The upper parts of things are drawn over everybody. Who stands in front of them is shown once
/// more there, and whoever leads the party shines through those that hide it.
void show_covered_people(GameLib& app);

/// What has to cover even the clouds, such as the airship; drawn last.
void top_draw_chr_disp(GameLib& app);

/// One character as it looks now.
void gchr_disp(GameLib& app, int num);

/// A cut of a character sheet to be drawn.
struct Figure {
    enum class Shadow { none, person, thing, airship };

    int image = 0;    ///< slot of the sheet
    int pattern = 0;  ///< row of "chr_ptn"
    Vec2 at{};
    int opacity = 100;
    int brightness = 100;
    Shadow shadow = Shadow::none;
    int above_ground = 0;       ///< dots between it and its shadow
    int lowered = 0;            ///< dots that are out of sight at the feet, of who kneels
    int sunk = 0;               ///< the same of who stands in soft ground
    bool reflected = false;     ///< still water shows it
    bool lying_shadow = false;  ///< instead of a round one, where it may
    Vec2 scale{1, 1};
    Colour colour{1, 1, 1, 1};
};
void draw_chr(GameLib& app, const Figure& figure);
inline constexpr int kMirrored = 4;  ///< in `trans_mode`

/// The pattern of a character's picture from a side, at a count of its walk.
int chr_pat_get(const GameLib& app, int image, int facing, int count);
/// The patterns of a picture: those of the first 80 can change, as the party's do.
int picture_set(const GameLib& app, int image);

/// How many dots somebody's picture reaches above the cell they stand in; people do as far as this.
int drawn_above(const GameLib& app, int num);
inline constexpr int kPersonAbove = 28;

/// Where a place of the map, in dots, is on the screen.
Vec2 on_screen(const GameLib& app, int x, int y);
/// Whether somebody, or a cell at a place, is near enough to a view to be drawn.
bool is_drawn(const GameLib& app, int num);
bool cell_in_view(const GameLib& app, int x, int y);

}  // namespace seirinki
