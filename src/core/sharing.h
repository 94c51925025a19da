#pragma once

namespace seirinki {
struct GameLib;

/// Opens the question whether to share a damage milestone that an attack has just reached. Waits
/// until the field is free.
void share_post_req(GameLib& app);

/// The phase of that question. The field doesn't move behind it.
int share_post_ctrl(GameLib& app);

}  // namespace seirinki
