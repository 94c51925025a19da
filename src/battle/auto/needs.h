#pragma once

#include <vector>

namespace seirinki {
struct GameLib;

// What the party needs, as the automatic battle sees it.

/// The battler of the party with the smallest share of HP, if that is at most `percent`, else -1.
/// With 0 percent it looks for fallen members, who otherwise don't count.
int lowest_hp(const GameLib& app, int percent);
/// How many battlers of the party have at most `percent` of their HP.
int count_low_hp(const GameLib& app, int percent);
/// The same for EP, without fallen members.
int lowest_ep(const GameLib& app, int percent);
int count_low_ep(const GameLib& app, int percent);

/// The weakest of a caster's healing skills that restores all HP that a member lacks, or else the
/// strongest one; -1 when there is none.
int best_heel_skill_get(GameLib& app, const std::vector<int>& skills, int caster, int target,
                        bool for_all);
/// The same among the party's items, for HP or EP. Items that heal the whole party are rare and are
/// used last.
int best_heel_item_get(const GameLib& app, int target, int percent, bool ep);

}  // namespace seirinki
