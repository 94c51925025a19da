#pragma once

namespace seirinki {
struct GameLib;

/// Whether an event runs or has been requested; no other one starts meanwhile.
bool event_runs(const GameLib& app);

/// Starts the event of a character, or only asks whether it would start.
enum class EventStart { go, ask };
bool Scr_event_go_chk_sub(GameLib& app, int num, EventStart start);

/// Requests an event of the common script, which belongs to no character.
void request_event(GameLib& app, int event);

}  // namespace seirinki
