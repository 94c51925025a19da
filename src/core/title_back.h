#pragma once

namespace seirinki {
struct GameLib;

/// Loads the logo, which fades in last.
void load_title_logo(GameLib& app);

/// Draws the title without its menu: the night land, the star wheel that lights up part by part,
/// the six who look at it, the logo. Once all is there it goes on moving a little.
void draw_title(GameLib& app);

}  // namespace seirinki
