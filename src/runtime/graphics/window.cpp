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
#include "runtime/graphics/gamepads.h"
#include "runtime/graphics/gl.h"
#include "runtime/graphics/keys.h"
#include "runtime/graphics/output.h"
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
    int status = pthread_mutex_trylock(lock);
    for (int attempts = 0; attempts < 1000 && status == EBUSY; ++attempts) {
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        status = pthread_mutex_trylock(lock);
    }
    if (status == 0) pthread_mutex_unlock(lock);
    return destroy(lock);
}

namespace rt {
namespace {

using Steady = std::chrono::steady_clock;

constexpr auto kGamepadIdleTime = std::chrono::minutes(5);

/// Thrown if the graphics chip or its driver is too old for OpenGL ES 3.0.
struct UnsupportedDriver : std::runtime_error {
    using std::runtime_error::runtime_error;
};

/// The window's size and state, which are restored at the next start. Saved as three numbers in a
/// file.
struct WindowState {
    int width = 1136, height = 640;
    Uint32 mode_flags = 0;  ///< `kModeFlags` flags: full screen or maximised
};
constexpr Uint32 kModeFlags = SDL_WINDOW_FULLSCREEN_DESKTOP | SDL_WINDOW_MAXIMIZED;

/// Removes the presses of Enter from events that came before a text. When the player confirms a
/// text with Enter, some input methods report that key press too, and the game would react to it.
void remove_enter_presses(std::vector<DeviceEvent>& events) {
    std::erase_if(events, [](const DeviceEvent& event) {
        return event.kind == DeviceEvent::Kind::key && event.down &&
               event.code == static_cast<int>(Key::enter);
    });
}

/// Reads the last size and state of the window. Returns nothing if the window would be larger than
/// this screen.
std::optional<WindowState> read_window_state(const std::filesystem::path& file) {
    WindowState state;
    SDL_Rect screen{};
    std::istringstream in{std::string(as_text(read_file(file).bytes))};
    if (!(in >> state.width >> state.height >> state.mode_flags)) return {};
    const bool fits = SDL_GetDisplayBounds(0, &screen) == 0 && state.width <= screen.w &&
                      state.height <= screen.h;
    return fits ? std::optional(state) : std::nullopt;
}

/// Returns the `DeviceEvent::code` of a mouse button.
int mouse_button_code(Uint8 button) {
    if (button == SDL_BUTTON_RIGHT) return 1;
    return button == SDL_BUTTON_MIDDLE ? 2 : 0;
}

TouchPhase touch_phase(Uint32 event_type) {
    if (event_type == SDL_FINGERDOWN) return TouchPhase::began;
    return event_type == SDL_FINGERUP ? TouchPhase::ended : TouchPhase::moved;
}

/// Sets how many threads the software renderer uses. One is enough for 60 frames per second at the
/// default size. Additional threads mostly wait for memory and are only worthwhile in large
/// windows.
void set_render_threads(const WindowState& state) {
    constexpr int kKeepExisting = 0;  // the user's own setting takes precedence
    const bool is_large = state.mode_flags || state.width * state.height > 1280 * 720;
    setenv("LP_NUM_THREADS", is_large ? "3" : "1", kKeepExisting);
}

/// Throws std::runtime_error if there is no display. SDL would continue with an invisible window.
void check_display() {
    const std::string_view driver = SDL_GetCurrentVideoDriver();
    if (driver != "offscreen" && driver != "dummy") return;
    SDL_Quit();
    throw std::runtime_error(
        "No display was found. The option --headless runs the game without one.");
}

DeviceEvent text_from_clipboard() {
    char* copied = SDL_GetClipboardText();
    DeviceEvent event{.kind = DeviceEvent::Kind::text, .text = copied};
    SDL_free(copied);
    return event;
}

class Window : public Output {
  public:
    explicit Window(const MachineSettings& settings);
    ~Window() override;

    void make_current() override {
        SDL_GL_MakeCurrent(window_, context_);
        gl::set_context_id(context_id_);
    }
    void present(const Texture& framebuffer) override;
    bool is_visible() const override {
        return !(SDL_GetWindowFlags(window_) & SDL_WINDOW_MINIMIZED);
    }
    void wait_for_frame() override;
    int width() const override { return framebuffer_size().first; }
    int height() const override { return framebuffer_size().second; }
    void resize(int width, int height, bool fullscreen) override;
    void set_frame_rate(int frames_a_second) override { frame_seconds_ = 1.0 / frames_a_second; }
    void set_text_input(bool on, const Rect& area) override;
    void bring_to_front() override;
    Events poll_events() override;

