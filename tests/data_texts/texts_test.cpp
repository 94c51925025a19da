#include <gmock/gmock.h>

#include "data_texts/all_texts.h"
#include "runtime/resources.h"
#include "runtime/text/font.h"
#include "runtime/text/utf8.h"
#include "support/paths.h"

namespace seirinki {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class Texts : public testing::Test {
  protected:
    /// Returns "table row: fault" for every line that contains a character without a glyph or is
    /// too long for its place.
    std::vector<std::string> find_errors(const std::vector<DisplayedLine>& lines) const {
        std::vector<std::string> found;
        for (const DisplayedLine& line : lines) {
            for (const char32_t character : rt::to_utf32(line.text)) {
                if (character == '\n' || font->find(character)) continue;
                found.push_back(line.source + ": the font has no " + rt::to_utf8({&character, 1}));
            }
            if (font->width(line.text, 1) > line.max_width + 0.01) {
                found.push_back(line.source +
                                ": too long for its place: " + std::string(line.text));
            }
        }
        return found;
    }

    std::shared_ptr<rt::Font> font = rt::Font::load(rt::Resources(assets_folder()));
};

TEST_F(Texts, HaveGlyphsAndFitOnTheScreen) { EXPECT_THAT(find_errors(all_texts()), IsEmpty()); }

TEST_F(Texts, ErrorsAreReportedWithTableAndRow) {
    EXPECT_THAT(find_errors({{"item_tbl 3", "薬草", 2},
                             {"item_tbl 4", "とても長い名前の薬草", 6},
                             {"skill_tbl 5", "😀", 6}}),
                ElementsAre("item_tbl 4: too long for its place: とても長い名前の薬草",
                            "skill_tbl 5: the font has no 😀"));
}

}  // namespace
}  // namespace seirinki
