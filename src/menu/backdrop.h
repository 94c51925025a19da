#pragma once

#include <string_view>

namespace seirinki {
struct GameLib;

/// Makes all further drawing cover everything drawn so far, by continuing on the next layer.
void begin_next_layer(GameLib& app);

/// Darkens everything drawn so far; anything drawn later appears above it. `alpha` is 0 to 255.
void back_mesh_draw(GameLib& app, int alpha);

/// Draws a window with one line of text across the darkened screen. The window fades in during the
/// first frames (`dialogAniTime`). A tap anywhere below the top bar presses `key`.
void dialog_style_msg_draw(GameLib& app, std::string_view str, int key);
/// Whether the player has closed the message with `key`, confirm or back.
bool IsFinishDialog(const GameLib& app, int key);

}  // namespace seirinki
