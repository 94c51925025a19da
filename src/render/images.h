#pragma once

#include <span>
#include <string>
#include <string_view>

#include "render/sprites.h"

namespace seirinki {
struct GameLib;

// A picture sheet is loaded into one of 68 image slots, and its patterns, the single pictures on
// it, get consecutive numbers. Drawing only needs these pattern numbers (render/patterns.h).

/// Loads sheet `num` of a family ("set" 11 is set_011) into image slot `imgIdx`. The patterns that
/// `table` lists, such as "nsys00_ptn", get the numbers from `ptnIdx` on. With `table` "" or
/// `ptnIdx` -1 only the picture is loaded.
void image_ptn_set_name_png(GameLib& app, std::string_view name, int imgIdx, std::string_view table,
                            int ptnIdx, int num);

/// Loads a picture by its whole name, without patterns. Returns its texture slot or -1.
int image_set_png(GameLib& app, std::string_view name, int imgIdx);

/// Loads only a part of a picture, whose position and size have to be even numbers. The part ends
/// up in the upper left corner of the slot's texture.
void image_set_part(GameLib& app, const std::string& name, int imgIdx, Cut part);

/// Frees the picture of an image slot; `image_delete` also marks the slot as unused.
void Iimage_free(GameLib& app, int num);
void image_delete(GameLib& app, int imgIdx);

/// Loads or frees picture `idx` (0 to 12) of the keys on the screen.
void image_set_tbl(GameLib& app, int idx);
void key_picture_delete(GameLib& app, int idx);
void app_image_delate(GameLib& app);  ///< frees 0 to 10; nobody calls it yet

/// Draws a dot of each image, and one character. Pictures and the font are only loaded when they
/// are first drawn, and this makes it happen early. Whatever is drawn next has to cover these dots.
void draw_ahead(GameLib& app, std::span<const int> images);

/// Releases the graphics memory of images that won't be shown for a while.
void let_images_rest(GameLib& app, std::span<const int> images);
/// Starts reloading the released images in the background.
void wake_images(GameLib& app);
/// Draws a dot of each released image, as `draw_ahead` does, so that the next frame has them all.
void draw_woken_images(GameLib& app);

/// Groups of sheets that `char_font_set` loads; add up the groups that are wanted. The sheets of
/// people are loaded in src/field.
enum ImageSet : int {
    kMainSheet = 0x1,
    kCharacterPatterns = 0x2,  ///< the list `image_ptn`
    kBattleModel = 0x10,       ///< of the party member at `ply_model_load_idx`
    kCloudSheets = 0x40,       ///< for the current map
    kFieldKeys = 0x80,         ///< pictures of the keys on the screen, and the size of map cells
    kSystemSheets = 0x100,
};
void char_font_set(GameLib& app, int sets);

}  // namespace seirinki
