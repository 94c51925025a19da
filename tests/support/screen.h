#pragma once

#include <filesystem>

#include "render/layers.h"
#include "render/requests.h"
#include "runtime/machine.h"
#include "support/paths.h"
#include "support/test_game.h"

/// A game that renders into memory, with its real images. Wide screens show more than the usual
/// 1136 × 640 pixels: `columns` is the visible width.
struct Screen : TestGame {
    explicit Screen(int width = 1136, int height = 640, int columns = 1136)
        : machine({.width = width, .height = height, .headless = true, .assets = baked_files()}) {
        sys.screen_width = columns;
        sys.screen_ofx = (columns - 1136) / 2;
        seirinki::set_draw_ofs(app, static_cast<float>(sys.screen_ofx), 0);
        seirinki::g2d_init(app, machine.scene, machine.resources, columns, 640);
        begin();
    }

    void begin() {
        seirinki::req_init(app);
        seirinki::g2d_req_init(app, 1, -1);
    }
    /// Returns the frame drawn since `begin`, and begins the next one.
    rt::Image show() {
        seirinki::req_flush(app, false, 0);
        seirinki::req_end(app, false);
        machine.run_frame();
        rt::Image picture = machine.capture();
        begin();
        return picture;
    }

    rt::Machine machine;
};
