#pragma once

#include "state/types.h"

namespace seirinki {
struct GameLib;

// These functions draw cuts, which are rectangular parts of loaded pictures. `no` is the texture
// slot; -1 draws nothing. `turn` is in degrees, clockwise about the middle of the cut. `alpha`
// (opacity) and `rgb_alpha` (brightness) are percent. `sprite_hanten_flg` mirrors: 1 left to right,
// 2 top to bottom, 3 both.

/// A rectangular part of a picture, in that picture's own dots.
struct Cut {
    int x = -1, y = 0, w = 0, h = 0;
};
inline constexpr Cut kWhole{};  ///< the whole picture

enum SpriteFlag : int {
    kAddLight = 4096,  ///< drawn additively, which brightens what lies below
    kDarkened = 8192,  ///< at a third of its brightness
};

/// How a cut or a pattern is drawn. Zooms, opacity and brightness are percent.
struct SpriteLook {
    Vec2 zoom{100};
    int turn = 0, flags = 0;
    int alpha = 100, light = 100;
    Colour colour{1, 1, 1, 1};  ///< tints while `light` is 100
};
void SprReqSub(GameLib& app, int no, float x, float y, const Cut& cut, const SpriteLook& look = {});

/// The same with zooms as factors, 1 for the original size. `flg` is ignored unless `alpha` is 100.
void SprReqSubZoomF(GameLib& app, int no, float x, float y, const Cut& cut, float zoomx,
                    float zoomy, int turn = 0, int flg = 0, int alpha = 100, int rgb_alpha = 100);

/// The same with zooms as factors, tinted with 0xRRGGBB. `kAddLight` is ignored unless `alpha` is
/// 100.
void SprReqSubRGB(GameLib& app, int no, float x, float y, const Cut& cut, float zoomx, float zoomy,
                  int turn, int flg, int alpha, int rgb);

// Nobody calls these yet; each says what it is for.

/// Draws a map cell or part of one, tinted with the map's colour (`mapwritecol`). With `isMapDraw`,
/// turned or mirrored cells are drawn whole: (`ofsx`, `ofsy`) is where the cut lies in its cell of
/// 60 × 60.
void SprReq(GameLib& app, int no, float x, float y, const Cut& cut, int zoomx, int zoomy,
            float roll, bool isMapDraw, int ofsx, int ofsy);

}  // namespace seirinki
