#include "platform/screenshots.h"

#include <chrono>
#include <ctime>
#include <filesystem>

#include "common/text.h"
#include "platform/notices.h"
#include "runtime/files/files.h"
#include "runtime/image.h"

namespace seirinki {
namespace {

constexpr const char* kName = "星輪記";

/// Local time with thousandths: "20240102030405678".
std::string time_stamp() {
    const auto now = std::chrono::system_clock::now().time_since_epoch();
    const std::time_t seconds = std::chrono::duration_cast<std::chrono::seconds>(now).count();
    const auto thousandths =
        std::chrono::duration_cast<std::chrono::milliseconds>(now).count() % 1000;
    std::tm local{};
    localtime_r(&seconds, &local);
    char text[32];
    std::strftime(text, sizeof text, "%Y%m%d%H%M%S", &local);
    return text + ZeroFill(static_cast<int>(thousandths), 3);
}

}  // namespace

void save_screenshot(GameLib& app, const rt::Image& picture) {
    const std::string name = kName + time_stamp() + ".png";
    const bool saved =
        rt::write_file(rt::pictures_folder() / kName / name, rt::encode_png(picture));
    notify_req(app, "スクリーンショット", saved ? name : "保存できませんでした。", false);
}

}  // namespace seirinki
