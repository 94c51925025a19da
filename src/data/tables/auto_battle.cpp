/*
 * Lists the items and skills from which auto-battle picks healing, revival and support. Position
 * carries meaning: it gives the strength, and it pairs a list for one member with the list for the
 * whole party.
 */
#include "data/tables/auto_battle.h"

namespace seirinki::GDAT {

// clang-format off

constexpr List<int> hp_heal_item_tbl{"hp_heal_item_tbl", {0, 1, 2, 3, 4}};

// Item 13 is repeated so that each of the five entries of `hp_heal_item_tbl` has a partner at its
// index.
constexpr List<int> all_hp_heal_item_tbl{"all_hp_heal_item_tbl", {13, 13, 13, 13, 13}};

constexpr List<int> sp_heal_item_tbl{"sp_heal_item_tbl", {5, 6, 7, 8, 9}};

constexpr List<int> all_sp_heal_item_tbl{"all_sp_heal_item_tbl", {14, 14, 14, 14, 14}};

constexpr List<int> hp_heal_skl_tbl_num{"hp_heal_skl_tbl_num", {68, 72, 75, 78, 83}};

constexpr List<int> zen_hp_heal_skl_tbl{"zen_hp_heal_skl_tbl", {109, 116, 121}};

constexpr List<int> revival_item_tbl{"revival_item_tbl", {20, 21}};

constexpr List<int> revival_skl_tbl{"revival_skl_tbl", {80}};

constexpr List<int> zen_revival_skl_tbl{"zen_revival_skl_tbl", {136}};

// The row of skill 20 tries members without bit 4 in `btl_chr_stat`, lowest DEF first. Members who
// already have the bit are left out, so the skill isn't cast on them again.
constexpr List<SupportChoice> sup_skill_tbl{"sup_skill_tbl", {
    {  1, 2, 0, 2},
    {  7, 2, 0, 2},
    { 20, 4, 1, 2},
    { 27, 4, 1, 2},
    { 41, 1, 2, 2},
    { 47, 1, 2, 2},
    {104, 4, 1, 2},
    {108, 8, 3, 2},
    {149, 1, 2, 2},
    {151, 2, 0, 2},
    {153, 4, 1, 2},
}};

constexpr List<int> jidou_non_use_skill_kouka_list{"jidou_non_use_skill_kouka_list", {27, 685}};

constexpr List<int> heel_skill_tbl{"heel_skill_tbl", {731, 731, 731, 21, 21}};

// Tells apart ailments that share effect 731: strength 1 for both poisons, 2 for darkness.
constexpr List<int> heel_skill_other_chk_tbl{"heel_skill_other_chk_tbl", {1, 1, 2, -1, -1}};

constexpr List<int> heel_skill_tbl2{"heel_skill_tbl2", {413, 413, 413, 413, 413}};

// With no rows, a loop over this list ends at once.
constexpr List<SupportChoice> stat_skill_tbl{"stat_skill_tbl", {}};

// clang-format on

}  // namespace seirinki::GDAT
