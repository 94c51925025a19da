#pragma once

#include <functional>

namespace seirinki {
struct GameLib;

// All 2D drawing functions queue quads in memory. A flush turns the queued quads into the picture
// of one layer. Later quads cover earlier ones, and layer 2 covers layer 1, up to layer 11; there
// is no depth within a layer.
//
// A drawing pass: req_init, g2d_req_init(app, zoom of layer 1, -1), drawing, req_flush, req_end.
// Code that needs a layer of its own in between calls req_flush and then g2d_req_init again.

/// Starts a drawing pass: empties the queue, returns to layer 1 and hides the other layers until
/// `g2d_req_init` selects them.
void req_init(GameLib& app);

/// Selects the layer that the next flush fills, 1 to 11, and fits its camera to `zoom`. Any other
/// `layer`, such as -1, stands for the current one.
void g2d_req_init(GameLib& app, float zoom, int layer);

/// Turns the queued quads into the picture of the selected layer and moves on to the next layer,
/// skipping `add_layer` more. With nothing queued, the layer is emptied and remains the current
/// one, unless `isForceFlush` is set. Layer 11 is the last: everything after it is added to its
/// picture.
void req_flush(GameLib& app, bool isForceFlush, int add_layer);

/// Ends a drawing pass. While a UI screen is open, layer 11 is also switched on, for the tap
/// effects that lie above the screen.
void req_end(GameLib& app, bool screen_is_up);

/// Puts the UI screens above everything that this pass has drawn so far. A zoomed map and its
/// lights take layers of their own, so that whatever follows them would otherwise cover the
/// screens.
void lift_screens(GameLib& app);
/// Calls `draw` and shows what it draws above the UI screens.
void draw_on_top(GameLib& app, const std::function<void()>& draw);

/// Sets the offset by which everything drawn from now on is moved. Texts are moved by the offset
/// that is set at the time of the flush.
void set_draw_ofs(GameLib& app, float ofx, float ofy);

/// Trims this many dots off each edge of the cuts drawn from now on, so that no neighbouring
/// pattern of the sheet shows at their edges.
void set_pofs(GameLib& app, float ofs);

}  // namespace seirinki
