#pragma once

#include <string_view>

namespace seirinki {
struct GameLib;

/// Darkens everything drawn so far; what follows lies above it. `alpha` goes up to 255.
void back_mesh_draw(GameLib& app, int alpha);

/// Draws a window with one line of text across the darkened screen. The window opens over the first
/// frames (`dialogAniTime`). A tap anywhere below the top bar presses `key`.
void dialog_style_msg_draw(GameLib& app, std::string_view str, int key);
/// Whether the player has read the line: `key`, confirm or back was pressed.
bool IsFinishDialog(const GameLib& app, int key);

}  // namespace seirinki
