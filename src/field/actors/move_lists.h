#pragma once

namespace seirinki {
struct GameLib;

// A move list is a sequence of bytes in a map's script. It defines which character walks, and
// where: in a direction, off the screen, or into a vehicle. Messages can describe more complex
// paths; see move_slots.h.

/// Runs the move list at a position in the script. Returns true when the list is finished.
bool chr_mov_ctrl(GameLib& app, int idx);

/// Whether the current move list makes this character walk in this frame.
bool chr_mov_code_get(GameLib& app, int num);
/// Starts the step that the current move list requests.
void start_listed_step(GameLib& app, int num);

}  // namespace seirinki
