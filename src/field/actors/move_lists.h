#pragma once

namespace seirinki {
struct GameLib;

// A move list is a run of bytes in a map's program. It says which character walks, and where: in a
// direction, off the screen, or into a vehicle. Messages can describe richer ways; see
// move_slots.h.

/// Runs the list at a position of the script; true when it is over.
bool chr_mov_ctrl(GameLib& app, int idx);

/// Whether the list makes this character walk now.
bool chr_mov_code_get(GameLib& app, int num);
/// Starts the step that the list asks for.
void take_listed_step(GameLib& app, int num);

}  // namespace seirinki
