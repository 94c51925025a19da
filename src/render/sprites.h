#pragma once

#include "state/types.h"

namespace seirinki {
struct GameLib;

// These functions draw cuts, which are rectangular parts of loaded pictures. `no` is the texture
// slot; -1 draws nothing. `turn` is in degrees, clockwise around the centre of the cut. `alpha`
// (opacity) and `rgb_alpha` (brightness) are in percent. `sprite_hanten_flg` mirrors the cut: 1 =
// left to right, 2 = top to bottom, 3 = both.

/// A rectangular part of a picture, in the units of `tex_getWidth`.
struct Cut {
    int x = -1, y = 0, w = 0, h = 0;
};
inline constexpr Cut kWholePicture{};  ///< the whole picture

enum SpriteFlag : int {
    kAdditive = 4096,  ///< drawn with additive blending
    kDarkened = 8192,  ///< drawn at 30 % brightness
};

/// How a cut or a pattern is drawn. Zoom, opacity and brightness are in percent.
struct SpriteStyle {
    Vec2 zoom{100};
    int turn = 0, flags = 0;
    int alpha = 100, brightness = 100;
    Colour colour{1, 1, 1, 1};  ///< tint, only used while `brightness` is 100
};
void SprReqSub(GameLib& app, int no, float x, float y, const Cut& cut,
               const SpriteStyle& style = {});

/// Like `SprReqSub`, but the zooms are factors (1 = original size). `flg` is ignored unless `alpha`
/// is 100.
void SprReqSubZoomF(GameLib& app, int no, float x, float y, const Cut& cut, float zoomx,
                    float zoomy, int turn = 0, int flg = 0, int alpha = 100, int rgb_alpha = 100);

/// Like `SprReqSubZoomF`, but tinted with the colour `rgb` (0xRRGGBB). `kAdditive` is ignored
/// unless `alpha` is 100.
void SprReqSubRGB(GameLib& app, int no, float x, float y, const Cut& cut, float zoomx, float zoomy,
                  int turn, int flg, int alpha, int rgb);

// Not called yet: the function below.

/// Draws a map cell or part of one, tinted with the map's colour (`mapwritecol`). If `isMapDraw` is
/// true, rotated or mirrored cells are drawn completely, even if `cut` is only a part. (`ofsx`,
/// `ofsy`) is the position of the cut in its cell of 60 × 60 pixels.
void SprReq(GameLib& app, int no, float x, float y, const Cut& cut, int zoomx, int zoomy,
            float roll, bool isMapDraw, int ofsx, int ofsy);

}  // namespace seirinki
