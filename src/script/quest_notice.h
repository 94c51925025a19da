#pragma once

namespace seirinki {
struct GameLib;

inline constexpr int kNoticeLeft = 228, kNoticeWidth = 680;

/// Draws the notice of a quest on a quest board. The answers of its message are shown below it,
/// with the same width.
void draw_quest_notice(GameLib& app);

}  // namespace seirinki
