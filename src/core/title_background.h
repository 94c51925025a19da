#pragma once

namespace seirinki {
struct GameLib;

/// Loads the images of the title, which are read while the screen is still black.
void load_title_pictures(GameLib& app);
/// Frees the images of the title if they are loaded.
void delete_title_pictures(GameLib& app);

/// Draws the title without its menu: the landscape at night, the star wheel that lights up part by
/// part, the six heroes who look at it, and the logo. Small movements continue once everything has
/// appeared.
void draw_title(GameLib& app);

}  // namespace seirinki
