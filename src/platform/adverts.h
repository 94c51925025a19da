#pragma once

namespace seirinki {
struct GameLib;

// Some systems show a full-screen advertisement after a save, a battle, a journey or on the way
// back to the title. A desktop has none: there, every request is answered with no and nothing is
// counted.

enum class TypeGameAds { Save, BattleResult, MapWarp, TitleRet };

/// Starts to count the moments for advertisements, if the device has any.
void CreateGameAds(GameLib& app);

/// Counts a moment of this kind; the count is kept when the game ends. Every save, every return to
/// the title, every fourth battle and every eighth journey brings an advertisement. False on
/// devices without advertisements, where nothing is counted.
bool RequestShowGameAds(GameLib& app, TypeGameAds type);

/// Shows an advertisement that is due. The back key closes it and does nothing else then. Called
/// once a frame.
void UpdateGameAds(GameLib& app, bool back);

/// Whether an advertisement covers the game, which ignores all keys meanwhile.
bool IsShowingGameAds(const GameLib& app);

}  // namespace seirinki
