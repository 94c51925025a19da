#pragma once

#include <string_view>

namespace seirinki {
struct GameLib;

/// Clears the page. Its old content stays visible until the next page is ready.
void scr_msg_clr(GameLib& app);

/// Runs the commands of the page, line by line. Stops after a line that makes the message pause;
/// the next call runs the rest.
void scr_msg_code_set(GameLib& app);

/// Removes the page's leading blank lines. Returns the number of lines that are left, or -1 for a
/// page without text or with answers.
int scr_msg_line_chg(GameLib& app);
/// Whether a line contains nothing to read.
bool is_blank(std::string_view line);
/// Whether this page or the previous one contains a line to read.
bool has_visible_line(const GameLib& app);

/// Continues with the next page, or ends the message. Call when the player has read the page.
void next_msg_set(GameLib& app);

// The page with a question stays visible above its answers. `initSelScrMsg` clears the stored copy
// of that page, `setSelScrMsg` stores it.
void initSelScrMsg(GameLib& app);
void setSelScrMsg(GameLib& app);

}  // namespace seirinki
