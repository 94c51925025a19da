#pragma once

namespace seirinki {
struct GameLib;

/// Loads the title's pictures; they are read while the screen is still black.
void load_title_pictures(GameLib& app);
/// Frees the title's pictures; does nothing when they aren't loaded.
void delete_title_pictures(GameLib& app);

/// Draws the title without its menu: the night land, the star wheel that lights up part by part,
/// the six heroes who look at it, the logo. Once everything has appeared, it still moves a little.
void draw_title(GameLib& app);

}  // namespace seirinki
