#pragma once

#include "data/table.h"

namespace seirinki {

struct ItemWeight {
    int item;
    int weight;
};

/// `from` calls or becomes `to`.
struct MonsterChange {
    int from;
    int to;
};

struct EnemyIcon {
    int enemy;
    int icon;
};

/// What a monster says in one battle.
struct EnemySpeech {
    int monster;
    int group;
    int speech;
};

/// Lines that open a battle, by kind.
struct BattleSpeech {
    int group;
    int speech1;
    int speech2;
};

namespace GDAT {

// Chest enemies: prizes by box type 0-9 and how many tiers a type opens, for weapons and armour.
extern const Table<ItemWeight> iwa_tbl;
extern const List<int> takara_amr_max;
extern const List<int> takara_amr_idx_tbl;

extern const List<MonsterChange> y_mon_idx_tbl;    ///< who calls whom
extern const List<MonsterChange> uni_mon_idx_tbl;  ///< who merges into whom

extern const List<int> mon_icon_tbl;  ///< by battle image number
extern const List<EnemyIcon> mon_irregular_icon_tbl;
extern const List<int> mon_target_icon_tbl;  ///< by kind of target cursor
// Models that look the other way.
extern const List<int> hanten_emy_model_tbl;
extern const List<int> hanten_otomo_model_tbl;

// Percent by difficulty: easy, normal, hard, very hard.
extern const List<int> emy_lv_late;  ///< highest enemy level, for the battle shortcut
extern const List<int> slv_late;     ///< level of a map area

extern const List<EnemySpeech> msg_tbl_idx_tbl;
extern const List<BattleSpeech> fast_msg_tbl;
/// Battles that leave the centre area free.
extern const List<int> not_center_area_btl_no_tbl;

extern const List<int> game_lv_late;  ///< health of a companion

// Nobody asks for these yet; each says what it is for.
extern const Table<ItemWeight> takara_tbl;  ///< prizes of chests that fight; none joins a battle
extern const List<int> takara_wep_max;  ///< by kind of chest: how many tiers of weapons it opens
extern const List<int> takara_wep_idx_tbl;  ///< those tiers
extern const List<int> non_kara_percent;    ///< chance that it holds anything

}  // namespace GDAT
}  // namespace seirinki
