#pragma once

#include "data/table.h"

namespace seirinki {

/// The order in which the targets of a skill are tried.
namespace target_order {
enum : int {
    highest_atk,
    lowest_def,
    lowest_agl,
    lowest_mdef,
    random,
    only_caster,
    only_neighbours
};
}

/// A skill that auto-battle casts on members who need it, or on enemies.
struct SupportChoice {
    int skill;
    int test_value;    ///< bits, a percentage or a state, see `test`
    int target_order;  ///< a value of the namespace `target_order`
    /// Which battlers are possible targets. 0 to 3: those who have none of the bits `test_value` in
    /// 0 = `btl_chr_flg`, 1 = `btl_chr_flg2`, 2 = `btl_chr_stat`, 3 = `btl_chr_flg3`. For 4 to 8,
    /// see `auto/skill_choice.cpp`.
    int test;
};

namespace GDAT {

// All these lists are sorted from weak to strong. Entry i of a list for the whole party corresponds
// to entry i of the list for one member.
extern const List<int> hp_heal_item_tbl;
extern const List<int> all_hp_heal_item_tbl;
extern const List<int> sp_heal_item_tbl;
extern const List<int> all_sp_heal_item_tbl;

extern const List<int> hp_heal_skl_tbl_num;
extern const List<int> zen_hp_heal_skl_tbl;
extern const List<int> revival_item_tbl;
extern const List<int> revival_skl_tbl;
extern const List<int> zen_revival_skl_tbl;

extern const List<SupportChoice> sup_skill_tbl;
/// Effect codes that auto-battle never uses.
extern const List<int> jidou_non_use_skill_kouka_list;

/// Skills that weaken enemies. Auto-battle would cast them, but the list is empty.
extern const List<SupportChoice> stat_skill_tbl;

// Not used yet: everything below.
extern const List<int> heel_skill_tbl;  ///< by ailment: effect code of a skill that cures it
/// By ailment: the strength that the effect in `heel_skill_tbl` must have, -1 = any.
extern const List<int> heel_skill_other_chk_tbl;
extern const List<int> heel_skill_tbl2;  ///< by ailment: other effect codes that cure it

}  // namespace GDAT
}  // namespace seirinki
