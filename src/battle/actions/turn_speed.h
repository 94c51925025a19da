#pragma once

#include "data/tables/skill_codes.h"

namespace seirinki {
struct GameLib;
struct Timeline;

// Moves battlers on the timeline, so that their turn comes sooner, next or later. A message and an
// effect show it.

/// Shortens a battler's wait by `percent` of a turn.
void BtlKasokuSet(GameLib& app, int idx, int percent);
/// Lets a battler act next.
void BtlQuickSet(GameLib& app, int idx);
/// Gives the battler whose turn it is another action right away, and any other battler the next
/// turn.
void give_quick_turn(GameLib& app, int idx);

/// A delay: `more` is added to a battler's wait, which becomes `most` at the longest. Bosses and
/// enemy variants are delayed less.
struct Stiffness {
    int more, most;
    bool by_break = false;  ///< bosses and variants are delayed as much as others
};
void BtlKouchokuSet(GameLib& app, int idx, const Stiffness& stiffness);
void BtlSoubiKouchokuSet(GameLib& app, int idx, int percent);
/// Delays a broken battler by two turns. Nobody calls it yet.
void BtlBreakKouchokuSet(GameLib& app, int idx);

// Applies the effect codes of skills that change the timeline.
void BtlSkillKasokuSet(GameLib& app, int idx, int skill, SkillCode effect);
void BtlSkillQuickSet(GameLib& app, int idx, int skill);
void BtlSkillKouchokuSet(GameLib& app, int idx, int skill);

// The same changes on a copy of the timeline, to look ahead. They show nothing.

void delay_by_gear(const GameLib& app, Timeline& line, int idx, int percent);
void move_by_skill(const GameLib& app, Timeline& line, int idx, int skill, SkillCode effect);

}  // namespace seirinki
