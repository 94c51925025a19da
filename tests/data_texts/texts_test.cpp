#include <ft2build.h>
#include <gtest/gtest.h>
#include FT_FREETYPE_H

#include <array>
#include <set>

#include "data_texts/all_texts.h"

namespace seirinki {
namespace {

/// The game's font, with the one behind it for missing glyphs.
class Fonts {
  public:
    Fonts() {
        FT_Init_FreeType(&library_);
        const std::array files{"/usr/share/fonts/truetype/dotgothic16/DotGothic16-Regular.ttf",
                               "/usr/share/fonts/opentype/mplus/Mplus1-Regular.otf"};
        for (std::size_t at = 0; at < files.size(); ++at) {
            EXPECT_EQ(FT_New_Face(library_, files[at], 0, &faces_[at]), 0) << files[at];
        }
    }
    ~Fonts() { FT_Done_FreeType(library_); }
    Fonts(const Fonts&) = delete;
    Fonts& operator=(const Fonts&) = delete;

    bool have(char32_t point) const {
        for (FT_Face face : faces_) {
            if (face && FT_Get_Char_Index(face, point) != 0) return true;
        }
        return false;
    }

  private:
    FT_Library library_ = nullptr;
    std::array<FT_Face, 2> faces_{};
};

TEST(Texts, EveryCharacterIsInTheFont) {
    const Fonts fonts;
    std::set<char32_t> missing;
    for (const ShownLine& line : all_texts()) {
        for (const char32_t point : code_points(line.text)) {
            if (point == '\n' || fonts.have(point) || !missing.insert(point).second) continue;
            ADD_FAILURE() << line.where << ": " << line.text << " (U+" << std::hex
                          << static_cast<unsigned>(point) << ")";
        }
    }
}

TEST(Texts, EveryLineFitsItsPlace) {
    for (const ShownLine& line : all_texts()) {
        EXPECT_LE(width_of(line.text), line.width) << line.where << ": " << line.text;
    }
}

}  // namespace
}  // namespace seirinki
