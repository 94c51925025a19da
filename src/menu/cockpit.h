#pragma once

#include <span>

namespace seirinki {
struct GameLib;

/// Shows the field's display at once while the player moves, else lets it wait before it comes
/// back.
void cock_half_wait_init(GameLib& app);

// Nobody calls these yet; each says what it is for.

/// The row and the value that a running number stands for, when each row has so many values.
/// `bytes` are the rows' places in the system record, counted from `first_byte`.
void selOpt_selOptNum_set(GameLib& app, int number, int first_byte, std::span<const int> values,
                          std::span<const int> bytes);
/// A screen much wider than the picture.
bool ScreenWidth1386verChk(const GameLib& app);

}  // namespace seirinki
