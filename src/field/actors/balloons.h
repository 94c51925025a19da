#pragma once

namespace seirinki {
struct GameLib;

// Speech balloons over people. Each has a tag that says how long it stays: frames, or what ends it.

inline constexpr int kAllBalloons = -1, kUntilMessageEnds = -2, kUntilNextMessage = -3;
inline constexpr int kBalloonFrame = -4;  ///< `fukidasi_ctrl` counts one frame for all balloons

void fukidasi_ctrl(GameLib& app, int mode);
/// The kind of the balloon over a character, -1 for none.
int check_up_ptn(GameLib& app, int num);
void fukidasi_draw(GameLib& app);

}  // namespace seirinki
