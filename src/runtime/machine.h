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
    int width = 1136;  ///< 0: the window is as large as the desktop well allows
    int height = 640;
    bool fullscreen = false;
    /// No window, no sound device and no real time: every frame lasts 1/60 s, and only those are
    /// drawn whose picture somebody asks for.
    bool headless = false;
    /// Software draws all that a graphics chip would, at twice the cost: for people who look.
    bool as_chip = false;
    std::filesystem::path assets;
    std::filesystem::path icon;    ///< of the window, a PNG picture
    std::filesystem::path window;  ///< a file that keeps its size, and whether it fills the screen
    std::filesystem::path record;  ///< a file that gets all device events
    std::filesystem::path replay;  ///< a file whose device events are played back
};

/// What the program above is told, each optional.
struct Host {
    std::function<void()> frame;          ///< once a displayed frame, after the devices were read
    std::function<void()> before_render;  ///< just before the cameras draw
    std::function<void(bool on)> focus;   ///< the window got or lost the keyboard
    std::function<void(bool paused)> pause;  ///< the window was hidden or shown again
    std::function<void()> resized;           ///< `width` and `height` have changed
    std::function<void()> closing;           ///< the last thing before the machine stops
    std::function<void()> slow;  ///< ten seconds have had fewer than 25 pictures a second
    /// How long this thread has worked on a frame, drawing and all, in ms. Whoever wants to know
    /// has every frame drawn, without a window as well.
    std::function<void(double work)> measured;
};

/// The window (or its stand-in in memory) and everything that happens in a displayed frame, always
/// in this order: devices, `host.frame`, routines, components (start, update), animation, late
/// updates, `host.before_render`, cameras by depth, picture shown, routines that waited for it,
/// removal of what was destroyed.
class Machine {
  public:
    /// Throws std::runtime_error with a clear message when neither kind of picture can be had.
    explicit Machine(MachineSettings settings);
    ~Machine();
    Machine(const Machine&) = delete;
    Machine& operator=(const Machine&) = delete;

    Host host;
    Devices devices;
    Mixer mixer;
    Resources resources;
    Scene scene;
    bool loading = false;  ///< the picture tells so: now is the time for what takes long

    /// The picture in pixels.
    int width() const;
    int height() const;
    /// Name of the graphics chip.
    std::string chip() const;
    /// Whether there is one; else software draws, which is slower by far.
    bool has_chip() const;
    void set_resolution(int width, int height, bool fullscreen);
    void set_frame_rate(int frames_a_second);
    /// A full screen is drawn with this share of its pixels on each side, and stretched.
    void set_full_screen_detail(float share);
    /// Where no camera looks, the picture's edge goes on, soft and with this share of its light. 0
    /// is black.
    void set_margin_light(float light);
    /// Whether the picture is so large that pictures' copies of half the size are too coarse. Only
    /// software draws with those.
    void set_fine_pictures(bool fine);
    /// Brings the window to the front, as far as the desktop lets it.
    void come_forward();
    /// Text is typed into `place` (in pixels from the bottom left); the input method shows up
    /// beside it.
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
    /// Its texture, for effects that go on from it; each frame draws into the same ones.
    const std::shared_ptr<Texture>& picture() const;

  private:
    /// One frame of the game, and its picture if it is to be `seen`.
    void play_frame(float seconds, bool seen);
    void hear_news();
    void paint() const;
    void fit_output();

    struct Inside;
    std::unique_ptr<Inside> inside_;
};

}  // namespace rt
