#pragma once

namespace seirinki {
struct GameLib;
struct Area;

/// Sets the clip rectangle for text, shapes and pictures that aren't rotated. Shapes and pictures
/// are only clipped while `clip_enable_flg` is set.
void setClip(GameLib& app, int x, int y, int sx, int sy);
void setClip(GameLib& app, const Area& area);

/// Push the clip rectangle onto a stack with up to ten entries, and pop it again.
void setClipPush(GameLib& app);
void setClipPop(GameLib& app);

}  // namespace seirinki
