#pragma once

#include <string_view>

namespace seirinki {
struct GameLib;

// Checks whether a skill can be used now. If not, `skl_use_err_code` has the reason.

/// The reasons why a skill or item can be refused (`skl_use_err_code`).
namespace refusal {
enum : int {
    no_ep = 1,
    no_gauge = 2,
    no_target = 3,
    not_available_now = 4,
    still_active = 6,
    used_up = 7,
    no_ailments = 8,
    no_lowered_stats = 12,
    already_summoned = 15
};
}

/// The EP and the break gauge that a battler has available to pay for a skill.
struct SkillResources {
    int ep = 9999;
    int gauge = 42;
};
/// Whether a battler may use a skill. If `checks_cost_and_targets` is true, also checks that the
/// battler can pay the cost and that there are valid targets.
bool IsBtlSkillUseOK(GameLib& app, int idx, int skill, const SkillResources& resources = {},
                     bool checks_cost_and_targets = true);
/// Whether the acting battler can choose a skill in the menu. If not, stores the reason.
bool IsBtlSelectSkillUse(GameLib& app, int skill);
/// Returns the message that explains why a skill or item was refused, and clears the reason.
/// Returns a general message if there is no specific reason.
std::string_view take_refusal_message(GameLib& app);

/// `IsBtlSkillUse` returns whether the current command is a skill. `IsBtlSkillLock` returns whether
/// a battler is sealed, so that it can't use skills or items; pass -1 for the acting battler.
bool IsBtlSkillUse(const GameLib& app);
bool IsBtlSkillLock(const GameLib& app, int idx);

}  // namespace seirinki
