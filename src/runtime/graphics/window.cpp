#include <SDL.h>
#include <dlfcn.h>
#include <errno.h>
#include <pthread.h>
#include <stdlib.h>

#include <algorithm>
#include <chrono>
#include <optional>
#include <sstream>
#include <stdexcept>
#include <string>
#include <string_view>
#include <thread>
#include <utility>

#include "runtime/files/files.h"
#include "runtime/graphics/gl.h"
#include "runtime/graphics/keys.h"
#include "runtime/graphics/output.h"
#include "runtime/graphics/pads.h"
#include "runtime/image.h"

/// Replaces the system function to work around a bug in the software renderer. The renderer
/// destroys an image's mutex as soon as it sees that the last thread is done. On a busy computer,
/// that thread may still be unlocking the mutex, and would then write to memory that has been
/// reused. So this function waits until the mutex is free, for at most one second.
extern "C" __attribute__((visibility("default"))) int pthread_mutex_destroy(
    pthread_mutex_t* lock) noexcept {
    using Destroy = int (*)(pthread_mutex_t*);
    static const auto destroy =
        reinterpret_cast<Destroy>(dlsym(RTLD_NEXT, "pthread_mutex_destroy"));
    int found = pthread_mutex_trylock(lock);
    for (int waits = 0; waits < 1000 && found == EBUSY; ++waits) {
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        found = pthread_mutex_trylock(lock);
    }
    if (found == 0) pthread_mutex_unlock(lock);
    return destroy(lock);
}

namespace rt {
namespace {

using Steady = std::chrono::steady_clock;

constexpr auto kPadRests = std::chrono::minutes(5);

/// Thrown if the graphics chip or its driver is too old for OpenGL ES 3.0.
struct TooOld : std::runtime_error {
    using std::runtime_error::runtime_error;
};

/// The window's size and state, which are restored at the next start. Saved as three numbers in a
/// file.
struct Shape {
    int width = 1136, height = 640;
    Uint32 fills = 0;  ///< `kFills` flags: full screen or maximised
};
constexpr Uint32 kFills = SDL_WINDOW_FULLSCREEN_DESKTOP | SDL_WINDOW_MAXIMIZED;

/// Removes presses of Enter that came before text input. Some input methods pass on the Enter that
/// confirms a text, and deliver the text only after that.
void forget_enter(std::vector<DeviceEvent>& told) {
    std::erase_if(told, [](const DeviceEvent& event) {
        return event.kind == DeviceEvent::Kind::key && event.down &&
               event.code == static_cast<int>(Key::enter);
    });
}

/// Reads the last size and state of the window. Returns nothing if the window would be larger than
/// this screen.
std::optional<Shape> read_shape(const std::filesystem::path& file) {
    Shape shape;
    SDL_Rect screen{};
    std::istringstream in{std::string(as_text(read_file(file).bytes))};
    if (!(in >> shape.width >> shape.height >> shape.fills)) return {};
    const bool fits = SDL_GetDisplayBounds(0, &screen) == 0 && shape.width <= screen.w &&
                      shape.height <= screen.h;
    return fits ? std::optional(shape) : std::nullopt;
}

class Window : public Output {
  public:
    explicit Window(const MachineSettings& settings);
    ~Window() override;

    void make_current() override {
        SDL_GL_MakeCurrent(window_, context_);
        gl::set_context(number_);
    }
    void show(const Texture& picture) override;
    bool is_seen() const override { return !(SDL_GetWindowFlags(window_) & SDL_WINDOW_MINIMIZED); }
    void wait_for_frame() override;
    int width() const override { return picture_size().first; }
    int height() const override { return picture_size().second; }
    void resize(int width, int height, bool fullscreen) override;
    void set_frame_rate(int frames_a_second) override { frame_time_ = 1.0 / frames_a_second; }
    void set_text_input(bool on, const Rect& place) override;
    void come_forward() override;
    News news() override;

