#pragma once

#include <string_view>

namespace seirinki {
struct GameLib;

// Whether a skill can be used now. A refusal leaves its reason in `skl_use_err_code`.

/// What somebody has to pay with.
struct Means {
    int ep = 9999;
    int gauge = 42;
};
/// Whether a battler may use a skill; `all` also asks for its cost and for targets.
bool IsBtlSkillUseOK(GameLib& app, int idx, int skill, const Means& means = {}, bool all = true);
/// Whether whoever acts may choose it in the menu.
bool IsBtlSelectSkillUse(GameLib& app, int skill);
/// Takes the reason why a skill or thing was refused; some refuse without one.
std::string_view take_refusal(GameLib& app);

/// Whether the command is a skill, and whether somebody (-1 whoever acts) can't use skills or
/// items.
bool IsBtlSkillUse(const GameLib& app);
bool IsBtlSkillLock(const GameLib& app, int idx);

}  // namespace seirinki
