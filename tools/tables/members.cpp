/*
 * Turns the text entries of members and dolls into the tables of a generated members.cpp. Both
 * lists are sorted by id, and the members' names are compared with a fixed list before any table
 * is begun. Most tables then get one row for each entry from a small function that returns the row
 * as C++ text. Profiles and titles are written separately, because their "later" lines fill
 * further rows or lists. The calls to check_all_read come after the tables, since building the
 * rows is what reads the properties.
 */
#include <algorithm>

#include "tables/cpp_file.h"
#include "tables/tables.h"

// The six party members, and the dolls that they can summon.

namespace tables {
namespace {

// The order matters: the tables store positions in this list, and doll_row stores the position
// plus one.
const Names kElementNames{"fire", "water", "earth", "wind", "light", "dark"};

int element_index(const Entry& member) {
    return index_of(member, member.text("element"), kElementNames);
}

/// Returns the number of a worn item, or -1 for none. Weapons and armour also get the flag
/// `kPieceFlag`, because the party owns them as individual pieces.
int starting_gear(const Entry& member, const char* word, const Names& items) {
    // The flag is a single bit above item numbers less than 4096, so the number stays readable
    // below it: item 5 becomes 0x1005.
    constexpr int kPieceFlag = 0x1000;
    if (!member.has(word)) return -1;
    const int item = id_of(member, member.text(word), items);
    // The conversion to string_view makes this compare the characters; two `const char*` would be
    // compared as pointers.
    return std::string_view(word) == "accessory" ? item : item | kPieceFlag;
}

std::string starting_row(const Entry& member, const Names& items, const Names& skills) {
    std::vector<int> skill_ids;
    for (const std::string& skill : member.comma_separated("knows"))
        skill_ids.push_back(id_of(member, skill, skills));
    // The row has exactly ten cells for skills: after three known skills come seven cells of -1.
    skill_ids.resize(10, -1);
    // Level 1, elements, weapon, armour, an unused cell, accessories, skills. -1 = none.
    return "{1, " + braced_list({element_index(member), -1, -1}) + ", " +
           std::to_string(starting_gear(member, "weapon", items)) + ", " +
           std::to_string(starting_gear(member, "armour", items)) + ", -1, " +
           braced_list({-1, starting_gear(member, "accessory", items), -1}) + ", " +
           braced_list(skill_ids) + "}";
}

// Returns one cell for each element, with 1 for the member's own and 0 for the others: wind, at
// index 3, gives 0, 0, 0, 1, 0, 0.
std::string element_ranks(const Entry& member) {
    std::vector<int> ranks(kElementNames.size());
    ranks[static_cast<std::size_t>(element_index(member))] = 1;
    return braced_list(ranks);
}

/// The lines of a profile. The second one is always empty.
const Names kProfileProperties{"height", "", "weight", "likes", "dislikes"};

/// A text that replaces a part of a profile later in the story: "later 11 110 likes 甘い物" applies
/// once value 11 of the story is at least 110.
struct LaterText {
    int value_id, min_value;
    std::string property, text;
};

// Splits the part after "later" at spaces and requires exactly four words, so the new text can't
// contain an ordinary space itself. Profiles and titles both read every "later" line through this
// function and then skip the lines that belong to the other.
LaterText read_later_text(const Entry& member, const Entry::Property& line) {
    const auto words = split(line.value, " ");
    const auto is_known = [](const std::string& word) {
        // "title" is accepted separately because it isn't a line of the profile and has no index
        // in kProfileProperties.
        return word == "title" ||
               std::ranges::find(kProfileProperties, word) != kProfileProperties.end();
    };
    if (words.size() != 4 || !is_known(words[2]))
        member.fail(
            "expected \"later N MINIMUM WORD TEXT\": once value N of the story is at least "
            "MINIMUM, WORD (likes, dislikes, height, weight or title) becomes TEXT",
            line.line);
    return {to_number(member, words[0]), to_number(member, words[1]), words[2], words[3]};
}

// Writes a whole table from finished rows. The callers fill two tables in one loop, so they
// collect the rows first.
void write_rows(CppFile& out, const char* type, const char* name,
                const std::vector<std::string>& rows) {
    out.begin_array("GDAT", type, name);
    for (const std::string& row : rows) out.add_row(row);
    out.end_array();
}

/// Writes the profiles for the status page, and when later profiles replace them.
void write_profiles(CppFile& out, const std::vector<const Entry*>& members) {
    std::vector<std::string> initial_profiles, later_profiles, changes_by_member;
    for (const Entry* member : members) {
        std::vector<std::string> profile;
        for (const std::string& line : kProfileProperties)
            profile.push_back(line.empty() ? "" : member->text(line));
        initial_profiles.push_back(braced_text_list(profile));
        std::string changes;
        for (const Entry::Property* line : member->find_all("later")) {
            const auto [value_id, min_value, property, text] = read_later_text(*member, *line);
            if (property == "title") continue;
            // Only one line changes, and `profile` keeps the changes of earlier "later" lines. If
            // the first changes likes and the second dislikes, the second profile contains both,
            // so the order of these lines in the text matters.
            profile[static_cast<std::size_t>(index_of(*member, property, kProfileProperties))] =
                text;
            // In the table, the later profiles follow the initial ones.
            const auto row = static_cast<int>(members.size() + later_profiles.size());
            // The row number has to be computed before this adds the profile. With six members,
            // the first later profile gets row 6 and the next one row 7, counted across all
            // members.
            later_profiles.push_back(braced_text_list(profile));
            changes += braced_list({value_id, min_value, row}) + ", ";
        }
        // A member without changes still gets an empty list, so that the rows stay in step with
        // the members. The comma after the last change is valid in a C++ initialiser.
        changes_by_member.push_back("{" + changes + "}");
    }
    std::vector<std::string> profiles = initial_profiles;
    // The later profiles must follow all the initial ones, because the row numbers in the changes
    // were computed that way.
    profiles.insert(profiles.end(), later_profiles.begin(), later_profiles.end());
    write_rows(out, "Table<std::string_view>", "personal_data", profiles);
    write_rows(out, "Table<ProfileChange>", "parsonalJyoukenTbl", changes_by_member);
}

/// Writes the titles of each member, and when the later ones replace the first.
void write_titles(CppFile& out, const std::vector<const Entry*>& members) {
    std::vector<std::string> titles_by_member, steps_by_member;
    for (const Entry* member : members) {
        // The first title has no condition, so a member has one title more than steps: the first
        // step belongs to the second title.
        std::string titles = literal(member->text("title")), steps;
        for (const Entry::Property* line : member->find_all("later")) {
            const auto [value_id, min_value, property, text] = read_later_text(*member, *line);
            if (property != "title") continue;
            titles += ", " + literal(text);
            steps += braced_list({value_id, min_value}) + ", ";
        }
        titles_by_member.push_back("{" + titles + "}");
        steps_by_member.push_back("{" + steps + "}");
    }
    write_rows(out, "Table<std::string_view>", "shougouNameTbl", titles_by_member);
    write_rows(out, "Table<TitleStep>", "shougouNameJyoukenTbl", steps_by_member);
}

/// Returns a function that reads the `count` numbers after a word of an entry.
auto number_row(const char* word, std::size_t count) {
    // The function is called after number_row has returned, so it captures copies. For `word` that
    // copies only the pointer, which suits string literals.
    return [=](const Entry& entry) {
        std::vector<int> row;
        for (const std::string& number : split(entry.text(word), " "))
            row.push_back(to_number(entry, number));
        if (row.size() != count)
            entry.fail("\"" + std::string(word) + "\" needs " + std::to_string(count) + " numbers");
        return braced_list(row);
    };
}

std::string doll_row(const Entry& doll, const Names& skills) {
    int element = 0;  // 0 = none, 1 = fire and so on
    // The search doesn't stop at a match: if a doll has several elements, the last one in
    // kElementNames counts. Wind, at index 3, gives 4.
    for (std::size_t i = 0; i < kElementNames.size(); ++i)
        if (doll.has(kElementNames[i])) element = static_cast<int>(i) + 1;
    std::vector<int> row{element};
    // The order of these words is the order of the cells in the row.
    for (const char* stat : {"hp", "atk", "def", "mnd", "mdef", "agl"})
        row.push_back(doll.number(stat, 100));
    // A doll without a skill gets 0 here, whereas empty skill cells of members are -1.
    row.push_back(doll.has("skill") ? id_of(doll, doll.text("skill"), skills) : 0);
    row.push_back(doll.number("height", 74));
    const bool uses_skill = !doll.has("bites");
    // Stored as a number: 0 for a doll with "bites", otherwise 1.
    row.push_back(uses_skill);
    return braced_list(row);
}

}  // namespace

void write_members(const Folders& folders) {
    const auto data = folders.content / "data";
    const Names items = item_names(folders.content),
                skills = names_of(read_entries(data / "skills.txt"));
    const auto members = read_entries(data / "members.txt"),
               dolls = read_entries(data / "dolls.txt");
    // The sorted lists hold pointers to the entries in `members` and `dolls`, which therefore have
    // to live until the end of this function.
    const auto all = sorted_by_id(members), sorted_dolls = sorted_by_id(dolls);
    // This comes before the loop because the loop uses each id as an index into kMemberNames
    // without checking it there.
    check_capacity(all, kMemberNames.size());
    for (const Entry* member : all) {
        const std::string& name = kMemberNames[static_cast<std::size_t>(member->id)];
        if (member->name != name)
            member->fail("this file needs the name " + name +
                         "; to change the name that players see, write \"" + name + " · shown " +
                         member->name + "\" in content/scripts/people.txt");
    }
    CppFile out(folders.generated / "members.cpp",
                {"data/tables/growth.h", "data/tables/skill_lists.h", "data/texts/names.h"});
    out.add_array("GDAT", "List<StartingMember>", "init_ply_data", all,
                  [&](const Entry& e) { return starting_row(e, items, skills); });
    out.add_array("GDAT", "Table<int>", "init_zoku_data", all, element_ranks);
    out.add_array("GDAT", "Table<int>", "init_sp_skill_data", all, number_row("breaks", 3));
    out.add_array("GDAT", "Table<int>", "lvup_par_tbl", all, number_row("grows", 7));
    out.add_array("GDAT", "Table<int>", "chr_stat_hosei", all, number_row("adds", 7));
    write_profiles(out, all);
    write_titles(out, all);
    // The three tables of dolls use the same sorted list, so a doll has the same row in each.
    out.add_array("GDAT", "Table<int>", "hitogataStatusTbl", sorted_dolls,
                  [&](const Entry& e) { return doll_row(e, skills); });
    out.add_array("GDAT", "List<int>", "hitogataSizeTbl", sorted_dolls,
                  [](const Entry& e) { return std::to_string(e.number("size", 64)); });
    out.add_array("MSTR", "List<std::string_view>", "hitogataNameTbl", sorted_dolls,
                  [](const Entry& e) { return literal(e.name); });
    for (const Entry* entry : all) entry->check_all_read();
    for (const Entry* entry : sorted_dolls) entry->check_all_read();
    out.write();
}

}  // namespace tables
