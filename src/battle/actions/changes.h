#pragma once

// Raised and lowered values of battlers, and how they go back to normal.

namespace seirinki {
struct GameLib;

/// Removes all states, ailments and changed values from a battler. With `keeps_some`, for battlers
/// that fall or are isolated, a few states stay: a revival that is ready, a last blow that is
/// prepared, and whether the battler is a companion or an enemy variant.
void BtlChangeParameterClear(GameLib& app, int idx, bool keeps_some);

/// Removes all states that help a battler, except raised values. Those that belong to an enemy's
/// kind or come from a member's equipment are given again at once.
void BtlDeleteBuff(GameLib& app, int idx);

/// Lets the effects for raised and lowered values show again. Each of them shows only once for a
/// battler until this is called.
void BtlStatChgEfeReqFlgReset(GameLib& app);

/// Adds to the break gauge of a party member. The gauge holds 0 to 42.
void BtlBpAdd(GameLib& app, int idx, int add);

}  // namespace seirinki
