#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_MODULE_H
#include <iconv.h>

#include <algorithm>
#include <cstring>
#include <set>
#include <span>
#include <stdexcept>
#include <thread>

#include "bake/baker.h"
#include "runtime/text/font_file.h"

namespace bake {
namespace {

using rt::font_file::Glyph;
using rt::font_file::Header;

constexpr int kSize = 32;   ///< atlas pixels for a font size of 1; the font's own dots are 1/16
constexpr int kSpread = 5;  ///< atlas pixels in which distances are known
constexpr int kWidth = 2048;

/// The game's font, and the one that steps in for characters that it lacks.
const fs::path kFonts[] = {"/usr/share/fonts/truetype/dotgothic16/DotGothic16-Regular.ttf",
                           "/usr/share/fonts/opentype/mplus/Mplus1-Medium.otf"};

void add_characters(std::string_view text, std::set<char32_t>& characters) {
    for (std::size_t i = 0; i < text.size();) {
        const auto first = static_cast<unsigned char>(text[i]);
        const int length = first < 0x80 ? 1 : first >> 5 == 6 ? 2 : first >> 4 == 14 ? 3 : 4;
        char32_t character = length == 1 ? first : first & (0xff >> (length + 1));
        for (int k = 1; k < length && i + k < text.size(); ++k) {
            character = character << 6 | (text[i + k] & 0x3f);
        }
        if (character >= ' ') characters.insert(character);
        i += length;
    }
}

/// Signs, kana and the kanji of the first level: what players may type into a name.
std::string first_level() {
    std::string sjis;
    for (int high = 0x81; high <= 0x98; ++high) {
        for (int low = 0x40; low <= 0xfc; ++low) {
            const bool letters = high <= 0x84, kanji = high >= 0x88;
            if (low != 0x7f && (letters || kanji)) sjis += {char(high), char(low)};
        }
    }
    const iconv_t converter = iconv_open("UTF-8", "SHIFT_JIS");
    std::string utf8;
    for (std::size_t i = 0; i < sjis.size(); i += 2) {
        char* in = &sjis[i];
        std::size_t in_left = 2;
        char out[8];
        char* end = out;
        std::size_t out_left = sizeof out;
        if (iconv(converter, &in, &in_left, &end, &out_left) != std::size_t(-1))
            utf8.append(out, end);
    }
    iconv_close(converter);
    return utf8;
}

/// Every character of the game's texts, wherever they stand.
std::set<char32_t> wanted_characters(const Folders& folders) {
    std::set<char32_t> characters;
    for (char32_t c = ' '; c < 0x7f; ++c) characters.insert(c);
    for (char32_t c = 0xff01; c <= 0xff9f; ++c) characters.insert(c);  // full and half width
    add_characters(first_level(), characters);
    const fs::path project = folders.content.parent_path();
    for (const fs::path& folder : {folders.content, project / "src"}) {
        for (const fs::path& file :
             files_below(folder, {".cpp", ".h", ".txt", ".xml", ".tsv", ".script", ".map"})) {
            add_characters(read_file(file), characters);
        }
    }
    return characters;
}

void check(FT_Error error, std::string_view what) {
    if (error) throw std::runtime_error("font: " + std::string(what));
}

/// FreeType with both fonts; each thread has its own.
class Faces {
  public:
    Faces() {
        check(FT_Init_FreeType(&library_), "cannot start FreeType");
        const int spread = kSpread;
        for (const char* renderer : {"sdf", "bsdf"}) {
            check(FT_Property_Set(library_, renderer, "spread", &spread), "no distance fields");
        }
        for (const fs::path& file : kFonts) {
            FT_Face face = nullptr;
            check(FT_New_Face(library_, file.c_str(), 0, &face), "cannot read " + file.string());
            check(FT_Set_Pixel_Sizes(face, 0, kSize), "no such size");
            faces_.push_back(face);
        }
    }
    ~Faces() { FT_Done_FreeType(library_); }
    Faces(const Faces&) = delete;
    Faces& operator=(const Faces&) = delete;

    /// Draws a character with the first font that has it; or none.
    FT_GlyphSlot draw(char32_t character) const {
        for (FT_Face face : faces_) {
            const FT_UInt index = FT_Get_Char_Index(face, character);
            if (!index) continue;
            check(FT_Load_Glyph(face, index, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP), "bad glyph");
            if (face->glyph->outline.n_points) FT_Render_Glyph(face->glyph, FT_RENDER_MODE_SDF);
            return face->glyph;
        }
        return nullptr;
    }

