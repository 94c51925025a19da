#pragma once

namespace rt {
struct Image;
}

namespace seirinki {
struct GameLib;

/// Saves a picture of the screen in the user's picture folder, under the game's name and the time,
/// and tells the player.
void save_screenshot(GameLib& app, const rt::Image& picture);

}  // namespace seirinki
