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

/// How a text is drawn; add them up.
enum TextStyle : int {
    kPlain = 0,
    kCentred = 1,      ///< x is its middle
    kBold = 2,         ///< thickened in its own colour
    kOutlined = 4,     ///< with `huti_col` around it
    kShadowed = 8,     ///< with `shadow_col` below it
    kColourOnly = 16,  ///< sets the colour again and draws nothing
};
void drawString_sub(GameLib& app, std::string_view str, float x, float y, int type);

/// The same at `f_size` percent of the current size. Nobody calls it yet.
void drawString_sub_font(GameLib& app, std::string_view str, float x, float y, int type,
                         int f_size);
/// The same, three dots lower right while `pressed`. Nobody calls it yet.
void drawString_sub_key(GameLib& app, std::string_view str, float x, float y, int type,
                        bool pressed);
/// Ends at x. Takes `kOutlined` or `kShadowed`.
void drawStringRight_sub(GameLib& app, std::string_view str, float x, float y, int type);

void drawString(GameLib& app, std::string_view str, float x, float y);
void drawStringCenter(GameLib& app, std::string_view str, float x, float y);
/// Nobody calls it yet.
void drawStringRight(GameLib& app, std::string_view str, float x, float y);

/// Width in dots at the current size.
int str_getWidth(const GameLib& app, std::string_view str);
int str_getHeight(const GameLib& app);  ///< nobody calls it yet

/// Sets the size and keeps it: 999 for the size kept last, below 0 for that much less. The result
/// is the size kept before.
int setFont(GameLib& app, int size);
/// 0 large (20), 1 small (14).
void set_font_type(GameLib& app, int type);

}  // namespace seirinki
