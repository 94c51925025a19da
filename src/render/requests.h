#pragma once

#include <functional>

namespace seirinki {
struct GameLib;

// All 2D drawing functions add quads to a queue. A flush moves the queued quads to the mesh of one
// layer. Later quads cover earlier ones, and higher layers cover lower ones (1 to 11). There is no
// depth buffering within a layer.
//
// A drawing pass consists of these calls: req_init, g2d_req_init(app, zoom of layer 1,
// kCurrentLayer), drawing functions, req_flush, req_end. Code that needs its own layer in between
// calls req_flush and then g2d_req_init again.

/// Starts a drawing pass. Clears the queue, selects layer 1, and hides the other layers until
/// `g2d_req_init` selects them.
void req_init(GameLib& app);

inline constexpr int kCurrentLayer = -1;
/// Selects the layer that the next flush fills (1 to 11, or `kCurrentLayer`), and sets its camera
/// to `zoom`.
void g2d_req_init(GameLib& app, float zoom, int layer);

/// Moves the queued quads to the selected layer and advances to the next layer, skipping
/// `add_layer` layers. If nothing is queued, clears the layer and stays on it, unless
/// `isForceFlush` is set. Layer 11 is the last one: all further quads are added to it.
void req_flush(GameLib& app, bool isForceFlush, int add_layer);

/// Ends a drawing pass. If a UI screen is open, also enables layer 11, which shows tap effects
/// above the screen.
void req_end(GameLib& app, bool is_screen_open);

/// Places the UI screens above everything that has been drawn in this pass so far. Usually they are
/// above a fixed layer. A zoomed map and its lights use additional layers, so everything drawn
/// after them may be on a higher layer than that, and would cover the UI screens.
void raise_ui_screens(GameLib& app);
/// Calls `draw` and shows the result above the UI screens.
void draw_above_screens(GameLib& app, const std::function<void()>& draw);

/// Sets the offset for everything that is drawn afterwards. For text, the offset at the time of the
/// flush is used.
void set_draw_ofs(GameLib& app, float ofx, float ofy);

/// Sets how many pixels are trimmed off each edge of pictures that are drawn afterwards. This
/// prevents neighbouring patterns on the sheet from showing at the edges.
void set_pofs(GameLib& app, float ofs);

}  // namespace seirinki
