#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace seirinki {
struct GameLib;

/// Returns a figure of the play record, such as steps or defeats. `jyouhouStrTbl` has the names.
std::int64_t JouhouDataGet(const GameLib& app, int row);

// All figures, in the order of the information screen.
int GetRecordMax();
std::vector<std::string> GetRecordName();
std::vector<std::string> GetRecordNum(const GameLib& app);

}  // namespace seirinki
