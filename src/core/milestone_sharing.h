#pragma once

namespace seirinki {
struct GameLib;

/// Opens the question whether to share a damage milestone that an attack has just reached. Waits
/// until the party can move on the field.
void share_post_req(GameLib& app);

/// Runs the question that `share_post_req` has opened. The field doesn't move behind it.
int share_post_ctrl(GameLib& app);

}  // namespace seirinki
