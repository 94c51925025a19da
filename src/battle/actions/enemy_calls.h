#pragma once

namespace seirinki {
struct GameLib;

/// Lets a new enemy join when the chosen skill calls a friend or splits its user.
void BtlNakamaYobuCtrl(GameLib& app);
/// The first place for one more enemy: an empty one, or that of somebody who won't rise again; -1
/// for none.
int free_enemy_slot(const GameLib& app);
/// Whoever takes a place has said, planned and lost nothing yet.
void forget_predecessor(GameLib& app, int idx);
/// Makes one large enemy of two when the chosen skill unites them.
void BtlUnionSklCtrl(GameLib& app);

}  // namespace seirinki
