#pragma once

#include <filesystem>

#include "runtime/machine.h"
#include "runtime/text/font.h"
#include "support/temporary_folder.h"
#include "support/test_game.h"
#include "ui/framework/bridge.h"
#include "ui/framework/start.h"

/// A game with a machine in memory, on which screens can be opened and played. Templates of the
/// gallery beside this file take the places of screens that the game never opens.
struct ScreenStage {
    explicit ScreenStage(int width = 1136, int height = 640);

    TemporaryFolder folder;
    TestGame game;
    seirinki::GameLib& app = game.app;
    std::unique_ptr<rt::Machine> machine;

    void run(int frames = 1) {
        while (frames-- > 0) machine->run_frame();
    }
    /// One frame with these events that nobody looks at: everything but the picture.
    void run_unseen(const std::vector<rt::DeviceEvent>& events);
    /// Sends an event that arrives in the next frame, and runs that.
    void happen(rt::DeviceEvent event);
    /// Presses where the 1136 × 640 screen has this place, y up, and lets go after so many frames.
    void tap(float x, float y, int frames = 1);
    /// Presses a key of the keyboard or a button of the pad, and lets go.
    void press(rt::Key key);
    void press(rt::PadButton button);
    /// Stores the picture as `build/screens/NAME.png`, for people to look at.
    void shot(const std::string& name);
};
