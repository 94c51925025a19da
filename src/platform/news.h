#pragma once

namespace seirinki {
struct GameLib;

/// Shows news from the makers: the lines of "news.txt" on the file server, once for each new text.
/// Called once a frame on the title; without a server there is no news.
void news_window_ctrl(GameLib& app);
/// Called when the title is left, so that it asks for news again the next time.
void news_window_release(GameLib& app);

}  // namespace seirinki
