#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_MODULE_H
#include FT_OUTLINE_H

#include <iconv.h>

#include <algorithm>
#include <cstring>
#include <memory>
#include <numeric>
#include <optional>
#include <set>
#include <span>
#include <stdexcept>
#include <thread>

#include "bake/baker.h"
#include "runtime/text/font.h"
#include "runtime/text/font_file.h"
#include "runtime/text/utf8.h"

// Renders outline fonts into a single distance field texture for the game's texts.

namespace bake {
namespace {

using Character = char32_t;
namespace file = rt::FontFile;

constexpr int kFontSize = static_cast<int>(rt::Font::kLineHeight);
constexpr int kMargin = static_cast<int>(rt::Font::kMargin);

/// If a font lacks a glyph, the next one is used. The first font is for kana, kanji and narrow
/// Latin letters, the second for wide Latin letters, the third for symbols.
const std::vector<fs::path> kFonts{
    "/usr/share/fonts/opentype/mplus/Mplus1Code-Bold.otf",
    "/usr/share/fonts/opentype/mplus/Mplus1-Bold.otf",
    "/usr/share/fonts/truetype/bizud-gothic/BIZUDGothic-Bold.ttf",
};

/// Whether a character takes half a cell; all others take a whole one. Texts are laid out in cells,
/// so that their layout doesn't depend on the font.
bool is_narrow(Character character) {
    constexpr std::u32string_view kSigns = U"¢£§¨©¬°±´¶·×÷–—‘’“”−";
    return character < 0x7f || (character >= 0xff61 && character <= 0xff9f) ||
           kSigns.find(character) != kSigns.npos;
}

/// Whether a character is a digit or Latin letter that takes a whole cell.
bool is_wide_latin(Character character) {
    const auto is_within = [&](Character first, Character last) {
        return character >= first && character <= last;
    };
    return is_within(U'０', U'９') || is_within(U'Ａ', U'Ｚ') || is_within(U'ａ', U'ｚ');
}

/// Returns the character whose glyph is drawn. Wide Latin letters are drawn as plain ones, centred
/// in a whole cell. ✕ is drawn as a wide ×, and zero as a slender O, because the zero of the first
/// font has a slash.
Character drawn_character(Character character) {
    if (is_wide_latin(character)) return character - U'Ａ' + U'A';
    if (character == U'✕') return U'×';
    return character == U'0' ? U'O' : character;
}

/// Returns the number of the font that is tried first.
std::size_t first_font_index(Character character) {
    // The ellipses and the ✕ come from the third font. Its ellipses have the dots on the baseline
    // instead of centred, and its × is as wide as a kanji.
    constexpr std::u32string_view kThirdFontCharacters = U"…‥✕";
    if (kThirdFontCharacters.find(character) != kThirdFontCharacters.npos) return 2;
    return is_wide_latin(character) ? 1 : 0;
}

/// Adds the characters of the rows `first` to `last` of JIS X 0208.
void add_jis_rows(std::set<Character>& characters, int first, int last) {
    constexpr int kCellsPerRow = 94;
    constexpr int kEucOffset = 0xa0;  // EUC-JP adds this to the row and to the cell
    const iconv_t to_utf8 = iconv_open("UTF-8", "EUC-JP");
    for (int row = first; row <= last; ++row) {
        for (int cell = 1; cell <= kCellsPerRow; ++cell) {
            char euc[2] = {static_cast<char>(kEucOffset + row),
                           static_cast<char>(kEucOffset + cell)};
            char utf8[8];
            char *in = euc, *out = utf8;
            std::size_t in_left = 2, out_left = sizeof utf8;
            if (iconv(to_utf8, &in, &in_left, &out, &out_left) == static_cast<std::size_t>(-1)) {
                // The cell is empty. Reset the converter.
                iconv(to_utf8, nullptr, nullptr, nullptr, nullptr);
                continue;
            }
            std::string_view text(utf8, static_cast<std::size_t>(out - utf8));
            characters.insert(rt::next_character(text));
        }
    }
    iconv_close(to_utf8);
}

/// Adds the characters of a text file, except for ASCII.
void add_characters_of(std::set<Character>& characters, const fs::path& text) {
    constexpr Character kInvalid = 0xfffd, kByteOrderMark = 0xfeff;
    int line = 1;
    for (const Character c : rt::to_utf32(read_file(text))) {
        if (c == '\n') ++line;
        if (c == kInvalid) {
            throw std::runtime_error(text.string() + ":" + std::to_string(line) +
                                     ": this file isn't UTF-8; please save it as such");
        }
        if (c > 0x7f && c != kByteOrderMark) characters.insert(c);
    }
}

/// Returns symbols, kana, common kanji and all other characters in the game's texts.
std::u32string used_characters(const Folders& folders) {
    std::set<Character> characters;
    for (Character c = 0x20; c < 0x7f; ++c) characters.insert(c);  // ASCII
    // Full-width Latin letters and half-width kana.
    for (Character c = 0xff01; c <= 0xff9f; ++c) characters.insert(c);
    constexpr int kFirstSymbols = 1, kLastSymbols = 8, kFirstKanji = 16, kLastCommonKanji = 47;
    add_jis_rows(characters, kFirstSymbols, kLastSymbols);
    add_jis_rows(characters, kFirstKanji, kLastCommonKanji);

    std::vector<fs::path> texts = files_below(folders.content, {".txt", ".xml", ".script", ".map"});
    std::ranges::copy(files_below(folders.content.parent_path() / "src", {".cpp", ".h"}),
                      std::back_inserter(texts));
    for (const fs::path& text : texts) add_characters_of(characters, text);
    return {characters.begin(), characters.end()};
}

struct RenderedGlyph {
    file::Glyph glyph;
    std::vector<std::uint8_t> distance_field;  ///< including the margin
};

/// The fonts, opened for one worker thread.
class FontSet {
  public:
    FontSet() {
        FT_Init_FreeType(&library_);
        const FT_Int spread = kMargin;
        FT_Property_Set(library_, "sdf", "spread", &spread);
        FT_Property_Set(library_, "bsdf", "spread", &spread);
        for (const fs::path& path : kFonts) {
            FT_Face face = nullptr;
            if (FT_New_Face(library_, path.c_str(), 0, &face)) {
                throw std::runtime_error("cannot open the font " + path.string());
            }
            FT_Set_Pixel_Sizes(face, 0, kFontSize);
            faces_.push_back(face);
        }
    }
    FontSet(const FontSet&) = delete;
    FontSet& operator=(const FontSet&) = delete;
    ~FontSet() { FT_Done_FreeType(library_); }

