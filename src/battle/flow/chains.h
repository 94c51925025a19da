#pragma once

// A chain is several battles in a row without a return to the field: those that a monster lure
// calls, or a series in the arena. It has up to five battles. The enemies of each are kept, so that
// it can be fought again.

namespace seirinki {
struct GameLib;

// Monster groups that precious lures call. Each costs star stones once the party has beaten it.
inline constexpr int kFirstPreciousLure = 310, kLastPreciousLure = 319, kPreciousLurePrice = 10;
constexpr bool is_precious_lure(int group) {
    return group >= kFirstPreciousLure && group <= kLastPreciousLure;
}
/// The star stones that this battle will cost; 0 unless a precious lure has called its enemies.
int price_of_lure(const GameLib& app);

/// Whether this battle belongs to a series of five in the arena.
bool is_arena_series(const GameLib& app);

/// The column of the `…_keep` and `kp_…` tables in which this battle keeps its enemies: its number
/// in the chain, 0 outside of chains.
int chain_column(const GameLib& app);
/// Whether the party tries a chain again and has already reached this battle of it before.
bool replays_chain(const GameLib& app);
/// Whether the same enemies come again, because the party has lost this battle or its chain.
bool is_fought_again(const GameLib& app);

/// Starts a chain if this battle opens one, or counts on to the next battle of the current chain.
/// Called once for each battle, when it is set up.
void set_chain(GameLib& app);
/// The monster group of the chain's next battle, or -1 to meet the same group again.
int next_group_of_chain(GameLib& app);

}  // namespace seirinki
