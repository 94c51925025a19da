#pragma once

namespace seirinki {
struct GameLib;

/// Shows news from the developers: the text of "news.txt" on the file server, once for each new
/// text. Call once per frame on the title. Without a server there is no news.
void news_window_ctrl(GameLib& app);
/// Call when the title is left, so that it checks for news again the next time.
void news_window_release(GameLib& app);

}  // namespace seirinki
