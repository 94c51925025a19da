#pragma once

namespace seirinki {
struct GameLib;

/// Lets a new enemy join when the chosen skill calls a friend or splits its user.
void BtlNakamaYobuCtrl(GameLib& app);
/// Makes one large enemy of two when the chosen skill unites them.
void BtlUnionSklCtrl(GameLib& app);

}  // namespace seirinki
