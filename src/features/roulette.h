#pragma once

#include <string>

namespace seirinki {
struct GameLib;

// The roulette: eight prizes on a wheel, a card for each turn.

/// Cards held. Adding never passes 99.
int GetRouletCount(const GameLib& app);
void RouletteCntAdd(GameLib& app, int amount);
/// Whether a turn waits. Cards may come long before the wheel is shown.
bool roulette_waits(const GameLib& app);

std::string GetRouletteItemName(int prize);
std::string GetRouletteIItemNum(int prize);
int roulette_icon(int prize);

/// A prize by its chance.
int draw_roulette(GameLib& app);

struct Spin {
    int prize = -1;     ///< -1: it could not be stored, and the card is still there
    bool given = true;  ///< false when there was no room for it
};
/// Uses a card, draws a prize and gives it at once; the wheel only shows it.
Spin SetRouletteItem(GameLib& app);
std::string GetRouletDialogText(const Spin& spin);

/// Where on the ring, clockwise from the left, a prize stands, and at which angle the arrow stops.
int ring_place(int prize);
int stop_angle(int ring_place);
/// The place of the ring under the arrow.
int GetRouletteCursor(int angle);

}  // namespace seirinki
