#pragma once

namespace seirinki {
struct GameLib;

// Motions on the spot that scripts start: hops, spins, shivers, turns, glances around and rises.

/// Whether a character is in such a motion.
bool in_motion(const GameLib& app, int num);
/// Ends all motions of a character at once.
void end_motions(GameLib& app, int num);
/// Runs one frame of a character's motions.
void run_motions(GameLib& app, int num);

/// Turns a character to a facing step by step, each step lasting `wait` x 3 frames. False if it
/// looks there already, or so nearly that one turn will do. `way`: 1 forwards, -1 backwards, 0 the
/// shorter one.
bool SetMukiHokan(GameLib& app, int num, int facing, int wait, int way);
/// Makes a character hop on the spot.
void hop_on_the_spot(GameLib& app, int num, int times = 3);
/// Turns a character at once, also during a talk.
void look(GameLib& app, int num, int facing);

}  // namespace seirinki
