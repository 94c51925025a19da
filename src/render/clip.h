#pragma once

namespace seirinki {
struct GameLib;
struct Area;

/// Sets the clip rectangle. Shapes, texts and pictures that aren't rotated are cut off at its
/// edges; shapes and pictures only while `clip_enable_flg` is set.
void setClip(GameLib& app, int x, int y, int sx, int sy);
void setClip(GameLib& app, const Area& area);

/// Save the clip rectangle on a stack of up to ten, and restore the one that was saved last.
void setClipPush(GameLib& app);
void setClipPop(GameLib& app);

}  // namespace seirinki
