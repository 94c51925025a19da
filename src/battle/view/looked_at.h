#pragma once

namespace seirinki {
struct GameLib;

// While the player chooses a command, the enemy that it would be aimed at first has a frame, and
// the caption says in words what that enemy's plate shows, below its name or below the last
// message. A tap on another enemy makes that one the first, and the caption describes it at once.
// Keys and buttons work as usual.

bool may_look_at_enemies(const GameLib& app);
/// The enemy that was tapped, or -1.
int looked_at(const GameLib& app);
/// The enemy that the caption describes, or -1.
int told_about(const GameLib& app);
/// Has the caption describe an enemy as if it had been tapped; none with -1.
void look_at(GameLib& app, int enemy);
/// Once a frame: handles taps on enemies. A tapped enemy is described until it is tapped again, the
/// player goes back, or 480 frames have passed.
void look_by_tap(GameLib& app);

}  // namespace seirinki
