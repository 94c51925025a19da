#pragma once

#include <optional>

namespace seirinki {
struct GameLib;

/// Animations that events let field characters play in place of their walk, such as a spin. Ten
/// characters can do so at a time.
namespace EvePtnCtrl {

/// Starts animation `tno`: 0 none, 1 a spin, 2 the same mirrored; each step takes `spd` frames.
void Request(GameLib& app, int chr, int tno, int spd);
void Free(GameLib& app, int chr);
void Clear(GameLib& app);
bool IsActive(const GameLib& app, int chr);

struct Pattern {
    int img;  ///< image slot
    int ptn;  ///< row of "chr_ptn"
};
/// What to draw for the character now; sets `trans_mode` for it. None without an animation.
std::optional<Pattern> GetPattern(GameLib& app, int chr);

/// Moves all animations on; once a frame.
void Update(GameLib& app);

}  // namespace EvePtnCtrl
}  // namespace seirinki
