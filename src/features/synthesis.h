#pragma once

#include <string>
#include <vector>

#include "party/gear.h"

// Synthesis: weapons feed a weapon, armour feeds armour. What is used up becomes experience, and
// experience becomes levels, up to 99.

namespace seirinki {

/// The piece that grows and those that are chosen for it, by their positions (`party/gear.h`).
struct Synthesis {
    Gear gear = Gear::weapon;
    int base = -1;
    std::vector<int> materials{};
};

/// What a synthesis would bring.
struct Growth {
    int levels = 0;
    int value = 0;            ///< attack or defence gained
    int exp = 0, needed = 0;  ///< towards the level after that, and what it needs
    bool full = false;        ///< the last level: nothing more helps
};
Growth growth_of(const GameLib& app, const Synthesis& synthesis);
/// How far the next level is: "3 / 40".
std::string progress(const Growth& growth);

/// Experience that a piece gives to another one. The closer their ranks, the better it fits.
int CustomAddExpGet(const GameLib& app, Gear gear, int base, int material);

/// Favourites are never used up, sold or put into the pot.
bool is_favourite(const GameLib& app, Gear gear, int position);
void ChangeBuguLock(GameLib& app, Gear gear, int position);
/// Chooses what nobody wears or likes, in this order, until the last level is reached.
void choose_all(const GameLib& app, Synthesis& synthesis, const std::vector<int>& positions);

/// What became of it.
struct Synthesised {
    int base = -1;    ///< where the piece is now
    int wearer = -1;  ///< who lost a worn piece to it and could wear it instead
};
Synthesised CustomAction(GameLib& app, const Synthesis& synthesis);

}  // namespace seirinki
