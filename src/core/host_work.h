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

inline constexpr float kDimMargins = 0.42F;  ///< brightness of the margins beside the picture

/// What the host keeps: the machine that runs the game, and how it came back from a pause.
struct HostWork {
    bool picture_wanted = false;  ///< the last frame was drawn for a screenshot
    rt::Machine* machine = nullptr;

    std::unique_ptr<rt::FolderLock> storage;  ///< lets only one running game use the records
    bool told_of_storage = false;             ///< the player knows that the records can't be used

    double closed_at = -1;  ///< when the back key last closed something

    SlotState last_save{};       ///< why the automatic save couldn't be loaded
    bool previous_save = false;  ///< the automatic save is damaged, the one before it is whole

    bool away = false;      ///< another window has the keyboard, or this one is hidden
    bool darkened = false;  ///< the picture on the screen was darkened for a pause
    bool reshaped = false;  ///< the window has changed its size since the last picture
    int music_wait = -1;    ///< frames until the music goes on after the return; -1 idle
    int still_frames = 0;   ///< frames after the return until the picture moves again

    InterruptedWay way;  ///< the party's way to a clicked place, while a character speaks

    bool loading = false;    ///< this frame shows the loading sign
    int loading_frames = 0;  ///< how many frames in a row have shown it

    /// How often each main phase has run, including those that go on with another phase in the same
    /// frame.
    std::array<int, kPhases> phase_runs{};

    /// Runs in place of the current phase if it is set: a demonstration, or a test.
    std::function<void()> guest;
};

/// Ends the program after this frame.
void quit_game(GameLib& app);

/// Applies the quality option to the full screen: at low quality it is drawn with two thirds of its
/// lines, and stretched.
void ScreenResolutionReset(GameLib& app);

/// Seconds since the program started.
double running_seconds(const GameLib& app);

}  // namespace seirinki
