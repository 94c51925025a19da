#include <algorithm>
#include <array>
#include <sstream>

#include "tables/cpp_file.h"
#include "tables/tables.h"

// The appearance of monsters (attacks, posture, colour changes) and the effects of skills.

namespace tables {
namespace {

constexpr int kMinRowCount = 58;
constexpr int kDefaultHitDelay = 27;  ///< frames until an attack lands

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
int attack_effect(const Entry& look, const std::map<std::string, std::vector<int>>& effects) {
    const auto words = split(look.has("blow") ? look.text("blow") : "claw", " ");
    const auto found = effects.find(words.empty() ? "" : words[0]);
    const std::size_t position =  // counts from 1
        words.size() > 1 ? static_cast<std::size_t>(to_number(look, words[1])) : 1;
    if (found == effects.end() || position < 1 || position > found->second.size())
        look.fail("effects/numbers.txt has no effect for \"blow " + look.text("blow") + "\"");
    return found->second[position - 1];
}

std::string attack_row(const Entry& look, const std::map<std::string, std::vector<int>>& effects) {
    enum Approach { kStays, kWalks, kLeaps };
    int approach = kWalks;
    if (look.has("leaps")) approach = kLeaps;
    if (look.has("stays")) approach = kStays;
    return braced_list(
        {attack_effect(look, effects), look.number("lands", kDefaultHitDelay), approach});
}

std::string offset_row(const Entry& look) {
    const auto words = split(look.text("moved"), " ");
    if (words.empty()) return "{}";
    if (words.size() != 3) look.fail("\"moved\" needs three numbers: moved X Y Z");
    std::string row;
    for (const std::string& word : words)
        row += (row.empty() ? "{" : ", ") + word + (word.find('.') == word.npos ? "" : "f");
    return row + "}";
}

/// Returns the colours that a monster takes on when it mutates in strength, in speed, and in both.
std::string colour_row(const Entry& look) {
    const auto rows = look.matched_numbers("mutates", "N N N");
    return rows.empty() ? "{0, 2, 3}" : braced_list(rows);
}

/// Fails if the texts after "shows" refer to an effect that doesn't exist.
void check_shown_effects(const Entry& entry, const std::string& effects,
                         const std::filesystem::path& content) {
    constexpr std::array kKeywords{"side", "each", "last", "fine", "after", "gap"};
    for (const std::string& word : split(effects, " ")) {
        const bool is_number = word.find_first_not_of("0123456789") == word.npos;
        const bool is_keyword = std::ranges::find(kKeywords, word) != kKeywords.end();
        if (is_number || is_keyword) continue;
        if (!std::filesystem::exists(content / "effects" / (word + ".effect")))
            entry.fail("there is no content/effects/" + word + ".effect");
    }
}

}  // namespace

void write_looks(const Folders& folders) {
    const auto looks = read_entries(folders.content / "data/monster_shapes.txt");
    const auto effects = read_effects(folders.content);
    std::vector<const Entry*> all;
    for (const Entry& look : looks) all.push_back(&look);
    CppFile out(
        folders.generated / "looks.cpp",
        {"data/tables/battle_areas.h", "data/tables/battle_cast.h", "data/tables/enemy_looks.h"});
    out.add_array(
        "GDAT", "List<EnemyAttackLook>", "btl_emy_atk_efe_dat", all,
        [&](const Entry& e) { return attack_row(e, effects); }, kMinRowCount, "{250, 27, 1}");
    out.add_array(
        "GDAT", "List<int>", "btlEmyBSkillMotion", all,
        [](const Entry& e) { return std::to_string(e.number("casts", 3)); }, kMinRowCount, "3");
    out.add_array("GDAT", "Table<int>", "btlEmyHeniIdxTbl", all, colour_row, kMinRowCount,
                  "{0, 2, 3}");
    out.add_array("GDAT", "List<Point3>", "emy_pos_hosei", all, offset_row, kMinRowCount, "{}");
    out.add_array(
        "GDAT", "List<std::string_view>", "emyKageStalkerBoneName", all,
        [](const Entry&) { return literal("body"); }, kMinRowCount, literal("body"));
    constexpr std::ptrdiff_t kFirstIcon = 375;  // the others follow in the order of the file
    out.add_array("GDAT", "List<int>", "mon_icon_tbl", all, [&](const Entry& look) {
        return std::to_string(kFirstIcon + (&look - looks.data()));
    });
    out.begin_array("GDAT", "List<int>", "hanten_emy_model_tbl");
    for (std::size_t i = 0; i < looks.size(); ++i)
        if (looks[i].has("mirrored")) out.add_row(std::to_string(i), looks[i].name);
    out.end_array();
    for (const Entry* look : all) look->check_all_read();
    out.write();
}

std::string skill_effect_lines(const std::filesystem::path& content) {
    std::map<std::string, std::string> effects_by_name;
    std::string lines;
    for (const char* file : {"data/skills.txt", "data/supplies.txt"})
        for (const Entry& entry : read_entries(content / file)) {
            const std::string effects = entry.text("shows");
            if (effects.empty()) continue;
            // The game looks up a skill's effects by the skill's name, so a monster's skill has the
            // same effects as the party's skill of that name.
            const auto [existing, is_new] = effects_by_name.emplace(entry.name, effects);
            if (!is_new && existing->second != effects)
                entry.fail("another skill or item with this name already shows \"" +
                           existing->second + "\"; both must show the same");
            check_shown_effects(entry, effects, content);
            if (is_new) lines += entry.name + " " + effects + "\n";
        }
    return lines;
}

}  // namespace tables
