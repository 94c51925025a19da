#pragma once

#include "input/keys.h"

namespace seirinki {

/// Key codes for the parts of the battle screen that can be tapped. The view registers where these
/// parts are; the rules check whether they were pressed.
namespace battle_key {
enum : int {
    first_party_area = KEY_DIR_0,
    first_escape_answer = KEY_DIR_0 + 4,
    tap_anywhere = KEY_DIR_0 + 5,  ///< a tap anywhere, while the player can only watch or read
    first_enemy_area = KEY_DIR_0 + 12,
    tap_after_battle = KEY_DIR_0 + 15,  ///< a tap anywhere, once the battle is won
    party_figures = KEY_DIR_0 + 18,
    first_party_panel = KEY_DIR_0 + 19,  ///< the first of six panels
    enemy_figures = KEY_DIR_0 + 24,
    stop_auto_battle = KEY_DIR_0 + 25,
};
}

/// Whether the player wants to continue, by pressing the confirm key or tapping anywhere.
bool is_continue_pressed(const GameLib& app);
/// Like `is_continue_pressed`, but also consumes the key press, so that nothing else handles it.
bool consume_continue_press(GameLib& app);

}  // namespace seirinki
