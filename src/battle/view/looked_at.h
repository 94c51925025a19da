#pragma once

namespace seirinki {
struct GameLib;

// While the party thinks about a command, the enemy at whom it would aim first has a frame, and the
// caption tells in words what its plate shows: below its name, or below what was said last. A tap
// on another makes that one the first, and is answered at once. Keys and buttons work as ever.

bool may_look_at_enemies(const GameLib& app);
/// The enemy that was tapped, or -1.
int looked_at(const GameLib& app);
/// The enemy of whom the caption tells, or -1.
int told_about(const GameLib& app);
/// At nobody with -1.
void look_at(GameLib& app, int enemy);
/// Once a frame: looks at an enemy that was tapped. That ends by another tap, by back, or by
/// itself.
void look_by_tap(GameLib& app);

}  // namespace seirinki
