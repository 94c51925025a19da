#pragma once

#include <string>
#include <vector>

#include "party/gear.h"

// Synthesis raises the level of a weapon by using up other weapons, and the level of armour by
// using up other armour. Each piece that is used up gives experience, which raises the level, up to
// 99.

namespace seirinki {

/// The piece whose level will rise, and the pieces that will be used up, given as positions
/// (`party/gear.h`).
struct Synthesis {
    GearKind gear = GearKind::weapon;
    int base = -1;
    std::vector<int> materials{};
};

/// The expected result of a synthesis.
struct Growth {
    int levels = 0;
    int value = 0;  ///< increase in attack or defence
    /// Experience gained towards the next level, and experience needed for it.
    int exp = 0, exp_needed = 0;
    /// The piece reaches the highest level, so more material has no effect.
    bool is_max_level = false;
};
Growth expected_growth(const GameLib& app, const Synthesis& synthesis);
/// Returns the experience towards the next level as text: "3 / 40".
std::string progress_text(const Growth& growth);

/// Returns the experience that `base` gains when `material` is used up. This is a percentage of the
/// experience that `material` is worth. The stronger the type of `material` is compared to that of
/// `base`, the smaller the percentage.
int CustomAddExpGet(const GameLib& app, GearKind gear, int base, int material);

/// Whether a piece is a favourite. Favourites are never used up, sold or put into the pot.
bool is_favourite(const GameLib& app, GearKind gear, int position);
void ChangeBuguLock(GameLib& app, GearKind gear, int position);
/// Selects pieces as material, in the order of `positions`, until the highest level is reached.
/// Leaves out favourites and pieces that a character wears.
void select_materials(const GameLib& app, Synthesis& synthesis, const std::vector<int>& positions);

/// The result of a synthesis.
struct SynthesisResult {
    int base = -1;  ///< new position of the improved piece
    /// A character who wore one of the pieces that were used up, and to whom the game offers the
    /// improved piece instead. -1 = nobody.
    int wearer = -1;
};
SynthesisResult CustomAction(GameLib& app, const Synthesis& synthesis);

}  // namespace seirinki
