#pragma once

namespace seirinki {
struct GameLib;

// A move list is a run of bytes in a map's program: who walks, which way, off the screen, into a
// vehicle. Ways of messages are richer; see move_slots.h.

/// Runs the list at a position of the script; true when it is over.
bool chr_mov_ctrl(GameLib& app, int idx);

/// Whether the list has somebody walk now.
bool chr_mov_code_get(GameLib& app, int num);
/// The step that it asks for.
void take_listed_step(GameLib& app, int num);

}  // namespace seirinki
