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
    std::vector<std::string> faults(const std::vector<ShownLine>& lines) const {
        std::vector<std::string> found;
        for (const ShownLine& line : lines) {
            for (const char32_t character : rt::characters_of(line.text)) {
                if (character == '\n' || font->find(character)) continue;
                found.push_back(line.where + ": the font has no " + rt::text_of({&character, 1}));
            }
            if (font->width(line.text, 1) > line.width + 0.01) {
                found.push_back(line.where + ": too long for its place: " + std::string(line.text));
            }
        }
        return found;
    }

    std::shared_ptr<rt::Font> font = rt::Font::load(rt::Resources(baked_files()));
};

TEST_F(Texts, AreInTheFontAndFitTheirPlaces) { EXPECT_THAT(faults(all_texts()), IsEmpty()); }

TEST_F(Texts, ThatCannotBeReadAreNamedWithTableAndRow) {
    EXPECT_THAT(faults({{"item_tbl 3", "薬草", 2},
                        {"item_tbl 4", "とても長い名前の薬草", 6},
                        {"skill_tbl 5", "😀", 6}}),
                ElementsAre("item_tbl 4: too long for its place: とても長い名前の薬草",
                            "skill_tbl 5: the font has no 😀"));
}

}  // namespace
}  // namespace seirinki
