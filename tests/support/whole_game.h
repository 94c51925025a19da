#pragma once

#include <gtest/gtest.h>

#include <filesystem>
#include <functional>

#include "core/host.h"
#include "platform/settings.h"
#include "runtime/devices.h"
#include "runtime/machine.h"
#include "state/game_system.h"
#include "support/paths.h"
#include "support/temporary_folder.h"

/// The whole game without a window. A test sends input events, runs real frames and checks the
/// result: `Game game; game.go_to_title(); game.click(568, 450);`
class Game {
    TemporaryFolder default_storage_;

  public:
    struct Options {
        std::filesystem::path assets = assets_folder();
        std::filesystem::path storage{};  ///< by default a separate temporary folder
        seirinki::GameSettings settings{};
        std::filesystem::path record{}, replay{};  ///< files with recorded input events
    };
    Game() : Game(Options()) {}
    explicit Game(const Options& options);

    rt::Machine machine;
    seirinki::Host host;
    seirinki::GameLib& app = host.app();

    /// Runs frames. Returns false if the game has ended.
    bool run_frames(int count = 1);
    void go_to_title();
    /// Goes to the road of the first village, with the two party members of the first morning.
    void go_to_village();

    /// Replaces the game's current phase (title, field, battle …): from now on, every engine pass
    /// calls `on_pass` instead. A frame may consist of several passes.
    void override_phase(std::function<void()> on_pass);

    // Input events, which the game receives in the next frame. Positions are in pixels of the 1136
    // × 640 screen.
    void send_mouse(bool down, int x, int y);
    void send_touch(int slot, rt::TouchPhase phase, int x, int y);
    void send_key(rt::Key key, bool down);
    void send_pad_button(rt::PadButton button, bool down);
    void set_connected(rt::DeviceEvent::Device device, bool is_connected);

    // Presses and releases within a few frames. Returns false if the game has ended.
    bool click(int x, int y);
    bool press(rt::Key key);
    bool press(rt::PadButton button);

    /// Returns the share of the frame's pixels that aren't black.
    double lit_fraction() const;
};
