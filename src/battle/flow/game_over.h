#pragma once

#include <array>
#include <string>
#include <string_view>

namespace seirinki {
struct GameLib;

// After a defeat the player may revive the party on the spot, fight again from the beginning, or
// give up. The screen (ui/screens/battle/game_over.h) asks; the choice takes effect once the
// picture has darkened.

/// The player's choices (`selAsk`).
namespace after_defeat {
enum : int { revive = 0, retry = 1, give_up = 2 };
}

/// Opens the phase in which the player is asked how to go on.
void PhaBtlGameOverInit(GameLib& app);
/// Runs one frame of that phase, and carries out the choice once the picture is dark.
void BtlGameOverCtrl(GameLib& app);

/// Draws three different hints. After a battle of the story the first is the clue that was given in
/// it.
std::array<std::string, 3> GetBtlGameOverHintText(GameLib& app);
/// The labels of the three choices, and the line that says what the player has to pay with.
std::array<std::string_view, 3> GetGameOverButtonText(const GameLib& app);
std::string GetGameOverItemText(const GameLib& app);
/// Whether a choice is unavailable now, and the text that says why.
bool IsGameOverGrayDown(const GameLib& app, int choice);
std::string_view GetGrayDownDialog(const GameLib& app);
/// Selects a choice, which the player still has to confirm. Returns the texts for that: what the
/// choice means, and the question whether the player is sure.
std::array<std::string_view, 2> GetGameOverSelectText(GameLib& app, int choice);
/// Confirms the choice: darkens the picture.
void SetGameOverFadeOut(GameLib& app);

}  // namespace seirinki
