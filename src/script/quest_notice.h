#pragma once

namespace seirinki {
struct GameLib;

inline constexpr int kNoticeLeft = 228, kNoticeWidth = 680;

/// The notice on a board; the answers of its message stand below it, as wide as it is.
void draw_quest_notice(GameLib& app);

}  // namespace seirinki
