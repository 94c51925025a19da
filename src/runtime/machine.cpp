#include "runtime/machine.h"

#include "runtime/log.h"

namespace rt {

struct Machine::Inside {
    MachineSettings settings;
    bool ended = false;
    int exit_code = 0;
};

Machine::Machine(MachineSettings settings)
    : resources(settings.assets), inside_(new Inside{std::move(settings)}) {
    scene.machine = this;
    scene.picture = {width(), height()};
}

Machine::~Machine() {
    if (host.closing) host.closing();
}

int Machine::width() const { return inside_->settings.width; }
int Machine::height() const { return inside_->settings.height; }

void Machine::set_resolution(int width, int height, bool fullscreen) {
    inside_->settings.width = width;
    inside_->settings.height = height;
    inside_->settings.fullscreen = fullscreen;
    scene.picture = {width, height};
    if (host.resized) host.resized();
}

void Machine::set_frame_rate(int) {}

bool Machine::run_frame() {
    devices.begin_frame();
    scene.clock.advance(1.0f / 60);
    if (host.frame) host.frame();
    scene.routines.run_frame();
    scene.update();
    scene.animate();
    scene.late_update();
    if (host.before_render) host.before_render();
    scene.routines.run_after_present();
    scene.sweep();
    return !inside_->ended;
}

int Machine::run() {
    while (run_frame()) {
    }
    return inside_->exit_code;
}

void Machine::quit(int exit_code) {
    inside_->ended = true;
    inside_->exit_code = exit_code;
}

Image Machine::capture() const { return Image(width(), height(), {0, 0, 0, 255}); }

}  // namespace rt
