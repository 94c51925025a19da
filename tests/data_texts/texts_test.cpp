#include <gtest/gtest.h>

#include <set>

#include "data_texts/all_texts.h"
#include "runtime/resources.h"
#include "runtime/text/font.h"
#include "runtime/text/utf8.h"

namespace seirinki {
namespace {

class Texts : public testing::Test {
  protected:
    std::shared_ptr<rt::Font> font = rt::Font::load(rt::Resources(SEIRINKI_ASSETS));
    std::vector<ShownLine> lines = all_texts();
};

TEST_F(Texts, AreWrittenInCharactersOfTheFont) {
    std::set<char32_t> missing;
    for (const ShownLine& line : lines) {
        for (const char32_t character : rt::characters_of(line.text)) {
            if (character == '\n' || font->find(character)) continue;
            if (!missing.insert(character).second) continue;
            ADD_FAILURE() << line.where << ": " << rt::text_of({&character, 1}) << " in "
                          << line.text;
        }
    }
}

TEST_F(Texts, FitTheirPlaces) {
    for (const ShownLine& line : lines) {
        EXPECT_LE(font->width(line.text, 1), line.width + 0.01) << line.where << ": " << line.text;
    }
}

}  // namespace
}  // namespace seirinki
