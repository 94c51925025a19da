#pragma once

namespace seirinki {
struct GameLib;

// The result of a won battle, step by step: what it pays, who rises and learns, new formations,
// and what was found. The player's confirmations lead through it; its screens only show it.

/// Where the result is (`selPha`). With `selView` set, details of the things found lie over it.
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

/// What its screens tell it (`SyousaiSel`), the formations' and the items'.
namespace result_answer {
enum : int { all_shown = 1, another = 2, details = 1, close = 2 };
}

/// Begins the result. False when there is no screen for it.
bool begin_result(GameLib& app);
/// A frame of it; true when the player has seen everything.
bool BtlResultCtrl(GameLib& app);

/// Does all of it at once, unseen.
void settle_result(GameLib& app);

}  // namespace seirinki
