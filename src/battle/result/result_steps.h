#pragma once

namespace seirinki {
struct GameLib;

// The result of a won battle, step by step: what it pays, new levels, new skills, new formations,
// and items that were found. The player goes through the steps by confirming them; the screens only
// show the current one.

/// The steps of the result (`selPha`). While `selView` is set, details of the items found cover it.
namespace result_step {
enum : int {
    pays = 0,
    rises = 1,
    has_risen = 2,
    shows_skills = 3,
    shows_formations = 5,
    shows_items = 6,
    ends = 7,
};
}

/// What the screens answer (`SyousaiSel`): that of formations `all_shown` or `another`, that of
/// items `details` or `close`.
namespace result_answer {
enum : int { all_shown = 1, another = 2, details = 1, close = 2 };
}

/// Begins the result. False when there is no screen for it.
bool begin_result(GameLib& app);
/// Runs a frame of the result; true when the player has seen everything.
bool BtlResultCtrl(GameLib& app);

/// Applies the whole result at once, without showing it.
void settle_result(GameLib& app);

}  // namespace seirinki
