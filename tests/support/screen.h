#pragma once

#include <filesystem>

#include "render/layers.h"
#include "render/requests.h"
#include "runtime/machine.h"
#include "state/picture_quality.h"
#include "state/save_layout.h"
#include "support/paths.h"
#include "support/test_game.h"

/// A game that renders into memory, with its real images. Wide screens show more than the usual
/// 1136 × 640 pixels: `visible_width` is the visible width.
struct RenderedGame : TestGame {
    explicit RenderedGame(int width = 1136, int height = 640, int visible_width = 1136)
        : machine({.width = width, .height = height, .headless = true, .assets = assets_folder()}) {
        sys.screen_width = visible_width;
        sys.screen_ofx = (visible_width - 1136) / 2;
        seirinki::set_draw_ofs(app, static_cast<float>(sys.screen_ofx), 0);
        seirinki::g2d_init(app, machine.scene, machine.resources, visible_width, 640);
        begin_frame();
    }

    void set_quality(seirinki::GraphicsQuality quality) {
        set(app, seirinki::saved::option_quality, static_cast<int>(quality));
    }

    void begin_frame() {
        seirinki::req_init(app);
        seirinki::g2d_req_init(app, 1, -1);
    }
    /// Returns the frame drawn since `begin_frame`, and begins the next one.
    rt::Image render_frame() {
        seirinki::req_flush(app, false, 0);
        seirinki::req_end(app, false);
        machine.run_frame();
        rt::Image frame = machine.capture();
        begin_frame();
        return frame;
    }

    rt::Machine machine;
};
