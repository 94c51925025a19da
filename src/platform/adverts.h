#pragma once

namespace seirinki {
struct GameLib;

// Some systems show a full-screen advertisement after a save, a battle, a journey or on the way
// back to the title. A desktop has none: there, every request is answered with no and nothing is
// counted.

enum class TypeGameAds { Save, BattleResult, MapWarp, TitleRet };

/// From here on moments count, if the device has advertisements at all.
void CreateGameAds(GameLib& app);

/// Counts a moment of this kind, also for the next start; every first save and way to the title,
/// every fourth battle and every eighth journey brings an advertisement. False when none count.
bool RequestShowGameAds(GameLib& app, TypeGameAds type);

/// Shows what is due. The back key closes it and reaches nothing else. Once a frame.
void UpdateGameAds(GameLib& app, bool back);

/// Whether one covers the game, which hears no keys then.
bool IsShowingGameAds(const GameLib& app);

}  // namespace seirinki
