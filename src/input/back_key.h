#pragma once

namespace seirinki {
struct GameLib;

enum class BackFrom { keyboard, pad };

/// One press of the back key does what is right just now: it answers the soft key that says so,
/// closes a menu or a dialog, skips a scene, or asks whether to leave the game.
void onKeyEventBack(GameLib& app, BackFrom from);

/// One press of the menu key, which sends what the frame before allows (`menuKeyChk`).
void onKeyEventMenu(GameLib& app);

/// Counts down the frames in which the back key is not heard again.
void onKeyEventBackWaitCtrl(GameLib& app);

}  // namespace seirinki
