#include "core/host.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <bit>
#include <cmath>
#include <filesystem>
#include <random>
#include <string>
#include <typeinfo>

#include "activities/roulette.h"
#include "core/ending.h"
#include "core/host_state.h"
#include "core/phases.h"
#include "devtools/start_point.h"
#include "input/gamepad.h"
#include "platform/clock.h"
#include "platform/purse.h"
#include "platform/records.h"
#include "platform/sound.h"
#include "runtime/files/folder_lock.h"
#include "runtime/machine.h"
#include "state/game_system.h"
#include "state/save_layout.h"
#include "support/test_game.h"
#include "support/whole_game.h"
#include "ui/data/options.h"
#include "ui/framework/bridge.h"
#include "ui/framework/pages.h"

namespace seirinki {
namespace {

/// Lists the phases up to the title with the number of frames that each ran, such as "9x134".
/// Phases that ran in the same frame are listed in numerical order.
std::string trace_to_title(Game& game) {
    const auto& runs = game.app.sys->host->phase_run_counts;
    std::string trace;
    int last = -1, frames = 0;
    const auto write = [&] {
        if (last >= 0) trace += std::to_string(last) + "x" + std::to_string(frames) + " ";
    };
    for (int i = 0; i < 1200 && runs[kPhaseTitle] == 0; ++i) {
        const auto before = runs;
        game.run_frames(1);
        for (int phase = 0; phase < kPhaseCount; ++phase) {
            if (runs[phase] == before[phase]) continue;
            if (phase != last) {
                write();
                last = phase;
                frames = 0;
            }
            ++frames;
        }
    }
    write();
    return trace;
}

TEST(Host, StartsThroughAllPhasesInOrder) {
    Game game;
    EXPECT_EQ(trace_to_title(game), "0x1 9x1 60x1 61x1 9x134 2x1 3x1 5x1 6x1 7x1 ");
}

/// Takes the keyboard focus away from the window, hides it or resizes it, a few times at random. In
/// the end, the window is visible and has the focus again.
void interrupt_randomly(Game& game, std::mt19937& random) {
    const auto up_to = [&](unsigned most) { return static_cast<int>(random() % most); };
    rt::Host& host = game.machine.host;
    for (int i = 0; i <= up_to(3); ++i) {
        switch (up_to(3)) {
            case 0:
                host.on_focus(random() % 2);
                break;
            case 1:
                host.on_pause(random() % 2);
                break;
            default:
                game.machine.set_resolution(140 + up_to(200), 80 + up_to(150), false);
        }
        game.run_frames(up_to(8));
    }
    if (random() % 2) host.on_pause(false);
    host.on_focus(true);
}

/// Returns the volume of the next 12 frames; 0 = silence.
double measure_volume(Game& game) {
    game.machine.mixer.record();
    game.run_frames(12);
    double sum = 0;
    for (const float sample : game.machine.mixer.recording()) sum += std::abs(sample);
    return sum;
}

TEST(Host, RestoresPictureAndMusicAfterPauses) {
    constexpr int kStarts = 5, kPauses = 40;
    for (int start = 0; start < kStarts; ++start) {
        std::mt19937 random(start);
        Game game;
        for (int i = 0; i < kPauses; ++i) {
            SCOPED_TRACE("start " + std::to_string(start) + ", pause " + std::to_string(i));
            game.run_frames(static_cast<int>(random() % 12));
            interrupt_randomly(game, random);
            for (int frame = 0; frame < 60 && game.lit_fraction() < 0.3; ++frame)
                game.run_frames(1);
            ASSERT_GE(game.lit_fraction(), 0.3);
            if (game.app.gamPha != kPhaseTitle) continue;
            ASSERT_EQ(SndDrv::now_bgm(game.app), 0);
            ASSERT_GT(measure_volume(game), 0);
        }
        EXPECT_EQ(game.app.gamPha, kPhaseTitle);
    }
}

TEST(Host, ClickThatRestoresFocusIsIgnored) {
    constexpr int kNewGameX = 350, kNewGameY = 467;
    for (const bool touch : {false, true}) {
        SCOPED_TRACE(touch ? "a finger" : "the mouse");
        Game game;
        const auto press = [&](bool down) {
            if (!touch) return game.send_mouse(down, kNewGameX, kNewGameY);
            game.send_touch(0, down ? rt::TouchPhase::began : rt::TouchPhase::ended, kNewGameX,
                            kNewGameY);
        };
        game.go_to_title();
        game.app.tapStartFlg = false;
        game.app.fade_cnt = game.app.titleAnimTime = 0;
        game.run_frames(20);
        game.machine.host.on_focus(false);
        game.run_frames(10);
        game.machine.host.on_focus(true);
        press(true);
        game.run_frames(12);
        press(false);
        game.run_frames(20);
        EXPECT_EQ(game.app.gamPha, kPhaseTitle);
        press(true);
        game.run_frames(8);
        press(false);
        game.run_frames(5);
        EXPECT_NE(game.app.gamPha, kPhaseTitle);
    }
}

TEST(Host, TimeWithoutFocusIsNotCounted) {
    Game game;
    game.go_to_title();
    game.run_frames(120);
    game.app.startGameTime = 1000;
    game.machine.host.on_focus(false);
    game.run_frames(60 * 5);
    game.machine.host.on_focus(true);
    game.run_frames(10);
    EXPECT_NEAR(static_cast<double>(game.app.startGameTime), 6000, 1000);

    game.app.startGameTime = 0;  // no game has been started yet
    game.machine.host.on_focus(false);
    game.run_frames(60 * 5);
    game.machine.host.on_focus(true);
    game.app.startGameTime = 20000;
    game.run_frames(10);
    EXPECT_EQ(game.app.startGameTime, 20000);
}

/// The player leaves the game open and plays on at another computer, with the same folder of saved
/// games. Back at the first one, the game restarts with the newer state.
TEST(Host, RestartsWithANewerSaveFromAnotherComputer) {
    for (const std::string scenario : {"field", "menu", "name", "battle", "cleared"}) {
        SCOPED_TRACE(scenario);
        const TemporaryFolder shared;
        Game game({.storage = shared.path()});
        StartPoint start{.cell = {{1, 20, 13}}, .quest = 2};
        if (scenario == "battle") start.monster_group = 21;
        start_in_story(game.machine, game.app, start, assets_folder() + "/story/quests.txt");
        game.run_frames(300);
        if (scenario == "menu" || scenario == "name") game.press(rt::Key::m);
        if (scenario == "cleared") game.app.clr_save_flg = 1;
        if (scenario == "name") {  // the input field for names, which takes all keys
            game.run_frames(60);
            XdGUI::Bridge::open_page(
                game.app, {.screen = XdGUI::EPrefab::Dialog_Status_Name02, .param = {0, 0}});
            game.run_frames(60);
            game.press(rt::Key::enter);
            game.run_frames(30);
        }
        game.machine.host.on_focus(false);
        game.run_frames(10);
        // Waits until the save is stored, which may take a while on a busy machine.
        read_record(game.app, record::auto_save);
        TestGame elsewhere;
        elsewhere.sys.mem_path = (shared.path() / "").string();
        kakin_dat_set(elsewhere.app, 500, true);
        game.machine.host.on_focus(true);
        game.run_frames(60);
        EXPECT_EQ(game.app.gamPha, kPhaseBoot);
        EXPECT_GT(game.lit_fraction(), 0) << "the screen should show why the game restarts";
        game.press(rt::Key::enter);
        game.run_frames(30);
        const auto newest = read_record(game.app, record::auto_save).data;
        save_on_exit(game.app);  // as when the window is closed before the title appears
        EXPECT_EQ(read_record(game.app, record::auto_save).data, newest);
        game.go_to_title();
        EXPECT_EQ(kakin_dat_get(game.app), 500);
    }
}

/// If a file is in the way of the records, the game says so at its start. If this happens again
/// when the game restarts later, it has to say so again, instead of closing without a word.
TEST(Host, ReportsAFileThatBlocksItsRecordsEachTime) {
    const TemporaryFolder shared;
    Game game({.storage = shared.path()});
    const auto in_the_way = shared / "savedata106";
    std::filesystem::create_directory(in_the_way);
    game.run_frames(30);
    std::filesystem::remove(in_the_way);
    game.press(rt::Key::enter);
    game.go_to_title();
    kakin_dat_set(game.app, 100, true);
    TestGame elsewhere;
    elsewhere.sys.mem_path = (shared.path() / "").string();
    kakin_dat_set(elsewhere.app, 500, true);
    std::filesystem::remove(in_the_way);
    std::filesystem::create_directory(in_the_way);
    game.machine.host.on_focus(false);
    game.machine.host.on_focus(true);
    game.run_frames(60);
    EXPECT_EQ(game.app.gamPha, kPhaseBoot);
    game.press(rt::Key::enter);
    EXPECT_TRUE(game.run_frames(60));
}

/// A player who only opens the title on a second computer must not send an empty record to the
/// first one, where the folder is synchronised.
TEST(Host, StoresNothingBeforeAGameStarts) {
    const TemporaryFolder storage;
    {
        Game game({.storage = storage.path()});
        game.go_to_title();
        game.run_frames(60);
        EXPECT_EQ(GetRouletCount(game.app), 2);
        for (const auto& file : std::filesystem::directory_iterator(storage.path()))
            EXPECT_FALSE(file.path().filename().string().starts_with("savedata")) << file;
        store_system_record(game.app);  // as every new game does
    }
    Game game({.storage = storage.path()});
    game.go_to_title();
    game.run_frames(60);
    EXPECT_EQ(GetRouletCount(game.app), 2)
        << "the player should get the roulette cards of the first day only once";
}

/// A second window only says that the game is already open. It hasn't read any records, so it must
/// not store its empty ones. A changed clock normally makes the game store a record, so the test
/// changes the clock.
TEST(Host, SecondInstanceStoresNothing) {
    const TemporaryFolder storage;
    const rt::FolderLock first(storage.path());
    TestGame played;
    played.sys.mem_path = (storage.path() / "").string();
    played.app.sys_save.fill(7);
    ASSERT_TRUE(store_system_record(played.app));
    Game second({.storage = storage.path()});
    second.run_frames(30);
    second.machine.host.on_focus(false);
    second.app.sys->device_time += 3 * 3'600'000;
    second.machine.host.on_focus(true);
    std::array<std::int8_t, 1> stored{};
    getRecord(played.app, record::system, stored);
    EXPECT_EQ(stored[0], 7);
}

TEST(Host, NewDayIsNoticedAtTheTitle) {
    Game game;
    game.go_to_title();
    game.run_frames(10);
    game.machine.host.on_focus(false);
    game.run_frames(10);
    game.app.roulette_hensu.fill(0);  // as if today's reward had never been given
    set(game.app, saved::last_day_year, 0);
    game.machine.host.on_focus(true);
    game.run_frames(30);
    EXPECT_EQ(GetRouletCount(game.app), 4);
}

/// Settings that the player never changed suit the device, even if the folder of saves comes
/// from a tablet.
TEST(Host, DefaultOptionsFollowTheDevice) {
    const TemporaryFolder storage;
    for (const bool tablet : {true, false, true}) {
        Game game({.storage = storage.path()});
        if (tablet) game.set_connected(rt::DeviceEvent::touchscreen, true);
        game.go_to_title();
        EXPECT_EQ(get(game.app, saved::option_move_mode), tablet ? 2 : 0);
        store_system_record(game.app);
    }
}

TEST(Host, ChosenMoveModeIsKeptOnOtherDevices) {
    constexpr int kMoveMode = 4, kDesktop = 1;
    const TemporaryFolder storage;
    for (const int start : {0, kDesktop, 2}) {
        Game game({.storage = storage.path()});
        if (start != kDesktop) game.set_connected(rt::DeviceEvent::touchscreen, true);
        game.go_to_title();
        for (const int mode : {1, 0})
            if (start == kDesktop) XdGUI::Bridge::Option::SetOptionDat(game.app, kMoveMode, mode);
        EXPECT_EQ(get(game.app, saved::option_move_mode), start == 0 ? 2 : 0) << start;
        store_system_record(game.app);
    }
}

/// Opens the menu of the title by mouse or by finger. Many laptops have a touchscreen that players
/// hardly use, so only a real touch counts.
void open_title_menu(Game& game, bool by_finger) {
    game.go_to_title();
    for (int i = 0; i < 5 && game.app.tapStartFlg; ++i) {
        game.run_frames(20);
        if (!by_finger) game.click(568, 200);
        if (by_finger) game.send_touch(0, rt::TouchPhase::began, 568, 200);
        game.run_frames(8);
        if (by_finger) game.send_touch(0, rt::TouchPhase::ended, 568, 200);
        game.run_frames(8);
    }
    store_system_record(game.app);
}

TEST(Host, ClicksWorkOnDevicesWithATouchscreen) {
    for (const bool by_finger : {true, false}) {
        const TemporaryFolder storage;
        for (const bool begins : {true, false}) {
            Game game({.storage = storage.path()});
            game.set_connected(rt::DeviceEvent::touchscreen, true);
            if (begins) {
                open_title_menu(game, by_finger);
                EXPECT_EQ(get(game.app, saved::option_move_mode), by_finger ? 2 : 0);
                continue;
            }
            game.go_to_village();
            game.run_frames(200);
            const int before = game.app.gchr_x[game.app.plyIdx];
            game.click(700, 320);
            game.run_frames(60);
            EXPECT_NE(game.app.gchr_x[game.app.plyIdx], before);
        }
    }
}

/// Returns the function pointers of a struct that contains nothing else.
template <class Hooks>
auto pointers(const Hooks& hooks) {
    return std::bit_cast<std::array<const void*, sizeof(Hooks) / sizeof(void*)>>(hooks);
}

template <class Hooks>
void expect_all_set(const Hooks& hooks) {
    const auto actual = pointers(hooks), unset = pointers(Hooks());
    for (std::size_t i = 0; i < actual.size(); ++i) {
        EXPECT_NE(actual[i], unset[i]) << "hook " << i << " of " << typeid(Hooks).name();
    }
}

/// Without a window, the clock always starts at the same time, so that new days, plants and random
/// numbers are the same whenever a play file is repeated.
TEST(Host, ClockStartsAtAFixedTimeWithoutAWindow) {
    Game game;
    game.run_frames(60);
    constexpr std::int64_t kNewYear = 1'767'193'200'000, kMinute = 60'000;  // 2026, in Japan
    EXPECT_GE(getUtcTime(game.app), kNewYear);
    EXPECT_LT(getUtcTime(game.app), kNewYear + kMinute);
}

/// The menu was still opening when the window lost the focus. It is open when the window is back,
/// and the first click must not press its buttons.
TEST(Host, ClickThatRestoresFocusIsIgnoredByANewScreen) {
    constexpr int kSaves = 142, kSavesY = 386, kPageLayer = 3;
    Game game;
    game.go_to_village();
    game.run_frames(200);
    game.press(rt::Key::m);
    game.machine.host.on_focus(false);
    game.run_frames(60);
    game.machine.host.on_focus(true);
    game.send_mouse(true, kSaves, kSavesY);
    game.run_frames(10);
    game.send_mouse(false, kSaves, kSavesY);
    game.run_frames(60);
    EXPECT_TRUE(XdGUI::Bridge::IsContainPrefab(game.app, XdGUI::EPrefab::Menu00_TOP));
    EXPECT_FALSE(XdGUI::Bridge::IsLayerRunning(game.app, kPageLayer));
}

TEST(Host, DisabledPadTakesNoScreenshot) {
    Game game;
    game.go_to_title();
    game.set_connected(rt::DeviceEvent::pad, true);
    for (const bool on : {true, false}) {
        set_pad_enabled(game.app, on);
        game.send_pad_button(rt::PadButton::select, true);
        game.run_frames(1);
        EXPECT_EQ(game.app.sys->host->screenshot_requested, on);
        game.send_pad_button(rt::PadButton::select, false);
        game.run_frames(2);
    }
}

TEST(Host, SetsAllBattleStageHooks) {
    Game game;
    const gameSystem& sys = *game.app.sys;
    expect_all_set(sys.stage);
}

}  // namespace
}  // namespace seirinki
