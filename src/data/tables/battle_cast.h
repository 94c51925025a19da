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

/// The two lines that open a battle with this monster group.
struct BattleSpeech {
    int group;
    int speech1;
    int speech2;
};

namespace GDAT {

// Chest enemies, by box type 0-9: the prizes, and the number of armour tiers that a box can
// contain.
extern const Table<ItemWeight> iwa_tbl;
extern const List<int> takara_amr_max;
extern const List<int> takara_amr_idx_tbl;

extern const List<MonsterChange> y_mon_idx_tbl;    ///< which monster calls which
extern const List<MonsterChange> uni_mon_idx_tbl;  ///< which monsters merge into which

extern const List<int> mon_icon_tbl;  ///< by battle image number
extern const List<EnemyIcon> mon_irregular_icon_tbl;
extern const List<int> mon_target_icon_tbl;  ///< by kind of target cursor
// Models that face the opposite direction.
extern const List<int> hanten_emy_model_tbl;
extern const List<int> hanten_otomo_model_tbl;

// Percentages by difficulty: easy, normal, hard, very hard.
extern const List<int> emy_lv_late;  ///< highest enemy level, for the battle shortcut
extern const List<int> slv_late;     ///< level of a map area

extern const List<EnemySpeech> msg_tbl_idx_tbl;
extern const List<BattleSpeech> fast_msg_tbl;
/// Battles in which the centre area stays empty.
extern const List<int> not_center_area_btl_no_tbl;

extern const List<int> game_lv_late;  ///< health of a companion

// Not used yet.
extern const Table<ItemWeight> takara_tbl;  ///< prizes of chest enemies; none joins a battle
extern const List<int> takara_wep_max;  ///< by box type: how many tiers of weapons it can contain
extern const List<int> takara_wep_idx_tbl;  ///< those tiers
extern const List<int> non_kara_percent;    ///< chance that a chest enemy contains anything

}  // namespace GDAT
}  // namespace seirinki
