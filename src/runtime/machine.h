#pragma once

#include <filesystem>
#include <functional>
#include <memory>
#include <string>

#include "runtime/audio/audio.h"
#include "runtime/devices.h"
#include "runtime/image.h"
#include "runtime/resources.h"
#include "runtime/scene.h"

namespace rt {

struct MachineSettings {
    std::string title = "";
    int width = 1136;  ///< 0 = chosen to suit the desktop
    int height = 640;
    bool fullscreen = false;
    /// Runs without a window, a sound device or real time. Each frame lasts 1/60 s and is only
    /// drawn when its image is requested.
    bool headless = false;
    /// Makes the software renderer draw everything as a graphics chip would, at twice the cost. Use
    /// it for screenshots that people will look at.
    bool emulate_gpu = false;
    std::filesystem::path assets;
    std::filesystem::path icon_file;  ///< icon of the window, a PNG file
    /// The file that stores the window's size and whether it is in full-screen mode.
    std::filesystem::path window_state_file;
    std::filesystem::path recording_file;  ///< file to which all device events are written
    std::filesystem::path replay_file;     ///< file from which device events are played back
};

/// Callbacks from the machine to the program. Each is optional.
struct Host {
    std::function<void()> on_frame;       ///< called in every frame after reading the devices
    std::function<void()> before_render;  ///< called just before the cameras draw
    /// Called when the window gains or loses the keyboard focus.
    std::function<void(bool on)> on_focus;
    std::function<void(bool paused)> on_pause;  ///< called when the window is hidden or shown again
    std::function<void()> on_resize;            ///< called after `width` and `height` have changed
    std::function<void()> on_close;             ///< called last before the machine stops
    /// Called after ten seconds with fewer than 25 drawn frames per second.
    std::function<void()> on_slow;
    /// Receives the processor time in ms that this thread spent on a frame, including drawing.
    /// While this callback is set, frames are drawn even without a window.
    std::function<void(double work)> on_measured;
};

/// The window (or its replacement in memory) and the main loop. Each displayed frame runs these
/// steps in order: devices, `host.on_frame`, routines, components (start, update), animation, late
/// updates, `host.before_render`, cameras by depth, showing the image, routines that wait until the
/// image is shown, removal of destroyed objects and components.
class Machine {
  public:
    /// Throws std::runtime_error if no window can be opened or, in headless runs, if the system
    /// can't draw in memory.
    explicit Machine(MachineSettings settings);
    ~Machine();
    Machine(const Machine&) = delete;
    Machine& operator=(const Machine&) = delete;

    Host host;
    Devices devices;
    Mixer mixer;
    Resources resources;
    Scene scene;
    /// Set this to true while a loading indicator is shown, so that slow work is done during that
    /// time.
    bool loading = false;

    /// Return the size of the image in pixels.
    int width() const;
    int height() const;
    /// Returns the name of the graphics chip, or of the software renderer.
    std::string gpu_name() const;
    /// Whether a graphics chip does the rendering. Otherwise it is done in software, which is far
    /// slower. Also true with `MachineSettings::emulate_gpu`.
    bool has_gpu() const;
    void set_resolution(int width, int height, bool fullscreen);
    void set_frame_rate(int frames_a_second);
    /// Sets the resolution in full-screen mode: the screen's width and height are multiplied by
    /// `scale`, and the image is stretched to fill the screen.
    void set_full_screen_scale(float scale);
    /// Sets how margins that no camera covers are filled. If `brightness` is 0, they are black.
    /// Otherwise they show a blurred continuation of the image's edge at this fraction of its
    /// brightness.
    void set_margin_brightness(float brightness);
    /// Sets whether images are drawn at full size. This is needed in large windows, where their
    /// half-size copies would look blurry. Only software rendering uses these copies.
    void set_full_size_images(bool full_size);
    /// Brings the window to the front, as far as the desktop allows it.
    void bring_to_front();
    /// Turns text input on or off. The input method's window appears next to `area`, which is in
    /// pixels from the bottom left.
    void set_text_input(bool on, const Rect& area = {});

    /// Runs the game until the next frame has been drawn. Returns false once `quit` was called or
    /// the window was closed.
    bool run_frame();
    /// Runs frames until the program ends. Returns the exit code passed to `quit`.
    int run();
    void quit(int exit_code = 0);
    int exit_code() const;

    /// Adds a device event to the next frame.
    void inject_event(DeviceEvent event);

    /// Returns the image of the last frame.
    Image capture() const;
    /// Returns the texture that contains the last frame, for effects that use it. Copy it if you
    /// need it for longer, because later frames are drawn into the same texture.
    const std::shared_ptr<Texture>& framebuffer() const;

  private:
    /// Runs one frame of the game, and draws it if `visible`.
    void run_single_frame(float seconds, bool visible);
    void handle_events();
    void draw_frame() const;
    void update_size();

    struct Impl;
    std::unique_ptr<Impl> impl_;
};

}  // namespace rt