  private:
    FT_Library library_ = nullptr;
    std::vector<FT_Face> faces_;
};

struct Drawn {
    Glyph glyph;
    std::string pixels;  ///< with the spread around the glyph
    int width = 0, height = 0;
};

Drawn draw(const Faces& faces, char32_t character) {
    Drawn drawn;
    const FT_GlyphSlot slot = faces.draw(character);
    if (!slot) return drawn;
    drawn.glyph.character = character;
    drawn.glyph.advance = static_cast<float>(slot->advance.x) / 64 / kSize;
    if (slot->format != FT_GLYPH_FORMAT_BITMAP || slot->bitmap.width == 0) return drawn;
    drawn.width = static_cast<int>(slot->bitmap.width);
    drawn.height = static_cast<int>(slot->bitmap.rows);
    drawn.glyph.bearing_x = static_cast<float>(slot->bitmap_left + kSpread) / kSize;
    drawn.glyph.bearing_y = static_cast<float>(slot->bitmap_top - kSpread) / kSize;
    for (int y = 0; y < drawn.height; ++y) {
        drawn.pixels.append(
            reinterpret_cast<const char*>(slot->bitmap.buffer + y * slot->bitmap.pitch),
            static_cast<std::size_t>(drawn.width));
    }
    return drawn;
}

std::vector<Drawn> draw_all(const std::vector<char32_t>& characters) {
    std::vector<Drawn> all(characters.size());
    const std::size_t hands = std::max(1u, std::thread::hardware_concurrency());
    std::vector<std::jthread> threads;
    for (std::size_t hand = 0; hand < hands; ++hand) {
        threads.emplace_back([&, hand] {
            const Faces faces;
            for (std::size_t i = hand; i < all.size(); i += hands) {
                all[i] = draw(faces, characters[i]);
            }
        });
    }
    threads.clear();
    std::erase_if(all, [](const Drawn& drawn) { return drawn.glyph.character == 0; });
    return all;
}

/// Puts the glyphs into rows, the highest first, and writes the font's file.
std::string pack(std::vector<Drawn> all) {
    std::ranges::stable_sort(all, std::ranges::greater(), &Drawn::height);
    int x = 0, y = 0, row = 0;
    for (Drawn& drawn : all) {
        if (x + drawn.width > kWidth) {
            x = 0;
            y += row;
            row = 0;
        }
        drawn.glyph.x = static_cast<std::uint16_t>(x + kSpread);
        drawn.glyph.y = static_cast<std::uint16_t>(y + kSpread);
        drawn.glyph.width = static_cast<std::uint16_t>(std::max(0, drawn.width - 2 * kSpread));
        drawn.glyph.height = static_cast<std::uint16_t>(std::max(0, drawn.height - 2 * kSpread));
        x += drawn.width;
        row = std::max(row, drawn.height);
    }
    Header header;
    header.glyphs = static_cast<std::uint32_t>(all.size());
    header.width = kWidth;
    header.height = static_cast<std::uint32_t>(y + row);
    header.size = kSize;
    header.spread = kSpread;

    std::string atlas(std::size_t{header.width} * header.height, '\0');
    std::string file(reinterpret_cast<const char*>(&header), sizeof header);
    for (const Drawn& drawn : all) {
        file.append(reinterpret_cast<const char*>(&drawn.glyph), sizeof drawn.glyph);
        for (int line = 0; line < drawn.height; ++line) {
            const std::size_t to =
                std::size_t(drawn.glyph.y - kSpread + line) * kWidth + drawn.glyph.x - kSpread;
            std::memcpy(&atlas[to], &drawn.pixels[std::size_t(line) * drawn.width], drawn.width);
        }
    }
    return file + atlas;
}

}  // namespace

std::vector<Job> font_jobs(const Folders& folders) {
    const std::set<char32_t> wanted = wanted_characters(folders);
    const std::vector<char32_t> characters(wanted.begin(), wanted.end());
    const fs::path output = folders.assets / "fonts/game.font";
    Job job;
    job.name = "font";
    job.inputs.assign(std::begin(kFonts), std::end(kFonts));
    job.outputs = {output};
    job.settings.assign(reinterpret_cast<const char*>(characters.data()),
                        characters.size() * sizeof(char32_t));
    job.make = [=] { write_file(output, pack(draw_all(characters))); };
    return {job};
}

}  // namespace bake
