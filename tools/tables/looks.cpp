#include <algorithm>
#include <array>
#include <sstream>

#include "tables/cpp_file.h"
#include "tables/tables.h"

// The appearance of monsters (attacks, posture, colour changes) and the effects of skills.

namespace tables {
namespace {

constexpr int kShapes = 58;

/// Returns the numbers that the game uses for effects, by the name of the effect.
std::map<std::string, std::vector<int>> read_effects(const std::filesystem::path& content) {
    std::map<std::string, std::vector<int>> effects;
    for (const Entry& line : read_entries(content / "effects/numbers.txt")) {
        std::istringstream words(line.name);
        std::string name;
        words >> name;
        for (int number; words >> number;) effects[name].push_back(number);
    }
    return effects;
}

/// Returns the number of an attack's effect: "blow spit 2" is the second number of the effect
/// "spit".
int blow(const Entry& look, const std::map<std::string, std::vector<int>>& effects) {
    const auto words = split(look.has("blow") ? look.text("blow") : "claw", " ");
    const auto known = effects.find(words.empty() ? "" : words[0]);
    const std::size_t which =
        words.size() > 1 ? static_cast<std::size_t>(to_number(look, words[1])) : 1;
    if (known == effects.end() || which < 1 || which > known->second.size())
        look.fail("effects/numbers.txt has no effect for \"blow " + look.text("blow") + "\"");
    return known->second[which - 1];
}

std::string attack(const Entry& look, const std::map<std::string, std::vector<int>>& effects) {
    const int comes = look.has("stays") ? 0 : look.has("leaps") ? 2 : 1;
    return braced({blow(look, effects), look.number("lands", 27), comes});
}

std::string place(const Entry& look) {
    const auto words = split(look.text("moved"), " ");
    if (words.empty()) return "{}";
    if (words.size() != 3) look.fail("\"moved\" needs three numbers: moved X Y Z");
    std::string row;
    for (const std::string& word : words)
        row += (row.empty() ? "{" : ", ") + word + (word.find('.') == word.npos ? "" : "f");
    return row + "}";
}

std::string colours(const Entry& look) {
    const auto rows = look.numbers("mutates", "N N N");
    return rows.empty() ? "{0, 2, 3}" : braced(rows);
}

}  // namespace

void write_looks(const Folders& folders) {
    const auto looks = read_entries(folders.content / "data/looks.txt");
    const auto effects = read_effects(folders.content);
    std::vector<const Entry*> all;
    for (const Entry& look : looks) all.push_back(&look);
    CppFile out(
        folders.made / "looks.cpp",
        {"data/tables/battle_areas.h", "data/tables/battle_cast.h", "data/tables/enemy_looks.h"});
    out.array(
        "GDAT", "List<EnemyAttackLook>", "btl_emy_atk_efe_dat", all,
        [&](const Entry& e) { return attack(e, effects); }, kShapes, "{250, 27, 1}");
    out.array(
        "GDAT", "List<int>", "btlEmyBSkillMotion", all,
        [](const Entry& e) { return std::to_string(e.number("casts", 3)); }, kShapes, "3");
    out.array("GDAT", "Table<int>", "btlEmyHeniIdxTbl", all, colours, kShapes, "{0, 2, 3}");
    out.array("GDAT", "List<Place3>", "emy_pos_hosei", all, place, kShapes, "{}");
    out.array(
        "GDAT", "List<std::string_view>", "emyKageStalkerBoneName", all,
        [](const Entry&) { return literal("body"); }, kShapes, literal("body"));
    int icon = 375;
    out.array("GDAT", "List<int>", "mon_icon_tbl", all,
              [&](const Entry&) { return std::to_string(icon++); });
    out.begin("GDAT", "List<int>", "hanten_emy_model_tbl");
    for (std::size_t i = 0; i < looks.size(); ++i)
        if (looks[i].has("mirrored")) out.add(std::to_string(i), looks[i].name);
    out.end();
    for (const Entry* look : all) look->finish();
    out.write();
}

std::string skill_looks(const std::filesystem::path& content) {
    std::map<std::string, std::string> known;
    std::string lines;
    for (const char* file : {"data/skills.txt", "data/supplies.txt"})
        for (const Entry& entry : read_entries(content / file)) {
            const std::string shows = entry.text("shows");
            if (shows.empty()) continue;
            // The game looks up a skill's effects by the skill's name, so a monster's skill has the
            // same effects as the party's skill of that name.
            const auto [first, fresh] = known.emplace(entry.name, shows);
            if (!fresh && first->second != shows)
                entry.fail("another skill or item with this name already shows \"" + first->second +
                           "\"; both must show the same");
            for (const std::string& word : split(shows, " ")) {
                constexpr std::array kWords{"side", "each", "last", "fine", "after", "gap"};
                const bool number = word.find_first_not_of("0123456789") == word.npos;
                if (!number && std::ranges::find(kWords, word) == kWords.end() &&
                    !std::filesystem::exists(content / "effects" / (word + ".effect")))
                    entry.fail("there is no content/effects/" + word + ".effect");
            }
            if (fresh) lines += entry.name + " " + shows + "\n";
        }
    return lines;
}

}  // namespace tables
