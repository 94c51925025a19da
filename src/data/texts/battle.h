#pragma once

#include "data/texts/fixed_text.h"

namespace seirinki {

/// Hints on how to learn a formation. `later` reveals more, and is used from a certain point of the
/// story on. {0} is replaced by a number of battles.
struct FormationHint {
    Lines<3> initial;
    Lines<3> later;
};

namespace GDAT {

/// By speech number: what a battler says in a battle.
extern const List<std::string_view> btl_msg_tbl;

// Explanations of the symbols next to enemies, see `enemy_description`.
/// The beginning of a sentence about an enemy's plan ("次は、"), then its endings, by symbol.
extern const List<std::string_view> btl_plan_str;
extern const List<std::string_view> btl_reach_str;     ///< targets: one, a row, a column, all
extern const List<std::string_view> btl_state_str;     ///< texts for states, then for ailments
extern const List<std::string_view> btl_ailment_str;   ///< as in `stat_darw_list`
extern const List<std::string_view> btl_value_str;     ///< AGL, ATK, DEF, MND
extern const List<std::string_view> btl_sign_end_str;  ///< endings: ill, raised, lowered, immune

// The arena. By cup 1-4, row 0 is empty.
extern const Table<std::string_view>
    arena_str_tbl;  ///< not used yet: four ranks with their fees, and "no"
extern const Table<std::string_view> arena_lv_str_tbl;  ///< the level that each rank requires
/// Indexed by the number of battles won.
extern const List<std::string_view> arena_win_num_str_tbl;
/// Names of the teams, at trial level x 3 + team.
extern const List<std::string_view> tougijyou_emy_grp_name;

extern const List<FormationHint> jinkei_learning_str_tbl;  ///< indexed by formation

}  // namespace GDAT
}  // namespace seirinki
