/*
 * Sets up a game on a headless machine and feeds it input frame by frame. The constructor prepares
 * a temporary folder of assets, creates the machine on it, hooks the game's input handling into
 * each frame and starts drawing and screens last. Taps and key presses go through `send_event`,
 * which runs a frame for each event. `run_undrawn` instead goes through the steps of a frame
 * itself and leaves out the drawing.
 */
#include "ui/screen_stage.h"

#include "core/list_cursor.h"
#include "core/startup.h"
#include "effects/screen_effects.h"
#include "input/frame.h"
#include "input/gamepad.h"
#include "render/layers.h"
#include "render/requests.h"
#include "render/text.h"
#include "state/save_layout.h"
#include "support/paths.h"

namespace fs = std::filesystem;

ScreenStage::ScreenStage(int width, int height) {
    // Copied and not linked, because the test templates overwrite some of these files below. With
    // a link they would end up in the real assets.
    fs::copy(assets_folder() + "/XdGUI", folder / "XdGUI", fs::copy_options::recursive);
    for (const char* shared : {"effects", "fonts", "models", "pictures"}) {
        fs::create_directory_symlink(fs::path(assets_folder()) / shared, folder / shared);
    }
    for (const auto& file : fs::directory_iterator(source_folder() + "/tests/ui/gallery")) {
        fs::copy(file, folder / "XdGUI/Prefab", fs::copy_options::overwrite_existing);
    }
    machine.reset(new rt::Machine(
        {.width = width, .height = height, .headless = true, .assets = folder.path()}));
    game.sys.devices = &machine->devices;
    seirinki::gpad_btn_data_init(app);
    // The function keeps `this`, so the stage must stay where it was built. Requests are cleared
    // before input is read, and the later steps work on the input of the same frame.
    machine->host.on_frame = [this] {
        seirinki::req_init(app);
        seirinki::g2d_req_init(app, 1, -1);
        seirinki::update_input(app, machine->scene.clock.delta, false, false);
        seirinki::xplay_ctrl(app);
        seirinki::key_proc(app);
        seirinki::begin_key_registration(app);
        seirinki::end_key_registration(app);
    };
    // Has to come before drawing is set up, which is given the resulting size.
    seirinki::set_screen_size(app, width, height);
    seirinki::g2d_init(app, machine->scene, machine->resources, game.sys.screen_width,
                       game.sys.screen_height);
    seirinki::screen_effects_init(app);
    seirinki::start_screens(app, machine->scene, machine->resources, seirinki::game_font(app));
}

void ScreenStage::run_undrawn(const std::vector<rt::DeviceEvent>& events) {
    machine->devices.begin_frame();
    for (const rt::DeviceEvent& event : events) machine->devices.handle_event(event);
    // A fixed step, so results don't depend on how fast the test runs.
    machine->scene.clock.advance(1.0f / 60);
    machine->host.on_frame();
    machine->scene.routines.run_frame();
    machine->scene.update();
    machine->scene.animate();
    machine->scene.late_update();
    // Nothing is presented here, but routines that wait for that moment must still go on.
    machine->scene.routines.run_after_present();
    machine->scene.sweep();
}

void ScreenStage::send_event(rt::DeviceEvent event) {
    machine->inject_event(std::move(event));
    run_frames();
}

void ScreenStage::tap(float x, float y, int frames) {
    using rt::TouchPhase;
    for (const TouchPhase phase : {TouchPhase::began, TouchPhase::ended}) {
        send_event({.kind = rt::DeviceEvent::Kind::touch, .phase = phase, .position = {x, y}});
        // `send_event` has already run one frame with the finger down. With `frames` = 5, four
        // more follow, which makes five before the release.
        if (phase == TouchPhase::began) run_frames(frames - 1);
    }
}

void ScreenStage::press(rt::Key key) {
    // One frame for the press, one for the release and one more below, so a call takes three
    // frames in all.
    for (const bool down : {true, false}) {
        send_event(
            {.kind = rt::DeviceEvent::Kind::key, .code = static_cast<int>(key), .down = down});
    }
    run_frames();
}

void ScreenStage::press(rt::PadButton button) {
    for (const bool down : {true, false}) {
        send_event({.kind = rt::DeviceEvent::Kind::pad_button,
                    .code = static_cast<int>(button),
                    .down = down});
    }
    run_frames();
}

void ScreenStage::write_screenshot(const std::string& name) {
    // Draws the latest state first. A screenshot therefore also moves the game on by a frame.
    run_frames();
    const fs::path folder = source_folder() + "/build/screens";
    fs::create_directories(folder);
    rt::write_png(folder / (name + ".png"), machine->capture());
}
