#pragma once

#include <string>

namespace seirinki {
struct GameLib;

// The roulette: eight prizes on a wheel, a card for each turn.

/// Cards held. Adding never passes 99.
int GetRouletCount(const GameLib& app);
void RouletteCntAdd(GameLib& app, int amount);
/// Whether the player can turn the wheel now. The first cards may come long before the story opens
/// the roulette.
bool roulette_waits(const GameLib& app);

std::string GetRouletteItemName(int prize);
std::string GetRouletteIItemNum(int prize);
int roulette_icon(int prize);

/// Draws a prize at random, each with its own chance.
int draw_roulette(GameLib& app);

struct Spin {
    int prize = -1;     ///< -1: the turn could not be stored, and the card is still there
    bool given = true;  ///< false when there was no room for it
};
/// Uses a card, draws a prize and gives it at once. The turning wheel only shows the result.
Spin SetRouletteItem(GameLib& app);
std::string GetRouletDialogText(const Spin& spin);

/// The place of a prize on the wheel, counted clockwise from the left, and the angle at which the
/// arrow stops for a place.
int ring_place(int prize);
int stop_angle(int ring_place);
/// The place on the wheel at which the arrow points.
int GetRouletteCursor(int angle);

}  // namespace seirinki
