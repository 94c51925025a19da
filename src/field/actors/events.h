#pragma once

namespace seirinki {
struct GameLib;

/// Whether an event is running or has been requested. No other event can start until it is over.
bool is_event_running(const GameLib& app);

/// Starts the event of a character or, with `check_only`, only checks whether it would start.
enum class EventMode { start, check_only };
bool Scr_event_go_chk_sub(GameLib& app, int num, EventMode mode);

/// Requests an event of the common script, which doesn't belong to a character.
void request_event(GameLib& app, int event);

}  // namespace seirinki
