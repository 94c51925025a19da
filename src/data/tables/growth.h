#pragma once

#include <array>

#include "data/table.h"

namespace seirinki {

/// The initial state of a character; -1 = none. Weapons and armour are stored as item id + 0x1000.
struct StartingMember {
    int level;
    std::array<int, 3> elements;  ///< 0 = fire, 1 = water, 2 = earth, 3 = wind, 4 = light, 5 = dark
    int weapon;
    int armour;
    int unused;
    std::array<int, 3> accessories;  ///< slots 2 to 4
    std::array<int, 10> skills;
};

namespace GDAT {

// Rows are characters 0-5. Elements are numbered as in `StartingMember`. Stats are maxHP, maxMP,
// STR, VIT, INT, MVIT, SPD.
extern const List<StartingMember> init_ply_data;
extern const Table<int> init_zoku_data;      ///< starting rank of each element
extern const Table<int> init_sp_skill_data;  ///< starting level of the three break tiers
extern const List<int> defaultTairetu;       ///< battle row of each character

extern const Table<int> lvup_par_tbl;    ///< percent of the common curve, by stat
extern const Table<int> chr_stat_hosei;  ///< a fixed amount added to the curve, by stat
/// The common curve, from which the stats of each character are computed: a row for each level, a
/// column for each stat.
extern const Table<int> stat_tbl;
extern const List<int> chr_lv100_parameter;  ///< gain per level from 100 on: maxHP, maxMP, others
extern const List<int> ply_next_lv;          ///< by level - 1: experience for the next level
/// Experience per level from 100 on, by hundreds of levels.
extern const List<int> ply_next_lv2;
/// By element rank - 1: skill experience for the next rank.
extern const List<int> ply_next_skill_lv;

/// The first skill and the number of skills of each list: six elements, compound skills, and the
/// six characters' own skills.
extern const List<int> skl_start_tbl;
extern const List<int> skl_max_tbl;

// Not used yet: `state/save_layout.h` has names for these saved shorts.
extern const List<int> zoku_lv_idx;      ///< by element: saved short of its ranks
extern const List<int> sp_skill_lv_idx;  ///< by tier: saved short of its levels

}  // namespace GDAT
}  // namespace seirinki
