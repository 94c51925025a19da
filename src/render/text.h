#pragma once

#include <memory>
#include <string_view>

namespace rt {
class Font;
}

namespace seirinki {
struct GameLib;

/// Returns the font for all texts, or null before `g2d_init`.
std::shared_ptr<rt::Font> game_font(const GameLib& app);

// Texts are UTF-8. They are drawn in the current colour (`setColor`) and at the size `font_size`.
// Characters that are missing from the font are skipped. y is the top of the line.

/// How a text is drawn. The values can be combined.
enum TextStyle : int {
    kPlain = 0,
    kCentred = 1,      ///< x is the centre of the text
    kBold = 2,         ///< thicker, in the text colour
    kOutlined = 4,     ///< with an outline in the colour `huti_col`
    kShadowed = 8,     ///< with a shadow in the colour `shadow_col`
    kColourOnly = 16,  ///< only sets the current colour again; draws nothing
};
void drawString_sub(GameLib& app, std::string_view str, float x, float y, int type);

/// Like `drawString_sub`, but at `f_size` percent of the current font size.
/// Not called yet.
void drawString_sub_font(GameLib& app, std::string_view str, float x, float y, int type,
                         int f_size);
/// Like `drawString_sub`, but moved three pixels down and to the right while `pressed` is true.
/// Not called yet.
void drawString_sub_key(GameLib& app, std::string_view str, float x, float y, int type,
                        bool pressed);
/// Draws right-aligned text that ends at x. `type` can be any style except `kCentred`.
void drawStringRight_sub(GameLib& app, std::string_view str, float x, float y, int type);

void drawString(GameLib& app, std::string_view str, float x, float y);
void drawStringCenter(GameLib& app, std::string_view str, float x, float y);
/// Not called yet.
void drawStringRight(GameLib& app, std::string_view str, float x, float y);

/// Returns the width of a text in pixels at the current font size.
int str_getWidth(const GameLib& app, std::string_view str);
int str_getHeight(const GameLib& app);  ///< not called yet

/// Sets the font size and stores it. Special values of `size`: 999 = the stored size, negative =
/// the stored size reduced by that amount. Returns the previously stored size.
int setFont(GameLib& app, int size);
/// Sets the font size without storing it: 0 = large (20), 1 = small (14).
void set_font_type(GameLib& app, int type);

}  // namespace seirinki
