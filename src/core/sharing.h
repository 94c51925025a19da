#pragma once

namespace seirinki {
struct GameLib;

/// Opens the question whether to share a damage milestone that a blow has just reached, once the
/// field is free.
void share_post_req(GameLib& app);

/// The phase of that question. The field stands still behind it.
int share_post_ctrl(GameLib& app);

}  // namespace seirinki
