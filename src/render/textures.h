#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace rt {
class Texture;
struct ImagePiece;
}  // namespace rt

namespace seirinki {
struct GameLib;

// Loaded pictures are stored in 200 numbered texture slots. The first 68 are also image slots,
// whose pictures have numbered patterns (render/images.h).

/// Loads a picture from its data bundle, which may have been updated from a server, or from its own
/// file if no bundle contains it. Returns the same texture for repeated calls while it is in use.
std::shared_ptr<rt::Texture> load_picture(GameLib& app, const std::string& name);

/// Loads the picture `name` into a slot. Returns the slot, or -1 when there is no such picture. The
/// slot's previous picture is removed in either case.
int makeTexture_png(GameLib& app, int no, std::string_view name);

/// Puts a picture together from pieces of the picture `name` and loads it into a slot. All
/// positions and sizes are in pixels at normal resolution, even if the file of `name` has a higher
/// resolution. Returns the slot, or -1 if there is no such picture.
int compose_texture(GameLib& app, int no, const std::string& name, int width, int height,
                    std::vector<rt::ImagePiece> pieces);

/// Puts a finished texture into a slot; a null pointer empties the slot.
void set_texture(GameLib& app, int no, std::shared_ptr<rt::Texture> texture);
std::shared_ptr<rt::Texture> texture_of(const GameLib& app, int no);

void deleteTexture(GameLib& app, int no);

/// Return the size of a slot's picture in pixels at normal resolution, even if its file has a
/// higher resolution. Return 0 if the slot is empty.
int tex_getWidth(const GameLib& app, int no);
int tex_getHeight(const GameLib& app, int no);

// Not called yet: all functions below.

/// Marks a slot for deletion at the start of the next frame.
void deleteTexRec(GameLib& app, int no);
/// Clears the list of pictures that were loaded for models.
void keep_read_tex_name_reset(GameLib& app);

}  // namespace seirinki
