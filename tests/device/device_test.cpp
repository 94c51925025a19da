#include "platform/device.h"

#include <gtest/gtest.h>
#include <stdlib.h>

#include <filesystem>
#include <fstream>
#include <sstream>
#include <thread>
#include <vector>

#include "common/text.h"
#include "platform/device_services.h"
#include "platform/screenshots.h"
#include "platform/settings.h"
#include "platform/version.h"
#include "runtime/files/files.h"
#include "runtime/image.h"
#include "state/game_system.h"
#include "support/temporary_folder.h"
#include "support/test_game.h"

using namespace seirinki;

namespace {

/// Fake versions of desktop programs, which only record their arguments.
class FakeDesktop {
  public:
    FakeDesktop() {
        const std::string words = (folder_ / "words").string();
        for (const char* name : {"xdg-open", "systemd-run"}) {
            const auto program = folder_ / name;
            std::ofstream(program) << "#!/bin/sh\nprintf '%s\\0' \"$@\" > '" << words
                                   << ".new'\nmv '" << words << ".new' '" << words << "'\n";
            std::filesystem::permissions(program, std::filesystem::perms::owner_all);
        }
        setenv("PATH", (folder_.path().string() + ":/usr/bin:/bin").c_str(), 1);
    }
    /// Returns the arguments of the last program, once it has run.
    std::vector<std::string> last_arguments() const {
        for (int i = 0; i < 6'000 && !rt::file_exists(folder_ / "words"); ++i) {
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
        }
        std::istringstream all(std::string(rt::as_text(rt::read_file(folder_ / "words").bytes)));
        std::vector<std::string> arguments;
        for (std::string word; std::getline(all, word, '\0');) arguments.push_back(word);
        rt::remove_file(folder_ / "words");
        return arguments;
    }

