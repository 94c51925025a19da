#pragma once

namespace seirinki {
struct GameLib;

/// Shows what the makers have to say: the lines of "news.txt" on the file server, once for each new
/// text. Once a frame on the title; without a server there are no news.
void news_window_ctrl(GameLib& app);

}  // namespace seirinki
