#pragma once

#include <array>
#include <string>
#include <string_view>

namespace seirinki {
struct GameLib;

// After a defeat, the player can revive the party on the spot, fight again from the beginning, or
// give up. The screen (ui/screens/battle/game_over.h) offers the choices. The selected one takes
// effect once the screen has faded to black.

/// The player's choices (`selAsk`).
namespace game_over_choice {
enum : int { revive = 0, retry = 1, give_up = 2 };
}

/// Starts the phase in which the player chooses how to continue.
void PhaBtlGameOverInit(GameLib& app);
/// Runs one frame of the phase that `PhaBtlGameOverInit` starts, and carries out the player's
/// choice once the screen is black.
void BtlGameOverCtrl(GameLib& app);

/// Picks three different hints at random. After a story battle, the first hint is the clue that was
/// given in the battle.
std::array<std::string, 3> GetBtlGameOverHintText(GameLib& app);
/// Return the labels of the three choices, and the line that shows what the player can pay with.
std::array<std::string_view, 3> GetGameOverButtonText(const GameLib& app);
std::string GetGameOverItemText(const GameLib& app);
/// Return whether a choice is currently unavailable, and the text that explains why.
bool IsGameOverGrayDown(const GameLib& app, int choice);
std::string_view GetGrayDownDialog(const GameLib& app);
/// Selects a choice, which the player still has to confirm. Returns the texts for the confirmation:
/// what the choice means, and the question whether the player is sure.
std::array<std::string_view, 2> GetGameOverSelectText(GameLib& app, int choice);
/// Confirms the choice and starts fading to black.
void SetGameOverFadeOut(GameLib& app);

}  // namespace seirinki
