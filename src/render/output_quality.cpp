/*
 * Keeps two settings in files of one byte each below `mem_path`, and turns the stored quality into
 * the detail of a full screen.
 */
#include "render/output_quality.h"

#include <string>

#include "render/draw_work.h"
#include "runtime/files/files.h"
#include "runtime/machine.h"

namespace seirinki::CHK_GSYS {
namespace {

constexpr int kLow = 1;
// `getQuality` returns the stored number, not the option. Option 1 is stored as 0; passing that 0
// back to `setQuality` would store 1, which is low quality.
constexpr int kStoredQuality[]{kLow, 0, 2};  // by option

int read_byte(const GameLib& app, const char* name) {
    const rt::FileContent file = rt::read_file(app.sys->mem_path + name);
    return file.bytes.empty() ? kUnset : std::to_integer<int>(file.bytes[0]);
}

void write_byte(const GameLib& app, const char* name, int value) {
    if (read_byte(app, name) == value) return;
    rt::write_file(app.sys->mem_path + name, std::string(1, static_cast<char>(value)));
}

}  // namespace

int getLanguage(const GameLib& app) { return read_byte(app, "language"); }
void setLanguage(const GameLib& app, int language) { write_byte(app, "language", language); }

int getQuality(const GameLib& app) { return read_byte(app, "Quality"); }
void setQuality(const GameLib& app, int option) {
    if (option >= 0 && option < 3) write_byte(app, "Quality", kStoredQuality[option]);
}

void ScreenResolutionReset(GameLib& app) {
    rt::Machine* machine = app.sys->draw ? app.sys->draw->scene->machine : nullptr;
    // Without a file the quality is `kUnset`, which differs from `kLow`, so the detail stays at 1.
    if (machine) machine->set_full_screen_detail(getQuality(app) == kLow ? 2.0f / 3 : 1);
}

}  // namespace seirinki::CHK_GSYS
