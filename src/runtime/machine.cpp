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
#include "runtime/graphics/gl.h"
#include "runtime/graphics/output.h"
#include "runtime/graphics/stage.h"
#include "runtime/pace.h"

namespace rt {
namespace {

/// The stage that is drawing on this thread. Used by `blit`.
thread_local Stage* current_stage = nullptr;

/// Returns the processor time of this thread in ms. Other programs hardly affect it.
double work_so_far() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
}

/// Records device events with the number of the frame in which they occurred, and plays them back.
class Tape {
  public:
    Tape(const std::filesystem::path& record, const std::filesystem::path& replay) {
        if (!record.empty()) out_.open(record);
        if (replay.empty()) return;
        std::ifstream in(replay);
        if (!in) throw std::runtime_error(replay.string() + ": cannot be read");
        long frame = 0;
        for (std::string line; in >> frame && std::getline(in >> std::ws, line);) {
            events_.push_back({frame, event_of_text(line)});
        }
    }

    void record(long frame, const DeviceEvent& event) {
        if (out_.is_open()) out_ << frame << ' ' << text_of_event(event) << '\n' << std::flush;
    }
    /// Moves the recorded events for this frame to `news`.
    void replay(long frame, std::vector<DeviceEvent>& news) {
        for (; !events_.empty() && events_.front().first <= frame; events_.pop_front()) {
            news.push_back(std::move(events_.front().second));
        }
    }

  private:
    std::ofstream out_;
    std::deque<std::pair<long, DeviceEvent>> events_;
};

}  // namespace

struct Machine::Inside {
    explicit Inside(const MachineSettings& settings)
        : output(settings.headless ? open_offscreen(settings) : open_window(settings)),
          stage(output->width(), output->height()),
          tape(settings.record, settings.replay),
          headless(settings.headless) {}
    ~Inside() {
        if (current_stage == &stage) current_stage = nullptr;
    }

    std::unique_ptr<Output> output;
    Stage stage;
    Tape tape;
    std::vector<DeviceEvent> sent;
    std::deque<DeviceEvent> waiting;  ///< device events for later frames
    bool headless;
    bool painted = false;  ///< whether the last frame has been drawn
    bool fine_pictures = true;
    bool ended = false;
    int exit_code = 0;
    std::chrono::steady_clock::time_point last_frame = std::chrono::steady_clock::now();
    Pace pace;
    SlowPictures slow_pictures;

    void make_current() {
        output->make_current();
        gl::want_fine_pictures(fine_pictures);
        current_stage = &stage;
    }
    /// Returns the duration of the last drawn frame. In headless runs it is always 1/60 s.
    /// Otherwise it is the real time, limited to 0.1 s so that the game doesn't jump after a hitch.
    float picture_seconds() {
        if (headless) return 1.0f / 60;
        const auto now = std::chrono::steady_clock::now();
        const std::chrono::duration<float> passed = now - std::exchange(last_frame, now);
        return std::min(passed.count(), 0.1f);
    }
    /// Returns the real time in milliseconds since 1970. Headless runs always start at the same
    /// time, so that they are reproducible.
    std::int64_t utc(const Clock& clock) const {
        using namespace std::chrono;
        constexpr std::int64_t kFirstMoment = 1'767'193'200'000;  // 2026-01-01 00:00 in Japan
        if (headless) return kFirstMoment + std::llround(clock.real_now * 1000);
        return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
    }
};

Machine::Machine(MachineSettings settings)
    : mixer(settings.headless ? Mixer::Output::memory : Mixer::Output::device),
      resources(settings.assets),
      inside_(new Inside(settings)) {
    gl::draw_as_chip(settings.as_chip);
    inside_->make_current();
    // With a graphics chip there is enough memory for all images, so they are loaded immediately.
    // Otherwise each image is loaded when it is first drawn.
    if (inside_->headless || !gl::has_chip()) resources.pictures = Resources::Pictures::when_drawn;
    scene.machine = this;
    scene.picture = {width(), height()};
}

Machine::~Machine() {
    inside_->make_current();
    if (host.closing) host.closing();
    scene.clear();
}

std::string Machine::chip() const { return gl::chip_name(); }
bool Machine::has_chip() const { return gl::has_chip(); }

int Machine::width() const { return inside_->stage.picture()->width(); }
int Machine::height() const { return inside_->stage.picture()->height(); }

void Machine::set_resolution(int width, int height, bool fullscreen) {
    inside_->output->resize(width, height, fullscreen);
    fit_output();
}

