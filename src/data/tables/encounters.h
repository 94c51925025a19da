#pragma once

#include "data/table.h"

namespace seirinki {

/// How often the party meets monsters. Its path is divided into sections that are `upper` cells
/// long plus a random extra. Each section has one encounter, at a random point after the first
/// `lower` cells.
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
/// and 10 %; 4-5 = lowest and highest number of areas to fill; 6-7 and 8-9 = a monster, and how
/// many of it can appear at most. Groups 150-319 are fixed: the cells contain the monster in each
/// of the nine enemy areas, -1 = none.
extern const Table<int> monster_group_tbl;
/// By encounter area 0-70: the monster groups that the party can meet there, each equally likely.
extern const Table<int> map_monster_group_tbl;
/// By encounter area: cell 0 is the number of the magic statue that controls how often monsters
/// attack there, -1 = none.
extern const Table<int> mayose_table;

/// By map: how often the party meets monsters.
extern const List<EncounterSteps> encount_hosuu_tbl;
extern const List<EncounterSteps> sea_encount_hosuu_tbl;
/// By encounter area: the party level for which it is designed.
extern const List<int> map_monster_lv_tbl;

// By encounter area, two cells: the highest kind of chest (or metal) enemy that can join a battle,
// -1 = none, and how often the game tries to add one.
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
/// When one of these monsters gets a turn, the counters of how long each enemy has been defeated
/// increase (`btl_chr_death_turn`).
extern const List<int> mon_no_tbl;

// Not used yet: everything below.
/// Battles in which golems keep their full HP; 999 ends the list.
extern const List<int> golemHpReigaiBtlNoTbl;
/// Groups whose monsters revive by themselves; -1 ends the list.
extern const List<int> reraysSkillUseEmyGroup;

}  // namespace GDAT
}  // namespace seirinki
