#include <iconv.h>

#include <cstdio>
#include <stdexcept>

#include "bake/baker.h"

namespace bake {
namespace {

/// Returns the character for a Shift-JIS code, or 0 if there is none.
int character_of(iconv_t converter, int code) {
    const bool is_single_byte = code < 0x100;
    char from[2] = {static_cast<char>(code >> 8), static_cast<char>(code)};
    char* in = is_single_byte ? from + 1 : from;
    std::size_t in_left = is_single_byte ? 1 : 2;
    char16_t character = 0;
    char* out = reinterpret_cast<char*>(&character);
    std::size_t out_left = sizeof character;
    iconv(converter, nullptr, nullptr, nullptr, nullptr);  // resets it after an invalid code
    const bool is_converted =
        iconv(converter, &in, &in_left, &out, &out_left) != static_cast<std::size_t>(-1);
    // The font's × is narrow, because it is used for quantities. Dialogue needs one as large as ○.
    if (character == u'×') character = u'✕';
    return is_converted && in_left == 0 ? character : 0;
}

void write_table(const fs::path& file) {
    const iconv_t converter = iconv_open("UTF-16LE", "CP932");
    if (converter == reinterpret_cast<iconv_t>(-1))
        throw std::runtime_error("this system can't convert texts from CP932 (Shift-JIS)");
    std::string table;
    for (int code = 1; code < 0x10000; ++code) {
        const int character = character_of(converter, code);
        if (character == 0) continue;
        char line[16];
        std::snprintf(line, sizeof line, "%X\t%X\n", code, character);
        table += line;
    }
    iconv_close(converter);
    write_file(file, table);
}

}  // namespace

Job code_table_job(const Folders& folders) {
    const fs::path file = folders.assets / "data" / "sjis.bin";
    return {"Shift-JIS table", {}, {file}, [file] { write_table(file); }};
}

}  // namespace bake
