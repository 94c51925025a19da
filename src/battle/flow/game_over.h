#pragma once

#include <array>
#include <string>
#include <string_view>

namespace seirinki {
struct GameLib;

// After a defeat the player may have the party rise on the spot, fight again from the beginning, or
// give up. The screen (ui/screens/battle/game_over.h) asks; the choice takes effect once the
// picture has darkened.

/// `selAsk`
namespace after_defeat {
enum : int { revive = 0, retry = 1, give_up = 2 };
}

/// The beaten party lies there, and the player is asked.
void PhaBtlGameOverInit(GameLib& app);
/// A frame of it: does what was chosen when the picture is dark.
void BtlGameOverCtrl(GameLib& app);

/// Three different hints; in fights of the story the first is what was told there.
std::array<std::string, 3> GetBtlGameOverHintText(GameLib& app);
/// What the choices are called, and what there is to pay with.
std::array<std::string_view, 3> GetGameOverButtonText(const GameLib& app);
std::string GetGameOverItemText(const GameLib& app);
/// Whether a choice can't be taken now, and why.
bool IsGameOverGrayDown(const GameLib& app, int choice);
std::string_view GetGrayDownDialog(const GameLib& app);
/// Chooses, and tells what that means; it still takes a yes.
std::array<std::string_view, 2> GetGameOverSelectText(GameLib& app, int choice);
/// Yes.
void SetGameOverFadeOut(GameLib& app);

}  // namespace seirinki
