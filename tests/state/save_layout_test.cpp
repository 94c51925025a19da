#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <map>
#include <sstream>
#include <vector>

#include "data/tables/options.h"
#include "state/save_layout.h"
#include "support/paths.h"

namespace {

/// The elements of the save that a `SavedValue` uses, read from its declaration: `list32(555, 1276,
/// 8)`.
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
    const char area = has("sys") ? 'Y' : has("byte") || has("u8") || has("bits8") ? 'B' : 'S';
    const auto run = [&](int from, int count) {
        std::vector<Element> elements;
        for (int i = 0; i < count; ++i) elements.push_back({area, from + i});
        return elements;
    };
    int width = 1;
    if (area == 'S') width = has("save64") ? 4 : has("save48") ? 3 : has("save32") ? 2 : 1;
    if (area == 'Y') width = has("sys32") ? 4 : has("sys16") || has("sys_u16") ? 2 : 1;
    if (has("list32")) {
        auto both = run(n[0], n[2]);
        for (const Element& high : run(n[1], n[2])) both.push_back(high);
        return both;
    }
    if (has("table")) return run(n[0], n[1] * n[2]);
    if (has("bits")) return run(n[0], n[1]);
    return run(n[0], width * (has("list") ? n[1] : 1));
}

int size_of(char area) { return area == 'S' ? 11'000 : area == 'B' ? 7'000 : 356; }

struct LayoutCheck {
    int value_count = 0;
    std::map<Element, std::string> owners{};
    std::vector<std::string> errors{};
};

/// Whether a statement declares a value with its element: "SavedValue a = save16(3)", but not "=
/// values[3]".
bool declares(const std::string& type, const std::string& declared) {
    if (type != "SavedValue" && type != "WideSavedValue" && type != "SavedList" &&
        type != "SavedTable")
        return false;
    const std::size_t opened = declared.rfind('(');
    return opened != std::string::npos &&
           declared.find_first_of("0123456789", opened) != std::string::npos &&
           declared.find('[') == std::string::npos;
}

/// Finds declared places that share an element or are outside their area.
LayoutCheck check_layout(std::istream& source) {
    LayoutCheck found;
    for (std::string word, type, name, declared; source >> word;) {
        if (word != "constexpr") continue;
        source >> type >> name >> word;
        if (word != "=") continue;
        std::getline(source, declared, ';');
        if (!declares(type, declared)) continue;
        ++found.value_count;
        for (const Element& element : elements_of(declared)) {
            const std::string& owner = found.owners.emplace(element, name).first->second;
            const std::string value = element.area + std::to_string(element.at);
            if (owner != name)
                found.errors.push_back(owner + " and " + name + " both use " + value);
            if (element.at >= size_of(element.area))
                found.errors.push_back(name + " uses " + value + ", which doesn't exist");
        }
    }
    return found;
}

}  // namespace

TEST(SaveLayout, NoTwoValuesShareAnElement) {
    std::stringstream sources;
    for (const auto& file :
         std::filesystem::recursive_directory_iterator(std::string(source_folder()) + "/src")) {
        if (file.is_regular_file()) sources << std::ifstream(file.path()).rdbuf() << '\n';
    }
    LayoutCheck found = check_layout(sources);
    EXPECT_THAT(found.errors, testing::IsEmpty());
    EXPECT_GT(found.value_count, 500);
    for (const int byte : seirinki::GDAT::sys_sav_tbl) {
        const std::string owner = byte < 0 ? "option_" : found.owners[{'Y', byte}];
        EXPECT_TRUE(owner.starts_with("option_"))
            << "an option uses Y" << byte << ", which belongs to " << owner;
    }
}

TEST(SaveLayout, CheckFindsEveryKindOfOverlap) {
    struct Case {
        const char *first, *second, *fault;
    };
    const Case cases[] = {
        {"save32(469)", "save16(470)", "a and b both use S470"},
        {"save48(10)", "save_u16(12)", "a and b both use S12"},
        {"list(save32(20), 3)", "save16(25)", "a and b both use S25"},
        {"list32(555, 1276, 8)", "save16(1283)", "a and b both use S1283"},
        {"table(save16(100), 3, 8)", "save16(123)", "a and b both use S123"},
        {"bit_table(763, 6, 27)", "save16(924)", "a and b both use S924"},
        {"bits8(30, 4)", "save_byte(33)", "a and b both use B33"},
        {"sys32(110)", "sys_u8(113)", "a and b both use Y113"},
        {"list(save_u8(6990), 11)", "save16(6990)", "a uses B7000, which doesn't exist"},
    };
    for (const Case& c : cases) {
        std::istringstream header("inline constexpr SavedValue a = " + std::string(c.first) +
                                  ";\ninline constexpr SavedValue b = " + c.second + ";\n");
        EXPECT_THAT(check_layout(header).errors, testing::ElementsAre(c.fault)) << c.first;
    }
}