void Machine::set_frame_rate(int frames_a_second) {
    inside_->output->set_frame_rate(frames_a_second);
    // Resets the measured delay, because frames may have taken longer on purpose at the old frame
    // rate.
    inside_->pace = {};
    inside_->slow_pictures = {};
}

void Machine::set_margin_light(float light) { inside_->stage.margin_light = light; }

void Machine::set_full_screen_detail(float share) {
    inside_->output->full_screen_detail = share;
    fit_output();
}

void Machine::set_fine_pictures(bool fine) {
    inside_->fine_pictures = fine;
    inside_->make_current();
}

void Machine::come_forward() { inside_->output->come_forward(); }

void Machine::set_text_input(bool on, const Rect& place) {
    inside_->output->set_text_input(on, place);
}

void Machine::fit_output() {
    const int new_width = inside_->output->width(), new_height = inside_->output->height();
    if (new_width == width() && new_height == height()) return;
    inside_->stage.resize(new_width, new_height);
    scene.picture = {new_width, new_height};
    if (host.resized) host.resized();
}

void Machine::hear_news() {
    devices.begin_frame();
    Output::News news = inside_->output->news();
    std::ranges::move(news.devices, std::back_inserter(inside_->waiting));
    news.devices = next_press(inside_->waiting);
    std::ranges::move(inside_->sent, std::back_inserter(news.devices));
    inside_->sent.clear();
    inside_->tape.replay(scene.clock.frame, news.devices);
    for (const DeviceEvent& event : news.devices) {
        inside_->tape.record(scene.clock.frame, event);
        devices.feed(event);
    }
    for (const bool focus : news.focus) {
        if (!focus) {
            inside_->waiting.clear();
            devices.release_all();
        }
        if (host.focus) host.focus(focus);
    }
    for (const bool paused : news.pause) {
        if (host.pause) host.pause(paused);
    }
    if (news.closed) quit();
    fit_output();
}

bool Machine::run_frame() {
    const float seconds = inside_->picture_seconds();
    const int frames = 1 + (inside_->headless ? 0 : inside_->pace.unseen_frames(seconds));
    if (inside_->slow_pictures.count(seconds) && host.slow) host.slow();
    for (int left = frames; left > 0 && !inside_->ended; --left) {
        play_frame(seconds / static_cast<float>(frames), left == 1);
    }
    return !inside_->ended;
}

void Machine::play_frame(float seconds, bool seen) {
    const double begun = host.measured ? work_so_far() : 0;
    const bool paints = seen && (!inside_->headless || host.measured) && inside_->output->is_seen();
    inside_->make_current();
    hear_news();
    constexpr long kFirstPicture = 5;  // compiling shaders earlier would delay the start
    if (paints && scene.clock.frame > kFirstPicture) inside_->stage.rehearse(loading);
    scene.clock.advance(seconds);
    scene.clock.utc = inside_->utc(scene.clock);
    mixer.advance(seconds);
    if (host.frame) host.frame();
    scene.routines.run_frame();
    scene.update();
    scene.animate();
    scene.late_update();
    if (host.before_render) host.before_render();
    inside_->painted = false;
    if (paints) {
        paint();
        inside_->output->show(*inside_->stage.picture());
    }
    if (seen) inside_->output->wait_for_frame();
    scene.routines.run_after_present();
    scene.sweep();
    if (host.measured) host.measured(work_so_far() - begun);
}

int Machine::run() {
    while (run_frame()) {
    }
    return inside_->exit_code;
}

void Machine::quit(int exit_code) {
    inside_->ended = true;
    inside_->exit_code = exit_code;
}

int Machine::exit_code() const { return inside_->exit_code; }

void Machine::send(DeviceEvent event) { inside_->sent.push_back(std::move(event)); }

void Machine::paint() const {
    if (std::exchange(inside_->painted, true)) return;
    inside_->make_current();
    inside_->stage.paint(scene);
}

Image Machine::capture() const {
    Image seen = picture()->read();
    // A window is fully opaque, even in the bars next to a narrower image.
    for (Rgba8& pixel : seen.pixels) pixel.a = 255;
    return seen;
}

const std::shared_ptr<Texture>& Machine::picture() const {
    paint();
    return inside_->stage.picture();
}

void blit(const std::shared_ptr<Texture>& source, const std::shared_ptr<Texture>& target,
          const Material& material) {
    if (current_stage) current_stage->blit(source, *target, material);
}

}  // namespace rt
