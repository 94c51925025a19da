#pragma once

#include <string>

namespace seirinki {
struct GameLib;

// The last 150 lines that were read, for the screen that shows them.

/// What a logged line is (`scr_keep_name_idx`).
enum LoggedLine { kLogText = -1, kLogName = 1, kLogGap = 2 };

/// Phase of the screen when a message has opened it, which goes on once it is closed.
inline constexpr int kLogOfMessage = 1;

void msg_rireki_init(GameLib& app);
/// Adds the page that is on the screen, with its speaker when somebody else spoke before.
void msg_rireki_set(GameLib& app);
/// Adds a line that nobody speaks.
void log_line(GameLib& app, std::string text);

/// Opens the history, which holds the message.
void rireki_init(GameLib& app);
/// Holds the message until the history is closed.
void rireki_draw(GameLib& app);
/// Whether the player may open it now.
bool history_allowed(const GameLib& app);

}  // namespace seirinki
