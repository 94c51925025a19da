#pragma once

namespace seirinki {
struct GameLib;

/// Plays the map's music, or what a script has asked for in its place: 99 is silence. That counts
/// once.
void map_bgm_req_set(GameLib& app);
/// The party has come to another part of the map, which may have music of its own. What a scene
/// plays goes on.
void follow_with_music(GameLib& app);

}  // namespace seirinki
