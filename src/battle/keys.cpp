/*
 * Tests `joyTrg` for either continue key, and on request clears both.
 */
#include "battle/keys.h"

#include "state/game_lib.h"

namespace seirinki {
namespace {

std::int64_t continue_keys() { return kSelect | key_bits(battle_key::tap_anywhere); }

}  // namespace

bool is_continue_pressed(const GameLib& app) { return app.joyTrg & continue_keys(); }

bool consume_continue_press(GameLib& app) {
    // Must be read before the bits are cleared, or the result would be false.
    const bool is_pressed = is_continue_pressed(app);
    app.joyTrg &= ~continue_keys();
    return is_pressed;
}

}  // namespace seirinki
