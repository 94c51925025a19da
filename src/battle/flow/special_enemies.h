#pragma once

#include <cstdint>
#include <vector>

namespace seirinki {
struct GameLib;

/// Adds chests, rocks and lumps of ore to a randomly picked group, if the area has any. Some
/// equipment makes the party find more of them.
void add_special_enemies(GameLib& app, std::vector<std::int16_t>& members);

}  // namespace seirinki
