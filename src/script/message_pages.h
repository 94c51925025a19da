#pragma once

#include <string_view>

namespace seirinki {
struct GameLib;

/// Empties the page; what it showed stays visible until the next one is there.
void scr_msg_clr(GameLib& app);

/// Runs the commands of the page, line by line. After one that has the message pause, the rest
/// follows when this is called again.
void scr_msg_code_set(GameLib& app);

/// Moves the page up over its leading blank lines. The number of lines, or -1 for a page without
/// text or with answers.
int scr_msg_line_chg(GameLib& app);
/// Whether there is nothing to read on a line.
bool is_blank(std::string_view line);
/// Whether this page or the one before has a line to read.
bool has_visible_line(const GameLib& app);

/// The page was read: the message goes on, or is over.
void next_msg_set(GameLib& app);

// The question stays above its answers.
void initSelScrMsg(GameLib& app);
void setSelScrMsg(GameLib& app);

}  // namespace seirinki
