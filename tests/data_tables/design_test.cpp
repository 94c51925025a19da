/*
 * Tests `find_table_errors` from two sides: unchanged tables must give no line, and each planted
 * fault must give a line with its message. A parameterised case builds its own DesignTables,
 * applies one fault and runs the checker over the whole set, so cases can't affect each other. The
 * first test matters for the second: if the unchanged tables had errors, a fault's message could
 * be there before the fault was applied.
 */
#include "data_tables/design.h"

#include <gmock/gmock.h>

#include <algorithm>

namespace seirinki {
namespace {

using testing::Contains;
using testing::HasSubstr;
using testing::IsEmpty;

TEST(DesignTables, HaveNoErrors) { EXPECT_THAT(find_table_errors(DesignTables{}), IsEmpty()); }

// The message is matched as a substring, so a case can give just the start of a line, such as
// "btlItemDataTbl 37:", and leave the rest of the wording open.
struct Fault {
    const char* message;  ///< the checker's error message
    // A plain function pointer, so the lambdas can't capture anything and carry their row numbers
    // in their bodies.
    void (*apply)(DesignTables&);
};

/// Replaces each behaviour script that casts this skill by one that doesn't.
void remove_casters(DesignTables& design, int skill) {
    const auto casts = [&](const BehaviourScript& script) {
        // The argument counts only together with the `use_skill` action; the same number after
        // another action isn't a cast.
        return std::ranges::any_of(script.entries, [&](const BehaviourEntry& entry) {
            return entry.action == behaviour::use_skill && entry.argument == skill;
        });
    };
    // Needs at least one script that doesn't cast the skill, because the search result is
    // dereferenced unchecked. It is copied before the scripts are overwritten in place. Replacing
    // scripts instead of erasing them keeps the row numbers that the enemy stats refer to.
    const BehaviourScript other = *std::ranges::find_if_not(design.scripts, casts);
    std::ranges::replace_if(design.scripts, casts, other);
}

class DesignFault : public testing::TestWithParam<Fault> {};

TEST_P(DesignFault, IsReportedWithTableAndRow) {
    DesignTables design;
    GetParam().apply(design);
    // One fault may upset several rows, so other lines are allowed beside the expected one.
    EXPECT_THAT(find_table_errors(design), Contains(HasSubstr(GetParam().message)));
}

// The row numbers rely on the present contents of the tables and must follow when rows move. Some
// rules are broken from both sides: group 175 fails once because its entries 3 and 5 are swapped,
// and once because monster 2 gets size 2 while the group stays the same.
INSTANTIATE_TEST_SUITE_P(
    OneARoom, DesignFault,
    testing::Values(
        Fault{"skill_data_tbl 5: unknown range", [](DesignTables& d) { d.skills[5].range = 12; }},
        Fault{"skill_data_tbl 34: has the wrong element",
              [](DesignTables& d) { d.skills[34].elements = 4; }},
        Fault{"skill_data_tbl 279: no enemy casts this skill",
              [](DesignTables& d) { remove_casters(d, 279); }},
        Fault{"sp_skill_master_lv_tbl 3:", [](DesignTables& d) { d.compound_ranks[3][0] = 19; }},
        Fault{"sup_skill_tbl 2: refers to a skill",
              [](DesignTables& d) { d.support[2].skill = 0; }},
        Fault{"monster_dat_tbl2 30: unknown size",
              [](DesignTables& d) { d.monsters[30].size = 5; }},
        Fault{"monster_skill_tbl 52: contains skill 7",
              [](DesignTables& d) { d.skill_sets[52][1] = 7; }},
        Fault{"btl_emy_thk_tbl 2: must end",
              [](DesignTables& d) { d.scripts[2] = BehaviourScript{}; }},
        Fault{"enemy_stats 31: script ",  // a slime has no skills for a bird's script
              [](DesignTables& d) { d.stats[31].script = d.stats[220].script; }},
        Fault{"enemy_stats 82: calls 連合国兵　一曹 for help",
              [](DesignTables& d) { d.stats[82].skills = d.stats[86].skills; }},
        Fault{"enemy_stats 8: drops item 999", [](DesignTables& d) { d.stats[8].rare_drop = 999; }},
        Fault{"enemy_stats 35: often drops an item",
              [](DesignTables& d) { d.stats[35].drop = 60; }},
        Fault{"monster_group_tbl 175: monster 2 doesn't fit at position 5",
              [](DesignTables& d) { std::swap(d.groups[175][3], d.groups[175][5]); }},
        Fault{"monster_group_tbl 175: monster 2 doesn't fit at position 3",
              [](DesignTables& d) { d.monsters[2].size = 2; }},
        Fault{"monster_group_tbl 12: contains a monster",
              [](DesignTables& d) { d.groups[12][1] = 999; }},
        Fault{"map_monster_group_tbl 40:", [](DesignTables& d) { d.area_groups[40][2] = 150; }},
        Fault{"msg_tbl_idx_tbl 4: the speaker", [](DesignTables& d) { d.speeches[4].group = 270; }},
        Fault{"mon_zukan_narabi_tbl2",
              [](DesignTables& d) { std::ranges::replace(d.monster_book, 67, 68); }},
        Fault{"btlItemDataTbl 37:", [](DesignTables& d) { d.battle_items[37].usable = 200; }},
        Fault{"item_dat_tbl 83: the party can't get",
              [](DesignTables& d) { d.stats[236].rare_drop = -1; }},
        Fault{"item_shop_list 7: item 2 has no price", [](DesignTables& d) { d.prices[2] = -1; }},
        Fault{"gatya_box_table 20: uses the same slot",
              [](DesignTables& d) { d.gacha_prizes[20].slot = d.gacha_prizes[19].slot; }},
        Fault{"panelMissionData 8: has no reward",
              [](DesignTables& d) { d.missions[8].count = 0; }},
        Fault{"rouletteItemTbl 1: contains an item",
              [](DesignTables& d) { d.roulette[1].item = 999; }},
        Fault{"init_ply_data 3: can't wear item 66",
              [](DesignTables& d) { d.members[3].weapon = 4162; }},
        Fault{"jinkei_exp_tbl 5:",
              [](DesignTables& d) { d.formation_goals[5][1].formation = 21; }}));

}  // namespace
}  // namespace seirinki
