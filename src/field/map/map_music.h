#pragma once

namespace seirinki {
struct GameLib;

/// Plays the map's music, or what a script has asked for in its place: 99 is silence. That counts
/// once.
void map_bgm_req_set(GameLib& app);
/// A game that is saved now goes on with the silence or the tune that a scene has asked for.
void keep_music(GameLib& app, int slot);
/// The party has come to another part of the map, which may have music of its own. What a scene
/// plays goes on.
void follow_with_music(GameLib& app);
/// Who has walked out of the rain doesn't hear it any more.
void follow_with_air(GameLib& app);

}  // namespace seirinki
