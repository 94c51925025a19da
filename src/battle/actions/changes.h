#pragma once

// Raised and lowered values of battlers, and how they go back to normal.

namespace seirinki {
struct GameLib;

/// Takes all states, ailments and changes from a battler. Whoever falls or is isolated
/// (`keeps_some`) keeps a few: a revival that is ready, what it does when it falls, its variant.
void BtlChangeParameterClear(GameLib& app, int idx, bool keeps_some);

/// Breaks all that helps a battler, but for raised values; what it has by nature or equipment comes
/// back at once.
void BtlDeleteBuff(GameLib& app, int idx);

/// Forgets which changes have shown their effect.
void BtlStatChgEfeReqFlgReset(GameLib& app);

/// Adds to the break gauge of a member, which holds 0 to 42.
void BtlBpAdd(GameLib& app, int idx, int add);

}  // namespace seirinki
