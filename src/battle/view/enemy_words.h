#pragma once

#include <string>

namespace seirinki {
struct GameLib;

/// In words, what the plate of an enemy shows: what it is going to do, and what holds for it. Where
/// that is too much for one line, states come in turns.
std::string words_about(const GameLib& app, int idx);

}  // namespace seirinki
