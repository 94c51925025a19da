#pragma once

#include "data/table.h"

namespace seirinki {

struct ItemWeight {
    int item;
    int weight;
};

/// Monster `from` calls monster `to`, or turns into it.
struct MonsterChange {
    int from;
    int to;
};

struct EnemyIcon {
    int enemy;
    int icon;
};

/// The line that a monster says in a battle with this monster group.
struct EnemySpeech {
    int monster;
    int group;
    int speech;
};

/// The lines `speech1` to `speech2`, which open a battle with this monster group.
struct BattleSpeech {
    int group;
    int speech1;
    int speech2;
};

namespace GDAT {

// Contents of chest enemies, by box type 0-9. `iwa_tbl` lists the items. `takara_amr_max` is a
// number n: the box can contain each of the first n pieces of armour in `takara_amr_idx_tbl`
// (armour ids - 197).
extern const Table<ItemWeight> iwa_tbl;
extern const List<int> takara_amr_max;
extern const List<int> takara_amr_idx_tbl;

extern const List<MonsterChange> y_mon_idx_tbl;    ///< which monster calls which
extern const List<MonsterChange> uni_mon_idx_tbl;  ///< which monsters merge into which

extern const List<int> mon_icon_tbl;  ///< icons of enemies, indexed by model
extern const List<EnemyIcon> mon_irregular_icon_tbl;
extern const List<int> mon_target_icon_tbl;  ///< icons of targets, indexed by the enemy's size
// Models of enemies and of companions that battles draw mirrored.
extern const List<int> hanten_emy_model_tbl;
extern const List<int> hanten_otomo_model_tbl;

// Percentages by difficulty: easy, normal, hard, very hard.
/// Factor for the highest level of the enemies when the game decides whether the party wins
/// immediately.
extern const List<int> emy_lv_late;
extern const List<int> slv_late;  ///< recommended level of an encounter area

extern const List<EnemySpeech> msg_tbl_idx_tbl;
extern const List<BattleSpeech> fast_msg_tbl;
/// Battles in which a single enemy isn't moved to the centre area.
extern const List<int> not_center_area_btl_no_tbl;

extern const List<int> game_lv_late;  ///< health of a companion in percent, by difficulty

// Not used yet: everything below.
extern const Table<ItemWeight> takara_tbl;  ///< prizes of chest enemies, which never join a battle
/// By box type: how many weapons of `takara_wep_idx_tbl` it can contain.
extern const List<int> takara_wep_max;
extern const List<int> takara_wep_idx_tbl;  ///< the weapons that chest enemies can contain
extern const List<int> non_kara_percent;    ///< chance that a chest enemy contains anything

}  // namespace GDAT
}  // namespace seirinki
