#pragma once

#include <array>
#include <functional>
#include <memory>

#include "core/interrupted_route.h"
#include "platform/saves.h"
#include "runtime/files/folder_lock.h"
#include "state/phase.h"

namespace rt {
class Machine;
}

namespace seirinki {
struct GameLib;

inline constexpr float kMarginBrightness = 0.42F;  ///< brightness of the margins beside the picture

/// Values of `Wk::GameMode`.
namespace host_mode {
enum : int {
    starting = 0,  ///< the next engine pass only loads the picture that is shown at startup
    running = 2,
};
}

/// State of the host, which connects the game with the window and the main loop (`rt::Machine`). It
/// includes everything that the host needs to resume the game after a pause.
struct HostState {
    bool screenshot_requested = false;  ///< the last frame was drawn for a screenshot
    rt::Machine* machine = nullptr;

    /// Keeps other copies of the game from using the records.
    std::unique_ptr<rt::FolderLock> storage_lock;
    bool storage_warning_shown = false;  ///< the player knows that the records can't be used

    double closed_at = -1;  ///< when the back key last closed something, or a menu was closed

    SlotState autosave_state{};  ///< why the automatic save couldn't be loaded
    /// The automatic save is corrupted, the previous one is intact.
    bool can_load_previous_save = false;

    bool in_background = false;  ///< another window has the keyboard, or this one is hidden
    bool is_darkened = false;    ///< the last frame was darkened for a pause
    /// The window size has changed during a pause. The next frame of the game adapts to it.
    bool resize_pending = false;
    int music_delay_frames = -1;  ///< frames until the music resumes after a pause, or -1
    int resume_delay_frames = 0;  ///< frames until the game resumes after a pause

    InterruptedRoute interrupted_route;  ///< the party's interrupted route to a clicked place

    bool is_loading = false;  ///< this frame shows the loading sign or the black screen before it
    int loading_frames = 0;   ///< number of consecutive frames in which `is_loading` was set

    /// How often each main phase has run, including phases that ran in the same frame as the
    /// previous one.
    std::array<int, kPhaseCount> phase_run_counts{};

    /// If set, runs instead of the current phase: a demonstration or a test.
    std::function<void()> phase_override;
};

/// Ends the program after this frame.
void quit_game(GameLib& app);

/// Applies the quality option to full-screen mode: at low quality, frames are drawn with two thirds
/// of the lines and then scaled up.
void ScreenResolutionReset(GameLib& app);

/// Seconds since the program started.
double running_seconds(const GameLib& app);

}  // namespace seirinki
