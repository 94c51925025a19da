/*
 * Checks the conversion between UTF-8 and UTF-32 and the font that is loaded from the assets.
 * `Font::load` gives a font that measures 0 when the folder is missing, while constructing a
 * `Font` from a damaged file throws. Glyphs are measured in the font's own units, and `width`
 * scales them to the size asked for.
 */
#include "runtime/text/font.h"

#include <gtest/gtest.h>

#include <cstring>
#include <span>
#include <stdexcept>

#include "runtime/files/files.h"
#include "runtime/resources.h"
#include "runtime/text/font_file.h"
#include "runtime/text/utf8.h"
#include "runtime/texture.h"
#include "support/paths.h"
#include "support/temporary_folder.h"

namespace rt {
namespace {

TEST(Utf8, InvalidBytesAreReplaced) {
    EXPECT_EQ(to_utf8(to_utf32("aé竜𠮟")), "aé竜𠮟");
    // Each byte of the cut-off sequence gets its own replacement character.
    EXPECT_EQ(to_utf32("a\xe7\xab"), U"a\ufffd\ufffd");
    // An overlong zero (`c0 80`) and an encoded surrogate (`ed a0 80`) are refused byte by byte,
    // which makes 2 + 3 = 5 replacements.
    EXPECT_EQ(to_utf32("\xc0\x80\xed\xa0\x80"), U"\ufffd\ufffd\ufffd\ufffd\ufffd");
}

TEST(Font, MeasuresTextsBeforeTheyAreDrawn) {
    const auto font = Font::load(Resources(assets_folder()));
    // A wide character advances by the full size and a Latin letter by half of it: 3 * 20 = 60 and
    // 2 * 10 = 20.
    EXPECT_FLOAT_EQ(font->width("星輪記", 20), 60);
    EXPECT_FLOAT_EQ(font->width("ab", 20), 20);
    EXPECT_FLOAT_EQ(font->width("", 20), 0);
    EXPECT_EQ(font->find(U'\ue000'), nullptr);
    ASSERT_TRUE(font->find(U'勇'));
    EXPECT_GT(font->find(U'勇')->size.x, 30);
    EXPECT_EQ(font->find(U'　')->size.x, 0);
}

TEST(Font, KeepsEveryCharacterInItsCell) {
    const auto font = Font::load(Resources(assets_folder()));
    int seen = 0;
    for (char32_t character = U' '; character < 0x10000; ++character) {
        const Glyph* glyph = font->find(character);
        if (!glyph) continue;
        ++seen;
        const std::string name = to_utf8({&character, 1});
        EXPECT_TRUE(glyph->advance == Font::kLineHeight || glyph->advance == Font::kLineHeight / 2)
            << name;
        EXPECT_GE(glyph->bearing.x, 0) << name;
        EXPECT_LE(glyph->bearing.x + glyph->size.x, glyph->advance) << name;
    }
    EXPECT_GT(seen, 3500);
    // The loop also visits the closing zero of the string, which `!wide` lets pass.
    for (const char32_t wide : U"０９ＡＴＫＥＰｃｍ＋－％！？：～♪※【】①β⇒")
        EXPECT_TRUE(!wide || font->width(to_utf8({&wide, 1}), 1) == 1) << to_utf8({&wide, 1});
}

TEST(Font, RefusesDamagedFiles) {
    const std::vector<std::byte> file = Resources(assets_folder()).bytes("fonts/ui.font");
    ASSERT_GT(file.size(), 1000u);
    const TemporaryFolder folder;
    const auto read = [&](std::span<const std::byte> bytes) {
        write_file(folder / "damaged.font", bytes);
        Font font(folder / "damaged.font");
    };
    for (const std::size_t length : {0u, 10u, 16u, 900u, 100'000u}) {
        EXPECT_THROW(read(std::span(file).first(length)), std::runtime_error) << length;
    }
    std::vector<std::byte> high_glyph(file);
    FontFile::Glyph glyph;
    glyph.width = 50, glyph.height = 60000;
    // The first glyph record directly follows the header, so this keeps the length of the file and
    // damages only one entry.
    std::memcpy(&high_glyph[sizeof(FontFile::Header)], &glyph, sizeof glyph);
    EXPECT_THROW(read(high_glyph), std::runtime_error);
    EXPECT_EQ(Font::load(Resources("nowhere"))->width("a", 20), 0);
}

}  // namespace
}  // namespace rt
