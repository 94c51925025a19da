#pragma once

#include <vector>

namespace seirinki {
struct GameLib;

// Functions with which automatic battle determines what the party needs.

/// Returns the first fallen member, or -1 for none.
int find_defeated_member(const GameLib& app);
int count_defeated_members(const GameLib& app);

// The functions below ignore fallen members.

/// Returns the party's battler with the lowest percentage of HP, or -1 if all have more than
/// `percent`.
int find_lowest_hp(const GameLib& app, int percent);
/// Returns how many of the party's battlers have at most `percent` of their HP.
int count_low_hp(const GameLib& app, int percent);
/// Like `find_lowest_hp` and `count_low_hp`, but for EP.
int find_lowest_ep(const GameLib& app, int percent);
int count_low_ep(const GameLib& app, int percent);

/// Returns the weakest of a caster's healing skills that restores all HP that the target lacks. If
/// none does, returns the strongest one, or -1 if there are no healing skills.
enum class HealingTarget { member, party };
int best_heel_skill_get(GameLib& app, const std::vector<int>& skills, int caster, int target,
                        HealingTarget healing_target);
enum class RestoredPoints { hp, ep };
/// Like `best_heel_skill_get`, but for the party's items. Items that heal the whole party are rare
/// and are used last.
int best_heel_item_get(const GameLib& app, int target, int percent, RestoredPoints points);

}  // namespace seirinki
