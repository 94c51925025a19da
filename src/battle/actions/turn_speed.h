#pragma once

#include "data/tables/skill_codes.h"

namespace seirinki {
struct GameLib;

// What moves battlers along the timeline: sooner, next, or later. Without `tells` only the counter
// moves, as previews of the order need it.

/// Takes so many percent of a turn off a battler's wait.
void BtlKasokuSet(GameLib& app, int idx, int percent, bool tells, int wait = 0, int aside = 0);
/// Lets a battler act next.
void BtlQuickSet(GameLib& app, int idx, bool tells);
/// Another action right away for whoever acts, the next turn for anybody else.
void give_quick_turn(GameLib& app, int idx);

/// Makes a battler wait longer, at most up to a counter of `most`. Bosses lose less.
struct Stiffness {
    int more, most;
    bool tells = true;
    bool by_break = false;  ///< nobody loses less
};
void BtlKouchokuSet(GameLib& app, int idx, const Stiffness& stiffness);
void BtlSoubiKouchokuSet(GameLib& app, int idx, int percent, bool tells);
/// Two turns, for whoever is broken. Nobody calls it yet.
void BtlBreakKouchokuSet(GameLib& app, int idx);

// What the effect codes of a skill do with the timeline.
void BtlSkillKasokuSet(GameLib& app, int idx, int skill, SkillCode effect, bool tells);
void BtlSkillQuickSet(GameLib& app, int idx, int skill, bool tells);
void BtlSkillKouchokuSet(GameLib& app, int idx, int skill, bool tells);

}  // namespace seirinki
