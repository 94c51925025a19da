#pragma once

#include <vector>

namespace seirinki {
struct GameLib;

// What the party needs, as the automatic battle sees it.

/// The member with the smallest share of HP at or below so many percent, or -1. With 0 percent the
/// fallen are asked for, else they don't count.
int lowest_hp(const GameLib& app, int percent);
/// How many there are.
int count_low_hp(const GameLib& app, int percent);
/// The same for EP, among those who live.
int lowest_ep(const GameLib& app, int percent);
int count_low_ep(const GameLib& app, int percent);

/// The weakest of a caster's healing skills that is enough for a member, or its strongest; -1 when
/// there is none.
int best_heel_skill_get(GameLib& app, const std::vector<int>& skills, int caster, int target,
                        bool for_all);
/// The same among items that the party has, for HP or EP. The rare ones for everybody come last.
int best_heel_item_get(const GameLib& app, int target, int percent, bool ep);

}  // namespace seirinki
