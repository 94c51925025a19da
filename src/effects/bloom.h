#pragma once

namespace seirinki {
struct GameLib;

// The bloom effect: bright areas glow beyond their edges. Every map and every battle background has
// its own strength and colour (its "look"). At low quality there is no bloom.

/// Applies the bloom and the vignette of the current map, and scrolls its white fog. Call in every
/// field frame that is drawn.
void ImageEffectSet(GameLib& app);
/// Switches the bloom on again, unless the quality is low. Call after a map has been loaded or the
/// quality option has changed.
void ImageEffectRset(GameLib& app);
void ImageEffectOff(GameLib& app);

/// Start and end a wave fog in a colour of `col_tbl`, and fade a white fog in or out within
/// `frames` frames. Both fogs last until a scene ends them or the party leaves the map. They are
/// included in saves.
void start_wave_fog(GameLib& app, int colour, int blend, int speed, int width);
void end_wave_fog(GameLib& app);
void set_white_fog(GameLib& app, int percent, int frames);
/// Multiplies the opacity of the white fog by `factor`, from 0 to 1.
void set_white_fog_factor(GameLib& app, float factor);

/// Removes fogs, particles and all other effects that scenes have added to a map. Call when the
/// party leaves the map. If `restore_fogs` is true (after loading a save), restores the fogs.
void clear_scene_effects(GameLib& app, bool restore_fogs);

/// Applies the bloom of a battle's background.
void BtlBloomOn(GameLib& app, int background);
/// Ends the bloom of a battle's background. The next field frame applies the map's bloom again.
void end_battle_bloom(GameLib& app);

/// Lights the fighters in the colour of a battle's background until `end_stage_light` is called.
void BtlLightInit(GameLib& app, int background);
void end_stage_light(GameLib& app);

/// Hide the bloom temporarily, for example under a menu, and show it again.
void MapBloomOff(GameLib& app);
void MapBloomOn(GameLib& app);

}  // namespace seirinki
