#pragma once

#include <span>
#include <string>
#include <string_view>

#include "render/sprites.h"

namespace seirinki {
struct GameLib;

// A sprite sheet is loaded into one of 68 image slots. The sprites on it are called patterns and
// get consecutive numbers. Drawing functions only need these pattern numbers (see
// render/patterns.h).

/// Loads sheet `num` of the family `name` into image slot `imgIdx`. For example, "set" and 11 load
/// set_011. The patterns listed in `table`, such as "nsys00_ptn", are numbered from `ptnIdx`. If
/// `table` is "" or `ptnIdx` is -1, only the picture is loaded.
void image_ptn_set_name_png(GameLib& app, std::string_view name, int imgIdx, std::string_view table,
                            int ptnIdx, int num);

/// Loads a picture by its full name, without patterns. Returns its texture slot, or -1 if there is
/// no such picture.
int image_set_png(GameLib& app, std::string_view name, int imgIdx);

/// Loads only a part of a picture. The part's position and size have to be even numbers. It is
/// placed in the upper left corner of the slot's texture.
void load_image_part(GameLib& app, const std::string& name, int imgIdx, Cut part);

/// Frees the picture of an image slot; `image_delete` also marks the slot as unused.
void Iimage_free(GameLib& app, int num);
void image_delete(GameLib& app, int imgIdx);

/// Load and free picture `idx` (0 to 12) of the on-screen keys.
void image_set_tbl(GameLib& app, int idx);
void key_picture_delete(GameLib& app, int idx);
void app_image_delate(GameLib& app);  ///< frees key pictures 0 to 10; not called yet

/// Draws one pixel of each image, and one character of text. Pictures and the font are only loaded
/// when they are first drawn, so this loads them in advance. The caller has to draw over these
/// pixels.
void preload_images(GameLib& app, std::span<const int> images);

/// Releases the graphics memory of images that won't be shown for a while.
void release_images(GameLib& app, std::span<const int> images);
/// Starts reloading the released images in the background.
void reload_images(GameLib& app);
/// Draws one pixel of each released image, like `preload_images`, so that all of them are loaded
/// for the next frame.
void preload_released_images(GameLib& app);

/// Groups of sheets for `char_font_set`, which can be combined. The sheets of field characters are
/// loaded in src/field.
enum ImageSet : int {
    kMainSheet = 0x1,
    kCharacterPatterns = 0x2,  ///< the pattern list `image_ptn`
    kBattleModel = 0x10,       ///< model of the party member at `ply_model_load_idx`
    kCloudSheets = 0x40,       ///< props (set1_020), and the clouds for the current map
    kFieldKeys = 0x80,         ///< pictures of the on-screen keys; also sets `map_cel_size`
    kSystemSheets = 0x100,
};
void char_font_set(GameLib& app, int sets);

}  // namespace seirinki
