/*
 * Gives UI tests a machine without a window, the game's font and a folder for templates written as
 * text. A test opens a template, sends touches and reads components or a captured picture. A touch
 * waits in `next_touch_` until `run_frame` calls the frame handler, which passes it on once.
 */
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
struct TemplateStage {
    // Members are created in this order: the machine needs the folder's path, and the templates
    // need the machine's resources and the font.
    TemporaryFolder folder;
    rt::Machine machine{{.width = 1136, .height = 640, .headless = true, .assets = folder.path()}};
    rt::Resources game_resources{assets_folder()};
    std::shared_ptr<rt::Font> font = rt::Font::load(game_resources);
    rt::ui::Templates templates{machine.resources, font};
    rt::ui::Pointers& pointers = machine.scene.create("pointers").add<rt::ui::Pointers>();

    void write_template(const std::string& name, const std::string& xml) {
        const std::filesystem::path file = folder / (name + ".xml");
        std::filesystem::create_directories(file.parent_path());
        std::ofstream(file) << xml;
    }

    /// Opens a template with these elements on its own canvas.
    rt::ui::Mapper open_template(const std::string& elements) {
        // Every screen gets this name and `templates` keeps what it has read, so a second call on
        // the same stage shows other elements only after `clear_cache`.
        write_template("screen", "<canvas>" + elements + "</canvas>");
        const rt::Object* template_root = templates.find("screen");
        if (!template_root) return {};
        return rt::ui::Mapper(machine.scene.clone(*template_root));
    }

    /// Runs one frame with a touch at this position of the canvas.
    void send_touch(rt::TouchPhase phase, float x, float y) {
        next_touch_ = {.kind = rt::DeviceEvent::Kind::touch, .phase = phase, .position = {x, y}};
        machine.run_frame();
    }
    void tap(float x, float y) {
        send_touch(rt::TouchPhase::began, x, y);
        // Press and release take a frame each, since only one touch can wait at a time.
        send_touch(rt::TouchPhase::ended, x, y);
        machine.run_frame();
    }

    rt::Image capture_frame() {
        machine.run_frame();
        return machine.capture();
    }

    TemplateStage() {
        // The handler holds `this`, so a stage must stay where it was made.
        machine.host.on_frame = [this] {
            if (next_touch_.phase != rt::TouchPhase::none)
                machine.devices.handle_event(next_touch_);
            next_touch_ = {};
        };
    }

  private:
    rt::DeviceEvent next_touch_;
};
