#pragma once

// Resets the status effects and stat changes of battlers.

namespace seirinki {
struct GameLib;

/// The states that battlers keep when they die or are isolated: a prepared revival, a prepared
/// counterattack or explosion at death, and the flags that mark summoned companions and variants of
/// enemies (such as "ラピド", rapid, and "グラン", large).
enum class PersistentStates { clear, keep };
/// Removes all status effects, ailments and stat changes from a battler.
void BtlChangeParameterClear(GameLib& app, int idx, PersistentStates persistent_states);

/// Removes all helpful states of a battler except raised stats. States that an enemy always has, or
/// that come from a party member's equipment, are restored immediately.
void BtlDeleteBuff(GameLib& app, int idx);

/// Allows the effects for raised and lowered stats to be shown again. Each effect is shown only
/// once per battler until this function is called.
void BtlStatChgEfeReqFlgReset(GameLib& app);

/// Adds `amount` to the break gauge of a party member. The gauge ranges from 0 to 42.
void BtlBpAdd(GameLib& app, int idx, int amount);

}  // namespace seirinki
