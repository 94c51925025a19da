#pragma once

namespace seirinki {
struct GameLib;

/// While the field menu shows the key for it, switches between walking by tap and by pad.
void pad_chg_chk(GameLib& app);

}  // namespace seirinki
