/*
 * Checks the game's design tables against each other and returns one line of text for each broken
 * rule it finds. find_table_errors passes one TableErrors collector through the check functions,
 * which add to it and carry on, so a single run can list errors from many tables. Because a bad
 * reference is reported but doesn't stop the run, many checks test an index with has_row before
 * they look up a row. Some rules combine tables, such as scripts with skill sets or groups with
 * monster sizes. Others compare DesignTables with global tables in GDAT, MSTR, ISTR and SYSDAT,
 * which aren't passed in.
 */
#include <algorithm>
#include <array>
#include <bitset>
#include <cstdlib>
#include <set>

#include "battle/actions/skill_properties.h"
#include "battle/flow/enemy_areas.h"
#include "battle/flow/targets.h"
#include "data/engine/treasure.h"
#include "data/tables/ailments.h"
#include "data/tables/battle_items.h"
#include "data/tables/elements.h"
#include "data/texts/battle.h"
#include "data/texts/items.h"
#include "data/texts/names.h"
#include "data_tables/design.h"
#include "party/item_ids.h"
#include "party/skills.h"

namespace seirinki {
namespace {

constexpr int kNoSkill = 999;
constexpr int kEnemySkillSlots = 5;
/// Monster groups below this one are for random encounters, and their members are picked at random.
constexpr int kFirstFixedGroup = 150;

// Collects error lines in the order in which the checks find them. An error never ends a check by
// itself, so a caller that can't go on with a bad value has to return or continue after reporting
// it.
class TableErrors {
  public:
    /// Reports an error unless `is_valid` is true.
    void expect(bool is_valid, std::string_view table, std::size_t row,
                const std::string& message) {
        // The caller has already built the message by now, even for a valid row, so whatever the
        // message looks up must exist in both cases.
        if (!is_valid)
            lines_.push_back(std::string(table) + " " + std::to_string(row) + ": " + message);
    }
    // Can be called only on an rvalue, because it moves the lines out and leaves the collector
    // without them.
    std::vector<std::string> lines() && { return std::move(lines_); }

