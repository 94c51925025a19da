#include "runtime/text/font.h"

#include <gmock/gmock.h>

#include <fstream>

#include "runtime/log.h"
#include "runtime/resources.h"
#include "runtime/texture.h"
#include "support/temporary_folder.h"

namespace {

std::string font_bytes() {
    std::ifstream file(SEIRINKI_ASSETS "/fonts/game.font", std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}

TEST(Font, MeasuresTextBeforeItIsDrawn) {
    const auto font = rt::Font::load(rt::Resources(SEIRINKI_ASSETS), "game");
    EXPECT_FLOAT_EQ(font->width("星輪記"), 3);
    EXPECT_FLOAT_EQ(font->width("ＡＢ"), 2);
    EXPECT_LT(font->width("AB"), 1.5F);
    const rt::Glyph* glyph = font->find(U'星');
    ASSERT_TRUE(glyph);
    EXPECT_GT(glyph->size.x, 0.8F);
    EXPECT_LE(glyph->place.x + glyph->place.w, static_cast<float>(font->atlas()->width()));
    EXPECT_EQ(font->find(U'\U0001F600'), nullptr);
}

TEST(Font, ReadsUtf8AndGoesOnBehindBrokenBytes) {
    std::string_view text = "a\xe6\x98\x9f\xff\xe6z";
    std::u32string read;
    while (!text.empty()) read += rt::next_character(text);
    EXPECT_EQ(read, U"a星\xfffd\xfffdz");
}

TEST(Font, ADamagedFileIsRefusedByName) {
    const std::string whole = font_bytes();
    ASSERT_GT(whole.size(), 100'000u);
    const TemporaryFolder folder;
    std::filesystem::create_directory(folder / "fonts");
    std::string foreign = whole.substr(0, 4000), huge = foreign;
    foreign[0] ^= 1;
    huge[9] = '\x7f';
    for (const std::string& bytes :
         {std::string(), whole.substr(0, 10), whole.substr(0, whole.size() / 2), foreign, huge}) {
        std::ofstream(folder / "fonts/game.font", std::ios::binary) << bytes;
        try {
            rt::Font::load(rt::Resources(folder.path()), "game");
            FAIL() << "took " << bytes.size() << " bytes for a font";
        } catch (const std::runtime_error& error) {
            EXPECT_THAT(error.what(), testing::HasSubstr("fonts/game.font"));
        }
    }
}

}  // namespace
