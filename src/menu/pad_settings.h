#pragma once

namespace seirinki {
struct GameLib;

/// Opens the pad settings: whether a pad is used, and which buttons confirm and go back.
void gpad_config_init(GameLib& app);

/// Draws them and hears the player; false once they are closed.
bool gpad_config_ctrl(GameLib& app);

/// While the field menu shows the key for it, switches between walking by tap and by pad.
void pad_chg_chk(GameLib& app);

}  // namespace seirinki
