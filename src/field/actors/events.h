#pragma once

namespace seirinki {
struct GameLib;

/// Whether one runs or is asked for: no other begins meanwhile.
bool event_runs(const GameLib& app);

/// Starts the event of a character, or only asks whether it would start.
enum class EventStart { go, ask };
bool Scr_event_go_chk_sub(GameLib& app, int num, EventStart start);

/// Asks the common script for an event that belongs to no character.
void request_event(GameLib& app, int event);

}  // namespace seirinki
