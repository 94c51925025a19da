#pragma once

#include "common/numbers.h"

namespace seirinki {
struct GameLib;

// What characters learn from a battle. The rises are counted first (`lvup_cnt`, `role_lvup_cnt`)
// and then take place one after the other, so that a screen can show each of them.

/// Pays experience; the result is how many levels it brings.
int exp_dat_set(GameLib& app, CharacterNo character, int amount);
/// The next level that waits.
void ResultLvUp(GameLib& app, CharacterNo character);

/// Gives everybody skill points for the elements that they use.
void give_skill_points(GameLib& app, int points);
/// Points for one element; from `limit` on they are lost, 0 for no limit. How many ranks they
/// bring.
int skill_point_set(GameLib& app, CharacterNo character, int element, int points, int limit);
/// One rank more in an element: skills, and every second time a stat.
void ResultSkillLvUp(GameLib& app, CharacterNo character, int element);

/// Forgets what the last battle has taught.
void InitGetSkillTable(GameLib& app);
/// Skills of an element, of several elements together, and break skills, that a character has
/// earned by now. They go to `get_skill_list`.
void magic_master_chk(GameLib& app, CharacterNo character, int element);
void fukugou_skill_set(GameLib& app, CharacterNo character);
void break_skill_set(GameLib& app, CharacterNo character);

}  // namespace seirinki
