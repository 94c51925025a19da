#pragma once

#include <filesystem>

#include "render/layers.h"
#include "render/requests.h"
#include "runtime/machine.h"
#include "support/test_game.h"

/// A game with a screen in memory and the game's own pictures.
struct Screen : TestGame {
    explicit Screen(int width = 1136, int height = 640)
        : machine({.width = width, .height = height, .headless = true, .assets = SEIRINKI_ASSETS}) {
        seirinki::g2d_init(app, machine.scene, machine.resources, 1136, 640);
        begin();
    }

    void begin() {
        seirinki::req_init(app);
        seirinki::g2d_req_init(app, 1, -1);
    }
    /// Shows what was drawn since `begin`, and begins anew.
    rt::Image show() {
        seirinki::req_flush(app, false, 0);
        seirinki::req_end(app, false);
        machine.run_frame();
        begin();
        return machine.capture();
    }

    rt::Machine machine;
};
