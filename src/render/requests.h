#pragma once

#include <functional>

namespace seirinki {
struct GameLib;

// All 2D drawing queues quads in memory. A flush makes what was queued the picture of one layer.
// Later requests cover earlier ones, and layer 2 covers layer 1, up to layer 11; there is no depth.
//
// A pass: req_init, g2d_req_init(app, zoom of layer 1, -1), drawing, req_flush, req_end. Whoever
// needs a layer of its own in between calls req_flush and g2d_req_init again.

/// Begins a pass: nothing queued, on layer 1; the others stay hidden until they are chosen.
void req_init(GameLib& app);

/// Chooses the layer that the next flush fills: 1 to 11, with anything else the current one.
void g2d_req_init(GameLib& app, float zoom, int layer);

/// Makes the queued requests the picture of the chosen layer and goes on to the next layer. With
/// nothing queued the layer is emptied and stays, unless `isForceFlush`. `add_layer` more layers
/// are left free. Layer 11 is the last; what follows is added to it.
void req_flush(GameLib& app, bool isForceFlush, int add_layer);

/// Ends a pass. While a screen is up, layer 11 is shown for the effects that lie above it.
void req_end(GameLib& app, bool screen_is_up);

/// Screens lie above all that this pass has drawn so far. A nearer map and its lights take layers of
/// their own, which would lift the rest over the screens.
void lift_screens(GameLib& app);
/// What `draw` draws lies above the screens.
void draw_on_top(GameLib& app, const std::function<void()>& draw);

/// Moves everything that is drawn from now on; texts take the offset that holds at the flush.
void set_draw_ofs(GameLib& app, float ofx, float ofy);

/// Leaves out this many dots at each edge of the following cuts, so that no neighbour shows.
void set_pofs(GameLib& app, float ofs);

}  // namespace seirinki
