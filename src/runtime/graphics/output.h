#pragma once

#include <memory>

#include "runtime/machine.h"
#include "runtime/texture.h"

namespace rt {

/// Where finished pictures go and device events come from.
class Output {
  public:
    virtual ~Output() = default;

    virtual void make_current() = 0;
    virtual void show(const Texture& picture) = 0;
    /// Whether the player can see the pictures. If not, frames run without being drawn.
    virtual bool is_seen() const { return true; }
    virtual void wait_for_frame() {}
    /// Size of the pictures that it shows, in pixels.
    virtual int width() const = 0;
    virtual int height() const = 0;
    virtual void resize(int width, int height, bool fullscreen) = 0;
    float full_screen_detail = 1;  ///< resolution of a full screen, as a share of its sides
    virtual void set_frame_rate(int) {}
    virtual void set_text_input(bool, const Rect&) {}
    virtual void come_forward() {}

    /// What happened since the last call.
    struct News {
        std::vector<DeviceEvent> devices;
        std::vector<bool> focus;
        std::vector<bool> pause;
        bool closed = false;
    };
    virtual News news() = 0;
};

/// Draws in memory; needs no display. Throws std::runtime_error when the system cannot do that.
std::unique_ptr<Output> open_offscreen(const MachineSettings& settings);
/// A window. Throws std::runtime_error when there is no display.
std::unique_ptr<Output> open_window(const MachineSettings& settings);

}  // namespace rt
