#pragma once

#include <string>
#include <string_view>

namespace seirinki {
struct GameLib;

// Ten words that a script or a treasure hands to the next message, which shows them with `%b`.

/// Takes slot `idx`, or with -1 the next free one.
void SMINC_SetName(GameLib& app, std::string_view name, int idx = -1);
std::string_view SMINC_GetName(const GameLib& app, int idx);

/// Empties all slots.
void SMINC_Clear(GameLib& app);
/// The next name takes the first slot again: at once, when that was asked for, or later.
void SMINC_Reset(GameLib& app);
void SMINC_CheckReset(GameLib& app);
void SMINC_ActiveReset(GameLib& app);

}  // namespace seirinki
