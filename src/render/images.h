#pragma once

#include <span>
#include <string>
#include <string_view>

#include "render/sprites.h"

namespace seirinki {
struct GameLib;

// A picture sheet is loaded into one of 68 image slots; its patterns take their numbers from a
// first one on. Drawing only names pattern numbers (render/patterns.h).

/// Loads sheet `num` of a family ("set" 11 is set_011) into image `imgIdx` and, with a table such
/// as "nsys00_ptn", its patterns from `ptnIdx` on. "" or -1 loads the picture alone.
void image_ptn_set_name_png(GameLib& app, std::string_view name, int imgIdx, std::string_view table,
                            int ptnIdx, int num);

/// Loads a picture by its whole name, without patterns. The result is its texture slot or -1.
int image_set_png(GameLib& app, std::string_view name, int imgIdx);

/// The same for a part of it, in even numbers. What is read stands at the slot's upper left corner.
void image_set_part(GameLib& app, const std::string& name, int imgIdx, Cut part);

/// Frees the picture; `image_delete` also marks the slot as free.
void Iimage_free(GameLib& app, int num);
void image_delete(GameLib& app, int imgIdx);

/// Loads picture `idx` (0 to 12) of the keys on the screen; the second frees 0 to 10.
void image_set_tbl(GameLib& app, int idx);
void key_picture_delete(GameLib& app, int idx);
void app_image_delate(GameLib& app);  ///< nobody calls it yet

/// Pictures and letters are only read when they are first drawn. This does so for some images; what
/// is drawn next has to cover it.
void draw_ahead(GameLib& app, std::span<const int> images);

/// Gives back the graphics memory of images that nobody will see for a while.
void let_images_rest(GameLib& app, std::span<const int> images);
/// Begins to read them again, beside the game.
void wake_images(GameLib& app);
/// Draws them ahead, so that the next frame has them.
void draw_woken_images(GameLib& app);

/// Loads sheets that go together: add up what is wanted. The sheets of people are loaded by their
/// own room.
enum ImageSet : int {
    kMainSheet = 0x1,
    kCharacterPatterns = 0x2,  ///< the list `image_ptn`
    kBattleModel = 0x10,       ///< of the party member at `ply_model_load_idx`
    kCloudSheets = 0x40,       ///< for the current map
    kFieldKeys = 0x80,         ///< key pictures, and the size of the map in cells
    kSystemSheets = 0x100,
};
void char_font_set(GameLib& app, int sets);

}  // namespace seirinki
