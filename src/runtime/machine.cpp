#include "runtime/machine.h"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <ctime>
#include <deque>
#include <fstream>
#include <iterator>
#include <stdexcept>
#include <utility>

#include "runtime/camera.h"
#include "runtime/frame_pacing.h"
#include "runtime/graphics/gl.h"
#include "runtime/graphics/output.h"
#include "runtime/graphics/scene_renderer.h"

namespace rt {
namespace {

/// The stage that is drawing on this thread. Used by `blit`.
thread_local SceneRenderer* current_renderer = nullptr;

/// Returns the processor time of this thread in ms. Other programs hardly affect it.
double thread_cpu_ms() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
}

/// Records device events with the number of the frame in which they occurred, and plays them back.
class EventRecording {
  public:
    EventRecording(const std::filesystem::path& recording_file,
                   const std::filesystem::path& replay_file) {
        if (!recording_file.empty()) out_.open(recording_file);
        if (replay_file.empty()) return;
        std::ifstream in(replay_file);
        if (!in) throw std::runtime_error(replay_file.string() + ": cannot be read");
        long frame = 0;
        for (std::string line; in >> frame && std::getline(in >> std::ws, line);) {
            events_.push_back({frame, parse_event(line)});
        }
    }

    void record(long frame, const DeviceEvent& event) {
        if (out_.is_open()) out_ << frame << ' ' << text_of_event(event) << '\n' << std::flush;
    }
    /// Moves the recorded events for this frame to `events`.
    void replay(long frame, std::vector<DeviceEvent>& events) {
        for (; !events_.empty() && events_.front().first <= frame; events_.pop_front()) {
            events.push_back(std::move(events_.front().second));
        }
    }

  private:
    std::ofstream out_;
    std::deque<std::pair<long, DeviceEvent>> events_;
};

}  // namespace

struct Machine::Impl {
    explicit Impl(const MachineSettings& settings)
        : output(settings.headless ? open_offscreen(settings) : open_window(settings)),
          renderer(output->width(), output->height()),
          recording(settings.recording_file, settings.replay_file),
          headless(settings.headless) {}
    ~Impl() {
        if (current_renderer == &renderer) current_renderer = nullptr;
    }

    std::unique_ptr<Output> output;
    SceneRenderer renderer;
    EventRecording recording;
    std::vector<DeviceEvent> injected_events;
    std::deque<DeviceEvent> queued_events;  ///< device events for later frames
    bool headless;
    bool is_frame_drawn = false;  ///< whether the last frame has been drawn
    bool use_full_size_images = true;
    bool is_quitting = false;
    int exit_code = 0;
    std::chrono::steady_clock::time_point last_frame_time = std::chrono::steady_clock::now();
    FrameSkipper frame_skipper;
    SlowDrawingDetector slow_drawing_detector;

    void make_current() {
        output->make_current();
        gl::set_full_size_images(use_full_size_images);
        current_renderer = &renderer;
    }
    /// Returns the duration of the last drawn frame. In headless runs it is always 1/60 s.
    /// Otherwise it is the real time, limited to 0.1 s so that the game doesn't jump after a hitch.
    float frame_seconds() {
        if (headless) return 1.0f / 60;
        const auto now = std::chrono::steady_clock::now();
        const std::chrono::duration<float> elapsed = now - std::exchange(last_frame_time, now);
        return std::min(elapsed.count(), 0.1f);
    }
    /// Returns the real time in milliseconds since 1970. Headless runs always start at the same
    /// time, so that they are reproducible.
    std::int64_t utc(const Clock& clock) const {
        using namespace std::chrono;
        constexpr std::int64_t kStartTime = 1'767'193'200'000;  // 2026-01-01 00:00 in Japan
        if (headless) return kStartTime + std::llround(clock.real_now * 1000);
        return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
    }
};

Machine::Machine(MachineSettings settings)
    : mixer(settings.headless ? Mixer::Output::memory : Mixer::Output::device),
      resources(settings.assets),
      impl_(new Impl(settings)) {
    gl::set_gpu_emulation(settings.emulate_gpu);
    impl_->make_current();
    // With a graphics chip there is enough memory for all images, so they are loaded immediately.
    // Otherwise each image is loaded when it is first drawn.
    if (impl_->headless || !gl::has_gpu())
        resources.image_loading = Resources::ImageLoading::when_drawn;
    scene.machine = this;
    scene.framebuffer_size = {width(), height()};
}

Machine::~Machine() {
    impl_->make_current();
    if (host.on_close) host.on_close();
    scene.clear();
}

std::string Machine::gpu_name() const { return gl::gpu_name(); }
bool Machine::has_gpu() const { return gl::has_gpu(); }

int Machine::width() const { return impl_->renderer.framebuffer()->width(); }
int Machine::height() const { return impl_->renderer.framebuffer()->height(); }

void Machine::set_resolution(int width, int height, bool fullscreen) {
    impl_->output->resize(width, height, fullscreen);
    update_size();
}

