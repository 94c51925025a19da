#pragma once

namespace seirinki {
struct GameLib;

/// After a great blow, once the field is free: asks whether to tell others of it.
void share_post_req(GameLib& app);

/// The phase of that question. The field stands still behind it.
int share_post_ctrl(GameLib& app);

}  // namespace seirinki
