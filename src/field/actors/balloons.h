#pragma once

namespace seirinki {
struct GameLib;

// Speech balloons above characters. Each has a tag: the number of frames that it stays, or the
// event that ends it.

inline constexpr int kAllBalloons = -1, kUntilMessageEnds = -2, kUntilNextMessage = -3;
inline constexpr int kBalloonTick = -4;  ///< mode of `fukidasi_ctrl`: counts down one frame

void fukidasi_ctrl(GameLib& app, int mode);
/// Returns the kind of the balloon above a character, or -1 if there is none.
int check_up_ptn(GameLib& app, int num);
void fukidasi_draw(GameLib& app);

}  // namespace seirinki
