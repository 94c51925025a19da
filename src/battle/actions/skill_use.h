#pragma once

#include <string_view>

namespace seirinki {
struct GameLib;

// Checks whether a skill can be used now. If not, the reason is in `skl_use_err_code`.

/// The EP and the break gauge that a battler has to pay for a skill.
struct Means {
    int ep = 9999;
    int gauge = 42;
};
/// Whether a battler may use a skill. With `all`, it must also be able to pay the cost and have
/// targets.
bool IsBtlSkillUseOK(GameLib& app, int idx, int skill, const Means& means = {}, bool all = true);
/// Whether the battler whose turn it is may choose a skill in the menu.
bool IsBtlSelectSkillUse(GameLib& app, int skill);
/// Returns the text that tells why a skill or item was refused, and clears the reason. Refusals
/// without a reason have a general text.
std::string_view take_refusal(GameLib& app);

/// Whether the current command is a skill; whether a battler is sealed, so that it can't use skills
/// or items (-1: the battler whose turn it is).
bool IsBtlSkillUse(const GameLib& app);
bool IsBtlSkillLock(const GameLib& app, int idx);

}  // namespace seirinki
