#pragma once

#include "data/texts/lines.h"

namespace seirinki {

/// How to learn a formation; `later` tells more, from some point of the story on. {0} is a number
/// of battles.
struct FormationHint {
    Lines<3> early;
    Lines<3> later;
};

namespace GDAT {

/// By speech: who says what in a battle.
extern const List<std::string_view> btl_msg_tbl;

// What the signs of enemies mean, see `words_about`.
extern const List<std::string_view> btl_plan_str;      ///< how it begins, then by sign
extern const List<std::string_view> btl_reach_str;     ///< one, across, a rank, all
extern const List<std::string_view> btl_state_str;     ///< by state
extern const List<std::string_view> btl_ailment_str;   ///< as in `stat_darw_list`
extern const List<std::string_view> btl_value_str;     ///< AGL, ATK, DEF, MND
extern const List<std::string_view> btl_sign_end_str;  ///< ill, raised, lowered, immune

// The arena. By cup 1-4, row 0 is empty.
extern const Table<std::string_view>
    arena_str_tbl;  ///< its four ranks with their fee, and no; scripts ask
extern const Table<std::string_view> arena_lv_str_tbl;       ///< the level that each rank asks for
extern const List<std::string_view> arena_win_num_str_tbl;   ///< by battles won
extern const List<std::string_view> tougijyou_emy_grp_name;  ///< by rank x 3 + team

extern const List<FormationHint> jinkei_learning_str_tbl;  ///< by formation

}  // namespace GDAT
}  // namespace seirinki
