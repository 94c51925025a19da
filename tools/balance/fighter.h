#pragma once

#include <vector>

#include "data/tables/enemy_stats.h"

namespace seirinki::balance {

/// The gear that the party wears in a region: the tier of its weapons among those that shops sell,
/// and a light armour, which the simulation gives to all members.
struct Gear {
    int weapon_tier;  ///< 0-12, the index in `wep_str_tbl` within a type
    int armour;       ///< item id
};

struct Fighter {
    int id = 0;  ///< number of the character or monster
    bool is_enemy = false;
    int level = 1;
    int hp = 1;
    int max_hp = 1;
    int ep = 0;
    int max_ep = 0;
    int atk = 1;
    int def = 1;
    int mnd = 1;
    int mdef = 1;
    int agl = 1;
    int wait = 0;  ///< time until the next action
    int turns = 0;
    int next_attack_bonus = 0;   ///< percent by which the next attack is stronger
    bool has_follow_up = false;  ///< whether it uses its fifth skill next
    int use_counts[16] = {};     ///< how often each entry of the script was chosen

    bool is_alive() const { return hp > 0; }
};

/// Returns a party member at this level, with this gear and full HP and energy.
Fighter make_member(int character, int level, const Gear& gear);

/// Returns a monster with the stats that it has in battles on normal difficulty.
Fighter make_monster(int monster, const EnemyStats& stats);

/// Returns the item id of the HP potion that a party of this level uses.
int potion_for_level(int level);

/// The columns of `emy_stat_tbl`.
namespace enemy_stat {
enum Column { hp, atk, def, mnd, mdef, agl, exp, gold };
}

/// Returns `percent` percent of a monster's stat at this level.
int stat_at_level(int percent, int level, enemy_stat::Column stat);

}  // namespace seirinki::balance
