#pragma once

#include "data/table.h"

namespace seirinki {

/// The number of steps between two battles is random: at least `lower`, at most `upper` plus a
/// random extra.
struct EncounterSteps {
    int upper;
    int lower;
};

struct BattleMusic {
    int group;
    int music;
};

namespace GDAT {

/// Monster groups. Groups 0-149 are random. Their cells: 0-3 = monsters, with chances of 40, 30, 20
/// and 10 %; 4-5 = lowest and highest number of areas to fill; 6-7 and 8-9 = a monster and its
/// highest number. Groups 150-319 are fixed: the cells contain the monster in each of the nine
/// enemy areas, -1 = none.
extern const Table<int> monster_group_tbl;
/// By encounter area 0-70: the monster groups that the party can meet there, each equally likely.
extern const Table<int> map_monster_group_tbl;
/// By encounter area: cell 0 is its number among the lure areas, -1 = none.
extern const Table<int> mayose_table;

/// By the encounter step setting of a map.
extern const List<EncounterSteps> encount_hosuu_tbl;
extern const List<EncounterSteps> sea_encount_hosuu_tbl;
/// By encounter area: the party level for which it is designed.
extern const List<int> map_monster_lv_tbl;

// By encounter area, two cells: highest number of the chest (or metal) enemy that can join, and how
// often the game tries to add one; -1 none.
extern const List<int> takara_set_tbl;
extern const List<int> metal_set_tbl;

/// Monster groups with their own battle music, in ascending order. All other battles play music 1.
extern const List<BattleMusic> btl_bgm_bos_tbl;

// Monster groups with a special rule. A list that only contains -1 is empty.
extern const List<int> non_result_btl_tbl;       ///< battles without a result screen
extern const List<int> non_zenmetu_btl_tbl;      ///< battles whose loss doesn't end the game
extern const List<int> revivalSkillUseEmyGroup;  ///< fallen enemies keep their area and can revive
extern const List<int> quiet_battles;      ///< a loved one is defeated, so the party doesn't cheer
extern const List<int> damageCutEmyGroup;  ///< enemies shield the enemies behind them
extern const List<int> magicDamageHalfGroup;  ///< energy does half damage
/// Monsters on whose turns the turn counters of the defeated enemies increase.
extern const List<int> mon_no_tbl;

// Not used yet.
/// Battles in which golems keep their full HP; 999 ends the list.
extern const List<int> golemHpReigaiBtlNoTbl;
/// Groups whose monsters revive by themselves; -1 ends the list.
extern const List<int> reraysSkillUseEmyGroup;

}  // namespace GDAT
}  // namespace seirinki
