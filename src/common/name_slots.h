#pragma once

#include <string>
#include <string_view>

namespace seirinki {
struct GameLib;

// Ten slots for names. Scripts and treasure boxes store names in them, and the next message shows
// these names with `%b0` to `%b9`.

/// Stores a name in slot `idx`, or in the next free slot if `idx` is -1.
void SMINC_SetName(GameLib& app, std::string_view name, int idx = -1);
std::string_view SMINC_GetName(const GameLib& app, int idx);

/// Empties all slots.
void SMINC_Clear(GameLib& app);
/// Makes the next names go into the slots from the first one on. The old names stay until they are
/// replaced.
void SMINC_Reset(GameLib& app);
/// Calls `SMINC_Reset` if `SMINC_ActiveReset` has requested it.
void SMINC_CheckReset(GameLib& app);
/// Makes the next `SMINC_CheckReset` reset the slots.
void SMINC_ActiveReset(GameLib& app);

}  // namespace seirinki
