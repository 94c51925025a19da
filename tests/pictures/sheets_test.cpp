/*
 * Compares a text listing of picture sheets and number tables with the image files in the pictures
 * folder and with fixed sizes. The listing is parsed once, on first use, and both tests read the
 * same constant result. The first test needs only the names of the sheets, the second only the
 * rows of one table.
 */
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <map>
#include <string>
#include <vector>

#include "support/paths.h"

namespace {

using Row = std::vector<int>;

struct Tables {
    std::map<std::string, Row> sheets;               ///< name -> width, height
    std::map<std::string, std::vector<Row>> tables;  ///< name -> rows
};

const std::filesystem::path kPictures = std::filesystem::path(assets_folder()) / "pictures";

const Tables& baked() {
    static const Tables all = [] {
        Tables tables;
        std::ifstream in(kPictures / "patterns.txt");
        // An entry is a word, a name and two numbers. A sheet ends there, while a table with the
        // numbers 2 and 3 is followed by six values, stored as two rows of three.
        for (std::string word, name; in >> word >> name;) {
            int a = 0, b = 0;
            in >> a >> b;
            if (word == "sheet") tables.sheets[name] = {a, b};
            if (word != "table") continue;
            std::vector<Row>& rows = tables.tables[name];
            rows.assign(a, Row(b));
            for (Row& row : rows) {
                for (int& value : row) in >> value;
            }
        }
        return tables;
    }();
    return all;
}

TEST(Sheets, HaveImageFiles) {
    // If the listing couldn't be opened, the loop below would have nothing to check and the test
    // would pass.
    EXPECT_FALSE(baked().sheets.empty());
    for (const auto& [name, size] : baked().sheets) {
        EXPECT_TRUE(std::filesystem::exists(kPictures / (name + ".png"))) << name;
    }
}

/// Windows and bars are put together from pieces whose sizes the drawing code relies on.
TEST(Sheets, WindowPartsHaveTheExpectedSizes) {
    const std::vector<Row>& patterns = baked().tables.at("nsys00_ptn");
    // Stops the test here if rows are missing, because the indexes below, up to 259, aren't
    // checked.
    ASSERT_EQ(patterns.size(), 262u);
    EXPECT_EQ(patterns[0], (Row{1, 1, 68, 68}));
    const std::map<int, std::pair<int, int>> sizes = {
        {99, {30, 30}},   {100, {30, 30}},  {101, {30, 30}},  {102, {30, 30}}, {103, {20, 20}},
        {104, {30, 30}},  {105, {30, 30}},  {106, {30, 30}},  {107, {30, 30}}, {155, {72, 50}},
        {157, {72, 72}},  {159, {180, 36}}, {171, {220, 43}}, {216, {72, 72}}, {218, {72, 50}},
        {220, {20, 136}}, {222, {60, 220}}, {227, {40, 43}},  {236, {90, 43}}, {238, {90, 43}},
        {257, {10, 24}},  {258, {8, 24}},   {259, {10, 24}},
    };
    for (const auto& [number, size] : sizes) {
        EXPECT_EQ(std::pair(patterns[number][2], patterns[number][3]), size) << number;
    }
}

}  // namespace
