#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace seirinki {
struct GameLib;

/// A figure of the play record, named in `jyouhouStrTbl`: steps, defeats, records …
std::int64_t JouhouDataGet(const GameLib& app, int row);

// All of them, as the information screen lists them.
int GetRecordMax();
std::vector<std::string> GetRecordName();
std::vector<std::string> GetRecordNum(const GameLib& app);

}  // namespace seirinki
