/*
 * Runs the game headless on its own temporary folder, so that a test can step it frame by frame
 * and inspect its state or picture.
 */
#pragma once

#include <gtest/gtest.h>

#include <algorithm>

#include "core/host.h"
#include "core/phases.h"
#include "runtime/machine.h"
#include "state/game_system.h"
#include "support/temporary_folder.h"

namespace seirinki {

/// The whole game without a window.
struct Game {
    // Members are built in this order and destroyed in reverse: host needs machine and the folder,
    // and app refers into host.
    TemporaryFolder storage;
    rt::Machine machine{{.width = 284, .height = 160, .headless = true, .assets = SEIRINKI_ASSETS}};
    Host host{machine, {storage.path(), 7}};
    GameLib& app = host.app();

    void frames(int count) {
        for (int i = 0; i < count; ++i) machine.run_frame();
    }
    void go_to_title() {
        // Gives up after 1200 frames, so a game that gets stuck fails the test.
        for (int i = 0; i < 1200 && app.gamPha != kPhaseTitle; ++i) machine.run_frame();
        ASSERT_EQ(app.gamPha, kPhaseTitle);
    }
    /// Share of the picture that is not black.
    double light() const {
        const rt::Image picture = machine.capture();
        const auto lit = std::ranges::count_if(
            picture.pixels, [](const rt::Rgba8& p) { return p.r + p.g + p.b > 30; });
        return static_cast<double>(lit) / static_cast<double>(picture.pixels.size());
    }
};

}  // namespace seirinki
