#pragma once

#include <memory>
#include <string_view>

namespace rt {
class Font;
}

namespace seirinki {
struct GameLib;

/// The font of all texts; none before `g2d_init`.
std::shared_ptr<rt::Font> game_font(const GameLib& app);

// Texts are UTF-8, in the current colour (`setColor`) and at the size `font_size`. Characters that
// no font has are left out. y is the top of the line.

/// How a text is drawn; the values can be added up.
enum TextStyle : int {
    kPlain = 0,
    kCentred = 1,      ///< x is the middle of the text
    kBold = 2,         ///< thickened in its own colour
    kOutlined = 4,     ///< with an outline in the colour `huti_col`
    kShadowed = 8,     ///< with a shadow in the colour `shadow_col`
    kColourOnly = 16,  ///< only sets the current colour again; draws nothing
};
void drawString_sub(GameLib& app, std::string_view str, float x, float y, int type);

/// The same at `f_size` percent of the current size. Nobody calls it yet.
void drawString_sub_font(GameLib& app, std::string_view str, float x, float y, int type,
                         int f_size);
/// The same, moved three dots down and to the right while `pressed`. Nobody calls it yet.
void drawString_sub_key(GameLib& app, std::string_view str, float x, float y, int type,
                        bool pressed);
/// Draws a text that ends at x. `type` may be any style but `kCentred`.
void drawStringRight_sub(GameLib& app, std::string_view str, float x, float y, int type);

void drawString(GameLib& app, std::string_view str, float x, float y);
void drawStringCenter(GameLib& app, std::string_view str, float x, float y);
/// Nobody calls it yet.
void drawStringRight(GameLib& app, std::string_view str, float x, float y);

/// Width in dots at the current size.
int str_getWidth(const GameLib& app, std::string_view str);
int str_getHeight(const GameLib& app);  ///< nobody calls it yet

/// Sets the font size and remembers it: 999 for the size remembered last, below 0 for that much
/// less. Returns the size that was remembered before.
int setFont(GameLib& app, int size);
/// Sets the font size by type, without remembering it: 0 large (20), 1 small (14).
void set_font_type(GameLib& app, int type);

}  // namespace seirinki
