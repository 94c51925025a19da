#pragma once

#include <optional>

namespace seirinki {
struct GameLib;

/// Animations that events play on field characters in place of their walk, such as a spin. Ten
/// characters can be animated at a time.
namespace EvePtnCtrl {

/// Starts an animation: `tno` 1 is a spin, 2 the same mirrored; 0 ends the one that runs. Each step
/// takes `spd` frames.
void Request(GameLib& app, int chr, int tno, int spd);
void Free(GameLib& app, int chr);
void Clear(GameLib& app);
bool IsActive(const GameLib& app, int chr);

struct Pattern {
    int img;  ///< image slot
    int ptn;  ///< row of "chr_ptn"
};
/// Returns the pattern that shows the character in this frame and sets `trans_mode` to its turn;
/// none when the character has no animation.
std::optional<Pattern> GetPattern(GameLib& app, int chr);

/// Moves all animations on; called once a frame.
void Update(GameLib& app);

}  // namespace EvePtnCtrl
}  // namespace seirinki
