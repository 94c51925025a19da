#pragma once

#include "data/tables/skill_codes.h"

namespace seirinki {
struct GameLib;
struct Timeline;

// Moves battlers on the timeline, so that their turn comes earlier, next or later. Also shows a
// message and an effect.

/// Reduces the time until a battler's next turn by `percent` of a turn.
void BtlKasokuSet(GameLib& app, int idx, int percent);
/// Makes a battler act next.
void BtlQuickSet(GameLib& app, int idx);
/// If `idx` is the acting battler, it acts again immediately. Otherwise, it gets the next turn.
void give_quick_turn(GameLib& app, int idx);

/// A delay. `amount` is added to the time until a battler's next turn, up to a total of `limit`.
/// Both use the unit of `average_turn_length`. Bosses (enemies in battles started by the story) and
/// enemy variants are delayed less.
struct TurnDelay {
    int amount, limit;
    bool ignores_boss_resistance = false;  ///< bosses and variants get the full delay
};
void BtlKouchokuSet(GameLib& app, int idx, const TurnDelay& delay);
void BtlSoubiKouchokuSet(GameLib& app, int idx, int percent);
/// Delays a battler by two turns, even if it is a boss or an enemy variant. Not called yet.
void BtlBreakKouchokuSet(GameLib& app, int idx);

// The functions below apply the skill effect codes that change the timeline.
void BtlSkillKasokuSet(GameLib& app, int idx, int skill, SkillCode effect);
void BtlSkillQuickSet(GameLib& app, int idx, int skill);
void BtlSkillKouchokuSet(GameLib& app, int idx, int skill);

// The functions below move a battler on a copy of the timeline, to predict the order of turns. They
// don't show a message or an effect.

void delay_by_gear(const GameLib& app, Timeline& timeline, int idx, int percent);
void move_turn_by_skill(const GameLib& app, Timeline& timeline, int idx, int skill,
                        SkillCode effect);

}  // namespace seirinki
