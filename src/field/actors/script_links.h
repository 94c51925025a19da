#pragma once

namespace seirinki {
struct GameLib;
struct gameSystem;

/// Lets scripts make, place and open what stands on a map. Call it when an engine is set up.
void connect_actors(gameSystem& sys);

/// Makes the characters that the event table has chosen, and takes away those it has not.
void char_make_ctrl(GameLib& app);

/// The field character that a script means. From 246 on numbers stand for members of the party and
/// for whoever an event is about.
int gchr_idx_chg(const GameLib& app, int number);

}  // namespace seirinki
