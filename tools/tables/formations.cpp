#include <algorithm>

#include "tables/cpp_file.h"
#include "tables/tables.h"

// Battle formations: their texts, the rows of the members, and the members who can master them.

namespace tables {
namespace {

std::string row_list(const Entry& formation) {
    const auto rows = formation.matched_numbers("rows", "N N N N N N");
    if (rows.empty())
        formation.fail("\"rows\" is missing: it gives the row of each of the six party members");
    return braced_list(rows);
}

/// There may be two hints on how to learn a formation. Returns the condition for the second one: a
/// value of the story and its minimum.
std::string second_hint_condition(const Entry& formation) {
    constexpr int kSavedShort = 0;
    const auto numbers = formation.matched_numbers("later", "when N >= N");
    if (numbers.empty()) return "{-1}";
    const int value_id = numbers[0], min_value = numbers[1];
    return braced_list({kSavedShort, value_id, min_value});
}

/// Returns both hints. The second one is the text below "later".
std::string hints(const Entry& formation) {
    const Entry::Property* later = formation.find("later");
    return "{" + braced_text_list(with_name_codes(formation.lines("hint"))) + ", " +
           braced_text_list(later == nullptr ? std::vector<std::string>{}
                                             : with_name_codes(later->lines_below)) +
           "}";
}

/// Returns the formations that a member can master, with the required number of battles, easiest
/// first.
std::string formation_goals(const std::vector<Entry>& formations, const std::string& member) {
    std::vector<std::pair<int, int>> goals;
    for (const Entry& formation : formations) {
        const std::string mastered = formation.text("mastered"),
                          prefix = "by " + member + " after ";
        if (mastered.starts_with(prefix))
            goals.emplace_back(to_number(formation, mastered.substr(prefix.size())), formation.id);
    }
    std::ranges::sort(goals);
    std::string row;
    for (const auto& [battles, formation] : goals) {
        const int displayed_battles = battles;
        row += (row.empty() ? "{" : ", ") + braced_list({battles, displayed_battles, formation});
    }
    return row + "}";
}

}  // namespace

void write_formations(const Folders& folders) {
    constexpr std::size_t kMaxFormations = 21;
    const auto formations = read_entries(folders.content / "data/formations.txt");
    const auto all = sorted_by_id(formations);
    check_capacity(all, kMaxFormations);
    CppFile out(folders.generated / "formations.cpp",
                {"data/tables/formations.h", "data/texts/battle.h", "data/texts/skills.h"});
    out.add_array("GDAT", "Table<int>", "jinkei_narabi_tbl", all, row_list);
    out.begin_array("GDAT", "List<int>", "jinkei_menu_narabi_tbl");
    for (const Entry& formation : formations)
        out.add_row(std::to_string(formation.id), formation.name);
    out.end_array();
    out.begin_array("GDAT", "Table<FormationGoal>", "jinkei_exp_tbl");
    for (const std::string& member : kMemberNames)
        out.add_row(formation_goals(formations, member), member);
    out.end_array();
    out.add_array("GDAT", "Table<int>", "jinkei_learning_str_index_chg_tbl", all,
                  second_hint_condition);
    out.add_array("GDAT", "List<FormationHint>", "jinkei_learning_str_tbl", all, hints);
    out.add_array("ISTR", "List<FormationText>", "jinkei_tbl", all, [](const Entry& e) {
        return "{" + literal(e.name) + ", " + braced_text_list(e.lines("does")) + "}";
    });
    for (const Entry& formation : formations) formation.check_all_read();
    out.write();
}

}  // namespace tables
