#pragma once

#include "data/table.h"
#include "data/tables/gear_effects.h"

namespace seirinki {

/// One kind of monster, without its statistics, which `enemy_stats.h` reads from a file.
struct MonsterKind {
    int appearance;  ///< model + 256 x texture
    /// The battle areas that the monster covers: 0 = one, 1 = two by two, 6 = side by side, 7 = one
    /// behind the other.
    int size;
    int scale;  ///< size of the model, in percent
    int level;
    int element;  ///< 0 = none, 1 = fire, 2 = water, 3 = earth, 4 = wind, 5 = light, 6 = dark
    int unused;

    constexpr int model() const { return appearance & 0xff; }
    constexpr int texture() const { return appearance >> 8; }
};

/// Enemies of `element` take more damage from attackers whose equipment has this effect.
struct ElementSlayer {
    int element;
    GearEffect effect;
};

namespace GDAT {

/// All monsters, indexed by monster id.
extern const List<MonsterKind> monster_dat_tbl2;
/// By level 0-99: HP, ATK, DEF, MND, MDEF, AGL, experience and gold of an enemy whose percentages
/// in `EnemyStats` are all 100.
extern const Table<int> emy_stat_tbl;
/// The amount by which each of the eight values in `emy_stat_tbl` grows per level from 100 on.
extern const List<float> emy_lv100_parameter;
/// By skill set: five enemy skills, 999 = none.
extern const Table<int> monster_skill_tbl;
extern const List<ElementSlayer> soubiMonZokuDamUpTbl;

}  // namespace GDAT
}  // namespace seirinki
