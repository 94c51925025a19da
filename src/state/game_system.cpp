/*
 * Ties each `GameLib` to its engine, storing only the unfinished engine's address.
 */
#include "state/game_system.h"

namespace seirinki {

GameLib::GameLib(gameSystem& engine) : sys(&engine) {}
GameLib::~GameLib() = default;

gameSystem::gameSystem() : gameLibWork(*this) {}
gameSystem::~gameSystem() = default;

}  // namespace seirinki
