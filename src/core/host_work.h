#pragma once

#include <array>
#include <functional>
#include <memory>

#include "core/interrupted_way.h"
#include "platform/saves.h"
#include "runtime/files/folder_lock.h"
#include "state/phase.h"

namespace rt {
class Machine;
}

namespace seirinki {
struct GameLib;

inline constexpr float kDimMargins = 0.42F;  ///< how light it is beside the picture

/// What the host keeps: the machine that runs the game, and how it came back from a pause.
struct HostWork {
    bool picture_wanted = false;  ///< the last frame was drawn to be kept
    rt::Machine* machine = nullptr;

    std::unique_ptr<rt::FolderLock> storage;  ///< one game at a time plays with these records
    bool told_of_storage = false;             ///< that nothing can be stored there

    double closed_at = -1;  ///< when the back key last closed something

    SlotState last_save{};       ///< why the automatic save couldn't be loaded
    bool previous_save = false;  ///< it is damaged, the one before it is whole

    bool away = false;      ///< another window has the keyboard, or this one is hidden
    bool darkened = false;  ///< the picture that is shown
    bool reshaped = false;  ///< the window, since the last picture was made
    int music_wait = -1;    ///< frames until the music goes on after the return; -1 idle
    int still_frames = 0;   ///< frames for which the picture still stands after the return

    InterruptedWay way;  ///< to a clicked place, while somebody speaks

    bool loading = false;    ///< this frame's picture tells that the game loads
    int loading_frames = 0;  ///< in a row

    /// How often each main phase has run. Some hand over within the same frame, unseen.
    std::array<int, kPhases> phase_runs{};

    /// Draws and plays in place of the current phase: a demonstration, or a test.
    std::function<void()> guest;
};

/// Ends the program after this frame.
void quit_game(GameLib& app);

/// At low quality a full screen is drawn with two thirds of its lines, and stretched.
void ScreenResolutionReset(GameLib& app);

/// Seconds since the program started.
double running_seconds(const GameLib& app);

}  // namespace seirinki
