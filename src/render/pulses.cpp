#include "render/pulses.h"

#include <cmath>

#include "common/fixed_point.h"
#include "data/engine/keys.h"
#include "render/render_state.h"

namespace seirinki {
namespace {

/// Returns a value that falls from `max` by `num` and rises again, following half a sine wave of 91
/// steps.
int half_sine_fall(int max, int num, int step) {
    const int t = (step % 91 + 91) % 91;
    return max - static_cast<int>((num + 1) * (static_cast<std::int64_t>(sin_get(t * 2))) / 65536);
}

}  // namespace

int gpad_col_par_get(const GameLib& app) {
    const int steps = SYSDAT::b_col_par_tbl.size() - 1;  // the last entry is an end marker
    return SYSDAT::b_col_par_tbl[app.sysTim / 2 % steps];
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
