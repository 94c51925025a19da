#pragma once

namespace seirinki {
struct GameLib;
struct Area;

/// Shapes, texts and unturned pictures are cut to this rectangle. `clip_enable_flg` switches the
/// cutting of shapes and pictures off.
void setClip(GameLib& app, int x, int y, int sx, int sy);
void setClip(GameLib& app, const Area& area);

/// Keep and restore the rectangle, up to ten times over.
void setClipPush(GameLib& app);
void setClipPop(GameLib& app);

}  // namespace seirinki
