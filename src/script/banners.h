#pragma once

#include <string_view>

namespace seirinki {
struct GameLib;

// Banners are lines of text that stay anywhere on the screen for a while: a place, a time, a
// narrator's words. At (0, 0) they replace the map's name. There can be thirty at once.

struct Banner {
    int x = 0, y = 0;
    int colour = 0;  ///< index in `top_msg_col_tbl`
    int style = 0;   ///< 1 centred, 2 without outline; add them up
    int delay = 0, time = 0;
    int font = 0;  ///< size, 0 for 24
};

/// Reserves a banner; `set_banner_text` then gives it its text.
void reserve_banner(GameLib& app, const Banner& banner);
/// Sets the text of the reserved banner: a line of a message, without a leading `%T` command.
void set_banner_text(GameLib& app, std::string_view line);
/// Draws all banners and counts down their time.
void top_msg_draw(GameLib& app);

}  // namespace seirinki
