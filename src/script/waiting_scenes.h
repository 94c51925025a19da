#pragma once

namespace seirinki {
struct GameLib;

/// Scenes may wait for something that the party does ("@until"), however long it takes. One whose
/// time has come goes on; call it while the party is free.
void take_up_waiting_scene(GameLib& app);

}  // namespace seirinki
