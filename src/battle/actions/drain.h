#pragma once

#include <cstdint>

namespace seirinki {
struct GameLib;

/// What a drain restores, as given by the first parameter of the skill. `all_hp_and_ep` and the
/// values after it affect the user's whole side.
namespace drain_gain {
enum : int { own_hp = 0, own_ep = 1, own_gauge = 2, all_hp_and_ep = 3, all_hp = 4 };
}

/// Converts the damage that each target took from a draining skill into HP, EP or break gauge for
/// the user, or for the user's whole side. Call after the skill.
void BtlActionDrain(GameLib& app);
/// Like `BtlActionDrain`, but for a single target that has taken `damage`.
void DrainCtrl(GameLib& app, std::int64_t damage, int wait);

/// Whether a battler reflects or blocks energy skills. Skills that drain EP don't affect such
/// battlers.
bool IsMagicReflectAndMukouFlg(const GameLib& app, int idx);
/// Whether a battler has a resistance to an ailment that the acting battler lacks. Some skills give
/// such a resistance to the actor.
bool IsAllowedToEmyTaiseiGet(const GameLib& app, int idx);

}  // namespace seirinki
