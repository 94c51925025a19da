/*
 * Hooks into the host's frame measurement and prints a line for a frame whose processor time
 * reaches a limit even after correction for a busy machine. The correction times a fixed piece of
 * memory work and compares it with the fastest run so far.
 */
#include "workshop/holds.h"

#include <algorithm>
#include <array>
#include <chrono>
#include <cmath>
#include <cstdint>
#include <ostream>
#include <utility>

#include "core/host_work.h"
#include "runtime/machine.h"
#include "state/game_system.h"
#include "state/save_map.h"
#include "workshop/play_menu.h"

namespace seirinki {
namespace {

/// Estimates how much slower the processor is now than on an idle machine, because other threads
/// share its cores and memory.
class Slowness {
  public:
    double now() {
        // Averages 20 runs, since a single one is too short to be steady. The result is 1 if they
        // are as fast as the best.
        constexpr int kTries = 20;
        double sum = 0;
        for (int i = 0; i < kTries; ++i) sum += measure();
        return sum / kTries / best_;
    }
    double measure() {
        using namespace std::chrono;
        const auto start = steady_clock::now();
        for (std::uint32_t& place : places_) sum_ = sum_ * 31 + (place += places_[sum_ % kPlaces]);
        const double took = duration<double>(steady_clock::now() - start).count();
        best_ = std::min(best_, took);
        return took;
    }

  private:
    static constexpr std::size_t kPlaces = 1 << 14;
    std::array<std::uint32_t, kPlaces> places_{};
    std::uint32_t sum_ = 1;
    double best_ = 1;
};

}  // namespace

void tell_holds(rt::Machine& machine, GameLib& app, double limit, std::ostream& out) {
    machine.host.measured = [&, limit, loading = false, phase = 0,
                             slowness = Slowness()](double work) mutable {
        const int before = std::exchange(phase, app.gamPha);
        const bool told = std::exchange(loading, app.sys->host->loading);
        // Runs on fast frames too, so that `best_` is already known when a slow one comes.
        slowness.measure();
        // The raw time is tested first, which spares ordinary frames the 20 runs. With a limit of
        // 30, 60 ms at slowness 1.5 is reported as 40 ms.
        if (work < limit || (work /= slowness.now()) < limit) return;
        out << "hold " << std::lround(work) << " ms" << (told ? ", loading" : "") << ": frame "
            << machine.scene.clock.frame << ", phase " << before << " to " << phase << ", map "
            << get(app, place::map) << ", " << open_screens(app) << std::endl;
    };
}

}  // namespace seirinki
