#pragma once

#include <optional>

namespace seirinki {
struct GameLib;

/// Animations, such as a spin, that events play on field characters instead of the walking
/// animation. Up to ten characters can be animated at the same time.
namespace EvePtnCtrl {

/// Starts or stops the animation of a character. `tno`: 0 = stop, 1 = spin, 2 = mirrored spin. Each
/// step takes `spd` frames.
void Request(GameLib& app, int chr, int tno, int spd);
void Free(GameLib& app, int chr);
void Clear(GameLib& app);
bool IsActive(const GameLib& app, int chr);

struct Pattern {
    int img;  ///< image slot
    int ptn;  ///< row of "chr_ptn"
};
/// Returns the character's pattern for this frame and sets `trans_mode` to its rotation. Returns
/// nothing if the character isn't animated.
std::optional<Pattern> GetPattern(GameLib& app, int chr);

/// Advances all animations. Call once per frame.
void Update(GameLib& app);

}  // namespace EvePtnCtrl
}  // namespace seirinki
