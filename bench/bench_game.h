#pragma once

#include <epoxy/gl.h>

#include <ctime>
#include <filesystem>
#include <fstream>
#include <optional>

#include "core/host.h"
#include "core/phases.h"
#include "devtools/start_point.h"
#include "runtime/camera.h"
#include "runtime/machine.h"
#include "runtime/renderer.h"
#include "state/game_system.h"

/// Returns the processor time used so far in ms. Unlike wall-clock time, it isn't affected by other
/// processes.
inline double cpu_milliseconds() {
    timespec time{};
    clock_gettime(CLOCK_PROCESS_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
}

inline double memory_in_mib() {
    std::ifstream pages("/proc/self/statm");
    long total_pages = 0, resident_pages = 0;
    pages >> total_pages >> resident_pages;
    return static_cast<double>(resident_pages) / 256;
}

/// The game, 600 frames after it was started at a given place or at the title screen. These frames
/// are really drawn, which a game without a window usually skips. This way, the software renderer
/// has already compiled its code when the measurement starts.
struct WarmedUpGame {
    rt::Machine machine{{.headless = true, .assets = SEIRINKI_ASSETS}};
    seirinki::Host host{machine, {std::filesystem::temp_directory_path() / "seirinki-bench", 1}};

    explicit WarmedUpGame(const std::optional<seirinki::StartPoint>& start) {
        if (start) {
            const std::filesystem::path quests =
                std::filesystem::path(SEIRINKI_ASSETS) / "story/quests.txt";
            seirinki::start_in_story(machine, host.app(), *start, quests);
        }
        machine.host.on_measured = [](double) {};
        for (int i = 0; i < 600; ++i) machine.run_frame();
        machine.host.on_measured = nullptr;
    }
};

/// Fills the frame with a single colour. This is the lower limit for the time of a frame.
struct ColourFill {
    rt::Machine machine{{.headless = true}};

    ColourFill() {
        rt::Camera& camera = machine.scene.create("camera").add<rt::Camera>();
        camera.orthographic = true;
        camera.size = 1;
        camera.object().set_position({0, 0, -1});
        auto& quad = machine.scene.create("square").add<rt::MeshRenderer>();
        quad.mesh = std::make_shared<rt::Mesh>();
        for (const rt::Vec2 corner : {rt::Vec2(-2, -2), {-2, 2}, {2, 2}, {2, -2}})
            quad.mesh->vertices.push_back({rt::Vec3(corner, 0), {}, {0.5f, 0.6f, 0.7f, 0.5f}});
        quad.mesh->add_quad_indices(0);
        quad.mesh->submeshes = {{0, 6}};
        quad.materials = {std::make_shared<rt::Material>("db0bi0")};
    }
};

inline double measure_frame(rt::Machine& machine) {
    const double before = cpu_milliseconds();
    machine.run_frame();
    machine.framebuffer();
    glFinish();
    return cpu_milliseconds() - before;
}
