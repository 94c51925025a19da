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
    int width = 1136;  ///< 0: chosen to suit the desktop
    int height = 640;
    bool fullscreen = false;
    /// Runs without a window, a sound device and real time: every frame lasts 1/60 s, and a frame
    /// is only drawn when its picture is asked for.
    bool headless = false;
    /// Has software rendering draw everything as a graphics chip would, at twice the cost: for
    /// pictures that people look at.
    bool as_chip = false;
    std::filesystem::path assets;
    std::filesystem::path icon;  ///< of the window, a PNG picture
    /// A file that keeps the window's size and whether it fills the screen.
    std::filesystem::path window;
    std::filesystem::path record;  ///< a file that gets all device events
    std::filesystem::path replay;  ///< a file whose device events are played back
};

/// Functions by which the machine tells the program what happens; each is optional.
struct Host {
    std::function<void()> frame;             ///< in every frame, after the devices were read
    std::function<void()> before_render;     ///< just before the cameras draw
    std::function<void(bool on)> focus;      ///< the window got or lost the keyboard
    std::function<void(bool paused)> pause;  ///< the window was hidden or shown again
    std::function<void()> resized;           ///< `width` and `height` have changed
    std::function<void()> closing;           ///< the last thing before the machine stops
    std::function<void()> slow;  ///< ten seconds went by with fewer than 25 pictures a second
    /// Gets the processor time in ms that this thread spent on a frame, drawing included. While
    /// this function is set, frames are drawn even without a window.
    std::function<void(double work)> measured;
};

/// The window (or its stand-in in memory) and everything that happens in a displayed frame, always
/// in this order: devices, `host.frame`, routines, components (start, update), animation, late
/// updates, `host.before_render`, cameras by depth, picture shown, routines that waited for it,
/// removal of what was destroyed.
class Machine {
  public:
    /// Throws std::runtime_error with a clear message when no window can be opened or, in headless
    /// runs, when the system can't draw in memory.
    explicit Machine(MachineSettings settings);
    ~Machine();
    Machine(const Machine&) = delete;
    Machine& operator=(const Machine&) = delete;

    Host host;
    Devices devices;
    Mixer mixer;
    Resources resources;
    Scene scene;
    bool loading = false;  ///< a sign of loading is shown, so slow work may be done now

    /// Size of the picture in pixels.
    int width() const;
    int height() const;
    /// Name of the graphics chip.
    std::string chip() const;
    /// Whether a graphics chip draws. If not, software rendering does, which is far slower.
    bool has_chip() const;
    void set_resolution(int width, int height, bool fullscreen);
    void set_frame_rate(int frames_a_second);
    /// Sets the resolution for full-screen mode: width and height of the screen are multiplied by
    /// `share`, and the picture is stretched to fill it.
    void set_full_screen_detail(float share);
    /// Sets how margins that no camera covers are filled: with a blurred continuation of the
    /// picture's edge, at this share of its brightness, or with black for 0.
    void set_margin_light(float light);
    /// Sets whether images are drawn at full size, because the window is so large that their copies
    /// of half the size would look coarse. Only software rendering uses these copies.
    void set_fine_pictures(bool fine);
    /// Brings the window to the front, as far as the desktop lets it.
    void come_forward();
    /// Turns typing of text on or off. The input method appears beside `place`, which is in pixels
    /// from the bottom left.
    void set_text_input(bool on, const Rect& place = {});

    /// Runs up to the next picture; false once `quit` was called or the window was closed.
    bool run_frame();
    /// Runs frames until the end; the result is the exit code given to `quit`.
    int run();
    void quit(int exit_code = 0);
    int exit_code() const;

    /// Makes a device event happen in the next frame.
    void send(DeviceEvent event);

    /// The last picture that was shown.
    Image capture() const;
    /// The texture of the last picture, for effects that build on it. Later frames draw into the
    /// same textures again.
    const std::shared_ptr<Texture>& picture() const;

  private:
    /// Runs one frame of the game, and draws it if it is to be `seen`.
    void play_frame(float seconds, bool seen);
    void hear_news();
    void paint() const;
    void fit_output();

    struct Inside;
    std::unique_ptr<Inside> inside_;
};

}  // namespace rt
