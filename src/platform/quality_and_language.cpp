/*
 * Keeps quality and language in two files of one byte each. Both settings share `read_byte` and
 * `write_byte`; only quality is converted on writing, from option value to level, and its getter
 * returns the level.
 */
#include "platform/quality_and_language.h"

#include <array>

#include "runtime/files/files.h"
#include "state/game_system.h"

namespace seirinki::CHK_GSYS {
namespace {

constexpr const char* kQualityFile = "Quality";
constexpr const char* kLanguageFile = "language";

int read_byte(const GameLib& app, const char* name) {
    const std::vector<std::byte> bytes = rt::read_file(app.sys->mem_path + name, 1).bytes;
    return bytes.empty() ? unknown : std::to_integer<int>(bytes[0]);
}

bool write_byte(const GameLib& app, const char* name, int value) {
    // Avoids rewriting an unchanged file. A missing file reads as `unknown`, which differs from
    // the valid settings, so the first one is written.
    if (read_byte(app, name) == value) return true;
    return rt::write_file(app.sys->mem_path + name, std::string(1, static_cast<char>(value)));
}

}  // namespace

bool setQuality(const GameLib& app, int option) {
    constexpr std::array kLevels{low, standard, high};
    const auto index = static_cast<std::size_t>(option);
    // For example, option 0 stores 1, the level `low`. Options outside 0 to 2 write nothing.
    return index < kLevels.size() && write_byte(app, kQualityFile, kLevels[index]);
}
int getQuality(const GameLib& app) { return read_byte(app, kQualityFile); }

bool setLanguage(const GameLib& app, int language) {
    return write_byte(app, kLanguageFile, language);
}
int getLanguage(const GameLib& app) { return read_byte(app, kLanguageFile); }

}  // namespace seirinki::CHK_GSYS
