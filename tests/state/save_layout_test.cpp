/*
 * Reads the source code as text and works out which elements of a save each declared value uses,
 * to find values that share one. check_layout() picks out the declarations, elements_of() turns
 * each into a list of elements, and a map keeps the first owner of every element. One test runs
 * this over the src folder and then checks the table of options; another feeds it small faulty
 * declarations.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <map>
#include <sstream>
#include <vector>

#include "data/tables/options.h"
#include "state/save_layout.h"
#include "support/paths.h"

namespace {

/// The areas of a save: 16-bit values, bytes, and the bytes that all saves share.
enum Area : char { shorts = 'S', bytes = 'B', system_bytes = 'Y' };

/// An element of the save that a `SavedValue` uses.
struct Element {
    Area area;
    int at;
    auto operator<=>(const Element&) const = default;
};

// Positions count from 0, so S10999 exists and S11000 doesn't.
int size_of(Area area) {
    switch (area) {
        case shorts:
            return 11'000;
        case bytes:
            return 7'000;
        default:
            return 356;
    }
}

/// Whether a declaration such as `list(save32(20), 3)` contains one of these words.
bool has(const std::string& declared, std::initializer_list<const char*> words) {
    return std::ranges::any_of(
        words, [&](const char* word) { return declared.find(word) != declared.npos; });
}

Area area_of(const std::string& declared) {
    // This comes first, because "sys_u8" also contains "u8" and would otherwise count as B.
    if (has(declared, {"sys"})) return system_bytes;
    return has(declared, {"byte", "u8", "bits8"}) ? bytes : shorts;
}

/// Returns how many elements of its area a single value uses.
int width_of(const std::string& declared) {
    if (has(declared, {"save64", "sys32"})) return 4;
    if (has(declared, {"save48"})) return 3;
    return has(declared, {"save32", "sys16", "sys_u16"}) ? 2 : 1;
}

/// Returns the elements that a declaration such as `list32(555, 1276, 8)` uses.
std::vector<Element> elements_of(const std::string& declared) {
    std::vector<int> n;
    // The last opening bracket starts the innermost call: "list(save32(20), 3)" leaves "20), 3)",
    // which is split at the comma into 20 and 3. A part without a digit makes substr() throw.
    std::istringstream arguments(declared.substr(declared.rfind('(') + 1));
    for (std::string part; std::getline(arguments, part, ',');)
        n.push_back(std::stoi(part.substr(part.find_first_of("0123456789"))));
    std::vector<Element> elements;
    const auto add = [&](int from, int count) {
        for (int i = 0; i < count; ++i) elements.push_back({area_of(declared), from + i});
    };
    // This must come before the test for "list", which "list32" contains. For list32(555, 1276,
    // 8), the low halves use S555 to S562 and the high halves S1276 to S1283.
    if (has(declared, {"list32"})) {
        add(n[0], n[2]);
        add(n[1], n[2]);
    } else if (has(declared, {"table"})) {
        add(n[0], n[1] * n[2]);
    } else if (has(declared, {"bits"})) {
        add(n[0], n[1]);
    } else {
        // For example, list(save32(20), 3) uses 3 times 2 elements, S20 to S25.
        add(n[0], width_of(declared) * (has(declared, {"list"}) ? n[1] : 1));
    }
    return elements;
}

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
        // Reading up to the semicolon lets a declaration run over several lines.
        std::getline(source, declared, ';');
        if (!declares(type, declared)) continue;
        ++found.value_count;
        for (const Element& element : elements_of(declared)) {
            // emplace() keeps an existing entry, so the owner is the first value that claimed the
            // element, and later ones are reported against it.
            const std::string& owner = found.owners.emplace(element, name).first->second;
            const std::string value = static_cast<char>(element.area) + std::to_string(element.at);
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
        // The line break keeps the last word of a file apart from the first word of the next.
        if (file.is_regular_file()) sources << std::ifstream(file.path()).rdbuf() << '\n';
    }
    LayoutCheck found = check_layout(sources);
    EXPECT_THAT(found.errors, testing::IsEmpty());
    EXPECT_GT(found.value_count, 500);
    for (const int byte : seirinki::GDAT::sys_sav_tbl) {
        // Negative entries have no byte to check. For a byte without an owner, [] adds an empty
        // name, which then fails the test.
        const std::string owner = byte < 0 ? "option_" : found.owners[{system_bytes, byte}];
        EXPECT_TRUE(owner.starts_with("option_"))
            << "an option uses Y" << byte << ", which belongs to " << owner;
    }
}

TEST(SaveLayout, CheckFindsEveryKindOfOverlap) {
    struct Case {
        const char *first, *second, *fault;
    };
    // In each overlap, b uses the last element of a, so a count that is one short would miss it:
    // bit_table(763, 6, 27) has 162 elements and ends at S924. In the last case, B6990 and S6990
    // don't clash, because their areas differ.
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
