#pragma once

#include <string_view>

namespace seirinki {
struct GameLib;

// Banners are lines of text that a script shows anywhere on the screen for a while, such as a
// place, a time or a narrator's words. A banner at (0, 0) replaces the map's name. Up to thirty can
// be shown at once.

struct Banner {
    int x = 0, y = 0;
    int colour = 0;  ///< index in `top_msg_col_tbl`
    int style = 0;   ///< bits: 1 = centred, 2 = without outline
    int delay_frames = 0, frames = 0;
    int font = 0;  ///< font size, 0 = 24
};

/// Reserves a banner. Call `set_banner_text` next to give it its text.
void reserve_banner(GameLib& app, const Banner& banner);
/// Sets the text of the reserved banner to a line of a message, without a leading `%T` command.
void set_banner_text(GameLib& app, std::string_view line);
/// Draws all banners and counts down their time.
void top_msg_draw(GameLib& app);

}  // namespace seirinki
