#pragma once

#include <string_view>

namespace seirinki {
struct GameLib;

/// Empties the page; what it showed stays visible until the next one is there.
void scr_msg_clr(GameLib& app);

/// Runs the commands of the page, line by line. Stops after a line that makes the message pause;
/// the next call runs the rest.
void scr_msg_code_set(GameLib& app);

/// Removes the page's leading blank lines. Returns the number of lines that are left, or -1 for a
/// page without text or with answers.
int scr_msg_line_chg(GameLib& app);
/// Whether there is nothing to read on a line.
bool is_blank(std::string_view line);
/// Whether this page or the one before has a line to read.
bool has_visible_line(const GameLib& app);

/// Call it when the page was read: the message goes on with the next one, or ends.
void next_msg_set(GameLib& app);

// The page with a question stays visible above its answers. These two clear and store that page.
void initSelScrMsg(GameLib& app);
void setSelScrMsg(GameLib& app);

}  // namespace seirinki