void Machine::set_frame_rate(int frames_a_second) {
    impl_->output->set_frame_rate(frames_a_second);
    // Resets the measured delay, because frames may have taken longer on purpose at the old frame
    // rate.
    impl_->frame_skipper = {};
    impl_->slow_drawing_detector = {};
}

void Machine::set_margin_brightness(float brightness) {
    impl_->renderer.margin_brightness = brightness;
}

void Machine::set_full_screen_scale(float scale) {
    impl_->output->full_screen_scale = scale;
    update_size();
}

void Machine::set_full_size_images(bool full_size) {
    impl_->use_full_size_images = full_size;
    impl_->make_current();
}

void Machine::bring_to_front() { impl_->output->bring_to_front(); }

void Machine::set_text_input(bool on, const Rect& area) { impl_->output->set_text_input(on, area); }

void Machine::update_size() {
    const int new_width = impl_->output->width(), new_height = impl_->output->height();
    if (new_width == width() && new_height == height()) return;
    impl_->renderer.resize(new_width, new_height);
    scene.framebuffer_size = {new_width, new_height};
    if (host.on_resize) host.on_resize();
}

void Machine::handle_events() {
    devices.begin_frame();
    Output::Events events = impl_->output->poll_events();
    std::ranges::move(events.device_events, std::back_inserter(impl_->queued_events));
    events.device_events = take_frame_events(impl_->queued_events);
    std::ranges::move(impl_->injected_events, std::back_inserter(events.device_events));
    impl_->injected_events.clear();
    impl_->recording.replay(scene.clock.frame, events.device_events);
    for (const DeviceEvent& event : events.device_events) {
        impl_->recording.record(scene.clock.frame, event);
        devices.handle_event(event);
    }
    for (const bool focus : events.focus_changes) {
        if (!focus) {
            impl_->queued_events.clear();
            devices.release_all();
        }
        if (host.on_focus) host.on_focus(focus);
    }
    for (const bool paused : events.pause_changes) {
        if (host.on_pause) host.on_pause(paused);
    }
    if (events.is_close_requested) quit();
    update_size();
}

bool Machine::run_frame() {
    const float seconds = impl_->frame_seconds();
    const int frames = 1 + (impl_->headless ? 0 : impl_->frame_skipper.frames_to_skip(seconds));
    const bool is_too_slow = impl_->slow_drawing_detector.add_frame(seconds);
    if (is_too_slow && host.on_slow) host.on_slow();
    for (int left = frames; left > 0 && !impl_->is_quitting; --left) {
        const bool is_visible = left == 1;  // the skipped frames come first
        run_single_frame(seconds / static_cast<float>(frames), is_visible);
    }
    return !impl_->is_quitting;
}

void Machine::run_single_frame(float seconds, bool visible) {
    const double start_ms = host.on_measured ? thread_cpu_ms() : 0;
    const bool should_draw =
        visible && (!impl_->headless || host.on_measured) && impl_->output->is_visible();
    impl_->make_current();
    handle_events();
    constexpr long kFirstWarmUpFrame = 5;  // compiling shaders earlier would delay the start
    if (should_draw && scene.clock.frame > kFirstWarmUpFrame)
        impl_->renderer.warm_up_shaders(loading);
    scene.clock.advance(seconds);
    scene.clock.utc = impl_->utc(scene.clock);
    mixer.advance(seconds);
    if (host.on_frame) host.on_frame();
    scene.routines.run_frame();
    scene.update();
    scene.animate();
    scene.late_update();
    if (host.before_render) host.before_render();
    impl_->is_frame_drawn = false;
    if (should_draw) {
        draw_frame();
        impl_->output->present(*impl_->renderer.framebuffer());
    }
    if (visible) impl_->output->wait_for_frame();
    scene.routines.run_after_present();
    scene.sweep();
    if (host.on_measured) host.on_measured(thread_cpu_ms() - start_ms);
}

int Machine::run() {
    while (run_frame()) {
    }
    return impl_->exit_code;
}

void Machine::quit(int exit_code) {
    impl_->is_quitting = true;
    impl_->exit_code = exit_code;
}

int Machine::exit_code() const { return impl_->exit_code; }

void Machine::inject_event(DeviceEvent event) {
    impl_->injected_events.push_back(std::move(event));
}

void Machine::draw_frame() const {
    if (impl_->is_frame_drawn) return;
    impl_->is_frame_drawn = true;
    impl_->make_current();
    impl_->renderer.draw_scene(scene);
}

Image Machine::capture() const {
    Image image = framebuffer()->read();
    // A window is fully opaque, even in the bars next to a narrower image.
    for (Rgba8& pixel : image.pixels) pixel.a = 255;
    return image;
}

const std::shared_ptr<Texture>& Machine::framebuffer() const {
    draw_frame();
    return impl_->renderer.framebuffer();
}

void blit(const std::shared_ptr<Texture>& source, const std::shared_ptr<Texture>& target,
          const Material& material) {
    if (current_renderer) current_renderer->blit(source, *target, material);
}

}  // namespace rt
