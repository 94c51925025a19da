#pragma once

namespace seirinki {
struct GameLib;

// What scripts let somebody do on the spot: hops, spins, shivers, turns, glances around and rises.

/// Whether any of it goes on.
bool in_motion(const GameLib& app, int num);
/// Ends all of it at once.
void end_motions(GameLib& app, int num);
/// One frame of all of it.
void run_motions(GameLib& app, int num);

/// Turns somebody to a facing step by step, `wait` x 3 frames each. False when they look there
/// already, or so nearly that one turn will do. `way`: 1 forwards, -1 backwards, 0 the shorter one.
bool SetMukiHokan(GameLib& app, int num, int facing, int wait, int way);
/// Three hops on the spot.
void hop_on_the_spot(GameLib& app, int num, int times = 3);
/// A facing, which a talk keeps too.
void look(GameLib& app, int num, int facing);

}  // namespace seirinki
