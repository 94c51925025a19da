#pragma once

namespace seirinki {
struct GameLib;

inline constexpr int kNoticeLeft = 228, kNoticeWidth = 680;

/// Draws the notice of a quest on a board. The answers of its message stand below, just as wide.
void draw_quest_notice(GameLib& app);

}  // namespace seirinki
