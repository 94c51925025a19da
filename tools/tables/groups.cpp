#include <algorithm>
#include <set>

#include "tables/cpp_file.h"
#include "tables/tables.h"

// Groups of monsters, what they say in battle, and the areas where they live.

namespace tables {
namespace {

constexpr int kFirstFixedGroup = 150, kGroupCount = 320, kAreaRowCount = 71, kLureRowCount = 72;
constexpr std::size_t kMinOpenings = 15;
const Names kMusicNames{"", "battle", "strong-enemy", "last-enemy", "duel"};

/// Returns the number of a group's music. The fourth tune was added later, so its number is out of
/// sequence.
int music_id(const Entry& group) {
    constexpr int kDuel = 4, kDuelMusic = 127;
    const int music_index = index_of(group, group.text("music"), kMusicNames);
    return music_index == kDuel ? kDuelMusic : music_index;
}

/// Row for unused group numbers: a single slime.
constexpr const char* kUnusedGroup = "{30, -1, -1, -1, 1, 1, -1, -1, -1, -1}";
constexpr const char* kUnusedFixedGroup = "{-1, -1, -1, -1, 30, -1, -1, -1, -1}";

/// Returns the row of a random group: four kinds of monsters, how many positions they fill at least
/// and at most, and two pairs of a monster and its maximum number. -1 = none.
std::string random_group_row(const Entry& group, const Names& monsters) {
    constexpr std::size_t kMaxKinds = 4, kColumns = 10;
    std::vector<int> row;
    for (const std::string& monster : group.comma_separated("draws"))
        row.push_back(monster == "-" ? -1 : id_of(group, monster, monsters));
    if (row.empty() || row.size() > kMaxKinds)
        group.fail("\"draws\" must name one to four kinds of monsters");
    row.resize(kMaxKinds, -1);
    const auto position_range = group.matched_numbers("fills", "N-N");
    if (position_range.empty())
        group.fail("\"fills\" is missing: \"fills 2-3\" fills two or three of the nine positions");
    row.insert(row.end(), position_range.begin(), position_range.end());
    for (const std::string& limit : group.comma_separated("most")) {
        const auto [monster, max_count] = read_quantity(group, limit, monsters);
        row.insert(row.end(), {monster, max_count});
    }
    if (row.size() > kColumns) group.fail("\"most\" can limit only two kinds of monsters");
    row.resize(kColumns, -1);
    return braced_list(row);
}

/// Returns the monster at each of the nine positions, or -1 for none.
std::vector<int> monster_positions(const Entry& group, const Names& monsters) {
    constexpr std::size_t kPositionsPerRow = 3;
    std::vector<int> all;
    for (const char* line : {"front", "middle", "back"}) {
        std::vector<int> row;
        for (const std::string& monster : group.comma_separated(line))
            row.push_back(monster == "-" ? -1 : id_of(group, monster, monsters));
        if (row.size() > kPositionsPerRow)
            group.fail("\"" + std::string(line) + "\" lists more than three monsters");
        row.resize(kPositionsPerRow, -1);
        all.insert(all.end(), row.begin(), row.end());
    }
    return all;
}

std::vector<std::string> speech_lines(const Entry& group, const char* property) {
    std::vector<std::string> lines = group.lines(property);
    std::erase(lines, "");
    return lines;
}

using Groups = std::vector<const Entry*>;

/// Returns the groups whose monsters have fixed positions, sorted by number. Only these groups can
/// have lines of their own and special rules such as `may-lose`.
Groups fixed_groups(const std::vector<Entry>& all) {
    Groups groups;
    for (const Entry& group : all)
        if (group.id >= kFirstFixedGroup) groups.push_back(&group);
    std::ranges::sort(groups, {}, &Entry::id);
    return groups;
}

/// Writes the numbers of the groups that have this word. If there are none, writes a single -1,
/// which the game reads as an empty list.
void write_groups_with(CppFile& out, const char* table, const Groups& groups,
                       const char* property) {
    out.begin_array("GDAT", "List<int>", table);
    bool has_rows = false;
    for (const Entry* group : groups) {
        if (!group->has(property)) continue;
        out.add_row(std::to_string(group->id), group->name);
        has_rows = true;
    }
    if (!has_rows) out.add_row("-1");
    out.end_array();
}

/// Returns the monster of a group that says a line such as "スライム「……」".
int find_speaker(const Entry& group, const std::string& text, const Names& monsters) {
    for (const int monster : monster_positions(group, monsters))
        if (monster >= 0 && text.starts_with(monsters[static_cast<std::size_t>(monster)] + "「"))
            return monster;
    group.fail("this line must begin with the name of a monster in the group: " + text);
}

/// Writes the lines that each group says at the beginning of a battle, and who says its other
/// lines. The lines of all groups are numbered in order.
void write_speeches(CppFile& out, const Groups& groups, const Names& monsters) {
    int line = kFirstGroupLine;
    std::vector<std::string> openings;
    std::set<std::vector<int>> speeches;
    for (const Entry* group : groups) {
        const int opening_length = static_cast<int>(speech_lines(*group, "opens").size());
        if (opening_length > 0)
            openings.push_back(braced_list({group->id, line, line + opening_length - 1}));
        line += opening_length;
        for (const std::string& text : speech_lines(*group, "says")) {
            speeches.insert({find_speaker(*group, text, monsters), group->id, line});
            ++line;
        }
    }
    out.begin_array("GDAT", "List<EnemySpeech>", "msg_tbl_idx_tbl");
    for (const auto& speech : speeches)
        out.add_row(braced_list(speech), monsters[static_cast<std::size_t>(speech[0])]);
    out.end_array();
    out.begin_array("GDAT", "List<BattleSpeech>", "fast_msg_tbl");
    openings.resize(std::max(openings.size(), kMinOpenings), "{-1, 0, 1}");  // -1 = no group
    for (const std::string& row : openings) out.add_row(row);
    out.end_array();
}

std::string area_groups_row(const Entry& area) {
    std::vector<int> groups;
    for (const std::string& group : split(area.text("groups"), " "))
        groups.push_back(to_number(area, group));
    if (groups.empty())
        area.fail("\"groups\" is missing: it lists the numbers of the monster groups in this area");
    return braced_list(groups);
}
std::string area_level(const Entry& area) { return std::to_string(area.number("level", 1)); }
std::string lure_row(const Entry& area) {
    return area.has("lure") ? braced_list({area.number("lure", 0), area.id}) : "{-1}";
}

/// A table with a row for each number of an area.
struct AreaTable {
    const char *type, *name;
    int row_count;
    std::string (*row)(const Entry& area);
    const char* unused_row;  ///< for numbers that no area has
};

void write_areas(CppFile& out, const std::vector<Entry>& areas) {
    constexpr AreaTable kTables[] = {
        {"Table<int>", "map_monster_group_tbl", kAreaRowCount, area_groups_row, "{0}"},
        {"List<int>", "map_monster_lv_tbl", kMaxAreas, area_level, "1"},
        {"Table<int>", "mayose_table", kLureRowCount, lure_row, "{-1}"},
    };
    for (const AreaTable& table : kTables) {
        out.begin_array("GDAT", table.type, table.name);
        for (int number = 0; number < table.row_count; ++number) {
            const auto area = std::ranges::find(areas, number, &Entry::id);
            if (area == areas.end())
                out.add_row(table.unused_row, std::to_string(number));
            else
                out.add_row(table.row(*area), std::to_string(number) + " " + area->name);
        }
        out.end_array();
    }
}

/// Returns the next free numbers: "21 is free for random groups, 302 for groups with fixed
/// positions".
std::string describe_free_ids(const std::vector<Entry>& groups) {
    const auto first_from = [&](int number) {
        while (std::ranges::find(groups, number, &Entry::id) != groups.end()) ++number;
        return std::to_string(number);
    };
    return first_from(0) + " is free for random groups, " + first_from(kFirstFixedGroup) +
           " for groups with fixed positions";
}

/// Returns the group with each number, or null for unused numbers.
Groups groups_by_id(const std::vector<Entry>& all) {
    Groups groups(kGroupCount);
    for (const Entry& group : all) {
        const auto id = static_cast<std::size_t>(group.id);
        if (id >= groups.size() || groups[id] != nullptr)
            group.fail("number " + std::to_string(group.id) + " is already used or out of range; " +
                       describe_free_ids(all));
        groups[id] = &group;
    }
    return groups;
}

void write_group_rows(CppFile& out, const std::vector<Entry>& all, const Names& monsters) {
    out.begin_array("GDAT", "Table<int>", "monster_group_tbl");
    int number = 0;
    for (const Entry* group : groups_by_id(all)) {
        const bool is_fixed = number >= kFirstFixedGroup;
        if (group == nullptr)
            out.add_row(is_fixed ? kUnusedFixedGroup : kUnusedGroup, std::to_string(number));
        else
            out.add_row(is_fixed ? braced_list(monster_positions(*group, monsters))
                                 : random_group_row(*group, monsters),
                        std::to_string(number) + " " + group->name);
        ++number;
    }
    out.end_array();
}

}  // namespace

std::set<int> group_ids(const std::filesystem::path& content) {
    std::set<int> numbers;
    for (const Entry& group : read_entries(content / "data/groups.txt")) numbers.insert(group.id);
    return numbers;
}

std::vector<std::string> group_lines(const std::filesystem::path& content) {
    const auto all = read_entries(content / "data/groups.txt");
    std::vector<std::string> lines;
    for (const Entry* group : fixed_groups(all))
        for (const char* word : {"opens", "says"}) {
            const auto speeches = speech_lines(*group, word);
            lines.insert(lines.end(), speeches.begin(), speeches.end());
        }
    return lines;
}

std::vector<Entry> read_areas(const std::filesystem::path& content) {
    auto areas = read_entries(content / "data/areas.txt");
    for (const Entry& area : areas)
        if (area.id < 0 || area.id >= kMaxAreas)
            area.fail("the number of an area must be 0 to 56, not " + std::to_string(area.id));
    return areas;
}

void write_groups(const Folders& folders) {
    const Names monsters = monster_names(folders.content);
    const auto all = read_entries(folders.content / "data/groups.txt");
    const auto areas = read_areas(folders.content);
    CppFile out(folders.generated / "groups.cpp",
                {"data/tables/battle_cast.h", "data/tables/encounters.h"});
    write_group_rows(out, all, monsters);
    const Groups fixed = fixed_groups(all);
    out.begin_array("GDAT", "List<BattleMusic>", "btl_bgm_bos_tbl");
    for (const Entry* group : fixed)
        if (group->has("music"))
            out.add_row(braced_list({group->id, music_id(*group)}), group->name);
    out.end_array();
    write_groups_with(out, "non_zenmetu_btl_tbl", fixed, "may-lose");
    write_groups_with(out, "revivalSkillUseEmyGroup", fixed, "may-rise");
    write_groups_with(out, "quiet_battles", fixed, "quiet");
    write_groups_with(out, "not_center_area_btl_no_tbl", fixed, "off-centre");
    write_speeches(out, fixed, monsters);
    write_areas(out, areas);
    for (const Entry& group : all) group.check_all_read();
    for (const Entry& area : areas) area.check_all_read();
    out.write();
}

}  // namespace tables
