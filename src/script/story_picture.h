#pragma once

namespace seirinki {
struct GameLib;

// A story picture shows what the map can't. It covers the map, behind portraits and messages, and
// stays from page to page until the scene removes it or ends.

/// Fades in picture `num` (numbered from 16 on, like the pictures among the portraits), or with 0
/// fades out the current one.
void show_story_picture(GameLib& app, int num, int frames);
/// Completes a running fade of the picture. Call it when a dark screen opens again, or the map
/// would shine through the half-faded picture.
void finish_story_picture_fade(GameLib& app);
/// Draws the picture. If it shows a person whom the party meets, it is only visible while there is
/// text to read (`somebody_speaks`).
void draw_story_picture(GameLib& app, bool somebody_speaks = true);
/// Whether the picture fills the screen, so that no portraits are drawn in front of it. Pictures of
/// people whom the party meets don't: they stand beside the portraits.
bool story_picture_fills(const GameLib& app);
void end_story_picture(GameLib& app);

}  // namespace seirinki
