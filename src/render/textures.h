#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace rt {
class Texture;
struct PicturePiece;
}  // namespace rt

namespace seirinki {
struct GameLib;

// Loaded pictures lie in 200 numbered texture slots. The first 68 are also image slots, whose
// pictures have numbered patterns (render/images.h).

/// Loads a picture from its data bundle, which a server may have renewed, or else from its own
/// file. Everything that uses the same picture shares one texture.
std::shared_ptr<rt::Texture> load_picture(GameLib& app, const std::string& name);

/// Loads the picture `name` into a slot. Returns the slot, or -1 when there is no such picture. The
/// slot's previous picture is removed in either case.
int makeTexture_png(GameLib& app, int no, std::string_view name);

/// Puts a picture together from pieces of the picture `name` and loads it into a slot. All sizes
/// are in the units in which the patterns of `name` are measured. Returns the slot or -1, as above.
int join_texture(GameLib& app, int no, const std::string& name, int width, int height,
                 std::vector<rt::PicturePiece> pieces);

/// Puts a finished texture into a slot; a null pointer empties the slot.
void set_texture(GameLib& app, int no, std::shared_ptr<rt::Texture> texture);
std::shared_ptr<rt::Texture> texture_of(const GameLib& app, int no);

void deleteTexture(GameLib& app, int no);

/// Size of a slot's picture, in the units in which its patterns are measured; 0 for an empty slot.
int tex_getWidth(const GameLib& app, int no);
int tex_getHeight(const GameLib& app, int no);

// Nobody calls these yet; each says what it is for.

/// Marks a slot to be emptied when the next frame starts.
void deleteTexRec(GameLib& app, int no);
/// Forgets which pictures were loaded for models.
void keep_read_tex_name_reset(GameLib& app);

}  // namespace seirinki
