#pragma once

// Battles one after the other without going back to the field: those of a monster lure, and the
// series of the arena. What a battle needs to be fought again is kept for each of a chain's up to
// five battles.

namespace seirinki {
struct GameLib;

// Groups that precious lures call; each costs star stones once it is won.
inline constexpr int kFirstPreciousLure = 310, kLastPreciousLure = 319, kPreciousLurePrice = 10;
constexpr bool is_precious_lure(int group) {
    return group >= kFirstPreciousLure && group <= kLastPreciousLure;
}
/// What this battle will cost, 0 for all others.
int price_of_lure(const GameLib& app);

/// The five battles of an arena.
bool is_arena_series(const GameLib& app);

/// Where this battle keeps its enemies: its number in the chain, else 0.
int chain_column(const GameLib& app);
/// A battle of a chain that was lost before is fought again.
bool replays_chain(const GameLib& app);
/// The same enemies come again: after a defeat, alone or in a chain.
bool is_fought_again(const GameLib& app);

/// Which chain a battle belongs to, or its next battle. Once for each battle, when it is set up.
void set_chain(GameLib& app);
/// The group of the next battle, or -1 to meet the same one again.
int next_group_of_chain(GameLib& app);

}  // namespace seirinki
