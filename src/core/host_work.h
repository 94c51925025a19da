#pragma once

#include <filesystem>
#include <functional>

namespace rt {
class Machine;
}

namespace seirinki {
struct GameLib;

/// What the host keeps: the machine that runs the game, and how it came back from a pause.
struct HostWork {
    rt::Machine* machine = nullptr;

    bool focus_lost = false;
    int music_wait = -1;  ///< frames until the music goes on after the focus is back; -1 idle
    int fill_frames = 0;  ///< frames still covered after a pause

    /// Draws and plays in place of the current phase: a demonstration, or a test.
    std::function<void()> guest;
};

/// Ends the program after this frame.
void quit_game(GameLib& app);

/// Seconds since the program started.
double running_seconds(const GameLib& app);

}  // namespace seirinki
