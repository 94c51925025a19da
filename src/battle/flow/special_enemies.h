#pragma once

#include <cstdint>
#include <vector>

namespace seirinki {
struct GameLib;

/// Adds chests, rocks and lumps of ore to a randomly drawn group where the area has any. Gear makes
/// the party find more of them.
void add_special_enemies(GameLib& app, std::vector<std::int16_t>& members);

}  // namespace seirinki
