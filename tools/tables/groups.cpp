#include <algorithm>
#include <set>

#include "tables/cpp_file.h"
#include "tables/tables.h"

// Groups of monsters, what they say in battle, and the areas where they live.

namespace tables {
namespace {

constexpr int kDrawn = 150, kGroups = 320, kAreas = 71, kLures = 72;
constexpr std::size_t kOpenings = 15;
const Names kTunes{"", "battle", "strong-enemy", "last-enemy", "duel"};

/// Returns the number of a group's music. The fourth tune was added later, so its number is out of
/// sequence.
int tune_of(const Entry& group) {
    constexpr int kDuel = 4, kDuelMusic = 127;
    const int place = place_of(group, group.text("music"), kTunes);
    return place == kDuel ? kDuelMusic : place;
}

/// Row for unused group numbers: a single slime.
constexpr const char* kSpare = "{30, -1, -1, -1, 1, 1, -1, -1, -1, -1}";
constexpr const char* kSpareFixed = "{-1, -1, -1, -1, 30, -1, -1, -1, -1}";

std::string drawn(const Entry& group, const Names& monsters) {
    std::vector<int> row;
    for (const std::string& monster : group.parts("draws"))
        row.push_back(monster == "-" ? -1 : number_of(group, monster, monsters));
    if (row.empty() || row.size() > 4)
        group.fail("\"draws\" must name one to four kinds of monsters");
    row.resize(4, -1);
    const auto fills = group.numbers("fills", "N-N");
    if (fills.empty())
        group.fail("\"fills\" is missing: \"fills 2-3\" fills two or three of the nine positions");
    row.insert(row.end(), fills.begin(), fills.end());
    for (const std::string& limit : group.parts("most")) {
        const auto [monster, most] = counted(group, limit, monsters);
        row.insert(row.end(), {monster, most});
    }
    if (row.size() > 10) group.fail("\"most\" can limit only two kinds of monsters");
    row.resize(10, -1);
    return braced(row);
}

/// Returns the monster at each of the nine positions, or -1 for none.
std::vector<int> places(const Entry& group, const Names& monsters) {
    std::vector<int> all;
    for (const char* line : {"front", "middle", "back"}) {
        std::vector<int> row;
        for (const std::string& monster : group.parts(line))
            row.push_back(monster == "-" ? -1 : number_of(group, monster, monsters));
        if (row.size() > 3)
            group.fail("\"" + std::string(line) + "\" lists more than three monsters");
        row.resize(3, -1);
        all.insert(all.end(), row.begin(), row.end());
    }
    return all;
}

std::vector<std::string> spoken(const Entry& group, const char* word) {
    std::vector<std::string> lines = group.lines(word);
    std::erase(lines, "");
    return lines;
}

using Groups = std::vector<const Entry*>;

/// Returns the groups whose monsters have fixed positions, sorted by number. Only these groups can
/// have lines of their own and special rules such as `may-lose`.
Groups fixed(const std::vector<Entry>& all) {
    Groups groups;
    for (const Entry& group : all)
        if (group.id >= kDrawn) groups.push_back(&group);
    std::ranges::sort(groups, {}, &Entry::id);
    return groups;
}

/// Writes the numbers of the groups that have this word. If there are none, writes a single -1,
/// which the game reads as an empty list.
void write_rule(CppFile& out, const char* table, const Groups& groups, const char* word) {
    out.begin("GDAT", "List<int>", table);
    bool any = false;
    for (const Entry* group : groups) {
        if (!group->has(word)) continue;
        out.add(std::to_string(group->id), group->name);
        any = true;
    }
    if (!any) out.add("-1");
    out.end();
}

void write_lines(CppFile& out, const Groups& groups, const Names& monsters) {
    int line = kFirstGroupLine;
    std::vector<std::string> openings;
    std::set<std::vector<int>> speeches;
    for (const Entry* group : groups) {
        const auto opening = spoken(*group, "opens");
        if (!opening.empty())
            openings.push_back(
                braced({group->id, line, line + static_cast<int>(opening.size()) - 1}));
        line += static_cast<int>(opening.size());
        const auto there = places(*group, monsters);
        for (const std::string& text : spoken(*group, "says")) {
            const auto speaker = std::ranges::find_if(there, [&](int monster) {
                return monster >= 0 &&
                       text.starts_with(monsters[static_cast<std::size_t>(monster)] + "「");
            });
            if (speaker == there.end())
                group->fail("this line must begin with the name of a monster in the group: " +
                            text);
            speeches.insert({*speaker, group->id, line++});
        }
    }
    out.begin("GDAT", "List<EnemySpeech>", "msg_tbl_idx_tbl");
    for (const auto& speech : speeches)
        out.add(braced(speech), monsters[static_cast<std::size_t>(speech[0])]);
    out.end();
    out.begin("GDAT", "List<BattleSpeech>", "fast_msg_tbl");
    openings.resize(std::max(openings.size(), kOpenings), "{-1, 0, 1}");
    for (const std::string& row : openings) out.add(row);
    out.end();
}

void write_areas(CppFile& out, const std::vector<Entry>& areas) {
    const auto table = [&](const char* type, const char* name, int rows, const char* spare,
                           auto row) {
        out.begin("GDAT", type, name);
        for (int number = 0; number < rows; ++number) {
            const auto area = std::ranges::find(areas, number, &Entry::id);
            const bool known = area != areas.end();
            out.add(known ? row(*area) : spare,
                    std::to_string(number) + (known ? " " + area->name : ""));
        }
        out.end();
    };
    table("Table<int>", "map_monster_group_tbl", kAreas, "{0}", [](const Entry& area) {
        std::vector<int> groups;
        for (const std::string& group : split(area.text("groups"), " "))
            groups.push_back(to_number(area, group));
        if (groups.empty())
            area.fail(
                "\"groups\" is missing: it lists the numbers of the monster groups in this area");
        return braced(groups);
    });
    table("List<int>", "map_monster_lv_tbl", kMostAreas, "1",
          [](const Entry& area) { return std::to_string(area.number("level", 1)); });
    table("Table<int>", "mayose_table", kLures, "{-1}", [](const Entry& area) {
        return area.has("lure") ? braced({area.number("lure", 0), area.id}) : "{-1}";
    });
}

/// Returns the next free numbers: "21 is free for random groups, 302 for groups with fixed
/// positions".
std::string free_numbers(const std::vector<Entry>& groups) {
    const auto first_from = [&](int number) {
        while (std::ranges::find(groups, number, &Entry::id) != groups.end()) ++number;
        return std::to_string(number);
    };
    return first_from(0) + " is free for random groups, " + first_from(kDrawn) +
           " for groups with fixed positions";
}

}  // namespace

std::set<int> group_numbers(const std::filesystem::path& content) {
    std::set<int> numbers;
    for (const Entry& group : read_entries(content / "data/groups.txt")) numbers.insert(group.id);
    return numbers;
}

std::vector<std::string> group_lines(const std::filesystem::path& content) {
    const auto all = read_entries(content / "data/groups.txt");
    std::vector<std::string> lines;
    for (const Entry* group : fixed(all))
        for (const char* word : {"opens", "says"}) {
            const auto said = spoken(*group, word);
            lines.insert(lines.end(), said.begin(), said.end());
        }
    return lines;
}

std::vector<Entry> read_areas(const std::filesystem::path& content) {
    auto areas = read_entries(content / "data/areas.txt");
    for (const Entry& area : areas)
        if (area.id < 0 || area.id >= kMostAreas)
            area.fail("the number of an area must be 0 to 56, not " + std::to_string(area.id));
    return areas;
}

void write_groups(const Folders& folders) {
    const Names monsters = monster_names(folders.content);
    const auto all = read_entries(folders.content / "data/groups.txt");
    const auto areas = read_areas(folders.content);
    CppFile out(folders.made / "groups.cpp",
                {"data/tables/battle_cast.h", "data/tables/encounters.h"});
    std::vector<const Entry*> rows(kGroups);
    for (const Entry& group : all) {
        const bool known = group.id >= 0 && group.id < kGroups;
        auto& row = rows[known ? static_cast<std::size_t>(group.id) : 0];
        if (!known || row != nullptr)
            group.fail("number " + std::to_string(group.id) + " is already used or out of range; " +
                       free_numbers(all));
        row = &group;
    }
    out.begin("GDAT", "Table<int>", "monster_group_tbl");
    for (int number = 0; number < kGroups; ++number) {
        const Entry* group = rows[static_cast<std::size_t>(number)];
        const bool fixed = number >= kDrawn;
        out.add(group == nullptr ? (fixed ? kSpareFixed : kSpare)
                : fixed          ? braced(places(*group, monsters))
                                 : drawn(*group, monsters),
                std::to_string(number) + (group == nullptr ? "" : " " + group->name));
    }
    out.end();
    const Groups staged = fixed(all);
    out.begin("GDAT", "List<BattleMusic>", "btl_bgm_bos_tbl");
    for (const Entry* group : staged)
        if (group->has("music")) out.add(braced({group->id, tune_of(*group)}), group->name);
    out.end();
    write_rule(out, "non_zenmetu_btl_tbl", staged, "may-lose");
    write_rule(out, "revivalSkillUseEmyGroup", staged, "may-rise");
    write_rule(out, "quiet_battles", staged, "quiet");
    write_rule(out, "not_center_area_btl_no_tbl", staged, "off-centre");
    write_lines(out, staged, monsters);
    write_areas(out, areas);
    for (const Entry& group : all) group.finish();
    for (const Entry& area : areas) area.finish();
    out.write();
}

}  // namespace tables
