#include "battle/keys.h"

#include "state/game_lib.h"

namespace seirinki {
namespace {

std::int64_t keys_to_go_on() { return kSelect | key_bits(battle_key::anywhere); }

}  // namespace

bool asks_on(const GameLib& app) { return app.joyTrg & keys_to_go_on(); }

bool takes_asking_on(GameLib& app) {
    const bool asks = asks_on(app);
    app.joyTrg &= ~keys_to_go_on();
    return asks;
}

}  // namespace seirinki
