#pragma once

#include "common/number_types.h"

namespace seirinki {
struct GameLib;

// What characters gain from a battle. New levels, and new ranks in elements, are first only counted
// (`lvup_cnt`, `role_lvup_cnt`) and then applied one by one, so that a screen can show each of
// them.

/// The number of a character's new levels that `ResultLvUp` hasn't applied yet.
int& pending_levels(GameLib& app, CharacterId character);

/// Gives a character experience. Returns the number of levels gained.
int exp_dat_set(GameLib& app, CharacterId character, int amount);
/// Applies the next of a character's new levels.
void ResultLvUp(GameLib& app, CharacterId character);

/// Gives every character skill points for the elements that the character can use.
void give_skill_points(GameLib& app, int points);
/// Gives a character skill points for one element. Returns the number of ranks gained. Points
/// beyond `max_rank` are lost. 0 means no limit.
int skill_point_set(GameLib& app, CharacterId character, int element, int points, int max_rank);
/// Raises a character's rank in an element by one. This may teach skills, and every second rank
/// raises a stat.
void ResultSkillLvUp(GameLib& app, CharacterId character, int element);

/// Clears the lists of what was learned in the last battle.
void InitGetSkillTable(GameLib& app);
/// Teach a character the skills earned so far, and add them to `get_skill_list`: skills of one
/// element, compound skills of several elements, and break skills.
void magic_master_chk(GameLib& app, CharacterId character, int element);
void fukugou_skill_set(GameLib& app, CharacterId character);
void break_skill_set(GameLib& app, CharacterId character);

}  // namespace seirinki
