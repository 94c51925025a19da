#include "devtools/slow_frames.h"

#include <algorithm>
#include <array>
#include <chrono>
#include <cmath>
#include <cstdint>
#include <ostream>
#include <utility>

#include "core/host_state.h"
#include "devtools/menu_navigator.h"
#include "runtime/machine.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

/// Estimates how much slower the processor is now than on an idle machine, because other threads
/// share its cores and memory.
class SlowdownEstimate {
  public:
    /// Returns how many times longer the test takes now than when it was fastest.
    double current_slowdown() {
        constexpr int kTries = 20;
        double sum = 0;
        for (int i = 0; i < kTries; ++i) sum += run_test();
        return sum / kTries / best_seconds_;
    }
    /// Reads and writes some memory. Returns the seconds that this takes.
    double run_test() {
        using namespace std::chrono;
        const auto start = steady_clock::now();
        for (std::uint32_t& value : memory_)
            sum_ = sum_ * 31 + (value += memory_[sum_ % kMemorySize]);
        const double seconds = duration<double>(steady_clock::now() - start).count();
        best_seconds_ = std::min(best_seconds_, seconds);
        return seconds;
    }

  private:
    static constexpr std::size_t kMemorySize = 1 << 14;
    std::array<std::uint32_t, kMemorySize> memory_{};
    std::uint32_t sum_ = 1;
    double best_seconds_ = 1;
};

}  // namespace

void report_slow_frames(rt::Machine& machine, GameLib& app, double limit_ms, std::ostream& out) {
    machine.host.on_measured = [&, limit_ms, loading = false, last_phase = 0,
                                slowdown = SlowdownEstimate()](double frame_ms) mutable {
        const int previous = std::exchange(last_phase, app.gamPha);
        const bool was_loading = std::exchange(loading, app.sys->host->is_loading);
        slowdown.run_test();
        if (frame_ms < limit_ms) return;
        // The time that the frame would take on an idle machine.
        const double corrected_ms = frame_ms / slowdown.current_slowdown();
        if (corrected_ms < limit_ms) return;
        // `tools/find-slow-frames` looks for lines that begin with "hold".
        out << "hold " << std::lround(corrected_ms) << " ms" << (was_loading ? ", loading" : "")
            << ": frame " << machine.scene.clock.frame << ", phase " << previous << " to "
            << last_phase << ", map " << get(app, saved::map) << ", " << describe_open_screens(app)
            << std::endl;
    };
}

}  // namespace seirinki
