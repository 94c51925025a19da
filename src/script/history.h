#pragma once

#include <string>

namespace seirinki {
struct GameLib;

// The history stores the last 150 lines that the player has read. It has its own screen.

/// The kind of a line in the history (`scr_keep_name_idx`).
enum LogLineKind { kLogText = -1, kLogName = 1, kLogGap = 2 };

/// Phase of the history screen when it was opened from a message. The message continues afterwards.
inline constexpr int kLogOpenedFromMessage = 1;

void msg_rireki_init(GameLib& app);
/// Adds the current page to the history, with the speaker's name above it if the speaker has
/// changed.
void msg_rireki_set(GameLib& app);
/// Adds a line without a speaker.
void log_line(GameLib& app, std::string text);

/// Opens the history; the message waits until it is closed.
void rireki_init(GameLib& app);
/// Runs each frame while the history is open. Lets the message continue once it is closed.
void rireki_draw(GameLib& app);
/// Whether the player may open the history now.
bool can_open_history(const GameLib& app);

}  // namespace seirinki