  private:
    std::vector<std::string> lines_;
};

template <class Row>
bool has_row(const std::vector<Row>& rows, int id) {
    // The size is cast to int so that both sides are signed. An id of -1, which tables here use
    // for none, gives false, and so does an id equal to the size.
    return id >= 0 && id < static_cast<int>(rows.size());
}

bool is_one_of(int value, std::initializer_list<int> values) {
    return std::ranges::find(values, value) != values.end();
}

// ---- skills

bool is_known_type(int type) {
    using namespace skill_type;
    return is_one_of(type,
                     {damage, multi_damage, multi_strike, multi_strike_area, strike, combined,
                      weaken_strike, weaken, heal, heal_strike, strengthen, special, passive});
}

/// Whether this is one of the ranges that skills use.
bool is_known_range(int range) {
    using namespace range_code;
    return is_one_of(range, {single, self, two_front_rows, column, outer_columns, row, outer_pairs,
                             cross, long_cross, neighbours, pair_in_row, pair_in_column, block,
                             side, everyone, front_rows, ring, diagonal_cross, two_columns});
}

// Checks one row of the skill table. The id matters as much as the row, since ranges of ids mark
// the kinds of skills: compound, break and enemy skills have rules of their own.
void check_skill(const DesignTables& design, int id, TableErrors& out) {
    const SkillRow& skill = design.skills[id];
    const auto expect = [&](bool fine, const char* what) {
        out.expect(fine, "skill_data_tbl", id, what);
    };
    expect(is_known_type(skill.type), "unknown type");
    expect(is_known_range(skill.range), "unknown range");
    expect(skill.hits >= 1 && skill.hits <= 10, "must have 1 to 10 hits");
    // Elements are bits that can be combined. With dark as the highest bit, 2 * dark is the first
    // value beyond every combination.
    expect(skill.elements >= 0 && skill.elements < 2 * elements::dark, "unknown element");
    expect(skill.type != skill_type::passive || skill.cost == 0,
           "a passive skill must cost nothing");
    // Relies on the numeric order of the type codes: every type up to strike counts as dealing
    // damage, so a new type with a lower code would need power too. Draining skills are exempt,
    // whatever their type.
    const bool deals = skill.type <= skill_type::strike || skill.type == skill_type::heal;
    const bool needs_power = deals && skill.effect1 != SkillCode::drain;
    expect(!needs_power || skill.power > 0, "deals damage or heals, but has no power");
    constexpr int kSkillsPerElement = 17;
    constexpr std::array kElementOrder{elements::fire,  elements::water, elements::wind,
                                       elements::earth, elements::light, elements::dark};
    // Integer division finds the group: ids 0 to 16 give index 0, fire, and id 20 gives 20 / 17 =
    // 1, water. A skill inserted in the middle would shift the later ones, so that some land in
    // the wrong group.
    if (id < kFirstCompoundSkill)
        expect(skill.elements == kElementOrder[id / kSkillsPerElement],
               "has the wrong element: each group of 17 skills has its own");
    if (id < kFirstBreakSkill)
        expect(skill.learn_rank >= 2 && skill.learn_rank <= 99,
               "must be learned at a rank from 2 to 99");
    if (IsBreakSkill(id))
        expect(skill.cost >= 1 && skill.cost <= 3, "must cost 1 to 3 bars of the break gauge");
    // These skills make a battler's next turn come sooner. The caster has no next turn yet, so they
    // would have no effect on the caster.
    const bool hastens =
        skill.effect1 == SkillCode::haste || skill.effect1 == SkillCode::immediate_turn;
    expect(!hastens || IsNonMeSkill(id),
           "makes the target's next turn come sooner, so it must not be usable on the caster, who "
           "has no next turn yet");
    // Fallen enemies have left their areas, so that only skills for a whole side reach them.
    if (id >= kPartySkills && skill.effect1 == SkillCode::revival)
        expect(skill.range == range_code::side,
               "must have the range of a whole side, to reach fallen enemies");
}

void check_skills(const DesignTables& design, TableErrors& out) {
    for (std::size_t id = 0; id < design.skills.size(); ++id) check_skill(design, id, out);
    for (std::size_t row = 0; row < design.compound_ranks.size(); ++row) {
        // Row 0 belongs to the first compound skill, row 1 to the next. The bits come from the
        // columns with a rank above 0: ranks in columns 0 and 2 give 0b101, so the skill's
        // elements must be 5. The order of the columns therefore has to match the order of the
        // element bits.
        int elements = 0;
        for (std::size_t element = 0; element < 6; ++element) {
            if (design.compound_ranks[row][element] > 0) elements |= 1 << element;
        }
        out.expect(design.skills[kFirstCompoundSkill + row].elements == elements,
                   "sp_skill_master_lv_tbl", row,
                   "must require ranks in exactly the elements that the skill has");
    }
    for (std::size_t row = 0; row < design.support.size(); ++row) {
        const bool known = has_row(design.skills, design.support[row].skill);
        // An unknown skill gets the type -1, so the check below reports it without reading past
        // the table.
        const int type = known ? design.skills[design.support[row].skill].type : -1;
        out.expect(is_one_of(type, {skill_type::strengthen, skill_type::special}), "sup_skill_tbl",
                   row, "refers to a skill that isn't a support skill");
    }
}

// ---- monsters

void check_monsters(const DesignTables& design, TableErrors& out) {
    for (std::size_t id = 0; id < design.monsters.size(); ++id) {
        const MonsterKind& kind = design.monsters[id];
        out.expect(!MSTR::monster_name_tbl[id].empty(), "monster_dat_tbl2", id, "has no name");
        out.expect(kind.model() <= 50 && kind.texture() <= 9, "monster_dat_tbl2", id,
                   "unknown look");
        using namespace enemy_size;
        out.expect(is_one_of(kind.size,
                             {single, block, all_areas, row, column, pair_in_row, pair_in_column}),
                   "monster_dat_tbl2", id, "unknown size");
        out.expect(kind.level >= 1 && kind.level <= 999, "monster_dat_tbl2", id,
                   "must have a level from 1 to 999");
        out.expect(kind.element >= 0 && kind.element <= 6, "monster_dat_tbl2", id,
                   "unknown element");
    }
    for (std::size_t row = 0; row < design.skill_sets.size(); ++row) {
        // A slot holds either the filler 999 or an enemy skill. Party skills are rejected, because
        // enemy skills start at kPartySkills.
        for (const int skill : design.skill_sets[row]) {
            out.expect(
                skill == kNoSkill || (skill >= kPartySkills && has_row(design.skills, skill)),
                "monster_skill_tbl", row,
                "contains skill " + std::to_string(skill) + ", which isn't an enemy skill");
        }
    }
}

/// By code of an action in `btl_emy_act_tbl`: the skill slots that it needs, as bits.
constexpr std::array<unsigned, 12> kNeededSlots{
    0,                                            // attacks
    0,                                            // flees
    0b00001,                                      // any skill
    0b00001, 0b00010, 0b00100, 0b01000, 0b10000,  // the skill in one slot
    0b11111,                                      // all skills, one after the other
    0b01111,                                      // the first four skills, one after the other
    0b11000,                                      // the fourth skill now, the fifth next time
    0b01010,                                      // the fourth skill now, the second next time
};

/// Returns the skill slots that a row of actions may use.
std::bitset<kEnemySkillSlots> usable_skill_slots(int action_row) {
    // Combines the needs of every action in the row, whatever its chance. A row with the codes 4
    // and 6 gives 0b00010 | 0b01000 = 0b01010, the second and fourth slots. A code beyond the 12
    // entries makes at() throw.
    std::bitset<kEnemySkillSlots> slots;
    for (const ChanceCode& chance : GDAT::btl_emy_act_tbl[action_row])
        slots |= kNeededSlots.at(static_cast<std::size_t>(chance.code));
    return slots;
}

/// Checks that monsters who call for help get monsters of about their own level.
void check_called_monsters(const DesignTables& design, std::size_t id, TableErrors& out) {
    constexpr int kAFewRegions = 20;
    const auto& friends = GDAT::y_mon_idx_tbl;
    const auto row = std::ranges::find(friends, static_cast<int>(id), &MonsterChange::from);
    // Skill sets are numbered from 1 in the stats, so 0 means none and becomes -1, which has_row
    // rejects.
    const int set = design.stats[id].skills - 1;
    // A set that doesn't exist is reported by check_behaviour, so nothing is added here.
    if (row == friends.end() || !has_row(design.skill_sets, set)) return;
    const bool calls = std::ranges::any_of(design.skill_sets[set], [](int skill) {
        return skill_row(skill).effect1 == SkillCode::reinforcements;
    });
    // The direction doesn't matter: a monster of level 40 may call one of level 20 or 60, but
    // level 61 is 21 apart and is reported.
    const int apart = design.monsters[row->to].level - design.monsters[id].level;
    out.expect(!calls || std::abs(apart) <= kAFewRegions, "enemy_stats", id,
               "calls " + std::string(MSTR::monster_name_tbl[row->to]) +
                   " for help, but their levels differ too much");
}

/// Checks that a monster's script and skill set exist, and that the script uses no skill that the
/// monster lacks.
void check_behaviour(const DesignTables& design, std::size_t id, TableErrors& out) {
    constexpr int kLastActionRow = 100;
    const EnemyStats& stats = design.stats[id];
    const int script = stats.script;
    out.expect(has_row(design.scripts, script), "enemy_stats", id,
               "refers to a script that doesn't exist");
    const int set = stats.skills - 1;
    out.expect(set == -1 || has_row(design.skill_sets, set), "enemy_stats", id,
               "refers to a skill set that doesn't exist");
    // The errors above don't stop the function, so it has to leave here before it indexes the
    // scripts.
    if (!has_row(design.scripts, script)) return;
    int skill_count = 0;
    if (has_row(design.skill_sets, set)) {
        // Counts the filled slots. They must come first in the set, because the loop below takes
        // every slot from skill_count on as empty. With two skills and three times 999 the count
        // is 2, and an action row that needs 0b01111 is reported twice, for slots 2 and 3. Without
        // a skill set the count stays 0, so the script may use no slot at all.
        skill_count = kEnemySkillSlots - std::ranges::count(design.skill_sets[set], kNoSkill);
    }
    for (const BehaviourEntry& entry : design.scripts[script].entries) {
        // Actions above 100 are not looked up in btl_emy_act_tbl, so they must not reach
        // usable_skill_slots.
        if (entry.action > kLastActionRow) continue;  // an event
        for (int slot = skill_count; slot < kEnemySkillSlots; ++slot) {
            out.expect(!usable_skill_slots(entry.action)[slot], "enemy_stats", id,
                       "script " + std::to_string(script) + " uses skill slot " +
                           std::to_string(slot) + ", which is empty");
        }
    }
}

void check_scripts(const DesignTables& design, TableErrors& out) {
    for (std::size_t row = 0; row < design.scripts.size(); ++row) {
        const auto& entries = design.scripts[row].entries;
        // An empty script gets a default entry here, so that nothing is read before its start. The
        // size is tested again below, so this entry never counts as a proper ending.
        const BehaviourEntry last = entries.size() > 0 ? *(entries.end() - 1) : BehaviourEntry{};
        // The last entry has to apply when no earlier condition holds. Its action must be a row of
        // btl_emy_act_tbl or use_skill; other codes don't count as an ending.
        const bool ends =
            entries.size() > 0 && last.condition == behaviour::always &&
            (last.action < GDAT::btl_emy_act_tbl.size() || last.action == behaviour::use_skill);
        out.expect(ends, "btl_emy_thk_tbl", row, "must end with an action that has no condition");
        for (const BehaviourEntry& entry : entries) {
            const bool casts = is_one_of(entry.action, {behaviour::cast_now, behaviour::use_skill});
            // Some skills aren't in the table, such as counterattacks.
            const bool known = has_row(design.skills, entry.argument) ||
                               skill_row(entry.argument).effect1 != SkillCode::none;
            out.expect(!casts || known, "btl_emy_thk_tbl", row, "casts an unknown skill");
            out.expect(
                entry.action != behaviour::speak || entry.argument < GDAT::btl_msg_tbl.size(),
                "btl_emy_thk_tbl", row, "says a line that doesn't exist");
        }
    }
}

/// Checks that each enemy skill is cast by some monster: players would never see the others.
void check_casters(const DesignTables& design, TableErrors& out) {
    // A skill counts as soon as it stands in a set that some monster has, or a monster's script
    // names it in a use_skill entry. Starting from the stats, rather than from the sets and
    // scripts themselves, leaves out those that no monster refers to.
    std::set<int> cast;
    for (const EnemyStats& stats : design.stats) {
        if (has_row(design.skill_sets, stats.skills - 1)) {
            const auto& skills = design.skill_sets[stats.skills - 1];
            cast.insert(skills.begin(), skills.end());
        }
        if (!has_row(design.scripts, stats.script)) continue;
        for (const BehaviourEntry& entry : design.scripts[stats.script].entries) {
            if (entry.action == behaviour::use_skill) cast.insert(entry.argument);
        }
    }
    for (std::size_t id = kPartySkills; id < design.skills.size(); ++id) {
        out.expect(cast.contains(static_cast<int>(id)), "skill_data_tbl", id,
                   "no enemy casts this skill");
    }
}

void check_stats(const DesignTables& design, TableErrors& out) {
    // The same id stands for the same monster in both tables, so a monster added to one needs a
    // row in the other.
    out.expect(design.stats.size() == design.monsters.size(), "enemy_stats", design.stats.size(),
               "must have one row for each monster");
    for (std::size_t id = 0; id < design.stats.size(); ++id) {
        check_behaviour(design, id, out);
        check_called_monsters(design, id, out);
        const EnemyStats& stats = design.stats[id];
        out.expect(stats.hp > 0, "enemy_stats", id, "has no HP");
        for (const int item : {stats.drop, stats.rare_drop, stats.best_drop}) {
            out.expect(item == -1 || has_row(design.items, item), "enemy_stats", id,
                       "drops item " + std::to_string(item) + ", which doesn't exist");
        }
        // The highest price of an item that enemies often drop. With a higher price, a single
        // battle would pay for everybody's equipment.
        constexpr int kDearest = 12'000;
        // Applies to the common drop alone; rare_drop and best_drop may be worth more than 12,000.
        out.expect(!has_row(design.prices, stats.drop) || design.prices[stats.drop] <= kDearest,
                   "enemy_stats", id, "often drops an item that sells for too much");
    }
}

// ---- groups

/// Returns the areas that a monster of this size covers if it stands on the area `anchor`, as bits,
/// or 0 if it would stick out.
int footprint(int size, int anchor) {
    // The nine areas are numbered 0 to 8 in rows of three, and bit n stands for area n. The anchor
    // is the monster's lowest-numbered area, so its footprint extends from there to the right and
    // into the later rows.
    const bool is_in_last_column = anchor % 3 == 2, is_in_last_row = anchor >= 6;
    switch (size) {
        case enemy_size::block:
            // 0b11011 is areas 0, 1, 3 and 4. Anchor 1 shifts it to 0b110110, areas 1, 2, 4 and 5,
            // while anchor 2 would wrap into the next row and gives 0.
            return is_in_last_column || is_in_last_row ? 0 : 0b11011 << anchor;
        case enemy_size::all_areas:
            return anchor == 0 ? 0b111111111 : 0;
        case enemy_size::row:
            return anchor % 3 == 0 ? 0b111 << anchor : 0;
        case enemy_size::column:
            return anchor < 3 ? 0b1001001 << anchor : 0;
        case enemy_size::pair_in_row:
            return is_in_last_column ? 0 : 0b11 << anchor;
        case enemy_size::pair_in_column:
            return is_in_last_row ? 0 : 0b1001 << anchor;
        default:
            return 1 << anchor;
    }
}

void check_fixed_group(const DesignTables& design, std::size_t group, TableErrors& out) {
    // Gathers the areas taken so far. Two blocks at the anchors 0 and 1 give 0b011011 and
    // 0b110110, which share 0b010010, so the second one is reported.
    int covered_areas = 0;
    for (std::size_t area = 0; area < design.groups[group].size(); ++area) {
        const int monster = design.groups[group][area];
        // -1 says only that no monster is anchored here; a bigger one may still cover the area.
        if (monster == -1) continue;
        out.expect(has_row(design.monsters, monster), "monster_group_tbl", group,
                   "contains a monster that doesn't exist");
        if (!has_row(design.monsters, monster)) continue;
        const int areas = footprint(design.monsters[monster].size, area);
        out.expect(areas != 0 && (covered_areas & areas) == 0, "monster_group_tbl", group,
                   "monster " + std::to_string(monster) + " doesn't fit at position " +
                       std::to_string(area));
        covered_areas |= areas;
    }
    out.expect(covered_areas != 0, "monster_group_tbl", group, "contains no monster");
}

/// A row of `monster_group_tbl` for random encounters.
struct RandomGroup {
    struct Limit {
        int monster, max_count;
    };
    std::array<int, 4> monsters;  ///< the members are picked from these; -1 = none
    // Counted in enemy areas, not in monsters: a single block takes four.
    int min_areas, max_areas;
    std::array<Limit, 2> limits;
};

// Checks a group whose members are picked at random. Unlike in a fixed group, the cells are not
// positions: they hold four monsters, the lowest and highest number of areas, then two pairs of a
// monster and its limit. A row that starts with 12, 15, -1, -1, 2, 5, 15, 1 picks from the
// monsters 12 and 15, fills 2 to 5 areas and takes 15 at most once.
void check_random_group(const DesignTables& design, std::size_t row, TableErrors& out) {
    const std::vector<int>& cells = design.groups[row];
    out.expect(cells.size() == 10, "monster_group_tbl", row, "must have 10 cells");
    // The unpacking below reads cells 0 to 9, so a row of another length ends here.
    if (cells.size() != 10) return;
    const RandomGroup group{{cells[0], cells[1], cells[2], cells[3]},
                            cells[4],
                            cells[5],
                            {{{cells[6], cells[7]}, {cells[8], cells[9]}}}};
    out.expect(group.monsters[0] >= 0, "monster_group_tbl", row, "contains no monster");
    out.expect(group.min_areas >= 1 && group.min_areas <= group.max_areas && group.max_areas <= 9,
               "monster_group_tbl", row, "must fill 1 to 9 enemy areas");
    for (const int monster : group.monsters) {
        if (monster == -1) continue;
        out.expect(has_row(design.monsters, monster), "monster_group_tbl", row,
                   "contains a monster that doesn't exist");
        if (!has_row(design.monsters, monster)) continue;
        // Two monsters of four areas each never fit side by side.
        const bool is_big = design.monsters[monster].size == enemy_size::block;
        const bool is_limited =
            std::ranges::any_of(group.limits, [&](const RandomGroup::Limit& limit) {
                return limit.monster == monster && limit.max_count == 1;
            });
        // A big monster passes if a limit holds it to one or if the group never exceeds 4 areas,
        // which a single block already fills. With a maximum of 5 areas and no such limit, it is
        // reported.
        out.expect(!is_big || is_limited || group.max_areas <= 4, "monster_group_tbl", row,
                   "must limit its big monsters to one, because two may not fit");
    }
}

void check_groups(const DesignTables& design, TableErrors& out) {
    for (std::size_t group = 0; group < design.groups.size(); ++group) {
        if (group < kFirstFixedGroup)
            check_random_group(design, group, out);
        else
            check_fixed_group(design, group, out);
    }
    for (std::size_t area = 0; area < design.area_groups.size(); ++area) {
        for (const int group : design.area_groups[area]) {
            out.expect(group >= 0 && group < kFirstFixedGroup, "map_monster_group_tbl", area,
                       "refers to monster group " + std::to_string(group) +
                           ", but only groups 0 to 149 are for random encounters");
        }
    }
    for (std::size_t row = 0; row < design.speeches.size(); ++row) {
        const auto& [monster, group, speech] = design.speeches[row];
        out.expect(
            has_row(design.groups, group) && std::ranges::count(design.groups[group], monster),
            "msg_tbl_idx_tbl", row, "the speaker isn't in this group of monsters");
    }
}

/// Checks that the monsters of a region are listed under its heading in the monster book.
void check_book(const DesignTables& design, TableErrors& out) {
    // Negative entries are headings and count down: the first must be -2, the next -3. The
    // expected number moves on after each heading, right or wrong, so one mistyped heading gives a
    // single error, but a missing one also puts the later ones out of step.
    int heading = -2;
    for (std::size_t at = 0; at < design.monster_book.size(); ++at) {
        const int entry = design.monster_book[at];
        if (entry >= 0) {
            out.expect(has_row(design.monsters, entry), "mon_zukan_narabi_tbl2", at,
                       "contains a monster that doesn't exist");
            continue;
        }
        out.expect(entry == heading--, "mon_zukan_narabi_tbl2", at,
                   "the headings are out of order");
    }
    for (int area = 0; area < GDAT::monsterGroupZukanIdxTbl.size(); ++area) {
        const int start = GDAT::monsterGroupZukanIdxTbl[area];
        // 0 skips the area, so a heading at position 0 of the book can't be referred to.
        if (start == 0) continue;
        // The start is the position of the heading itself. Its section runs from the entry after
        // it to the next negative entry or the end of the book.
        const auto first = design.monster_book.begin() + start + 1;
        const auto last =
            std::find_if(first, design.monster_book.end(), [](int id) { return id < 0; });
        for (const int group : design.area_groups[area]) {
            // Only cells 0 to 3 of a random group name the monsters to pick from; the later cells
            // hold area counts and limits.
            for (int cell = 0; cell < 4; ++cell) {
                const int monster = design.groups[group][cell];
                out.expect(monster == -1 || std::find(first, last, monster) != last,
                           "mon_zukan_narabi_tbl2", start,
                           "lists monster " + std::to_string(monster) +
                               " under the heading of another region");
            }
        }
    }
}

// ---- things

void check_items(const DesignTables& design, TableErrors& out) {
    for (std::size_t id = 0; id < design.battle_items.size(); ++id) {
        // The tables must agree in both directions: an item with the battle trait needs a usable
        // value other than -1, and one without the trait must have -1.
        const bool battle = (design.items[id].traits & item_trait::battle_use) != 0;
        out.expect(battle == (design.battle_items[id].usable != -1), "btlItemDataTbl", id,
                   "item_dat_tbl and btlItemDataTbl disagree on whether battles can use it");
    }
}

void check_shops(const DesignTables& design, TableErrors& out) {
    for (std::size_t shop = 0; shop < design.shops.size(); ++shop) {
        // Starts below 0 so that the first list may have level 0. The comparison is strict, so two
        // lists with the same level are an error too.
        int level = -1;
        for (const ShopStock& stock : design.shops[shop]) {
            out.expect(
                stock.level > level, "item_shop_list", shop,
                "its lists of goods must be in the order in which the story makes them available");
            level = stock.level;
            for (const ShopGood& good : stock.goods) {
                // An item beyond the price table is reported in the same way as one with a price
                // of 0.
                const bool priced =
                    has_row(design.prices, good.item) && design.prices[good.item] > 0;
                out.expect(priced, "item_shop_list", shop,
                           "item " + std::to_string(good.item) + " has no price");
                out.expect(good.sold_flag < GDAT::shop_buy_flg_tbl.size(), "item_shop_list", shop,
                           "refers to a flag for sold items that doesn't exist");
            }
        }
    }
}

void check_prizes(const DesignTables& design, TableErrors& out) {
    int copies = 0;
    std::set<int> slots;
    for (std::size_t row = 0; row < design.gacha_prizes.size(); ++row) {
        const BoxPrize& prize = design.gacha_prizes[row];
        out.expect(has_row(design.items, prize.item), "gatya_box_table", row,
                   "contains an item that doesn't exist");
        // The second member is false if the slot was taken already, so of two prizes with the same
        // slot the later one is reported.
        out.expect(slots.insert(prize.slot).second, "gatya_box_table", row,
                   "uses the same slot as another prize");
        copies += prize.copies;
    }
    constexpr int kFullBox = 111;
    // The total stands where the row number would be: with 110 copies the line starts with
    // "gatya_box_table 110".
    out.expect(copies == kFullBox, "gatya_box_table", copies,
               "the number of prizes in a full box must be 111");
    for (std::size_t row = 0; row < design.missions.size(); ++row) {
        out.expect(
            has_row(design.items, design.missions[row].item) && design.missions[row].count > 0,
            "panelMissionData", row, "has no reward");
    }
    for (std::size_t row = 0; row < design.roulette.size(); ++row) {
        out.expect(has_row(design.items, design.roulette[row].item), "rouletteItemTbl", row,
                   "contains an item that doesn't exist");
    }
}

/// Checks that the party can get every weapon and armour with a name: in a shop, as a prize, in the
/// field or from an enemy.
void check_gear_availability(const DesignTables& design, TableErrors& out) {
    // Gathers the items from all the sources first, so that the loop at the end needs a single
    // lookup for each piece of gear. The -1 of a missing drop gets in too, but isn't among the ids
    // looked up.
    std::set<int> obtainable;
    for (const auto& shop : design.shops)
        for (const ShopStock& stock : shop)
            for (const ShopGood& good : stock.goods) obtainable.insert(good.item);
    for (const BoxPrize& prize : design.gacha_prizes) obtainable.insert(prize.item);
    for (const PanelMission& mission : design.missions) obtainable.insert(mission.item);
    for (const TreasureBox& box : SYSDAT::tbox_data) obtainable.insert(box.content);
    for (const EnemyStats& enemy : design.stats)
        obtainable.insert({enemy.drop, enemy.rare_drop, enemy.best_drop});
    for (int item = kFirstWeapon; item < kFirstAccessory; ++item) {
        // Items with this word in their name count as spare rows and need no source.
        const bool spare = ISTR::item_nam_tbl[item].find("予備") != std::string_view::npos;
        out.expect(spare || obtainable.contains(item), "item_dat_tbl",
                   static_cast<std::size_t>(item), "the party can't get this item anywhere");
    }
}

// ---- party

void check_members(const DesignTables& design, TableErrors& out) {
    // The equipment in `init_ply_data` is stored as an item's number with a flag.
    constexpr int kItemIdMask = 0xfff, kItemFlag = 0x1000;
    constexpr int kFirstLearnedFormation = 4;  // everybody knows the ones before it
    for (std::size_t member = 0; member < design.members.size(); ++member) {
        const StartingMember& start = design.members[member];
        for (const int worn : {start.weapon, start.armour}) {
            const int item = worn & kItemIdMask;
            // A value of 0x1005 is item 5 with the flag set; without the flag it fails, whatever
            // its number. The bit at the member's index in wearers tells whether that member may
            // wear the item: 0b0101 allows members 0 and 2. The item must be known to exist before
            // its row is read, so has_row comes first.
            const bool fits = (worn & kItemFlag) != 0 && has_row(design.items, item) &&
                              (design.items[item].wearers >> member & 1) != 0;
            out.expect(fits, "init_ply_data", member, "can't wear item " + std::to_string(item));
        }
        for (const int skill : start.skills) {
            out.expect(skill == -1 || skill < kPartySkills, "init_ply_data", member,
                       "starts with a skill that isn't for party members");
        }
    }
    for (std::size_t member = 0; member < design.formation_goals.size(); ++member) {
        for (const FormationGoal& goal : design.formation_goals[member]) {
            out.expect(goal.formation >= kFirstLearnedFormation &&
                           goal.formation < GDAT::jinkei_narabi_tbl.size(),
                       "jinkei_exp_tbl", member, "refers to a formation that can't be learned");
        }
    }
}

}  // namespace

// Runs the checks in a fixed order, which is also the order of the lines in the result. An empty
// vector means that no check reported an error. A new check has to be called here to have an
// effect.
std::vector<std::string> find_table_errors(const DesignTables& design) {
    TableErrors out;
    check_skills(design, out);
    check_monsters(design, out);
    check_scripts(design, out);
    check_stats(design, out);
    check_casters(design, out);
    check_groups(design, out);
    check_book(design, out);
    check_items(design, out);
    check_shops(design, out);
    check_prizes(design, out);
    check_gear_availability(design, out);
    check_members(design, out);
    return std::move(out).lines();
}

}  // namespace seirinki
