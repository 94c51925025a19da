#pragma once

#include "data/table.h"

namespace seirinki {

/// Steps between two battles lie between `lower` and `upper` and some luck.
struct EncounterSteps {
    int upper;
    int lower;
};

struct BattleMusic {
    int group;
    int music;
};

namespace GDAT {

/// By monster group. 0-149 are drawn: 0-3 monsters (40, 30, 20 and 10 %), 4-5 lowest and highest
/// number of areas to fill, 6-7 and 8-9 a monster and the most of it. 150-319 are fixed: the
/// monster of each of the nine enemy areas, -1 = nobody.
extern const Table<int> monster_group_tbl;
/// By encounter area 0-70: the monster groups that can meet the party, each equally likely.
extern const Table<int> map_monster_group_tbl;
/// By encounter area: cell 0 is its slot of the monster lure, -1 none.
extern const Table<int> mayose_table;

/// By the map's setting of encounter steps.
extern const List<EncounterSteps> encount_hosuu_tbl;
extern const List<EncounterSteps> sea_encount_hosuu_tbl;
/// By encounter area: the party level that fits it.
extern const List<int> map_monster_lv_tbl;

// By encounter area, two cells: highest number of the chest (or metal) enemy that may join, and
// the number of tries; -1 none.
extern const List<int> takara_set_tbl;
extern const List<int> metal_set_tbl;

/// Groups with a music of their own, in rising order; any other battle plays music 1.
extern const List<BattleMusic> btl_bgm_bos_tbl;

// Groups with a rule of their own; -1 alone is an empty list.
extern const List<int> non_result_btl_tbl;       ///< no result screen
extern const List<int> non_zenmetu_btl_tbl;      ///< losing is no game over
extern const List<int> revivalSkillUseEmyGroup;  ///< the fallen keep their area and may rise again
extern const List<int> quiet_battles;            ///< somebody dear is struck down: nobody cheers
extern const List<int> damageCutEmyGroup;        ///< enemies cover those behind them
extern const List<int> magicDamageHalfGroup;     ///< energy does half its damage
/// Monsters at whose turns the fallen enemies count another turn.
extern const List<int> mon_no_tbl;

// Nobody asks for these yet; each says what it is for.
/// Battles whose golems keep all their HP; 999 ends the list.
extern const List<int> golemHpReigaiBtlNoTbl;
/// Groups that rise again by themselves; -1 ends the list.
extern const List<int> reraysSkillUseEmyGroup;

}  // namespace GDAT
}  // namespace seirinki
