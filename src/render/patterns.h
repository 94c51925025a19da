#pragma once

#include "render/sprites.h"

namespace seirinki {
struct GameLib;

// Patterns are numbered rectangles of the loaded sprite sheets. Positions refer to the top left
// corner and can be fractional. Zoom, `alpha` (opacity) and `light` (brightness) are in percent,
// except in `CutStyle`. Patterns whose sheet isn't loaded are not drawn.

/// Values for `alpha_flg`.
enum PatternBlending : int {
    kNormalPattern = 0,
    kHalfOpaquePattern = 1,
    kAdditivePattern = 2,
    kPatternWithDrawReqAlpha = 5,  ///< its opacity is `draw_req_alpha`
};
/// Draws a pattern, rotated and mirrored according to `trans_mode`, if its image slot is in use.
void draw_ptn_sub(GameLib& app, int ptn, float x, float y, int scalex, int scaley,
                  int alpha_flg = kNormalPattern);
/// Like `draw_ptn_sub`, but tinted with the colour `rgb` (0xRRGGBB).
void draw_ptn_sub_rgb(GameLib& app, int ptn, float x, float y, int scalex, int scaley,
                      int alpha_flg, int rgb, int alpha);

/// Draws a pattern; `trans_mode` has no effect on it.
void draw_ptn_sub2(GameLib& app, int ptn, float x, float y, const SpriteStyle& style = {});

/// Values that are added to the position and size of a pattern's rectangle.
struct CutChange {
    int x = 0, y = 0, w = 0, h = 0;
};
void draw_ptn_sub2(GameLib& app, int ptn, float x, float y, const SpriteStyle& style,
                   const CutChange& change);

void draw_ptn(GameLib& app, int ptn, float x, float y);

/// Draws a pattern that is centred horizontally on x.
void draw_ptn_center(GameLib& app, int ptn, float x, float y, const SpriteStyle& style = {});

/// Return the unscaled size of a pattern, or 0 if its image isn't loaded.
int get_ptn_width(const GameLib& app, int ptn);
int get_ptn_height(const GameLib& app, int ptn);
/// Like the functions above, but also work if the image isn't loaded.
int ptn_getWidthNor(const GameLib& app, int num);
int ptn_getHeightNor(const GameLib& app, int num);

/// How a cut of an image is drawn.
struct CutStyle {
    Vec2 scale{1};  ///< around its centre
    Colour colour{1, 1, 1, 1};
    float alpha = 1;  ///< opacity, replaces the alpha of `colour`
};
/// Draws a cut of an image, rotated according to `trans_mode` and mirrored according to
/// `sprite_hanten_flg`. Uses additive blending while `alpha_mode` is 1.
void IdrawImageNumCut(GameLib& app, int num, float x, float y, const Cut& cut,
                      const CutStyle& style = {});

/// Draws a cut of a map sheet, tinted with the map's colour (`mapwritecol`) and rotated by `roll`
/// degrees around its centre. `hanten` mirrors the cut like `sprite_hanten_flg`. (`ofsx`, `ofsy`)
/// is the position of the cut in its map cell.
void drawAtPointMapBuff_Write(GameLib& app, int tex_idx, float x, float y, const Cut& cut,
                              float roll = 0, int hanten = 0, int ofsx = 0, int ofsy = 0);
/// Like `drawAtPointMapBuff_Write`, but stretched to `dsx` × `dsy`.
void drawAtPointMapBuff_WriteScale(GameLib& app, int tex_idx, float x, float y, const Cut& cut,
                                   int dsx, int dsy, float roll = 0, int hanten = 0, int ofsx = 0,
                                   int ofsy = 0);

// Not called yet: all functions below.

void draw_ptn_half(GameLib& app, int ptn, float x, float y);  ///< at half size
/// Draws cell `idx` (up to 255) of the map sheet in `map_write_texture`.
void drawImageNum(GameLib& app, int idx, float x, float y);

}  // namespace seirinki
