#pragma once

#include "common/numbers.h"

namespace seirinki {
struct GameLib;

// What characters gain from a battle. New levels and ranks are only counted first (`lvup_cnt`,
// `role_lvup_cnt`) and then applied one by one, so that a screen can show each of them.

/// Gives a character experience. Returns how many levels it brings.
int exp_dat_set(GameLib& app, CharacterNo character, int amount);
/// Applies the next of a character's new levels.
void ResultLvUp(GameLib& app, CharacterNo character);

/// Gives every character skill points for the elements that it can use.
void give_skill_points(GameLib& app, int points);
/// Gives a character skill points for one element. Returns how many ranks they bring. Points beyond
/// rank `limit` are lost; 0 is no limit.
int skill_point_set(GameLib& app, CharacterNo character, int element, int points, int limit);
/// Raises an element of a character by one rank. That may teach skills, and every second rank
/// raises a stat.
void ResultSkillLvUp(GameLib& app, CharacterNo character, int element);

/// Clears the lists of what the last battle has taught.
void InitGetSkillTable(GameLib& app);
/// These teach a character the skills that it has earned by now, and add them to `get_skill_list`:
/// skills of one element, compound skills of several elements, and break skills.
void magic_master_chk(GameLib& app, CharacterNo character, int element);
void fukugou_skill_set(GameLib& app, CharacterNo character);
void break_skill_set(GameLib& app, CharacterNo character);

}  // namespace seirinki
