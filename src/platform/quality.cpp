/*
 * Keeps the quality level in a file of one byte, converting the option value to the stored level
 * on writing.
 */
#include "platform/quality.h"

#include <array>

#include "runtime/files/files.h"
#include "state/game_system.h"

namespace seirinki::CHK_GSYS {
namespace {

std::string file_of(const GameLib& app) { return app.sys->mem_path + "Quality"; }

}  // namespace

bool setQuality(const GameLib& app, int option) {
    constexpr std::array kLevels{low, standard, high};
    const auto place = static_cast<std::size_t>(option);
    // A negative option has become a huge unsigned number, so this one comparison rejects it too.
    if (place >= kLevels.size()) return false;
    return rt::write_file(file_of(app), std::string(1, static_cast<char>(kLevels[place])));
}

int getQuality(const GameLib& app) {
    const std::vector<std::byte> bytes = rt::read_file(file_of(app), 1).bytes;
    return bytes.empty() ? unknown : std::to_integer<int>(bytes[0]);
}

}  // namespace seirinki::CHK_GSYS
