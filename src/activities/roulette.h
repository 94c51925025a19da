#pragma once

#include <string>

namespace seirinki {
struct GameLib;

// The roulette: a wheel with eight prizes. Each turn costs one card.

/// The number of cards that the player has, at most 99.
int GetRouletCount(const GameLib& app);
void RouletteCntAdd(GameLib& app, int amount);
/// Whether the player can turn the wheel now. Having cards isn't enough: the player may get the
/// first cards long before the story unlocks the roulette.
bool can_play_roulette(const GameLib& app);

std::string GetRouletteItemName(int prize);
std::string GetRouletteIItemNum(int prize);
int roulette_icon(int prize);

/// Picks a random prize. Each prize has its own chance.
int random_roulette_prize(GameLib& app);

struct RouletteResult {
    int prize = -1;         ///< -1 = the turn couldn't be stored, so the player keeps the card
    bool was_given = true;  ///< false if there was no room for the prize
};
/// Uses a card, picks a prize and gives it to the party immediately. The animation of the wheel
/// only shows the result.
RouletteResult SetRouletteItem(GameLib& app);
std::string GetRouletDialogText(const RouletteResult& result);

/// Return the position of a prize on the wheel, counted clockwise from the left, and the angle at
/// which the arrow stops for a position.
int wheel_position(int prize);
int stop_angle(int position);
/// Returns the position on the wheel that the arrow points to at this angle.
int GetRouletteCursor(int angle);

}  // namespace seirinki
