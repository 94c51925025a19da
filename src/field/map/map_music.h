#pragma once

namespace seirinki {
struct GameLib;

/// Plays the map's music. If a script has requested other music, plays that once instead; a request
/// of 99 means silence.
void map_bgm_req_set(GameLib& app);
/// Stores the music (or silence) that a scene has requested, so that it continues after loading.
/// Call before saving.
void store_music(GameLib& app, int slot);
/// Switches the music when the party reaches a part of the map that has its own. Music started by a
/// scene continues.
void update_area_music(GameLib& app);
/// Switches to the background sound of the party's position. For example, the sound of rain stops
/// when the party leaves the rain.
void update_ambient_sound(GameLib& app);

}  // namespace seirinki
