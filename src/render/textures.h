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

// 200 numbered slots for pictures. 199 is the font's.

/// A picture from its data bundle, which a server may have renewed, or else from its own file.
/// Those who hold it share it.
std::shared_ptr<rt::Texture> load_picture(GameLib& app, const std::string& name);

/// Loads the picture `name` into a slot; the result is the slot, or -1 when there is no such
/// picture. What the slot held is gone in either case.
int makeTexture_png(GameLib& app, int no, std::string_view name);

/// Loads into a slot a picture that is put together from pieces of another, in units of that one's
/// patterns. The result is the same.
int join_texture(GameLib& app, int no, const std::string& name, int width, int height,
                 std::vector<rt::PicturePiece> pieces);

/// Puts a finished picture into a slot; none empties it.
void set_texture(GameLib& app, int no, std::shared_ptr<rt::Texture> texture);
std::shared_ptr<rt::Texture> texture_of(const GameLib& app, int no);

void deleteTexture(GameLib& app, int no);

/// Size in the picture's own dots; 0 for an empty slot.
int tex_getWidth(const GameLib& app, int no);
int tex_getHeight(const GameLib& app, int no);

// Nobody calls these yet; each says what it is for.

/// Marks a slot to be emptied when the next frame starts.
void deleteTexRec(GameLib& app, int no);
/// Forgets which pictures were loaded for models.
void keep_read_tex_name_reset(GameLib& app);

}  // namespace seirinki
