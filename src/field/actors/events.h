#pragma once

namespace seirinki {
struct GameLib;

/// Whether an event is running or has been requested. No other event can start until it is over.
bool event_runs(const GameLib& app);

/// Starts the event of a character or, with `ask`, only checks whether it would start.
enum class EventStart { go, ask };
bool Scr_event_go_chk_sub(GameLib& app, int num, EventStart start);

/// Requests an event of the common script, which doesn't belong to a character.
void request_event(GameLib& app, int event);

}  // namespace seirinki
