#pragma once

namespace seirinki {
struct GameLib;

// While the menu of commands is open, whoever wants to know what the signs of an enemy mean looks
// at it: the caption tells its name and everything that its plate shows.

bool may_look_at_enemies(const GameLib& app);
/// The enemy that is looked at, or -1.
int looked_at(const GameLib& app);
/// At nobody with -1.
void look_at(GameLib& app, int enemy);
/// After the last one nobody is looked at.
void look_at_next_enemy(GameLib& app);
/// Looks at an enemy that was tapped, or away from it.
void look_by_tap(GameLib& app);

}  // namespace seirinki
