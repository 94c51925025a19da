#pragma once

namespace seirinki {
struct GameLib;

/// Shows what the makers have to say: the lines of "news.txt" on the file server, once for each new
/// text. Once a frame on the title; without a server there are no news.
void news_window_ctrl(GameLib& app);
/// The title is being left; it asks again when it is next up.
void news_window_release(GameLib& app);

}  // namespace seirinki
