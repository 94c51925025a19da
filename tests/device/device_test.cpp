#include "platform/device.h"

#include <gtest/gtest.h>
#include <stdlib.h>

#include <filesystem>
#include <fstream>
#include <thread>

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

/// Programs of the desktop that only write down the words they get.
struct Desktop {
    Desktop() {
        const auto program = folder / "xdg-open";
        std::ofstream(program) << "#!/bin/sh\nprintf '%s\\n' \"$#\" \"$@\" > '"
                               << (folder / "words.new").string() << "'\nmv '"
                               << (folder / "words.new").string() << "' '"
                               << (folder / "words").string() << "'\n";
        std::filesystem::permissions(program, std::filesystem::perms::owner_all);
        setenv("PATH", (folder.path().string() + ":/usr/bin:/bin").c_str(), 1);
    }
    std::string words() const {
        for (int i = 0; i < 500 && !rt::file_exists(folder / "words"); ++i) {
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
        }
        return std::string(rt::as_text(rt::read_file(folder / "words").bytes));
    }
    TemporaryFolder folder;
};

TEST(Device, OtherProgramsGetPlainText) {
    const Desktop desktop;
    const std::string nasty = "a\"b'c`touch x`$(touch y);&|<>\n\\%%21";
    const std::string address = mail_address("us+" + nasty + "@example.org", nasty, nasty);
    EXPECT_TRUE(desktop_device()->open(address));
    EXPECT_EQ(desktop.words(), "1\n" + address + "\n");
    EXPECT_EQ(address.find_first_of("\"'`$;|<>\n\\ "), std::string::npos);
    EXPECT_FALSE(std::filesystem::exists("x") || std::filesystem::exists("y"));
}

TEST(Device, OnlyAddressesAreOpened) {
    const Desktop desktop;
    const auto device = desktop_device();
    for (const char* address : {"", "--help", "/bin/sh", "file:///etc/passwd", "javascript:1"}) {
        EXPECT_FALSE(device->open(address)) << address;
    }
    EXPECT_EQ(mail_address("nobody", "", ""), "");
}

TEST(Device, SettingsAreWrittenOnceAndRead) {
    const TemporaryFolder folder;
    const auto file = folder / "conf/settings.conf";
    EXPECT_EQ(read_settings(file).app_code, "RPG0000001");
    ASSERT_TRUE(rt::file_exists(file));
    rt::write_file(file,
                   "# remark = 1\n file_server=https://example.org \nunknown = 3\nnothing\n"
                   "date_server = ftp://example.org\nsupport_mail = a=b@example.org\n");
    const GameSettings settings = read_settings(file);
    EXPECT_EQ(settings.file_server, "https://example.org/");
    EXPECT_EQ(game_folder(settings), "https://example.org/apk_files/RPG0000001/");
    EXPECT_EQ(settings.date_server, "");
    EXPECT_EQ(settings.support_mail, "a=b@example.org");
}

TEST(Device, ScreenshotsLieInTheUsersPictureFolder) {
    const TemporaryFolder home;
    setenv("HOME", home.path().c_str(), 1);
    setenv("XDG_CONFIG_HOME", home.path().c_str(), 1);
    TestGame game;
    rt::Image picture(3, 2, {1, 2, 3, 255});
    picture.at(2, 1) = {200, 100, 50, 255};
    save_screenshot(game.app, picture);
    const auto saved = rt::list_files(home / "Pictures/星輪記", ".png");
    ASSERT_EQ(saved.size(), 1u);
    EXPECT_EQ(rt::read_png(saved[0]).pixels, picture.pixels);
    EXPECT_EQ(game.sys.notices.waiting.size(), 1u);
}

TEST(Device, VersionsAsPlayersReadThem) {
    EXPECT_EQ(ver_str_get(123), "1.2.3");
    EXPECT_EQ(ver_str_get(1234), "12.3.4");
    EXPECT_EQ(ver_str_get(7), "0.0.7");
}

}  // namespace
