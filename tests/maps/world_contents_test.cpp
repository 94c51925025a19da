// Checks that the battles, monsters and shops of the tables are used somewhere in the world.

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <set>
#include <string>

#include "data/tables/encounters.h"
#include "data/tables/shops.h"
#include "support/paths.h"

using namespace seirinki;

namespace {

/// Returns the numbers that follow one of these words in a folder's texts, as in "@battle 155".
std::set<int> numbers_after(const std::set<std::string>& words, const char* folder) {
    // Reads each text word by word and remembers the word before. In "@battle 155", `before` is
    // "@battle" when 155 is read, so 155 is stored. Only the one word after a match counts, and
    // repeated numbers are stored once.
    std::set<int> found;
    // Visits only the entries directly in the folder, not those in subfolders.
    for (const auto& file : std::filesystem::directory_iterator(
             std::filesystem::path(source_folder() + "/content") / folder)) {
        std::ifstream in(file.path());
        std::string before;
        for (std::string word; in >> word; before = word) {
            // `atoi` yields 0 if the following word isn't a number.
            if (words.contains(before)) found.insert(std::atoi(word.c_str()));
        }
    }
    return found;
}

TEST(WorldContents, IncludeAllBattlesMonstersAndShopsOfTheTables) {
    constexpr int kFirstFixed = 150, kFirstOfArenas = 190;
    const std::set<int> used_battles = numbers_after({"@battle"}, "scripts");
    // Checks groups 150 to 189; the other groups aren't required to appear in a script.
    for (int group = kFirstFixed; group < kFirstOfArenas; ++group) {
        const auto& enemies = GDAT::monster_group_tbl[group];
        const bool anybody = std::ranges::any_of(enemies, [](int who) { return who > 0; });
        // An entry without a positive number passes unused, so empty table rows need no mention in
        // the content. The areas and shops below follow the same rule.
        EXPECT_TRUE(!anybody || used_battles.contains(group)) << "battle " << group;
    }
    const std::set<int> used_areas = numbers_after({"monsters"}, "maps");
    for (int area = 0; area < GDAT::map_monster_group_tbl.size(); ++area) {
        const auto& groups = GDAT::map_monster_group_tbl[area];
        const bool anybody = std::ranges::any_of(groups, [](int group) { return group > 0; });
        EXPECT_TRUE(!anybody || used_areas.contains(area)) << "encounter area " << area;
    }
    // Any of these five words can introduce a shop number, so a new word that does so has to be
    // added here.
    const std::set<int> used_shops =
        numbers_after({"@shop", "@shop-saying", "@odd-goods", "@arms", "@arms-saying"}, "scripts");
    for (int shop = 0; shop < GDAT::item_shop_list.size(); ++shop) {
        const auto& stocks = GDAT::item_shop_list[shop];
        const bool sells =
            std::ranges::any_of(stocks, [](const auto& stock) { return stock.goods.size() > 0; });
        EXPECT_TRUE(!sells || used_shops.contains(shop)) << "shop " << shop;
    }
}

}  // namespace
