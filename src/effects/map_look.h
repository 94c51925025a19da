#pragma once

namespace seirinki {
struct GameLib;

// The look of the picture: bright places shine over their edges, in a strength and colour that
// every map and every battle background has of its own. With the quality option at low there is
// none.

/// Applies the look of the current map. Call it in every field frame that is drawn.
void ImageEffectSet(GameLib& app);
/// Shows the look again after a map was loaded or the quality option has changed.
void ImageEffectRset(GameLib& app);
void ImageEffectOff(GameLib& app);

/// Lets waves in a colour of `col_tbl` run over the map, or ends them; fades a white fog in or out
/// within some frames. Both last until a scene ends them or the party leaves the map, also in a
/// saved game.
void begin_wave_fog(GameLib& app, int colour, int blend, int speed, int width);
void end_wave_fog(GameLib& app);
void set_white_fog(GameLib& app, int percent, int frames);
/// Shows only a part of the white fog's opacity, from 0 to 1.
void thin_white_fog(GameLib& app, float share);

/// Removes fogs, particles and everything else that scenes have laid over a map, at the end of a
/// visit. With `continues`, for a loaded game, the fogs come back.
void forget_map_effects(GameLib& app, bool continues);

/// Applies the look of a battle's background.
void BtlBloomOn(GameLib& app, int background);
/// Ends the look of a battle's background; the next field frame applies the map's again.
void forget_bloom(GameLib& app);

/// Lights the fighters in the colour of a battle's background, until `end_stage_light`.
void BtlLightInit(GameLib& app, int background);
void end_stage_light(GameLib& app);

/// Hides the look for a while, for instance under a menu, and shows it again.
void MapBloomOff(GameLib& app);
void MapBloomOn(GameLib& app);

}  // namespace seirinki
