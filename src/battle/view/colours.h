#pragma once

#include "state/types.h"

namespace seirinki {
struct GameLib;

/// Sets the colour and opacity of a battler's model. Its shadow fades with it. The opacity is
/// stored in `btl_chr_alpha_now`.
void g3d_col_set_chr_sub(GameLib& app, int idx, const Colour& colour);

}  // namespace seirinki
