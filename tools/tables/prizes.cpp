#include <algorithm>
#include <set>
#include <stdexcept>

#include "tables/cpp_file.h"
#include "tables/tables.h"

// Random prizes, and the permanent boosts that the secret room sells.

namespace tables {
namespace {

const Entry& find_prize(const std::vector<Entry>& prizes, std::string_view name) {
    const auto found = std::ranges::find(prizes, name, &Entry::name);
    if (found == prizes.end())
        throw std::runtime_error("prizes.txt: there is no \"" + std::string(name) + "\"");
    return *found;
}

/// Splits the lines below "holds" at spaces: first `cells` values, then any of `words`, each
/// followed by a number.
std::vector<std::vector<std::string>> read_prizes(const Entry& list, std::size_t cells,
                                                  const Names& words) {
    std::vector<std::vector<std::string>> lines;
    for (const std::string& line : list.lines("holds")) {
        if (line.empty()) continue;
        const auto& parts = lines.emplace_back(split(line, " "));
        if (parts.size() < cells || (parts.size() - cells) % 2 != 0)
            list.fail("the line \"" + line + "\" is incomplete: a value or a number is missing");
        for (std::size_t at = cells; at < parts.size(); at += 2)
            index_of(list, parts[at], words);  // only to report unknown words
    }
    return lines;
}

/// Returns the number after `word` in a line, or `fallback`.
int number_after(const Entry& list, const std::vector<std::string>& line, std::string_view word,
                 int fallback) {
    const auto found = std::ranges::find(line, word);
    return found == line.end() ? fallback : to_number(list, *(found + 1));
}

/// Writes the prizes of the draw. "0 全知リング 1 rank 4 strength 30" means:
/// - 0: the number under which saves count how many of this prize have been drawn
/// - 1: how many of it the box contains
/// - rank 4: its rarity, from 1 to 4
/// - strength 30: how much is added to the attack or defence of a weapon or armour
void write_draw(CppFile& out, const Entry& draw, const Names& items) {
    constexpr int kCounterCount = 55;  // counters in saves
    std::string row;
    std::set<int> counter_ids;
    for (const auto& line : read_prizes(draw, 3, {"rank", "strength"})) {
        const std::string &item = line[1], &copies = line[2];
        const int counter_id = to_number(draw, line[0]);
        if (counter_id < 0 || counter_id >= kCounterCount || !counter_ids.insert(counter_id).second)
            draw.fail(
                "the number of \"" + line[0] + " " + item +
                "\" is already used or out of range; each prize needs its own number from 0 to 54");
        const int rarity = number_after(draw, line, "rank", 1);
        if (rarity < 1 || rarity > 4)
            draw.fail("the rank of a prize must be 1 to 4, not " + std::to_string(rarity));
        row += (row.empty() ? "{" : ", ") +
               braced_list({counter_id, rarity, id_of(draw, item, items), to_number(draw, copies),
                            number_after(draw, line, "strength", 0)});
    }
    out.begin_array("GDAT", "Table<BoxPrize>", "gatya_box_table");
    out.add_row(row + "}");
    out.end_array();
}

/// Writes the prizes of the roulette, such as "１等賞 星晶石 50 chance 5 panel 1": title, item,
/// number of items, chance in percent, and panel of the wheel.
void write_roulette(CppFile& out, const Entry& roulette, const Names& items) {
    const auto lines = read_prizes(roulette, 3, {"chance", "panel"});
    int chances = 0;
    std::set<int> panels;
    for (const auto& line : lines) {
        chances += number_after(roulette, line, "chance", 0);
        panels.insert(number_after(roulette, line, "panel", -1));
    }
    if (chances != 100)
        roulette.fail("the chances must add up to 100, not " + std::to_string(chances));
    if (lines.size() != 8 || panels != std::set{0, 1, 2, 3, 4, 5, 6, 7})
        roulette.fail("each of the wheel's eight panels, 0 to 7, needs exactly one prize");
    const auto write_list = [&](const char* type, const char* name, auto row) {
        out.begin_array("GDAT", type, name);
        for (const auto& line : lines) out.add_row(row(line), line[1]);
        out.end_array();
    };
    write_list("List<ItemCount>", "rouletteItemTbl", [&](const auto& line) {
        return braced_list({id_of(roulette, line[1], items), to_number(roulette, line[2])});
    });
    write_list("List<int>", "rlt_item_tbl", [&](const auto& line) {
        return std::to_string(number_after(roulette, line, "chance", 0));
    });
    write_list("List<int>", "rlt_panelTbl", [&](const auto& line) {
        return std::to_string(number_after(roulette, line, "panel", 0));
    });
    write_list("List<std::string_view>", "roulette_odai_tbl", [&](const auto& line) {
        const std::string& title = line[0];
        return literal(title) + ", " + literal(" ");  // every second text of the table is unused
    });
}

void write_thaw(CppFile& out, const Entry& thaw, const Names& items) {
    out.begin_array("GDAT", "List<ItemWeight>", "hyoukaisitu_item_tbl");
    for (const auto& line : read_prizes(thaw, 2, {}))
        out.add_row(braced_list({id_of(thaw, line[0], items), to_number(thaw, line[1])}), line[0]);
    out.end_array();
}

void write_boosts(CppFile& out, const std::vector<Entry>& boosts) {
    constexpr std::size_t kMinRows = 17;
    const auto boosts_by_id = sorted_by_id(boosts);
    out.add_array("SYSDAT", "List<Boost>", "himitu_tbl", boosts_by_id, [](const Entry& e) {
        return "{" + literal(e.name) + ", " + std::to_string(e.number("price", 0)) + ", " +
               std::to_string(e.number("value", 0)) + ", " +
               braced_text_list(e.comma_separated("steps")) + ", " +
               std::to_string(e.number("chosen", 0)) + ", " +
               std::to_string(e.number("bought", 0)) + "}";
    });
    out.begin_array("SYSDAT", "List<int>", "himitu_item_tbl");
    for (const Entry& boost : boosts) out.add_row(std::to_string(boost.id), boost.name);
    out.end_array();
    out.add_array(
        "GDAT", "List<Lines<3>>", "himitu_kouka_tbl", boosts_by_id,
        [](const Entry& e) { return braced_text_list(e.lines("does")); }, kMinRows, "{\"予備\"}");
    for (const Entry* boost : boosts_by_id) boost->check_all_read();
}

}  // namespace

void write_prizes(const Folders& folders) {
    const Names items = item_names(folders.content);
    const auto prizes = read_entries(folders.content / "data/prizes.txt");
    CppFile out(folders.generated / "prizes.cpp",
                {"data/engine/boosts.h", "data/tables/crafting.h", "data/tables/activities.h",
                 "data/texts/premium.h"});
    write_draw(out, find_prize(prizes, "draw"), items);
    write_roulette(out, find_prize(prizes, "roulette"), items);
    write_thaw(out, find_prize(prizes, "thaw"), items);
    write_boosts(out, read_entries(folders.content / "data/boosts.txt"));
    for (const Entry& list : prizes) list.check_all_read();
    out.write();
}

}  // namespace tables
