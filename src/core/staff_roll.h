#pragma once

namespace seirinki {
struct GameLib;

// The staff roll: names rise over the story's pictures, and below them the party walks home through
// every land. `genCnt` is how far it is; whoever holds the confirm key is sooner there.

void begin_roll(GameLib& app);
/// Pictures, land and party as they are now.
void draw_way_home(GameLib& app, int speed);
/// The names over them. False once the last one is gone.
bool draw_names(GameLib& app);
void end_roll(GameLib& app);

}  // namespace seirinki
