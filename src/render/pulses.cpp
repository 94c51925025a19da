#include "render/pulses.h"

#include <cmath>

#include "common/fixed_point.h"
#include "data/engine/keys.h"
#include "render/render_state.h"

namespace seirinki {
namespace {

/// Returns a value that falls from `max` by `num` + 1 and rises again, following half a sine wave
/// of 91 steps.
int half_sine_fall(int max, int num, int step) {
    constexpr int kSteps = 91, kDegreesPerStep = 2, kSineScale = 65536;
    const int positive_step = (step % kSteps + kSteps) % kSteps;
    const std::int64_t sine = sin_get(positive_step * kDegreesPerStep);
    return max - static_cast<int>((num + 1) * sine / kSineScale);
}

}  // namespace

int gpad_col_par_get(const GameLib& app) {
    constexpr int kFramesPerStep = 2;
    const int steps = SYSDAT::b_col_par_tbl.size() - 1;  // the last entry is an end marker
    return SYSDAT::b_col_par_tbl[app.sysTim / kFramesPerStep % steps];
}

int ping_pong_num_get(const GameLib& app, int max, int num, int spd) {
    if (spd == 0) return half_sine_fall(max, num, 0);
    return half_sine_fall(max, num, app.sysTim / spd);
}

int ping_pong_num_get2(const GameLib& app, int max, int num, int spd) {
    return half_sine_fall(max, num, spd * app.sysTim);
}

int ping_pong_num_getT(const GameLib& app, int max, int num, float spd) {
    if (!app.sys->draw || spd <= 0) return num;
    const int range = max - num;
    const double time = app.sys->draw->scene->clock.now * 2 * range / spd;
    const double phase = std::fmod(time, 2.0 * range);
    return num + static_cast<int>(range - std::abs(phase - range));
}

}  // namespace seirinki
