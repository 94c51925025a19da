/*
 * Runs short play files on a headless machine without the real game, and checks their printed
 * values, screenshots and error messages. The fixture hooks into the machine's frame callback to
 * tally input, and registers the tallies as named values. A script's own `print` step therefore
 * shows what its earlier steps did. Each test gets a new fixture, so the tallies start at zero.
 */
#include "devtools/play_script.h"

#include <gmock/gmock.h>

#include <fstream>
#include <sstream>
#include <stdexcept>

#include "devtools/command_line.h"
#include "devtools/game_values.h"
#include "runtime/machine.h"
#include "support/temporary_folder.h"

using testing::AllOf;
using testing::HasSubstr;
using testing::ThrowsMessage;

namespace {

/// A machine whose "game" only counts clicks and key presses.
struct PlayScript : testing::Test {
    TemporaryFolder folder;
    rt::Machine machine{{.width = 1136, .height = 700, .headless = true}};
    seirinki::GameValues names;
    long clicks = 0, held = 0, x = 0, y = 0, enter = 0, south = 0;

    PlayScript() {
        // `pressed` is true for one frame of a press, and `held` for every frame of it. So `key
        // enter 5` adds 5 to `enter`, while `pad south 4` adds 1 to `south`.
        machine.host.on_frame = [this] {
            clicks += machine.devices.left_button().pressed;
            held += machine.devices.left_button().held;
            enter += machine.devices.key(rt::Key::enter).held;
            south += machine.devices.button(rt::PadButton::south).pressed;
            x = std::lround(machine.devices.pointer().x);
            y = std::lround(machine.devices.pointer().y);
        };
        // The functions read the members when a script asks, so a value is current at each
        // `print`.
        names.add("clicks", [this] { return clicks; });
        names.add("held", [this] { return held; });
        names.add("x", [this] { return x; });
        names.add("y", [this] { return y; });
        names.add("enter", [this] { return enter; });
        names.add("south", [this] { return south; });
        names.add("frame", [this] { return machine.scene.clock.frame; });
        // The valid indexes are 0 to 9, with S[4] = 8. Index 10 is the first one that must fail.
        names.add_list("S", 10, [](int index) { return index * 2L; });
    }

    std::string run_script(const std::string& text) {
        std::ofstream(folder / "test.play") << text;
        std::ostringstream out;
        seirinki::run_play_script(folder / "test.play", machine, names, out);
        return out.str();
    }
};

}  // namespace

TEST_F(PlayScript, SendsMouseKeyAndPadInput) {
    // The machine's y runs opposite to the script's: 40 becomes 670 - 40 = 630, and 640 becomes
    // 30. The unknown name after `quit` would throw if the script went on.
    EXPECT_EQ(run_script("tap 100 40  # a remark\nprint clicks x y\n"
                         "drag 0 0 1136 640 10\nprint clicks x y\n"
                         "key enter 5\npad south\nprint enter south S[4]\nquit\nprint nonsense\n"),
              "clicks=1\nx=100\ny=630\nclicks=2\nx=1136\ny=30\nenter=5\nsouth=1\nS[4]=8\n");
}

TEST_F(PlayScript, HoldsAKeyWhileItPressesAnother) {
    // Enter stays down during the 4 frames of the pad press and one more, which makes 5. The two
    // frames of `wait 2` would raise the count if the key were not released.
    EXPECT_EQ(run_script("key enter down\npad south 4\nkey enter up\nwait 2\nprint enter south"),
              "enter=5\nsouth=1\n");
}

TEST_F(PlayScript, WaitsForAValue) {
    // `until` ends as soon as the value fits, well before its limit of 20 frames; three more
    // frames lead to 10.
    EXPECT_EQ(run_script("until frame=7 20\nprint frame\nwait 3\nprint frame"),
              "frame=7\nframe=10\n");
}

TEST_F(PlayScript, SavesScreenshots) {
    // The folder `new` doesn't exist yet, so the step has to create it.
    run_script("wait 1\nshot " + (folder / "new/a.png").string());
    EXPECT_EQ(rt::read_png(folder / "new/a.png").height, 700);
}

TEST_F(PlayScript, FailuresNameTheLineAndTheReason) {
    // Returns the message of the error. A script that runs through gives "no failure", which none
    // of the matchers below accept.
    const auto failure = [&](const std::string& text) {
        try {
            run_script(text);
        } catch (const std::runtime_error& error) {
            return std::string(error.what());
        }
        return std::string("no failure");
    };
    EXPECT_THAT(
        failure("wait 1\n\nuntil clicks=1 5"),
        AllOf(HasSubstr("test.play:3: until clicks=1 5: after 5 frames clicks is still 0")));
    EXPECT_THAT(failure("print phase"), HasSubstr("names are: clicks, enter, frame"));
    EXPECT_THAT(failure("print S[10]"), HasSubstr("S[0…9]"));
    EXPECT_THAT(failure("wait 1\ntpa 1 2"), HasSubstr("test.play:2: there is no step \"tpa\""));
    EXPECT_THAT(failure("tap 1"), HasSubstr("expected: tap X Y"));
    EXPECT_THAT(failure("wait soon"), HasSubstr("\"soon\" is no number"));
    EXPECT_THAT(failure("key any"), HasSubstr("no key \"any\""));
}

TEST(ProgramOptions, ErrorNamesTheOptionThatLacksAValue) {
    // `--at` takes three numbers and only two follow. The array has no null at its end, so the
    // reader has to rely on the count of 4.
    const char* const arguments[] = {"seirinki", "--at", "3", "25"};
    EXPECT_THAT([&] { seirinki::read_options(4, arguments); },
                ThrowsMessage<std::runtime_error>("--at needs a value"));
}