    /// Draws a character. Returns nothing if no font has it.
    std::optional<RenderedGlyph> render(Character character) const {
        for (const FT_Face face : std::span(faces_).subspan(first_font_index(character))) {
            const FT_UInt index = FT_Get_Char_Index(face, drawn_character(character));
            if (index == 0 || FT_Load_Glyph(face, index, FT_LOAD_NO_HINTING)) continue;
            return render_outline(*face->glyph, character);
        }
        return std::nullopt;
    }

  private:
    static constexpr FT_Pos kPixel = 64;  ///< lengths are in 1/64 pixels

    static FT_Pos cell_width(Character character) {
        return (is_narrow(character) ? kFontSize / 2 : kFontSize) * kPixel;
    }

    /// Centres the glyph in its character's cell and makes it narrower if necessary.
    static void fit_into_cell(FT_GlyphSlotRec& slot, Character character) {
        constexpr FT_Fixed kOne = 0x10000;  // factors and linear advances are in 1/65536
        constexpr FT_Fixed kZeroWidth = 58, kLetterOWidth = 64;  // a zero is narrower than an O
        const FT_Pos cell = cell_width(character);
        const FT_Pos advance = std::max<FT_Pos>(slot.linearHoriAdvance * kPixel / kOne, 1);
        FT_Fixed width = std::min<FT_Fixed>(cell * kOne / advance, kOne);
        if (character == U'0') width = width * kZeroWidth / kLetterOWidth;
        const FT_Matrix narrower{width, 0, 0, kOne};
        FT_Outline_Transform(&slot.outline, &narrower);
        FT_Outline_Translate(&slot.outline, (cell - advance * width / kOne) / 2, 0);
    }

