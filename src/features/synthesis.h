#pragma once

#include <string>
#include <vector>

#include "party/gear.h"

// Synthesis raises the level of a weapon by using up other weapons, and that of armour by using up
// other armour. The pieces that are used up become experience, and experience becomes levels, up to
// 99.

namespace seirinki {

/// The piece whose level rises, and the pieces to be used up for it, by their positions
/// (`party/gear.h`).
struct Synthesis {
    Gear gear = Gear::weapon;
    int base = -1;
    std::vector<int> materials{};
};

/// What a synthesis would bring.
struct Growth {
    int levels = 0;
    int value = 0;            ///< attack or defence gained
    int exp = 0, needed = 0;  ///< experience towards the next level, and how much that takes
    bool full = false;        ///< the piece has reached the last level: more material is useless
};
Growth growth_of(const GameLib& app, const Synthesis& synthesis);
/// The experience towards the next level: "3 / 40".
std::string progress(const Growth& growth);

/// The experience that `base` gets when `material` is used up for it. The higher the rank of
/// `material` above that of `base`, the smaller the share of its worth that counts.
int CustomAddExpGet(const GameLib& app, Gear gear, int base, int material);

/// Whether a piece is a favourite. Favourites are never used up, sold or put into the pot.
bool is_favourite(const GameLib& app, Gear gear, int position);
void ChangeBuguLock(GameLib& app, Gear gear, int position);
/// Chooses pieces as material, in the order of `positions`, until the last level is reached. Leaves
/// out favourites and what somebody wears.
void choose_all(const GameLib& app, Synthesis& synthesis, const std::vector<int>& positions);

/// The result of a synthesis.
struct Synthesised {
    int base = -1;    ///< where the stronger piece is now
    int wearer = -1;  ///< who lost a worn piece to it and could wear this one now
};
Synthesised CustomAction(GameLib& app, const Synthesis& synthesis);

}  // namespace seirinki
