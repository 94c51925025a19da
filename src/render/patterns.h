#pragma once

#include "render/sprites.h"

namespace seirinki {
struct GameLib;

// Patterns are numbered cuts of the loaded sheets. Positions are the top left corner and may be
// fractions. Zooms, `alpha` (opacity) and `rgb_alpha` (brightness) are percent. Patterns whose
// sheet isn't loaded are not drawn.

/// Draws a pattern, turned and mirrored by `trans_mode`, if its image slot is in use. `alpha_flg`:
/// 1 half opacity, 2 additive, 5 opacity `draw_req_alpha`.
void draw_ptn_sub(GameLib& app, int ptn, float x, float y, int scalex, int scaley,
                  int alpha_flg = 0);
/// The same, tinted with 0xRRGGBB.
void draw_ptn_sub_rgb(GameLib& app, int ptn, float x, float y, int scalex, int scaley,
                      int alpha_flg, int rgb, int alpha);

/// Draws a pattern; `trans_mode` has no effect on it.
void draw_ptn_sub2(GameLib& app, int ptn, float x, float y, const SpriteLook& look = {});

/// Changes to the position and size of a pattern's cut; they are added to its own.
struct CutChange {
    int x = 0, y = 0, w = 0, h = 0;
};
void draw_ptn_sub2(GameLib& app, int ptn, float x, float y, const SpriteLook& look,
                   const CutChange& change);

void draw_ptn(GameLib& app, int ptn, float x, float y);

/// Draws a pattern centred on x.
void draw_ptn_center(GameLib& app, int ptn, float x, float y, const SpriteLook& look = {});

/// Size of a pattern in its own dots; 0 while its image is not loaded.
int get_ptn_width(const GameLib& app, int ptn);
int get_ptn_height(const GameLib& app, int ptn);
/// The same, whether or not the image is loaded.
int ptn_getWidthNor(const GameLib& app, int num);
int ptn_getHeightNor(const GameLib& app, int num);

/// How a cut of an image is drawn.
struct CutLook {
    Vec2 scale{1};  ///< about its middle
    Colour colour{1, 1, 1, 1};
    float alpha = 1;  ///< opacity, in place of the colour's own
};
/// Draws a cut of an image, turned by `trans_mode` and mirrored by `sprite_hanten_flg`, additively
/// while `alpha_mode` is 1.
void IdrawImageNumCut(GameLib& app, int num, float x, float y, const Cut& cut,
                      const CutLook& look = {});

/// Draws a cut of a map sheet, tinted with the map's colour (`mapwritecol`) and turned by `roll`
/// degrees about its middle. `hanten` mirrors as `sprite_hanten_flg` does; (`ofsx`, `ofsy`) is
/// where the cut lies in its cell.
void drawAtPointMapBuff_Write(GameLib& app, int tex_idx, float x, float y, const Cut& cut,
                              float roll = 0, int hanten = 0, int ofsx = 0, int ofsy = 0);
/// The same, stretched to `dsx` × `dsy`.
void drawAtPointMapBuff_WriteScale(GameLib& app, int tex_idx, float x, float y, const Cut& cut,
                                   int dsx, int dsy, float roll = 0, int hanten = 0, int ofsx = 0,
                                   int ofsy = 0);

// Nobody calls these yet; each says what it is for.

void draw_ptn_half(GameLib& app, int ptn, float x, float y);  ///< at half size
/// Draws cell `idx` (up to 255) of the map sheet in `map_write_texture`.
void drawImageNum(GameLib& app, int idx, float x, float y);

}  // namespace seirinki
