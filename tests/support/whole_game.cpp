/*
 * Runs the complete game in memory and drives it with input events. The send methods inject events
 * into the machine, and the game reacts to them when frames run, so click and press run a few
 * frames after both the press and the release. The go_to methods run frames until a phase is
 * reached, up to a limit, and report a test failure otherwise.
 */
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

constexpr int kScaleDivisor =
    4;  // times smaller than 1136 × 640, since drawing takes most of the time

// Turns y upside down and shrinks the position to a quarter, like the window: (568, 450) becomes
// (142, 47.5).
rt::Vec2 window_position(int x, int y) {
    return rt::Vec2(x, 640 - y) / static_cast<float>(kScaleDivisor);
}

}  // namespace

// The machine must be built before the host, which takes it, and default_storage_ before both,
// because its path may be passed to the host and the folder has to outlive them.
Game::Game(const Options& options)
    : machine({.width = 1136 / kScaleDivisor,
               .height = 640 / kScaleDivisor,
               .headless = true,
               .assets = options.assets,
               .recording_file = options.record,
               .replay_file = options.replay}),
      host(machine, {options.storage.empty() ? default_storage_.path() : options.storage, 7,
                     options.settings}) {
    // The game stores and deletes pictures in this folder: never in that of the person who runs the
    // tests.
    setenv("XDG_PICTURES_DIR", default_storage_.path().c_str(), 1);
}

bool Game::run_frames(int count) {
    // A count of 0 returns true without running a frame.
    bool is_running = true;
    while (is_running && count-- > 0) is_running = machine.run_frame();
    return is_running;
}

void Game::go_to_title() {
    for (int i = 0; i < 1200 && app.gamPha != seirinki::kPhaseTitle; ++i) machine.run_frame();
    // A failed assertion leaves only this method; the calling test goes on unless it checks for
    // fatal failures itself.
    ASSERT_EQ(app.gamPha, seirinki::kPhaseTitle);
}

void Game::go_to_village() {
    seirinki::start_in_story(machine, app, {.cell = {{1, 20, 13}}, .quest = 2},
                             assets_folder() + "/story/quests.txt");
    for (int i = 0; i < 600 && app.gamPha != seirinki::kPhaseField; ++i) machine.run_frame();
    ASSERT_EQ(app.gamPha, seirinki::kPhaseField);
}

void Game::override_phase(std::function<void()> on_pass) {
    app.sys->host->phase_override = std::move(on_pass);
}

void Game::send_mouse(bool down, int x, int y) {
    machine.inject_event(
        {.kind = Kind::mouse_button, .down = down, .position = window_position(x, y)});
}

void Game::send_touch(int slot, rt::TouchPhase phase, int x, int y) {
    machine.inject_event(
        {.kind = Kind::touch, .code = slot, .phase = phase, .position = window_position(x, y)});
}

void Game::send_key(rt::Key key, bool down) {
    machine.inject_event({.kind = Kind::key, .code = static_cast<int>(key), .down = down});
}

void Game::send_pad_button(rt::PadButton button, bool down) {
    machine.inject_event(
        {.kind = Kind::pad_button, .code = static_cast<int>(button), .down = down});
}

void Game::set_connected(DeviceEvent::Device device, bool is_connected) {
    // For connection events, `down` means connected.
    machine.inject_event({.kind = Kind::connection, .code = device, .down = is_connected});
}

bool Game::click(int x, int y) {
    send_mouse(true, x, y);
    run_frames(3);
    send_mouse(false, x, y);
    return run_frames(3);
}

bool Game::press(rt::Key key) {
    send_key(key, true);
    run_frames(4);
    send_key(key, false);
    return run_frames(4);
}

bool Game::press(rt::PadButton button) {
    send_pad_button(button, true);
    run_frames(4);
    send_pad_button(button, false);
    return run_frames(4);
}

double Game::lit_fraction() const {
    const rt::Image picture = machine.capture();
    // Nearly black pixels count as dark: (10, 10, 10) adds up to 30 and isn't lit, but (11, 10,
    // 10) is.
    const auto lit = std::ranges::count_if(picture.pixels,
                                           [](const rt::Rgba8& p) { return p.r + p.g + p.b > 30; });
    return static_cast<double>(lit) / static_cast<double>(picture.pixels.size());
}
