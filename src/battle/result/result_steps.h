#pragma once

namespace seirinki {
struct GameLib;

// The result of a won battle, in steps: rewards, new levels, new skills, new formations, and items
// that were found. The player confirms each step to get to the next one. The screens only show the
// current step.

/// The steps of the result (`selPha`). While `selView` is set, details of the found items cover the
/// result.
namespace result_step {
enum : int {
    rewards = 0,
    levelling = 1,
    levelled = 2,
    new_skills = 3,
    new_formations = 5,
    found_items = 6,
    finished = 7,
};
}

/// Responses from the screens (`SyousaiSel`). The screen for formations sends `all_shown` or
/// `next_formation`, the screen for items sends `details` or `close`.
namespace result_answer {
enum : int { all_shown = 1, next_formation = 2, details = 1, close = 2 };
}

/// Starts showing the result of a won battle. Returns false if there is no screen for it.
bool start_result(GameLib& app);
/// Runs one frame of the result. Returns true when the player has seen everything.
bool BtlResultCtrl(GameLib& app);

/// Applies the whole result immediately, without showing it.
void apply_result(GameLib& app);

}  // namespace seirinki
