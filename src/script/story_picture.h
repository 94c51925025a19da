#pragma once

namespace seirinki {
struct GameLib;

// A story picture is an illustration of something that the map can't show. It covers the map, but
// is behind portraits and messages. It stays visible from page to page until the scene removes it
// or ends.

/// Fades in picture `num`, or fades out the current one if `num` is 0. Pictures are numbered from
/// 16 on, like the full pictures among the portraits.
void show_story_picture(GameLib& app, int num, int frames);
/// Completes a running fade of the picture. Call when a dark screen opens again; otherwise the map
/// would be visible through the half-faded picture.
void finish_story_picture_fade(GameLib& app);
/// Draws the picture. A picture of a person whom the party meets is only visible while there is
/// text to read (`is_somebody_speaking`).
void draw_story_picture(GameLib& app, bool is_somebody_speaking = true);
/// Whether the picture fills the screen, so that no portraits are drawn in front of it. Pictures of
/// people whom the party meets don't fill it; they are shown beside the portraits.
bool is_story_picture_fullscreen(const GameLib& app);
void end_story_picture(GameLib& app);

}  // namespace seirinki
