#pragma once

#include <cstdint>

namespace seirinki {
struct GameLib;

/// A figure of the play record, named in `jyouhouStrTbl`: steps, defeats, records …
std::int64_t JouhouDataGet(const GameLib& app, int row);

}  // namespace seirinki
