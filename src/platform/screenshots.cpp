/*
 * Stores screenshots as PNG files named after the game and the local time, and keeps a list of
 * them for viewing and deleting. The list is filled by scanning the folder for names of that
 * pattern, so it follows the disk rather than the calls made. The index share_offset splits it
 * into the pictures found at the last reset and those taken since. Outside the class,
 * save_screenshot uses a temporary manager and queues a notice about the result.
 */
#include "platform/screenshots.h"

#include <algorithm>
#include <chrono>
#include <ctime>
#include <stdexcept>
#include <utility>

#include "common/notify.h"
#include "common/text.h"
#include "messages/system.h"
#include "runtime/files/files.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

// Names the folder and begins each file name, so after a change the existing screenshots would no
// longer be found.
constexpr const char* kGameName = "星輪記";

/// Returns the local time with milliseconds: "20240102030405678".
std::string time_stamp() {
    // One clock reading supplies both parts; with two, an old second could be paired with new
    // milliseconds. 1704164645678 ms gives 1704164645 seconds and 678 thousandths.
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

/// Whether a file name consists of the game's name and a time, like those of screenshots.
bool is_screenshot_name(std::string_view name) {
    if (!name.starts_with(kGameName)) return false;
    name.remove_prefix(std::string_view(kGameName).size());
    // The length check also rejects a name without any digits, in which find_first_not_of finds
    // nothing to object to.
    return name.size() == ScreenShotManager::kTimeDigits &&
           name.find_first_not_of("0123456789") == name.npos;
}

}  // namespace

std::filesystem::path screenshot_folder() { return rt::pictures_folder() / kGameName; }

ScreenShotManager::ScreenShotManager(std::filesystem::path folder) : folder_(std::move(folder)) {
    names_ = FindAll();
    // With three pictures in the folder this is 3, so the next one gets index 3 and Delete(3)
    // removes only that one.
    share_offset = names_.size();
}

std::vector<std::string> ScreenShotManager::FindAll() const {
    std::vector<std::string> names;
    for (const auto& file : rt::list_files(folder_, ".png"))
        if (is_screenshot_name(file.stem().string())) names.push_back(file.stem());
    return names;
}

std::string ScreenShotManager::OnScreenShot(const rt::Image& screenshot) {
    const std::string name = kGameName + time_stamp();
    const bool saved = rt::write_file(folder_ / (name + ".png"), rt::encode_png(screenshot));
    names_ = FindAll();
    return saved ? name : "";
}

std::shared_ptr<rt::Texture> ScreenShotManager::ReadTexture(const std::string& name) const {
    constexpr int kMaxSide = 8192;
    if (std::ranges::find(names_, name) == names_.end()) return nullptr;
    try {
        // Holds its own copy of the path, because reading in the background can outlast this call.
        const auto read = [file = folder_ / (name + ".png")](std::size_t max_bytes) {
            return rt::read_start(file, max_bytes).bytes;
        };
        auto screenshot = std::make_shared<rt::Texture>(read, rt::Filter::smooth);
        if (std::max(screenshot->width(), screenshot->height()) > kMaxSide) return nullptr;
        screenshot->read_in_background();
        return screenshot;
    } catch (const std::runtime_error&) {
        return nullptr;
    }
}

bool ScreenShotManager::DeleteOne(const std::string& name) {
    const auto entry = std::ranges::find(names_, name);
    if (entry == names_.end()) return true;
    // While the file still exists, its entry has to stay in the list too.
    if (!rt::remove_file(folder_ / (name + ".png"))) return false;
    names_.erase(entry);
    return true;
}

void ScreenShotManager::Delete(std::size_t offset) {
    for (std::size_t i = offset; i < names_.size(); ++i) rt::remove_file(GetPath(i));
    // Without the minimum, an offset beyond the end would lengthen the list with empty names.
    names_.resize(std::min(offset, names_.size()));
}

bool ScreenShotManager::ResumeCheck() {
    std::vector<std::string> names = FindAll();
    if (names.size() >= names_.size()) return false;
    names_ = std::move(names);
    // The old offset no longer fits the shorter list. All remaining pictures now count as older
    // ones, so deleting from here removes none of them.
    share_offset = names_.size();
    return true;
}

void save_screenshot(GameLib& app, const rt::Image& screenshot) {
    constexpr std::string_view kTitle = "スクリーンショット";
    const std::string name = ScreenShotManager(screenshot_folder()).OnScreenShot(screenshot);
    // If several screenshots are taken in a row, only the last one is announced.
    std::erase_if(app.sys->notices.waiting,
                  [&](const Notice& notice) { return notice.title == kTitle; });
    notify_req(app, std::string(kTitle), name.empty() ? message::picture_not_stored : name + ".png",
               NoticeTime::brief);
}

}  // namespace seirinki
