#pragma once

#include <optional>

#include "render/sprites.h"
#include "state/types.h"

namespace seirinki {
struct GameLib;

// Characters are drawn in three passes between the layers of the map: `char_disp_sub2` draws the
// characters below the middle layer, `char_disp` most characters, from back to front, and
// `char_disp_sub` those above all layers.

void char_disp_sub2(GameLib& app);
void char_disp(GameLib& app);
void char_disp_sub(GameLib& app);

/// Draws characters again that are hidden by tall objects. The upper parts of objects are drawn
/// over all characters. So a character in front of such an object is drawn once more on top, and
/// the leader of the party shows through the objects that hide it.
void redraw_covered_people(GameLib& app);

/// Draws what has to cover even the clouds, such as the airship. Call last.
void top_draw_chr_disp(GameLib& app);

/// Draws a character in its current state.
void gchr_disp(GameLib& app, int num);

/// A picture from a character sheet, and how to draw it.
struct CharacterSprite {
    enum class Shadow { none, person, object, airship };

    int image = 0;    ///< image slot of the character sheet
    int pattern = 0;  ///< row of "chr_ptn"
    Vec2 position{};
    int opacity = 100;
    int brightness = 100;
    Shadow shadow = Shadow::none;
    int height = 0;             ///< pixels between the figure and its shadow
    int kneel_depth = 0;        ///< pixels cut off at the feet of a kneeling character
    int sink_depth = 0;         ///< pixels cut off at the feet of a character in soft ground
    bool is_reflected = false;  ///< reflected in still water
    bool has_silhouette_shadow = false;  ///< the shadow has the figure's shape, where possible
    Vec2 scale{1, 1};
    Colour colour{1, 1, 1, 1};
};
void draw_chr(GameLib& app, const CharacterSprite& sprite);

/// `trans_mode` is how pictures are drawn: by how many quarter turns they are rotated, plus
/// `kMirrored` for mirrored pictures.
inline constexpr int kUntransformed = 0, kMirrored = 4;

/// A picture on a character sheet.
struct CharacterPattern {
    Cut area;
    int origin_x, origin_y;  ///< the point in the picture that is drawn at the sprite's position
};
/// Returns the pattern in a row of "chr_ptn", or no value if there is none.
std::optional<CharacterPattern> character_pattern(const GameLib& app, int row);
/// Returns the row of "chr_ptn" for an image with this facing. `count` is the progress of the
/// walking animation.
int chr_pat_get(const GameLib& app, int image, int facing, int count);
/// Returns the pattern set of an image. The sets of the first 80 images can change, for example
/// those of the party.
int pattern_set(const GameLib& app, int image);

/// Returns how many pixels a character's picture extends above its cell. `kPersonHeightAboveCell`
/// is the value for people.
int height_above_cell(const GameLib& app, int num);
inline constexpr int kPersonHeightAboveCell = 28;

/// Converts a position on the map, in pixels, to a position on the screen.
Vec2 screen_position(const GameLib& app, int x, int y);
/// Whether a character, or the cell at (x, y), is close enough to the visible part of the map to be
/// drawn.
bool is_near_view(const GameLib& app, int num);
bool is_cell_near_view(const GameLib& app, int x, int y);

}  // namespace seirinki
