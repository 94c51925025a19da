#pragma once

namespace seirinki {
struct GameLib;

// Light that shines over its edges: every map and every battle's background has its own. With the
// quality option at low there is none.

/// Takes the look of the current map; in every drawn field frame.
void ImageEffectSet(GameLib& app);
/// After a map was loaded or the quality option has changed.
void ImageEffectRset(GameLib& app);
void ImageEffectOff(GameLib& app);

/// Waves of a colour of `col_tbl` run over the map, or end; white banks come and go within some
/// frames. Both last until a scene ends them or the visit is over, also in a saved game.
void begin_wave_fog(GameLib& app, int colour, int blend, int speed, int width);
void end_wave_fog(GameLib& app);
void set_white_fog(GameLib& app, int percent, int frames);
/// Shows only a part of it, from 0 to 1.
void thin_white_fog(GameLib& app, float share);

/// Fogs, particles and whatever else scenes have laid over a map end with the visit. A game that
/// goes on gets its fogs back.
void forget_map_effects(GameLib& app, bool continues);

/// The look of a battle's background, and its end: the next field frame takes the map's again.
void BtlBloomOn(GameLib& app, int background);
void forget_bloom(GameLib& app);

/// The light of a background on whoever stands there, from now on, and its end.
void BtlLightInit(GameLib& app, int background);
void end_stage_light(GameLib& app);

/// Hide it for a while, for instance under a menu, and show it again.
void MapBloomOff(GameLib& app);
void MapBloomOn(GameLib& app);

}  // namespace seirinki
