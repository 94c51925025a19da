#pragma once

#include "data/tables/skill_codes.h"

namespace seirinki {
struct GameLib;
struct Timeline;

// What moves battlers along the timeline: sooner, next, or later. The game tells of it.

/// Takes so many percent of a turn off a battler's wait.
void BtlKasokuSet(GameLib& app, int idx, int percent);
/// Lets a battler act next.
void BtlQuickSet(GameLib& app, int idx);
/// Another action right away for whoever acts, the next turn for anybody else.
void give_quick_turn(GameLib& app, int idx);

/// Makes a battler wait longer, at most up to a counter of `most`. Bosses lose less.
struct Stiffness {
    int more, most;
    bool by_break = false;  ///< nobody loses less
};
void BtlKouchokuSet(GameLib& app, int idx, const Stiffness& stiffness);
void BtlSoubiKouchokuSet(GameLib& app, int idx, int percent);
/// Two turns, for whoever is broken. Nobody calls it yet.
void BtlBreakKouchokuSet(GameLib& app, int idx);

// What the effect codes of a skill do with the timeline.
void BtlSkillKasokuSet(GameLib& app, int idx, int skill, SkillCode effect);
void BtlSkillQuickSet(GameLib& app, int idx, int skill);
void BtlSkillKouchokuSet(GameLib& app, int idx, int skill);

// The same on a copy, for whoever looks ahead.

void delay_by_gear(const GameLib& app, Timeline& line, int idx, int percent);
void move_by_skill(const GameLib& app, Timeline& line, int idx, int skill, SkillCode effect);

}  // namespace seirinki
