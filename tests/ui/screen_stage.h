#pragma once

#include <filesystem>

#include "runtime/machine.h"
#include "runtime/text/font.h"
#include "support/temporary_folder.h"
#include "support/test_game.h"
#include "ui/framework/bridge.h"
#include "ui/framework/start.h"

/// A game without a window in which tests open and use screens. The templates in the `gallery`
/// folder next to this file replace those of screens that the game never opens.
struct ScreenStage {
    explicit ScreenStage(int width = 1136, int height = 640);

    TemporaryFolder folder;
    TestGame game;
    seirinki::GameLib& app = game.app;
    std::unique_ptr<rt::Machine> machine;

    void run_frames(int frames = 1) {
        while (frames-- > 0) machine->run_frame();
    }
    /// Runs one frame with these events without drawing it.
    void run_undrawn(const std::vector<rt::DeviceEvent>& events);
    /// Sends an event and runs the next frame, which handles it.
    void send_event(rt::DeviceEvent event);
    /// Presses at a position of the 1136 × 640 screen, y up, and releases after this many frames.
    void tap(float x, float y, int frames = 1);
    /// Presses and releases a key of the keyboard or a button of the pad.
    void press(rt::Key key);
    void press(rt::PadButton button);
    /// Saves the frame as `build/screens/NAME.png`, for visual inspection.
    void write_screenshot(const std::string& name);
};
