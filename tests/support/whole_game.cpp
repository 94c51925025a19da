#include "support/whole_game.h"

#include <stdlib.h>

#include <algorithm>

#include "core/host_state.h"
#include "core/phases.h"
#include "devtools/start_point.h"
#include "support/paths.h"

using rt::DeviceEvent;
using Kind = DeviceEvent::Kind;

namespace {

constexpr int kSmaller = 4;  // times smaller than 1136 × 640, since drawing takes most of the time

rt::Vec2 pixels(int x, int y) { return rt::Vec2(x, 640 - y) / static_cast<float>(kSmaller); }

}  // namespace

Game::Game(const Options& options)
    : machine({.width = 1136 / kSmaller,
               .height = 640 / kSmaller,
               .headless = true,
               .assets = options.assets,
               .record = options.record,
               .replay = options.replay}),
      host(machine,
           {options.storage.empty() ? own_storage_.path() : options.storage, 7, options.settings}) {
    // The game stores and deletes pictures in this folder: never in that of the person who runs the
    // tests.
    setenv("XDG_PICTURES_DIR", own_storage_.path().c_str(), 1);
}

bool Game::frames(int count) {
    bool runs = true;
    while (runs && count-- > 0) runs = machine.run_frame();
    return runs;
}

void Game::go_to_title() {
    for (int i = 0; i < 1200 && app.gamPha != seirinki::kPhaseTitle; ++i) machine.run_frame();
    ASSERT_EQ(app.gamPha, seirinki::kPhaseTitle);
}

void Game::go_to_village() {
    seirinki::start_in_story(machine, app, {.cell = {{1, 20, 13}}, .quest = 2},
                             baked_files() + "/story/quests.txt");
    for (int i = 0; i < 600 && app.gamPha != seirinki::kPhaseField; ++i) machine.run_frame();
    ASSERT_EQ(app.gamPha, seirinki::kPhaseField);
}

void Game::play(std::function<void()> scene) { app.sys->host->phase_override = std::move(scene); }

void Game::mouse(bool down, int x, int y) {
    machine.send({.kind = Kind::mouse_button, .down = down, .position = pixels(x, y)});
}

void Game::finger(int slot, rt::TouchPhase phase, int x, int y) {
    machine.send({.kind = Kind::touch, .code = slot, .phase = phase, .position = pixels(x, y)});
}

void Game::key(rt::Key key, bool down) {
    machine.send({.kind = Kind::key, .code = static_cast<int>(key), .down = down});
}

void Game::pad(rt::PadButton button, bool down) {
    machine.send({.kind = Kind::pad_button, .code = static_cast<int>(button), .down = down});
}

void Game::plug(DeviceEvent::Device device, bool there) {
    machine.send({.kind = Kind::plugged, .code = device, .down = there});
}

bool Game::click(int x, int y) {
    mouse(true, x, y);
    frames(3);
    mouse(false, x, y);
    return frames(3);
}

bool Game::press(rt::Key key) {
    this->key(key, true);
    frames(4);
    this->key(key, false);
    return frames(4);
}

bool Game::press(rt::PadButton button) {
    pad(button, true);
    frames(4);
    pad(button, false);
    return frames(4);
}

double Game::light() const {
    const rt::Image picture = machine.capture();
    const auto lit = std::ranges::count_if(picture.pixels,
                                           [](const rt::Rgba8& p) { return p.r + p.g + p.b > 30; });
    return static_cast<double>(lit) / static_cast<double>(picture.pixels.size());
}
