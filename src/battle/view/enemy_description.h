#pragma once

#include <string>

namespace seirinki {
struct GameLib;

/// Returns a description of what an enemy's plate shows as icons: what the enemy is going to do,
/// and its states. If that is too long for one line, the states are shown alternately.
std::string enemy_description(const GameLib& app, int idx);

}  // namespace seirinki
