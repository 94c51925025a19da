#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace seirinki {
struct GameLib;

/// Returns a value of the play record, such as the number of steps or defeats. The names are in
/// `jyouhouStrTbl`.
std::int64_t JouhouDataGet(const GameLib& app, int row);

// Return the number of values and their names, in the order of the information screen.
int GetRecordMax();
std::vector<std::string> GetRecordName();
std::vector<std::string> GetRecordNum(const GameLib& app);

}  // namespace seirinki
