#include <algorithm>

#include "tables/cpp_file.h"
#include "tables/tables.h"

// The six party members, and the dolls that they can summon.

namespace tables {
namespace {

const Names kElementNames{"fire", "water", "earth", "wind", "light", "dark"};

int element(const Entry& member) { return place_of(member, member.text("element"), kElementNames); }

/// Returns the number of a worn item, or -1 for none. Weapons and armour also get the flag
/// `kPiece`, because the party owns them as individual pieces.
int worn(const Entry& member, const char* word, const Names& items) {
    constexpr int kPiece = 0x1000;
    if (!member.has(word)) return -1;
    const int item = number_of(member, member.text(word), items);
    return std::string_view(word) == "wears" ? item : item | kPiece;
}

std::string start(const Entry& member, const Names& items, const Names& skills) {
    std::vector<int> known;
    for (const std::string& skill : member.parts("knows"))
        known.push_back(number_of(member, skill, skills));
    known.resize(10, -1);
    return "{1, " + braced({element(member), -1, -1}) + ", " +
           std::to_string(worn(member, "weapon", items)) + ", " +
           std::to_string(worn(member, "armour", items)) + ", -1, " +
           braced({-1, worn(member, "wears", items), -1}) + ", " + braced(known) + "}";
}

std::string ranks(const Entry& member) {
    std::vector<int> ranks(kElementNames.size());
    ranks[static_cast<std::size_t>(element(member))] = 1;
    return braced(ranks);
}

/// Writes the profiles for the status page, and the texts that replace parts of them later in the
/// story: "later 11 110 likes 甘い物" applies once value 11 of the story is at least 110.
void write_profiles(CppFile& out, const std::vector<const Entry*>& members) {
    const Names lines{"height", "", "weight", "likes", "dislikes"};
    std::vector<std::string> first, later, steps, titles, title_steps;
    for (const Entry* member : members) {
        std::vector<std::string> profile;
        for (const std::string& line : lines)
            profile.push_back(line.empty() ? "" : member->text(line));
        first.push_back(braced_texts(profile));
        std::string changes, names = literal(member->text("title")), next_names;
        for (const Entry::Word* change : member->all("later")) {
            const auto words = split(change->rest, " ");
            const auto line = words.size() == 4 ? std::ranges::find(lines, words[2]) : lines.end();
            if (line == lines.end() && (words.size() != 4 || words[2] != "title"))
                member->fail(
                    "expected \"later N MINIMUM WORD TEXT\": once value N of the story is at least "
                    "MINIMUM, WORD (likes, dislikes, height, weight or title) becomes TEXT",
                    change->line);
            const int value = to_number(*member, words[0]), least = to_number(*member, words[1]);
            if (line == lines.end()) {
                names += ", " + literal(words[3]);
                next_names += braced({value, least}) + ", ";
                continue;
            }
            profile[static_cast<std::size_t>(line - lines.begin())] = words[3];
            later.push_back(braced_texts(profile));
            changes +=
                braced({value, least, static_cast<int>(members.size() + later.size()) - 1}) + ", ";
        }
        steps.push_back("{" + changes + "}");
        titles.push_back("{" + names + "}");
        title_steps.push_back("{" + next_names + "}");
    }
    first.insert(first.end(), later.begin(), later.end());
    const auto table = [&](const char* type, const char* name, const std::vector<std::string>& of) {
        out.begin("GDAT", type, name);
        for (const std::string& row : of) out.add(row);
        out.end();
    };
    table("Table<std::string_view>", "personal_data", first);
    table("Table<ProfileChange>", "parsonalJyoukenTbl", steps);
    table("Table<std::string_view>", "shougouNameTbl", titles);
    table("Table<TitleStep>", "shougouNameJyoukenTbl", title_steps);
}

/// Returns a function that reads the `count` numbers after a word of an entry.
auto numbers(const char* word, std::size_t count) {
    return [=](const Entry& entry) {
        std::vector<int> row;
        for (const std::string& number : split(entry.text(word), " "))
            row.push_back(to_number(entry, number));
        if (row.size() != count)
            entry.fail("\"" + std::string(word) + "\" needs " + std::to_string(count) + " numbers");
        return braced(row);
    };
}

std::string doll(const Entry& doll, const Names& skills) {
    std::vector<int> row{0};
    for (std::size_t i = 0; i < kElementNames.size(); ++i)
        if (doll.has(kElementNames[i])) row[0] = static_cast<int>(i) + 1;
    for (const char* stat : {"hp", "atk", "def", "mnd", "mdef", "agl"})
        row.push_back(doll.number(stat, 100));
    row.push_back(doll.has("skill") ? number_of(doll, doll.text("skill"), skills) : 0);
    row.push_back(doll.number("height", 74));
    row.push_back(!doll.has("bites"));
    return braced(row);
}

}  // namespace

void write_members(const Folders& folders) {
    const auto data = folders.content / "data";
    const Names items = item_names(folders.content),
                skills = names_of(read_entries(data / "skills.txt"));
    const auto members = read_entries(data / "members.txt"),
               dolls = read_entries(data / "dolls.txt");
    const auto all = by_number(members), called = by_number(dolls);
    CppFile out(folders.made / "members.cpp",
                {"data/tables/growth.h", "data/tables/skill_lists.h", "data/texts/names.h"});
    out.array("GDAT", "List<StartingMember>", "init_ply_data", all,
              [&](const Entry& e) { return start(e, items, skills); });
    out.array("GDAT", "Table<int>", "init_zoku_data", all, ranks);
    out.array("GDAT", "Table<int>", "init_sp_skill_data", all, numbers("breaks", 3));
    out.array("GDAT", "Table<int>", "lvup_par_tbl", all, numbers("grows", 7));
    out.array("GDAT", "Table<int>", "chr_stat_hosei", all, numbers("adds", 7));
    write_profiles(out, all);
    out.array("GDAT", "Table<int>", "hitogataStatusTbl", called,
              [&](const Entry& e) { return doll(e, skills); });
    out.array("GDAT", "List<int>", "hitogataSizeTbl", called,
              [](const Entry& e) { return std::to_string(e.number("size", 64)); });
    out.array("MSTR", "List<std::string_view>", "hitogataNameTbl", called,
              [](const Entry& e) { return literal(e.name); });
    for (const Entry* entry : all) entry->finish();
    for (const Entry* entry : called) entry->finish();
    out.write();
}

}  // namespace tables
