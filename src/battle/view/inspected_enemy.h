#pragma once

namespace seirinki {
struct GameLib;

// While the player chooses a command, a frame marks the enemy on which the target cursor will
// start. The caption explains the icons on this enemy's plate. Above the explanation, it shows the
// enemy's name or the last line of dialogue. Tapping another enemy moves the frame to that enemy,
// and the caption explains its icons immediately. Keys and buttons work as usual.

bool can_inspect_enemies(const GameLib& app);
/// Returns the enemy that was tapped, or -1.
int tapped_enemy(const GameLib& app);
/// Returns the enemy that the caption describes, or -1.
int described_enemy(const GameLib& app);
/// Makes the caption describe an enemy as if it had been tapped, or no enemy if `enemy` is -1.
void inspect_enemy(GameLib& app, int enemy);
/// Handles taps on enemies. A tapped enemy is described until it is tapped again, the player goes
/// back, or 480 frames have passed. Call once per frame.
void handle_enemy_taps(GameLib& app);

}  // namespace seirinki
