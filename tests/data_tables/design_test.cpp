#include "data_tables/design.h"

#include <gmock/gmock.h>

#include <algorithm>

namespace seirinki {
namespace {

using testing::Contains;
using testing::HasSubstr;
using testing::IsEmpty;

TEST(Design, HoldsTogether) { EXPECT_THAT(complaints(Design{}), IsEmpty()); }

struct Fault {
    const char* told;  ///< the checker's error message
    void (*make)(Design&);
};

/// Replaces each behaviour script that casts this skill by one that doesn't.
void forget_skill(Design& design, int skill) {
    const auto casts = [&](const BehaviourScript& script) {
        return std::ranges::any_of(script.entries, [&](const BehaviourEntry& entry) {
            return entry.action == behaviour::use_skill && entry.argument == skill;
        });
    };
    const BehaviourScript other = *std::ranges::find_if_not(design.scripts, casts);
    std::ranges::replace_if(design.scripts, casts, other);
}

class DesignFault : public testing::TestWithParam<Fault> {};

TEST_P(DesignFault, IsNamedWithTableAndRow) {
    Design design;
    GetParam().make(design);
    EXPECT_THAT(complaints(design), Contains(HasSubstr(GetParam().told)));
}

INSTANTIATE_TEST_SUITE_P(
    OneARoom, DesignFault,
    testing::Values(
        Fault{"skill_data_tbl 5: unknown range", [](Design& d) { d.skills[5].range = 12; }},
        Fault{"skill_data_tbl 34: has the wrong element",
              [](Design& d) { d.skills[34].elements = 4; }},
        Fault{"skill_data_tbl 279: no enemy casts this skill",
              [](Design& d) { forget_skill(d, 279); }},
        Fault{"sp_skill_master_lv_tbl 3:", [](Design& d) { d.compound_ranks[3][0] = 19; }},
        Fault{"sup_skill_tbl 2: refers to a skill", [](Design& d) { d.support[2].skill = 0; }},
        Fault{"monster_dat_tbl2 30: unknown size", [](Design& d) { d.monsters[30].size = 5; }},
        Fault{"monster_skill_tbl 52: contains skill 7", [](Design& d) { d.skill_sets[52][1] = 7; }},
        Fault{"btl_emy_thk_tbl 2: must end", [](Design& d) { d.scripts[2] = BehaviourScript{}; }},
        Fault{"enemy_stats 31: script ",  // a slime has no skills for a bird's script
              [](Design& d) { d.stats[31].script = d.stats[220].script; }},
        Fault{"enemy_stats 82: calls 連合国兵　一曹 for help",
              [](Design& d) { d.stats[82].skills = d.stats[86].skills; }},
        Fault{"enemy_stats 8: drops item 999", [](Design& d) { d.stats[8].rare_drop = 999; }},
        Fault{"enemy_stats 35: often drops an item", [](Design& d) { d.stats[35].drop = 60; }},
        Fault{"monster_group_tbl 175: monster 2 doesn't fit at position 5",
              [](Design& d) { std::swap(d.groups[175][3], d.groups[175][5]); }},
        Fault{"monster_group_tbl 175: monster 2 doesn't fit at position 3",
              [](Design& d) { d.monsters[2].size = 2; }},
        Fault{"monster_group_tbl 12: contains a monster", [](Design& d) { d.groups[12][1] = 999; }},
        Fault{"map_monster_group_tbl 40:", [](Design& d) { d.area_groups[40][2] = 150; }},
        Fault{"msg_tbl_idx_tbl 4: the speaker", [](Design& d) { d.speeches[4].group = 270; }},
        Fault{"mon_zukan_narabi_tbl2", [](Design& d) { std::ranges::replace(d.book, 67, 68); }},
        Fault{"btlItemDataTbl 37:", [](Design& d) { d.battle_items[37].usable = 200; }},
        Fault{"item_dat_tbl 83: the party can't get",
              [](Design& d) { d.stats[236].rare_drop = -1; }},
        Fault{"item_shop_list 7: item 2 has no price", [](Design& d) { d.prices[2] = -1; }},
        Fault{"gatya_box_table 20: uses the same slot",
              [](Design& d) { d.box[20].slot = d.box[19].slot; }},
        Fault{"panelMissionData 8: has no reward", [](Design& d) { d.missions[8].count = 0; }},
        Fault{"rouletteItemTbl 1: contains an item", [](Design& d) { d.roulette[1].item = 999; }},
        Fault{"init_ply_data 3: can't wear item 66", [](Design& d) { d.members[3].weapon = 4162; }},
        Fault{"jinkei_exp_tbl 5:", [](Design& d) { d.formation_goals[5][1].formation = 21; }}));

}  // namespace
}  // namespace seirinki
