/*
 * Checks the size of the sheet made from a folder with two pictures of unequal shape.
 */
#include "devtools/contact_sheet.h"

#include <gtest/gtest.h>

#include "support/temporary_folder.h"

namespace seirinki {
namespace {

TEST(ContactSheet, HoldsPicturesOfDifferentSizes) {
    const TemporaryFolder folder;
    rt::write_png(folder / "a.png", rt::Image(40, 20));
    rt::write_png(folder / "b.png", rt::Image(20, 100));
    write_folder_sheet(folder.path());
    const rt::Image sheet = rt::read_png(folder / "sheet.png");
    EXPECT_EQ(sheet.width, 2 * 20 + 4);
    // Half the height of the taller picture, which has 100 rows.
    EXPECT_EQ(sheet.height, 50);
}

}  // namespace
}  // namespace seirinki
