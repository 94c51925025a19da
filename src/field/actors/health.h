#pragma once

namespace seirinki {
struct GameLib;

// What the party loses on its way is seen at once: the picture reddens, whoever leads winces and
// loses a number, and everybody's health stands below for as long as somebody lacks some.

/// The ground or a fall has cost the leader so much.
void show_harm(GameLib& app, int loss);
/// How far a wince moves whoever leads to the side, in dots.
int wince(const GameLib& app, int character);

/// Over the map, once a frame in which the party is free.
void draw_health(GameLib& app);

}  // namespace seirinki
