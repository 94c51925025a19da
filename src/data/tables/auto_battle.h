#pragma once

#include "data/table.h"

namespace seirinki {

/// A skill that auto-battle casts on members in need of it, or on enemies.
struct SupportChoice {
    int skill;
    int bits;   ///< the battler qualifies while none of them is set
    int order;  ///< 0 highest ATK first, 1 to 3 lowest DEF, AGL or MDEF; 4 to 6 by lot: 5 only the
                ///< caster, 6 only neighbours
    int word;   ///< 0 flags, 1 flags 2, 2 status, 3 flags 3; 4-8 see `auto/skill_choice.cpp`
};

namespace GDAT {

// All lists go from weak to strong. Entry i of the lists for the whole party belongs to entry i of
// those for one member.
extern const List<int> hp_heal_item_tbl;
extern const List<int> all_hp_heal_item_tbl;
extern const List<int> sp_heal_item_tbl;
extern const List<int> all_sp_heal_item_tbl;

extern const List<int> hp_heal_skl_tbl_num;
extern const List<int> zen_hp_heal_skl_tbl;
extern const List<int> revival_item_tbl;
extern const List<int> revival_skl_tbl;
extern const List<int> zen_revival_skl_tbl;

// Effect codes that cure, by ailment. The second list goes by the order of checking; -1 any value.

extern const List<SupportChoice> sup_skill_tbl;
/// Effect codes that auto-battle leaves alone.
extern const List<int> jidou_non_use_skill_kouka_list;

/// Skills that weaken enemies, should members ever cast them by themselves.
extern const List<SupportChoice> stat_skill_tbl;

// Nobody asks for these yet; each says what it is for.
extern const List<int> heel_skill_tbl;            ///< by ailment: effect of a skill that cures it
extern const List<int> heel_skill_other_chk_tbl;  ///< and its strength
extern const List<int> heel_skill_tbl2;           ///< what else would do

}  // namespace GDAT
}  // namespace seirinki
