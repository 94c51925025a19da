#pragma once

#include <memory>

#include "runtime/machine.h"
#include "runtime/texture.h"

namespace rt {

/// Displays finished frames and provides device events.
class Output {
  public:
    virtual ~Output() = default;

    virtual void make_current() = 0;
    virtual void present(const Texture& framebuffer) = 0;
    /// Whether the player can see the frames. If not, the game runs without drawing them.
    virtual bool is_visible() const { return true; }
    virtual void wait_for_frame() {}
    /// Return the size of the displayed frames in pixels.
    virtual int width() const = 0;
    virtual int height() const = 0;
    virtual void resize(int width, int height, bool fullscreen) = 0;
    /// Resolution in full-screen mode, as a fraction of the screen's width and height.
    float full_screen_scale = 1;
    virtual void set_frame_rate(int) {}
    virtual void set_text_input(bool, const Rect&) {}
    virtual void bring_to_front() {}

    /// Everything that happened since the last call of `poll_events`.
    struct Events {
        std::vector<DeviceEvent> device_events;
        std::vector<bool> focus_changes;
        std::vector<bool> pause_changes;
        bool is_close_requested = false;
    };
    virtual Events poll_events() = 0;
};

/// Creates an output that draws in memory and needs no display. Throws std::runtime_error if the
/// system doesn't support that.
std::unique_ptr<Output> open_offscreen(const MachineSettings& settings);
/// Opens a window. Throws std::runtime_error if there is no display.
std::unique_ptr<Output> open_window(const MachineSettings& settings);

}  // namespace rt