  private:
    void show_icon(const std::filesystem::path& file);
    void fit_desktop();
    void note_shape();
    void keep_shape() const;
    bool fills_screen() const { return SDL_GetWindowFlags(window_) & SDL_WINDOW_FULLSCREEN; }
    std::pair<int, int> size() const;
    std::pair<int, int> picture_size() const;
    void take(const SDL_Event& event, News& news);
    void take_key(const SDL_KeyboardEvent& event, News& news);
    void take_window(const SDL_WindowEvent& event, News& news);
    void take_finger(const SDL_TouchFingerEvent& event, News& news);
    void look_for_touchscreen(News& news);
    /// Converts a position in the window, counted from the top left, to pixels from the bottom
    /// left.
    Vec2 pixel(float x, float y) const;

    const std::filesystem::path shape_file_;
    Shape shape_;  ///< size before the window filled the screen
    SDL_Window* window_ = nullptr;
    SDL_GLContext context_ = nullptr;
    HeldKeys keys_;
    QuietComposing composing_;
    Pads pads_;
    std::vector<SDL_FingerID> fingers_;  ///< the finger in each touch slot; 0 = unused
    int number_ = 0;
    bool first_news_ = true;
    double frame_time_ = 1.0 / 60;
    Steady::time_point last_frame_ = Steady::now();
    Steady::time_point pad_used_ = last_frame_ - kPadRests;
};

Window::Window(const MachineSettings& settings) : shape_file_(settings.window) {
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");
    SDL_SetHint(SDL_HINT_VIDEO_X11_NET_WM_BYPASS_COMPOSITOR, "0");  // keep desktop effects on
    if (SDL_Init(SDL_INIT_VIDEO | SDL_INIT_GAMECONTROLLER) != 0) {
        throw std::runtime_error(std::string("No window can be opened: ") + SDL_GetError());
    }
    const std::optional<Shape> last = read_shape(shape_file_);
    const bool fits_desktop = settings.width == 0 && !last;
    if (last)
        shape_ = *last;
    else if (!fits_desktop)
        shape_ = {settings.width, settings.height,
                  settings.fullscreen ? Uint32{SDL_WINDOW_FULLSCREEN_DESKTOP} : 0};
    // In software rendering, one thread is enough for 60 frames per second at the default size.
    // Additional threads mostly wait for memory and are only worthwhile in large windows.
    const bool large = shape_.fills || shape_.width * shape_.height > 1280 * 720;
    setenv("LP_NUM_THREADS", large ? "3" : "1", 0);
    // Without a display, SDL would continue with an invisible window.
    const std::string_view driver = SDL_GetCurrentVideoDriver();
    if (driver == "offscreen" || driver == "dummy") {
        SDL_Quit();
        throw std::runtime_error(
            "No display was found. The option --headless runs the game without one.");
    }
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
    Uint32 flags = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI;
    flags |= shape_.fills & kFills;
    if (fits_desktop) flags |= SDL_WINDOW_HIDDEN;  // hidden until it has its final size
    window_ = SDL_CreateWindow(settings.title.c_str(), SDL_WINDOWPOS_CENTERED,
                               SDL_WINDOWPOS_CENTERED, shape_.width, shape_.height, flags);
    if (window_) context_ = SDL_GL_CreateContext(window_);
    if (!context_) {
        const std::string why = SDL_GetError();
        if (window_) SDL_DestroyWindow(window_);
        SDL_QuitSubSystem(SDL_INIT_VIDEO | SDL_INIT_GAMECONTROLLER);
        throw TooOld("No window with OpenGL ES 3.0 can be opened: " + why);
    }
    number_ = gl::new_context();
    // Some drivers treat the colours as linear light and would display them much too pale.
    if (epoxy_has_gl_extension("GL_EXT_sRGB_write_control")) glDisable(GL_FRAMEBUFFER_SRGB_EXT);
    show_icon(settings.icon);
    SDL_SetWindowMinimumSize(window_, 284, 160);
    if (fits_desktop) fit_desktop();
    SDL_GL_SetSwapInterval(1);
    SDL_StopTextInput();
}

/// Sets the icon shown in taskbars and window lists.
void Window::show_icon(const std::filesystem::path& file) {
    const FileContent png = read_file(file);
    if (!png) return;
    Image icon = decode_png(png.bytes);
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(
        icon.pixels.data(), icon.width, icon.height, 32, icon.width * 4, SDL_PIXELFORMAT_RGBA32);
    SDL_SetWindowIcon(window_, surface);
    SDL_FreeSurface(surface);
}

/// Chooses a window size that suits the desktop. With a graphics chip the window is large, because
/// small text is hard to read in a small window; software rendering is too slow for that. On a
/// small desktop the window is shrunk, so that its edges and title bar stay within reach.
void Window::fit_desktop() {
    constexpr float kShare = 0.9f;
    constexpr int kBar = 40;
    const int display = SDL_GetWindowDisplayIndex(window_);
    int width = 1, height = 1;
    SDL_GetWindowSize(window_, &width, &height);
    SDL_Rect room{};
    if (SDL_GetDisplayUsableBounds(display, &room) == 0) {
        const float across = static_cast<float>(room.w) / static_cast<float>(width);
        const float down = static_cast<float>(room.h) / static_cast<float>(height);
        const float most = kShare * std::min(across, down);
        const bool fits = room.w >= width && room.h >= height + kBar;
        const float times = !fits ? most : gl::has_chip() ? std::max(most, 1.0f) : 1.0f;
        SDL_SetWindowSize(window_, static_cast<int>(static_cast<float>(width) * times),
                          static_cast<int>(static_cast<float>(height) * times));
        const int middle = static_cast<int>(SDL_WINDOWPOS_CENTERED_DISPLAY(display));
        SDL_SetWindowPosition(window_, middle, middle);
    }
    SDL_ShowWindow(window_);
}

void Window::note_shape() {
    shape_.fills = SDL_GetWindowFlags(window_) & kFills;
    if (shape_.fills) return;
    int width = 0, height = 0;
    SDL_Rect screen{};
    SDL_GetWindowSize(window_, &width, &height);
    SDL_GetDisplayBounds(SDL_GetWindowDisplayIndex(window_), &screen);
    // A desktop's keyboard shortcut can make the window fill the screen without notifying the
    // program.
    if (width == screen.w && height == screen.h)
        shape_.fills = SDL_WINDOW_FULLSCREEN_DESKTOP;
    else
        shape_.width = width, shape_.height = height;
}

/// Saves the window's size and state for the next start.
void Window::keep_shape() const {
    if (shape_file_.empty()) return;
    write_file(shape_file_, std::to_string(shape_.width) + ' ' + std::to_string(shape_.height) +
                                ' ' + std::to_string(shape_.fills) + '\n');
}

Window::~Window() {
    keep_shape();
    pads_.close();
    if (gl::context() == number_) gl::set_context(0);
    SDL_GL_DeleteContext(context_);
    SDL_DestroyWindow(window_);
    SDL_QuitSubSystem(SDL_INIT_VIDEO | SDL_INIT_GAMECONTROLLER);
}

std::pair<int, int> Window::size() const {
    int width = 0, height = 0;
    SDL_GL_GetDrawableSize(window_, &width, &height);
    return {std::max(width, 1), std::max(height, 1)};
}

std::pair<int, int> Window::picture_size() const {
    const float detail = fills_screen() ? full_screen_detail : 1;
    const auto [width, height] = size();
    return {std::max(1, static_cast<int>(static_cast<float>(width) * detail)),
            std::max(1, static_cast<int>(static_cast<float>(height) * detail))};
}

void Window::show(const Texture& picture) {
    const auto [width, height] = size();
    glBindFramebuffer(GL_READ_FRAMEBUFFER, gl::framebuffer_of(picture, false));
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
    glBlitFramebuffer(0, 0, picture.width(), picture.height(), 0, 0, width, height,
                      GL_COLOR_BUFFER_BIT, GL_LINEAR);
    SDL_GL_SwapWindow(window_);
}

/// Limits the frame rate if the display doesn't do so, because it is faster or because the window
/// isn't visible.
void Window::wait_for_frame() {
    const auto slack = std::chrono::microseconds(1500);
    const auto frame =
        std::chrono::duration_cast<Steady::duration>(std::chrono::duration<double>(frame_time_));
    std::this_thread::sleep_until(last_frame_ + frame - slack);
    const auto now = Steady::now();
    // Follows the ideal frame times, so that small delays don't add up.
    last_frame_ = std::clamp(last_frame_ + frame, now - frame, now + slack);
}

void Window::resize(int width, int height, bool fullscreen) {
    SDL_SetWindowFullscreen(window_, fullscreen ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
    if (!fullscreen) SDL_SetWindowSize(window_, width, height);
}

void Window::set_text_input(bool on, const Rect& place) {
    composing_.end();
    if (!on) return SDL_StopTextInput();
    const auto [width, height] = picture_size();
    int across = 0, down = 0;
    SDL_GetWindowSize(window_, &across, &down);
    const float scale = static_cast<float>(across) / static_cast<float>(width);
    const SDL_Rect where{static_cast<int>(place.x * scale),
                         static_cast<int>((static_cast<float>(height) - place.y - place.h) * scale),
                         static_cast<int>(place.w * scale), static_cast<int>(place.h * scale)};
    SDL_SetTextInputRect(&where);
    SDL_StartTextInput();
}

void Window::come_forward() {
    SDL_RestoreWindow(window_);
    SDL_RaiseWindow(window_);
    // In case the desktop doesn't let the window come to the front.
    SDL_FlashWindow(window_, SDL_FLASH_UNTIL_FOCUSED);
}

Vec2 Window::pixel(float x, float y) const {
    const auto [width, height] = picture_size();
    int across = 1, down = 1;
    SDL_GetWindowSize(window_, &across, &down);
    return {x * static_cast<float>(width) / static_cast<float>(std::max(across, 1)),
            static_cast<float>(height) -
                y * static_cast<float>(height) / static_cast<float>(std::max(down, 1))};
}

Output::News Window::news() {
    News news;
    if (std::exchange(first_news_, false)) look_for_touchscreen(news);
    for (SDL_Event event; SDL_PollEvent(&event);) take(event, news);
    // When a desktop restores all its windows at once, the game only resumes if its window has the
    // keyboard focus.
    if (!(SDL_GetWindowFlags(window_) & SDL_WINDOW_INPUT_FOCUS)) std::erase(news.pause, false);
    note_shape();
    // Desktops don't count gamepad input as activity and would turn off the screen.
    const bool by_pad = Steady::now() - pad_used_ < kPadRests;
    if (by_pad == static_cast<bool>(SDL_IsScreenSaverEnabled()))
        by_pad ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver();
    return news;
}

void Window::take(const SDL_Event& event, News& news) {
    using Kind = DeviceEvent::Kind;
    const auto tell = [&](DeviceEvent told) { news.devices.push_back(std::move(told)); };
    show_arrow_for(event);
    switch (event.type) {
        case SDL_QUIT:
            news.closed = true;
            break;
        case SDL_WINDOWEVENT:
            take_window(event.window, news);
            break;
        case SDL_KEYDOWN:
        case SDL_KEYUP:
            take_key(event.key, news);
            break;
        case SDL_TEXTINPUT:
            forget_enter(news.devices);
            composing_.end();
            tell({.kind = Kind::text, .text = event.text.text});
            break;
        case SDL_TEXTEDITING:
            tell({.kind = Kind::composing, .text = event.edit.text});
            break;
        case SDL_MOUSEMOTION:
            tell({.kind = Kind::pointer,
                  .position = pixel(static_cast<float>(event.motion.x),
                                    static_cast<float>(event.motion.y))});
            break;
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP:
            if (event.button.button > SDL_BUTTON_RIGHT) break;
            tell({.kind = Kind::mouse_button,
                  .code = event.button.button == SDL_BUTTON_RIGHT    ? 1
                          : event.button.button == SDL_BUTTON_MIDDLE ? 2
                                                                     : 0,
                  .down = event.type == SDL_MOUSEBUTTONDOWN,
                  .position = pixel(static_cast<float>(event.button.x),
                                    static_cast<float>(event.button.y))});
            break;
        case SDL_MOUSEWHEEL:
            tell({.kind = Kind::wheel, .position = {0, event.wheel.preciseY}});
            break;
        case SDL_FINGERDOWN:
        case SDL_FINGERMOTION:
        case SDL_FINGERUP:
            take_finger(event.tfinger, news);
            break;
        default:
            if (pads_.take(event, news.devices)) pad_used_ = Steady::now();
            break;
    }
}

void Window::take_key(const SDL_KeyboardEvent& event, News& news) {
    using Kind = DeviceEvent::Kind;
    const Key key = keys_.take(event);
    const int code = static_cast<int>(key);
    const bool down = event.type == SDL_KEYDOWN, types = SDL_IsTextInputActive();
    if (event.repeat) {
        constexpr Key kEditing[] = {Key::backspace, Key::del, Key::left, Key::right};
        if (!types || std::ranges::find(kEditing, key) == std::end(kEditing)) return;
        news.devices.push_back({Kind::key, code, false});
    }
    if (down && types && composing_.takes(event.keysym)) return;
    if (down && event.keysym.sym == SDLK_F11)
        SDL_SetWindowFullscreen(window_, fills_screen() ? 0 : SDL_WINDOW_FULLSCREEN_DESKTOP);
    if (down && types && key == Key::v && event.keysym.mod & KMOD_CTRL) {
        char* copied = SDL_GetClipboardText();
        news.devices.push_back({.kind = Kind::text, .text = copied});
        SDL_free(copied);
    }
    news.devices.push_back({Kind::key, code, down});
}

void Window::take_window(const SDL_WindowEvent& event, News& news) {
    switch (event.event) {
        case SDL_WINDOWEVENT_FOCUS_GAINED:
            news.focus.push_back(true);
            break;
        case SDL_WINDOWEVENT_FOCUS_LOST:
            news.focus.push_back(false);
            break;
        case SDL_WINDOWEVENT_MINIMIZED:
            news.pause.push_back(true);
            break;
        case SDL_WINDOWEVENT_RESTORED:
            news.pause.push_back(false);
            break;
        default:
            break;
    }
}

/// Handles a touch event. The finger gets the lowest touch slot that is not in use.
void Window::take_finger(const SDL_TouchFingerEvent& event, News& news) {
    const auto [width, height] = picture_size();
    auto slot = std::ranges::find(fingers_, event.fingerId + 1);
    if (event.type == SDL_FINGERDOWN) {
        if (slot == fingers_.end()) slot = std::ranges::find(fingers_, SDL_FingerID(0));
        if (slot == fingers_.end()) slot = fingers_.insert(slot, 0);
        *slot = event.fingerId + 1;
    }
    if (slot == fingers_.end()) return;
    const int number = static_cast<int>(slot - fingers_.begin());
    if (event.type == SDL_FINGERUP) *slot = 0;
    news.devices.push_back({.kind = DeviceEvent::Kind::touch,
                            .code = number,
                            .phase = event.type == SDL_FINGERDOWN ? TouchPhase::began
                                     : event.type == SDL_FINGERUP ? TouchPhase::ended
                                                                  : TouchPhase::moved,
                            .position = {event.x * static_cast<float>(width),
                                         (1 - event.y) * static_cast<float>(height)}});
}

void Window::look_for_touchscreen(News& news) {
    for (int i = 0; i < SDL_GetNumTouchDevices(); ++i) {
        if (SDL_GetTouchDeviceType(SDL_GetTouchDevice(i)) != SDL_TOUCH_DEVICE_DIRECT) continue;
        news.devices.push_back({DeviceEvent::Kind::plugged, DeviceEvent::touchscreen, true});
        return;
    }
}

}  // namespace

std::unique_ptr<Output> open_window(const MachineSettings& settings) {
    try {
        return std::make_unique<Window>(settings);
    } catch (const TooOld&) {  // try again with the software renderer, which supports OpenGL ES 3.0
        constexpr const char* kSoftware = "LIBGL_ALWAYS_SOFTWARE";
        if (getenv(kSoftware)) throw;
        setenv(kSoftware, "1", 1);
        return std::make_unique<Window>(settings);
    }
}

}  // namespace rt
