#pragma once

#include <string>
#include <string_view>

namespace seirinki {
struct GameLib;

// Ten slots for names. A script or a treasure puts names into them, and the next message shows them
// with `%b0` to `%b9`.

/// Puts a name into slot `idx`, or with -1 into the next free slot.
void SMINC_SetName(GameLib& app, std::string_view name, int idx = -1);
std::string_view SMINC_GetName(const GameLib& app, int idx);

/// Empties all slots.
void SMINC_Clear(GameLib& app);
/// Makes the first slot the next free one again. The names stay until they are replaced.
void SMINC_Reset(GameLib& app);
/// Calls `SMINC_Reset` if `SMINC_ActiveReset` has asked for it.
void SMINC_CheckReset(GameLib& app);
/// Asks the next `SMINC_CheckReset` to reset the slots.
void SMINC_ActiveReset(GameLib& app);

}  // namespace seirinki
