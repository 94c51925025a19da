/*
 * Reads save_map.h as text and checks that no two of its places use the same element of a save and
 * that none reaches beyond its area. elements_of() works out the elements from the words and
 * numbers of a declaration, and the test assigns each element to the first place that uses it.
 */
#include <gtest/gtest.h>

#include <fstream>
#include <map>
#include <sstream>

#include "state/save_map.h"
#include "support/test_game.h"

namespace {

/// Elements that a place takes, read from how it is declared: `list32(555, 1276, 8)`.
struct Element {
    char area;
    int at;
    auto operator<=>(const Element&) const = default;
};

std::vector<Element> elements_of(const std::string& declared) {
    std::vector<int> n;
    std::istringstream arguments(declared.substr(declared.rfind('(') + 1));
    for (std::string part; std::getline(arguments, part, ',');)
        n.push_back(std::stoi(part.substr(part.find_first_of("0123456789"))));
    const auto has = [&](const char* word) { return declared.find(word) != std::string::npos; };
    // "sys" is tested first, because "sys_u8" contains "u8" too.
    const char area = has("sys") ? 'Y' : has("byte") || has("u8") || has("bits8") ? 'B' : 'S';
    const auto run = [&](int from, int count) {
        std::vector<Element> elements;
        for (int i = 0; i < count; ++i) elements.push_back({area, from + i});
        return elements;
    };
    int width = 1;
    if (area == 'S') width = has("save64") ? 4 : has("save48") ? 3 : has("save32") ? 2 : 1;
    if (area == 'Y') width = has("sys32") ? 4 : has("sys16") || has("sys_u16") ? 2 : 1;
    // The two halves of these values lie in separate runs of n[2] elements, so both runs are
    // collected.
    if (has("list32")) {
        auto both = run(n[0], n[2]);
        for (const Element& high : run(n[1], n[2])) both.push_back(high);
        return both;
    }
    if (has("table")) return run(n[0], n[1] * n[2]);
    if (has("bits")) return run(n[0], n[1]);
    return run(n[0], width * (has("list") ? n[1] : 1));
}

}  // namespace

TEST(SaveMap, NoTwoPlacesShareAnElement) {
    std::ifstream header(SEIRINKI_SOURCE "/src/state/save_map.h");
    std::map<Element, std::string> owners;
    int places = 0;
    for (std::string word, name, declared; header >> word;) {
        if (word != "constexpr") continue;
        // Every constexpr in the header is taken for a place, so each needs a number in its
        // brackets; without one, elements_of() throws.
        header >> word >> name >> word;  // its type, its name, the equals sign
        std::getline(header, declared, ';');
        ++places;
        for (const Element& element : elements_of(declared)) {
            const auto& owner = owners.emplace(element, name).first->second;
            EXPECT_EQ(owner, name) << "share element " << element.area << element.at;
            EXPECT_LT(element.at, element.area == 'S' ? 11'000 : element.area == 'B' ? 7'000 : 356);
        }
    }
    // Catches a header that can't be read, which would leave the loop nothing to check.
    EXPECT_GT(places, 500);
}
