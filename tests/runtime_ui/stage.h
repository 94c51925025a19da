#pragma once

#include <fstream>
#include <string>

#include "runtime/machine.h"
#include "runtime/text/font.h"
#include "runtime/ui/binder.h"
#include "runtime/ui/canvas.h"
#include "runtime/ui/pointer.h"
#include "runtime/ui/template.h"
#include "support/paths.h"
#include "support/temporary_folder.h"

/// Shows UI templates, given as text, without a window.
struct Stage {
    TemporaryFolder folder;
    rt::Machine machine{{.width = 1136, .height = 640, .headless = true, .assets = folder.path()}};
    rt::Resources baked{baked_files()};
    std::shared_ptr<rt::Font> font = rt::Font::load(baked);
    rt::ui::Templates templates{machine.resources, font};
    rt::ui::Pointers& pointers = machine.scene.create("pointers").add<rt::ui::Pointers>();

    void write(const std::string& name, const std::string& xml) {
        const std::filesystem::path file = folder / (name + ".xml");
        std::filesystem::create_directories(file.parent_path());
        std::ofstream(file) << xml;
    }

    /// Opens a template with these elements on its own canvas.
    rt::ui::Mapper show(const std::string& elements) {
        write("screen", "<canvas>" + elements + "</canvas>");
        const rt::Object* made = templates.find("screen");
        if (!made) return {};
        return rt::ui::Mapper(machine.scene.clone(*made));
    }

    /// Runs one frame with a touch at this position of the canvas.
    void touch(rt::TouchPhase phase, float x, float y) {
        next_ = {.kind = rt::DeviceEvent::Kind::touch, .phase = phase, .position = {x, y}};
        machine.run_frame();
    }
    void tap(float x, float y) {
        touch(rt::TouchPhase::began, x, y);
        touch(rt::TouchPhase::ended, x, y);
        machine.run_frame();
    }

    rt::Image picture() {
        machine.run_frame();
        return machine.capture();
    }

    Stage() {
        machine.host.on_frame = [this] {
            if (next_.phase != rt::TouchPhase::none) machine.devices.handle_event(next_);
            next_ = {};
        };
    }

  private:
    rt::DeviceEvent next_;
};
