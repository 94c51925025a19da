#pragma once

namespace seirinki {
struct GameLib;

/// Plays the map's music or, once, the music that a script has requested instead; 99 is silence.
void map_bgm_req_set(GameLib& app);
/// Runs before a game is saved: stores the music or silence that a scene has requested, so that the
/// loaded game goes on with it.
void keep_music(GameLib& app, int slot);
/// Changes to the music of the part of the map that the party has reached, if it has its own. Music
/// that a scene plays goes on.
void follow_with_music(GameLib& app);
/// Changes to the background noise of the party's place: outside of the rain it isn't heard any
/// more.
void follow_with_air(GameLib& app);

}  // namespace seirinki