  private:
    void create_window(const std::string& title, bool is_hidden);
    void set_icon(const std::filesystem::path& file);
    void fit_and_show();
    void update_state();
    void save_state() const;
    bool fills_screen() const { return SDL_GetWindowFlags(window_) & SDL_WINDOW_FULLSCREEN; }
    std::pair<int, int> drawable_size() const;
    std::pair<int, int> framebuffer_size() const;
    void handle_event(const SDL_Event& event, Events& events);
    void handle_key(const SDL_KeyboardEvent& event, Events& events);
    void handle_window_event(const SDL_WindowEvent& event, Events& events);
    void handle_finger(const SDL_TouchFingerEvent& event, Events& events);
    void report_touchscreen(Events& events);
    /// Converts a position in the window, counted from the top left, to pixels from the bottom
    /// left.
    Vec2 window_to_framebuffer(float x, float y) const;

    const std::filesystem::path state_file_;
    WindowState state_;  ///< size before the window filled the screen
    SDL_Window* window_ = nullptr;
    SDL_GLContext context_ = nullptr;
    PressedKeyMap pressed_keys_;
    ComposingDetector composing_detector_;
    Gamepads gamepads_;
    std::vector<SDL_FingerID> fingers_;  ///< finger ID + 1 for each touch slot; 0 = unused
    int context_id_ = 0;
    bool is_first_poll_ = true;
    double frame_seconds_ = 1.0 / 60;
    Steady::time_point last_frame_ = Steady::now();
    Steady::time_point gamepad_used_at_ = last_frame_ - kGamepadIdleTime;
};

Window::Window(const MachineSettings& settings) : state_file_(settings.window_state_file) {
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");
    SDL_SetHint(SDL_HINT_VIDEO_X11_NET_WM_BYPASS_COMPOSITOR, "0");  // keep desktop effects on
    if (SDL_Init(SDL_INIT_VIDEO | SDL_INIT_GAMECONTROLLER) != 0) {
        throw std::runtime_error(std::string("No window can be opened: ") + SDL_GetError());
    }
    const std::optional<WindowState> saved = read_window_state(state_file_);
    const bool should_fit_desktop = settings.width == 0 && !saved;
    if (saved)
        state_ = *saved;
    else if (!should_fit_desktop)
        state_ = {settings.width, settings.height,
                  settings.fullscreen ? Uint32{SDL_WINDOW_FULLSCREEN_DESKTOP} : 0};
    set_render_threads(state_);
    check_display();
    create_window(settings.title, should_fit_desktop);  // hidden until it has its final size
    set_icon(settings.icon_file);
    SDL_SetWindowMinimumSize(window_, 284, 160);
    if (should_fit_desktop) fit_and_show();
    SDL_GL_SetSwapInterval(1);
    SDL_StopTextInput();
}

/// Creates the window and its OpenGL context.
void Window::create_window(const std::string& title, bool is_hidden) {
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
    Uint32 flags = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI;
    flags |= state_.mode_flags & kModeFlags;
    if (is_hidden) flags |= SDL_WINDOW_HIDDEN;
    window_ = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
                               state_.width, state_.height, flags);
    if (window_) context_ = SDL_GL_CreateContext(window_);
    if (!context_) {
        const std::string why = SDL_GetError();
        if (window_) SDL_DestroyWindow(window_);
        SDL_QuitSubSystem(SDL_INIT_VIDEO | SDL_INIT_GAMECONTROLLER);
        throw UnsupportedDriver("No window with OpenGL ES 3.0 can be opened: " + why);
    }
    context_id_ = gl::assign_context_id();
    // Some drivers treat the colours as linear light and would display them much too pale.
    if (epoxy_has_gl_extension("GL_EXT_sRGB_write_control")) glDisable(GL_FRAMEBUFFER_SRGB_EXT);
}

/// Sets the icon shown in taskbars and window lists.
void Window::set_icon(const std::filesystem::path& file) {
    const FileContent png = read_file(file);
    if (!png) return;
    Image icon = decode_png(png.bytes);
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(
        icon.pixels.data(), icon.width, icon.height, 32, icon.width * 4, SDL_PIXELFORMAT_RGBA32);
    SDL_SetWindowIcon(window_, surface);
    SDL_FreeSurface(surface);
}

/// Chooses a window size that suits the desktop, and shows the window, which is hidden until then.
/// With a graphics chip the window is large, because small text is hard to read in a small window;
/// software rendering is too slow for that. On a small desktop the window is shrunk, so that its
/// edges and title bar stay within reach.
void Window::fit_and_show() {
    constexpr float kDesktopFraction = 0.9f;
    constexpr int kTitleBarHeight = 40;
    const int display = SDL_GetWindowDisplayIndex(window_);
    int width = 1, height = 1;
    SDL_GetWindowSize(window_, &width, &height);
    SDL_Rect usable_area{};
    if (SDL_GetDisplayUsableBounds(display, &usable_area) == 0) {
        const float horizontal_scale =
            static_cast<float>(usable_area.w) / static_cast<float>(width);
        const float vertical_scale = static_cast<float>(usable_area.h) / static_cast<float>(height);
        const float max_scale = kDesktopFraction * std::min(horizontal_scale, vertical_scale);
        const bool fits = usable_area.w >= width && usable_area.h >= height + kTitleBarHeight;
        float scale = 1;
        if (!fits) {
            scale = max_scale;
        } else if (gl::has_gpu()) {
            scale = std::max(max_scale, 1.0f);
        }
        SDL_SetWindowSize(window_, static_cast<int>(static_cast<float>(width) * scale),
                          static_cast<int>(static_cast<float>(height) * scale));
        const int middle = static_cast<int>(SDL_WINDOWPOS_CENTERED_DISPLAY(display));
        SDL_SetWindowPosition(window_, middle, middle);
    }
    SDL_ShowWindow(window_);
}

void Window::update_state() {
    state_.mode_flags = SDL_GetWindowFlags(window_) & kModeFlags;
    if (state_.mode_flags) return;
    int width = 0, height = 0;
    SDL_Rect screen{};
    SDL_GetWindowSize(window_, &width, &height);
    SDL_GetDisplayBounds(SDL_GetWindowDisplayIndex(window_), &screen);
    // A desktop's keyboard shortcut can make the window fill the screen without notifying the
    // program.
    if (width == screen.w && height == screen.h)
        state_.mode_flags = SDL_WINDOW_FULLSCREEN_DESKTOP;
    else
        state_ = {width, height};
}

/// Saves the window's size and state for the next start.
void Window::save_state() const {
    if (state_file_.empty()) return;
    write_file(state_file_, std::to_string(state_.width) + ' ' + std::to_string(state_.height) +
                                ' ' + std::to_string(state_.mode_flags) + '\n');
}

Window::~Window() {
    save_state();
    gamepads_.close();
    if (gl::context_id() == context_id_) gl::set_context_id(0);
    SDL_GL_DeleteContext(context_);
    SDL_DestroyWindow(window_);
    SDL_QuitSubSystem(SDL_INIT_VIDEO | SDL_INIT_GAMECONTROLLER);
}

std::pair<int, int> Window::drawable_size() const {
    int width = 0, height = 0;
    SDL_GL_GetDrawableSize(window_, &width, &height);
    return {std::max(width, 1), std::max(height, 1)};
}

std::pair<int, int> Window::framebuffer_size() const {
    const float scale = fills_screen() ? full_screen_scale : 1;
    const auto [width, height] = drawable_size();
    return {std::max(1, static_cast<int>(static_cast<float>(width) * scale)),
            std::max(1, static_cast<int>(static_cast<float>(height) * scale))};
}

void Window::present(const Texture& framebuffer) {
    const auto [width, height] = drawable_size();
    glBindFramebuffer(GL_READ_FRAMEBUFFER, gl::framebuffer_of(framebuffer, gl::kWithoutDepth));
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
    glBlitFramebuffer(0, 0, framebuffer.width(), framebuffer.height(), 0, 0, width, height,
                      GL_COLOR_BUFFER_BIT, GL_LINEAR);
    SDL_GL_SwapWindow(window_);
}

/// Limits the frame rate if the display doesn't do so, because it is faster or because the window
/// isn't visible.
void Window::wait_for_frame() {
    const auto slack = std::chrono::microseconds(1500);
    const auto frame =
        std::chrono::duration_cast<Steady::duration>(std::chrono::duration<double>(frame_seconds_));
    std::this_thread::sleep_until(last_frame_ + frame - slack);
    const auto now = Steady::now();
    // Follows the ideal frame times, so that small delays don't add up.
    last_frame_ = std::clamp(last_frame_ + frame, now - frame, now + slack);
}

void Window::resize(int width, int height, bool fullscreen) {
    SDL_SetWindowFullscreen(window_, fullscreen ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
    if (!fullscreen) SDL_SetWindowSize(window_, width, height);
}

void Window::set_text_input(bool on, const Rect& area) {
    composing_detector_.end();
    if (!on) return SDL_StopTextInput();
    const auto [width, height] = framebuffer_size();
    int window_width = 0, window_height = 0;
    SDL_GetWindowSize(window_, &window_width, &window_height);
    const float scale = static_cast<float>(window_width) / static_cast<float>(width);
    const SDL_Rect window_area{
        static_cast<int>(area.x * scale),
        static_cast<int>((static_cast<float>(height) - area.y - area.h) * scale),
        static_cast<int>(area.w * scale), static_cast<int>(area.h * scale)};
    SDL_SetTextInputRect(&window_area);
    SDL_StartTextInput();
}

void Window::bring_to_front() {
    SDL_RestoreWindow(window_);
    SDL_RaiseWindow(window_);
    // In case the desktop doesn't let the window come to the front.
    SDL_FlashWindow(window_, SDL_FLASH_UNTIL_FOCUSED);
}

Vec2 Window::window_to_framebuffer(float x, float y) const {
    const auto [width, height] = framebuffer_size();
    int window_width = 1, window_height = 1;
    SDL_GetWindowSize(window_, &window_width, &window_height);
    return {x * static_cast<float>(width) / static_cast<float>(std::max(window_width, 1)),
            static_cast<float>(height) -
                y * static_cast<float>(height) / static_cast<float>(std::max(window_height, 1))};
}

Output::Events Window::poll_events() {
    Events events;
    if (is_first_poll_) report_touchscreen(events);
    is_first_poll_ = false;
    for (SDL_Event event; SDL_PollEvent(&event);) handle_event(event, events);
    // When a desktop restores all its windows at once, the game only resumes if its window has the
    // keyboard focus.
    if (!(SDL_GetWindowFlags(window_) & SDL_WINDOW_INPUT_FOCUS))
        std::erase(events.pause_changes, false);
    update_state();
    // Desktops don't count gamepad input as activity and would turn off the screen.
    const bool is_gamepad_used = Steady::now() - gamepad_used_at_ < kGamepadIdleTime;
    if (is_gamepad_used && SDL_IsScreenSaverEnabled()) SDL_DisableScreenSaver();
    if (!is_gamepad_used && !SDL_IsScreenSaverEnabled()) SDL_EnableScreenSaver();
    return events;
}

void Window::handle_event(const SDL_Event& event, Events& events) {
    using Kind = DeviceEvent::Kind;
    const auto report = [&](DeviceEvent device_event) {
        events.device_events.push_back(std::move(device_event));
    };
    update_cursor_visibility(event);
    switch (event.type) {
        case SDL_QUIT:
            events.is_close_requested = true;
            break;
        case SDL_WINDOWEVENT:
            handle_window_event(event.window, events);
            break;
        case SDL_KEYDOWN:
        case SDL_KEYUP:
            handle_key(event.key, events);
            break;
        case SDL_TEXTINPUT:
            remove_enter_presses(events.device_events);
            composing_detector_.end();
            report({.kind = Kind::text, .text = event.text.text});
            break;
        case SDL_TEXTEDITING:
            report({.kind = Kind::composing, .text = event.edit.text});
            break;
        case SDL_MOUSEMOTION:
            report({.kind = Kind::pointer,
                    .position = window_to_framebuffer(static_cast<float>(event.motion.x),
                                                      static_cast<float>(event.motion.y))});
            break;
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP:
            if (event.button.button > SDL_BUTTON_RIGHT) break;  // buttons at the side of a mouse
            report({.kind = Kind::mouse_button,
                    .code = mouse_button_code(event.button.button),
                    .down = event.type == SDL_MOUSEBUTTONDOWN,
                    .position = window_to_framebuffer(static_cast<float>(event.button.x),
                                                      static_cast<float>(event.button.y))});
            break;
        case SDL_MOUSEWHEEL:
            report({.kind = Kind::wheel, .position = {0, event.wheel.preciseY}});
            break;
        case SDL_FINGERDOWN:
        case SDL_FINGERMOTION:
        case SDL_FINGERUP:
            handle_finger(event.tfinger, events);
            break;
        default:
            if (gamepads_.handle_event(event, events.device_events))
                gamepad_used_at_ = Steady::now();
            break;
    }
}

void Window::handle_key(const SDL_KeyboardEvent& event, Events& events) {
    using Kind = DeviceEvent::Kind;
    const Key key = pressed_keys_.key_for(event);
    const int code = static_cast<int>(key);
    const bool down = event.type == SDL_KEYDOWN, is_typing = SDL_IsTextInputActive();
    if (event.repeat) {
        constexpr Key kEditingKeys[] = {Key::backspace, Key::del, Key::left, Key::right};
        if (!is_typing || std::ranges::find(kEditingKeys, key) == std::end(kEditingKeys)) return;
        // Releases the key first, so that each repetition counts as a new press.
        events.device_events.push_back({Kind::key, code, false});
    }
    if (down && is_typing && composing_detector_.consumes(event.keysym)) return;
    if (down && event.keysym.sym == SDLK_F11)
        SDL_SetWindowFullscreen(window_, fills_screen() ? 0 : SDL_WINDOW_FULLSCREEN_DESKTOP);
    const bool is_pasting = is_typing && key == Key::v && event.keysym.mod & KMOD_CTRL;
    if (down && is_pasting) events.device_events.push_back(text_from_clipboard());
    // Shortcuts such as Ctrl+R belong to other programs, for example to those that record the
    // screen.
    if (down && !is_typing && event.keysym.mod & (KMOD_CTRL | KMOD_ALT | KMOD_GUI)) return;
    events.device_events.push_back({Kind::key, code, down});
}

void Window::handle_window_event(const SDL_WindowEvent& event, Events& events) {
    switch (event.event) {
        case SDL_WINDOWEVENT_FOCUS_GAINED:
            events.focus_changes.push_back(true);
            break;
        case SDL_WINDOWEVENT_FOCUS_LOST:
            events.focus_changes.push_back(false);
            break;
        case SDL_WINDOWEVENT_MINIMIZED:
            events.pause_changes.push_back(true);
            break;
        case SDL_WINDOWEVENT_RESTORED:
            events.pause_changes.push_back(false);
            break;
        default:
            break;
    }
}

/// Handles a touch event. The finger gets the lowest touch slot that is not in use.
void Window::handle_finger(const SDL_TouchFingerEvent& event, Events& events) {
    const auto [width, height] = framebuffer_size();
    constexpr SDL_FingerID kUnused = 0;
    const SDL_FingerID finger = event.fingerId + 1;
    auto slot = std::ranges::find(fingers_, finger);
    if (event.type == SDL_FINGERDOWN) {
        if (slot == fingers_.end()) slot = std::ranges::find(fingers_, kUnused);
        if (slot == fingers_.end()) slot = fingers_.insert(slot, kUnused);
        *slot = finger;
    }
    if (slot == fingers_.end()) return;
    const int slot_index = static_cast<int>(slot - fingers_.begin());
    if (event.type == SDL_FINGERUP) *slot = kUnused;
    events.device_events.push_back({.kind = DeviceEvent::Kind::touch,
                                    .code = slot_index,
                                    .phase = touch_phase(event.type),
                                    .position = {event.x * static_cast<float>(width),
                                                 (1 - event.y) * static_cast<float>(height)}});
}

void Window::report_touchscreen(Events& events) {
    for (int i = 0; i < SDL_GetNumTouchDevices(); ++i) {
        if (SDL_GetTouchDeviceType(SDL_GetTouchDevice(i)) != SDL_TOUCH_DEVICE_DIRECT) continue;
        events.device_events.push_back(
            {DeviceEvent::Kind::connection, DeviceEvent::touchscreen, true});
        return;
    }
}

}  // namespace

std::unique_ptr<Output> open_window(const MachineSettings& settings) {
    try {
        return std::make_unique<Window>(settings);
    } catch (const UnsupportedDriver&) {
        // Tries again with the software renderer, which supports OpenGL ES 3.0.
        constexpr const char* kSoftwareVariable = "LIBGL_ALWAYS_SOFTWARE";
        if (getenv(kSoftwareVariable)) throw;
        setenv(kSoftwareVariable, "1", 1);
        return std::make_unique<Window>(settings);
    }
}

}  // namespace rt
