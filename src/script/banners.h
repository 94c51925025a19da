#pragma once

#include <string_view>

namespace seirinki {
struct GameLib;

// Lines that stand anywhere on the screen for a while: a place, a time, a narrator. At (0, 0) they
// become the map's name. Thirty at once.

struct Banner {
    int x = 0, y = 0;
    int colour = 0;  ///< in `top_msg_col_tbl`
    int style = 0;   ///< 1 centred, 2 without outline; add them up
    int delay = 0, time = 0;
    int font = 0;  ///< 0 for 24
};

/// Keeps a place for the text that follows.
void reserve_banner(GameLib& app, const Banner& banner);
/// Takes a message's text, without the `%T` in front of it.
void set_banner_text(GameLib& app, std::string_view line);
/// Draws all and counts them down.
void top_msg_draw(GameLib& app);

}  // namespace seirinki
