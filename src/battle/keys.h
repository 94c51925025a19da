#pragma once

#include "input/keys.h"

namespace seirinki {

/// Keys for the parts of the screen that can be tapped in a battle: the view registers where they
/// are, the rules ask whether they were pressed.
namespace battle_key {
enum : int {
    party_area = KEY_DIR_0,         ///< the first of the party's areas
    escape_answer = KEY_DIR_0 + 4,  ///< the first answer to the question of flight
    anywhere = KEY_DIR_0 + 5,       ///< while there is only something to watch or to read
    enemy_area = KEY_DIR_0 + 12,    ///< the first of the enemies' areas
    after_battle = KEY_DIR_0 + 15,  ///< anywhere, once the battle is won
    party_figures = KEY_DIR_0 + 18,
    party_panels = KEY_DIR_0 + 19,  ///< the first of six
    enemy_figures = KEY_DIR_0 + 24,
    stop_auto_battle = KEY_DIR_0 + 25,
};
}

/// Whether the player asks to go on, by the confirm key or a tap anywhere.
bool asks_on(const GameLib& app);
/// The same, but also takes the press away, so that nothing else reacts to it.
bool takes_asking_on(GameLib& app);

}  // namespace seirinki