  private:
    TemporaryFolder folder_;
};

/// A home folder without a configured folder for pictures, regardless of the account that runs the
/// tests.
struct TemporaryHome : TemporaryFolder {
    TemporaryHome() {
        setenv("HOME", path().c_str(), 1);
        setenv("XDG_CONFIG_HOME", path().c_str(), 1);
        unsetenv("XDG_PICTURES_DIR");
    }
};

/// Decodes text from a URL: "%41" is an A.
std::string decode_url(std::string_view escaped) {
    std::string text;
    for (std::size_t i = 0; i < escaped.size(); ++i) {
        if (escaped[i] != '%') {
            text += escaped[i];
            continue;
        }
        text += static_cast<char>(std::stoi(std::string(escaped.substr(i + 1, 2)), nullptr, 16));
        i += 2;
    }
    return text;
}

TEST(Device, ArgumentsForOtherProgramsAreEscaped) {
    const FakeDesktop desktop;
    const auto device = desktop_device();
    const std::string special_characters = "a\"b'c`touch x`$(touch y) $HOME |<>\n\r\\写真";
    const char* kForbidden = "\"'`$()|<>\n\r\\ ";

    ASSERT_TRUE(device->open_address(mailto_link("us+" + special_characters + "@example.org",
                                                 special_characters, special_characters)));
    auto arguments = desktop.last_arguments();
    ASSERT_EQ(arguments.size(), 1u);
    EXPECT_EQ(arguments[0].find_first_of(kForbidden), std::string::npos) << arguments[0];
    EXPECT_EQ(decode_url(arguments[0]), "mailto:us+" + special_characters +
                                            "@example.org?subject=" + special_characters +
                                            "&body=" + special_characters);

    ASSERT_TRUE(
        device->open_address("https://example.org/" + special_characters + ".png?a=1&b=%20"));
    arguments = desktop.last_arguments();
    ASSERT_EQ(arguments.size(), 1u);
    EXPECT_EQ(arguments[0].find_first_of(kForbidden), std::string::npos) << arguments[0];
    EXPECT_EQ(decode_url(arguments[0]),
              "https://example.org/" + special_characters + ".png?a=1&b= ");

    device->schedule_reminder(std::chrono::hours(1), "--" + special_characters, special_characters);
    arguments = desktop.last_arguments();
    ASSERT_GE(arguments.size(), 4u);
    std::string escaped = special_characters;  // the service manager turns "$$" back into "$"
    replace(escaped, "$", "$$");
    const std::vector<std::string> last(arguments.end() - 4, arguments.end());
    EXPECT_EQ(last, (std::vector<std::string>{"notify-send", "--", "--" + escaped, escaped}));
    EXPECT_FALSE(std::filesystem::exists("x") || std::filesystem::exists("y"));
}

TEST(Device, OnlyAddressesAreOpened) {
    const FakeDesktop desktop;
    const auto device = desktop_device();
    for (const char* address : {"", "--help", "/bin/sh", "file:///etc/passwd", "javascript:1"}) {
        EXPECT_FALSE(device->open_address(address)) << address;
    }
    EXPECT_EQ(mailto_link("nobody", "", ""), "");
}

TEST(Device, SettingsAreWrittenOnceAndRead) {
    const TemporaryFolder folder;
    const auto file = folder / "conf/settings.conf";
    EXPECT_EQ(read_settings(file).app_code, "RPG0000001");
    ASSERT_TRUE(rt::file_exists(file));
    rt::write_file(file,
                   "# remark = 1\n file_server=https://example.org \nunknown = secret\n"
                   "https://me:secret@example.org\ndate_server = ftp://me:secret@example.org\n"
                   "support_mail = a=b@example.org\n");
    testing::internal::CaptureStderr();
    const GameSettings settings = read_settings(file);
    const std::string log = testing::internal::GetCapturedStderr();
    EXPECT_NE(log.find("settings.conf:3"), log.npos);
    EXPECT_EQ(log.find("secret"), log.npos) << log;
    EXPECT_EQ(settings.file_server, "https://example.org/");
    EXPECT_EQ(game_folder(settings), "https://example.org/apk_files/RPG0000001/");
    EXPECT_EQ(settings.date_server, "");
    EXPECT_EQ(settings.support_mail, "a=b@example.org");
}

TEST(Device, ScreenshotsAreSavedInThePicturesFolder) {
    const TemporaryHome home;
    TestGame game;
    rt::Image picture(3, 2, {1, 2, 3, 255});
    picture.at(2, 1) = {200, 100, 50, 255};
    save_screenshot(game.app, picture);
    const auto saved = rt::list_files(home / "Pictures/星輪記", ".png");
    ASSERT_EQ(saved.size(), 1u);
    EXPECT_EQ(rt::read_png(saved[0]).pixels, picture.pixels);
    EXPECT_EQ(game.sys.notices.waiting.size(), 1u);

    ScreenShotManager pictures(screenshot_folder());
    EXPECT_EQ(pictures.share_offset, 1u);
    for (int i = 0; i < 3; ++i) {
        // Wait, so that the names, which contain the time, differ.
        std::this_thread::sleep_for(std::chrono::milliseconds(2));
        const auto read = pictures.ReadTexture(pictures.OnScreenShot(picture));
        ASSERT_TRUE(read);
        EXPECT_EQ(read->read().pixels, picture.pixels);
    }
    EXPECT_FALSE(pictures.ReadTexture("../other"));
    EXPECT_FALSE(pictures.ResumeCheck());
    rt::remove_file(pictures.GetPath(3));
    EXPECT_TRUE(pictures.ResumeCheck());
    pictures.Delete(1);
    EXPECT_EQ(pictures.Path(), std::vector<std::string>{saved[0].stem()});

    // Pictures that weren't named by the game don't belong to it.
    const auto other = screenshot_folder() / "星輪記の夏.png";
    ASSERT_TRUE(rt::write_file(other, rt::encode_png(picture)));
    ScreenShotManager again(screenshot_folder());
    EXPECT_EQ(again.Path(), pictures.Path());
    EXPECT_TRUE(again.DeleteOne(saved[0].stem()));
    again.DeleteOne(other.stem());
    EXPECT_EQ(rt::list_files(screenshot_folder()), std::vector{other});
}

TEST(Device, ScreenshotsNeedAWritableFolder) {
    const TemporaryHome home;
    EXPECT_TRUE(desktop_device()->can_save_screenshots());
    rt::write_file(home / "Pictures", "a file is no folder");
    EXPECT_FALSE(desktop_device()->can_save_screenshots());
}

TEST(Device, VersionNumbersAreFormatted) {
    EXPECT_EQ(ver_str_get(123), "1.2.3");
    EXPECT_EQ(ver_str_get(1234), "12.3.4");
    EXPECT_EQ(ver_str_get(7), "0.0.7");
}

}  // namespace
