/*
 * Writes a small sheet to a temporary folder, reads it back and checks the `n` of its patterns.
 */
#include <gtest/gtest.h>

#include <string>
#include <vector>

#include "bake/baker.h"
#include "bake/sheet.h"
#include "support/temporary_folder.h"

TEST(Sheets, AnimationFramesAreNumberedAutomatically) {
    const TemporaryFolder folder;
    const auto file = folder / "beach.sheet";
    bake::write_file(file, "size 256 0\ntable beach_ptn\ncell 60 60\n1 crab n=1\n2-3 crab\n");
    std::vector<std::string> shown;
    for (const bake::Pattern& pattern : bake::read_sheet(file).patterns)
        shown.push_back(pattern.look.at("n"));
    // The written n=1 is kept, while the range 2-3 gives none and counts from 0.
    EXPECT_EQ(shown, (std::vector<std::string>{"1", "0", "1"}));
}
