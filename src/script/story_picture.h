#pragma once

namespace seirinki {
struct GameLib;

// A drawing that tells what the map can't show: it covers the map, behind portraits and messages,
// and stays from page to page until the scene takes it away or is over.

/// Shows picture `num`, from 16 on as portraits count them, or with 0 takes it away again.
void show_story_picture(GameLib& app, int num, int frames);
void draw_story_picture(GameLib& app);
void end_story_picture(GameLib& app);

}  // namespace seirinki
