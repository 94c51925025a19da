#pragma once

// A chain is a series of up to five battles without a return to the field: either battles with
// monsters that the player calls at a magic statue (a lure), or a series in the arena. The enemies
// of each battle are saved, so that the same battle can be fought again.

namespace seirinki {
struct GameLib;

/// How many battles the party fights after calling monsters with an ordinary lure.
inline constexpr int kLureBattles = 3;
// Groups of rare monsters that the player can call at a magic statue (a precious lure). They cost
// star stones, which the party pays once it has beaten the group.
inline constexpr int kFirstPreciousLure = 310, kLastPreciousLure = 319, kPreciousLurePrice = 10;
constexpr bool is_precious_lure(int group) {
    return group >= kFirstPreciousLure && group <= kLastPreciousLure;
}
/// Returns how many star stones this battle will cost. 0 unless a precious lure has called its
/// enemies.
int active_lure_price(const GameLib& app);

/// Whether this battle belongs to an arena series of five battles.
bool is_arena_series(const GameLib& app);

/// Returns this battle's index in its chain, or 0 outside of chains. The `…_keep` and `kp_…`
/// tables have a column for each index.
int chain_battle_index(const GameLib& app);
/// Whether the party is retrying a chain and already reached this battle in an earlier attempt.
bool is_chain_retry(const GameLib& app);
/// Whether the same enemies appear again, because the party lost this battle or its chain.
bool is_retry(const GameLib& app);

/// Starts a chain if this battle is the first of one, or advances the current chain to its next
/// battle. Call once per battle, when it is set up.
void start_or_advance_chain(GameLib& app);
/// Returns the monster group of the chain's next battle, or -1 to fight the same group again.
int next_chain_group(GameLib& app);

}  // namespace seirinki
