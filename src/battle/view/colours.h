#pragma once

#include "state/types.h"

namespace seirinki {
struct GameLib;

/// Gives a battler's model a colour and an opacity; its shadow fades with it. The opacity is kept
/// in `btl_chr_alpha_now`.
void g3d_col_set_chr_sub(GameLib& app, int idx, const Colour& colour);

}  // namespace seirinki
