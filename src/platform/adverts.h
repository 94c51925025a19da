#pragma once

namespace seirinki {
struct GameLib;

// Some systems show a full-screen advertisement after a save, a battle or a journey, or on the
// return to the title. A desktop has no advertisements: there, every request returns false and
// nothing is counted.

enum class TypeGameAds { Save, BattleResult, MapWarp, TitleRet };

/// Starts counting the events that lead to advertisements, if the device has any.
void CreateGameAds(GameLib& app);

/// Counts an event of this kind. The count is saved. Every save, every return to the title, every
/// fourth battle and every eighth journey leads to an advertisement. Returns false on devices
/// without advertisements, where nothing is counted.
bool RequestShowGameAds(GameLib& app, TypeGameAds type);

/// Shows an advertisement that is due. While it is shown, the back key only closes the
/// advertisement. Call once per frame.
void UpdateGameAds(GameLib& app, bool is_back_pressed);

/// Whether an advertisement covers the game. The game ignores all keys meanwhile.
bool IsShowingGameAds(const GameLib& app);

}  // namespace seirinki
