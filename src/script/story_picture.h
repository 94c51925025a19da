#pragma once

namespace seirinki {
struct GameLib;

// A drawing that tells what the map can't show: it covers the map, behind portraits and messages,
// and stays from page to page until the scene takes it away or is over.

/// Shows picture `num`, from 16 on as portraits count them, or with 0 takes it away again.
void show_story_picture(GameLib& app, int num, int frames);
/// What came or went in the dark is there, or gone, when the light returns: no map shines through.
void finish_story_picture_fade(GameLib& app);
/// Whoever is met is seen only while there is something to read.
void draw_story_picture(GameLib& app, bool somebody_speaks = true);
/// Pictures of people who are met are there to be looked at beside others; the story's own fill
/// the scene, and nobody stands before them.
bool story_picture_fills(const GameLib& app);
void end_story_picture(GameLib& app);

}  // namespace seirinki