    static RenderedGlyph render_outline(FT_GlyphSlotRec& slot, Character character) {
        fit_into_cell(slot, character);
        RenderedGlyph rendered;
        rendered.glyph.character = character;
        rendered.glyph.advance =
            static_cast<std::uint16_t>(cell_width(character) * file::kAdvanceUnit / kPixel);
        const bool is_blank = slot.outline.n_points == 0;
        if (is_blank || FT_Render_Glyph(&slot, FT_RENDER_MODE_SDF)) return rendered;
        const FT_Bitmap& bitmap = slot.bitmap;
        const int rows = static_cast<int>(bitmap.rows), columns = static_cast<int>(bitmap.width);
        for (int y = 0; y < rows; ++y) {
            const std::uint8_t* row = bitmap.buffer + y * bitmap.pitch;
            rendered.distance_field.insert(rendered.distance_field.end(), row, row + columns);
        }
        rendered.glyph.left = static_cast<std::int16_t>(slot.bitmap_left + kMargin);
        rendered.glyph.top = static_cast<std::int16_t>(slot.bitmap_top - kMargin);
        rendered.glyph.width = static_cast<std::uint16_t>(columns - 2 * kMargin);
        rendered.glyph.height = static_cast<std::uint16_t>(rows - 2 * kMargin);
        return rendered;
    }

    FT_Library library_ = nullptr;
    std::vector<FT_Face> faces_;
};

std::vector<RenderedGlyph> render_glyphs(const std::u32string& characters) {
    std::vector<std::optional<RenderedGlyph>> rendered(characters.size());
    const std::size_t workers = std::max(1u, std::thread::hardware_concurrency());
    std::vector<std::jthread> threads;
    for (std::size_t worker = 0; worker < workers; ++worker) {
        threads.emplace_back([&, worker] {
            const FontSet fonts;
            for (std::size_t i = worker; i < rendered.size(); i += workers)
                rendered[i] = fonts.render(characters[i]);
        });
    }
    threads.clear();  // waits until all of them are finished
    std::vector<RenderedGlyph> available;
    for (std::optional<RenderedGlyph>& glyph : rendered) {
        if (glyph) available.push_back(std::move(*glyph));
    }
    return available;
}

template <class T>
void append(std::string& bytes, const T& record) {
    bytes.append(reinterpret_cast<const char*>(&record), sizeof record);
}

void make_font(const std::u32string& characters, const fs::path& output) {
    const std::vector<RenderedGlyph> rendered_glyphs = render_glyphs(characters);
    std::string header, glyphs, distance_fields;
    append(header, file::Header{.glyph_count = static_cast<std::uint32_t>(rendered_glyphs.size())});
    for (const RenderedGlyph& rendered : rendered_glyphs) {
        append(glyphs, rendered.glyph);
        distance_fields.append(rendered.distance_field.begin(), rendered.distance_field.end());
    }
    write_file(output, header + glyphs + distance_fields);
}

}  // namespace

std::vector<Job> font_jobs(const Folders& folders) {
    const fs::path output = folders.assets / "fonts/ui.font";
    const std::u32string characters = used_characters(folders);
    // The font depends only on the set of characters, not on the texts: editing a text rarely
    // requires a new font.
    return {{.name = "fonts/ui",
             .inputs = kFonts,
             .outputs = {output},
             .run = [=] { make_font(characters, output); },
             .settings = rt::to_utf8(characters),
             .code = code_files({"fonts.cpp", "../../src/runtime/text/font.h",
                                 "../../src/runtime/text/font_file.h"})}};
}

}  // namespace bake
