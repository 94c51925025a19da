#include "render/event_patterns.h"

#include <algorithm>
#include <array>
#include <string>

#include "render/sprite_tables.h"
#include "runtime/log.h"
#include "state/game_system.h"

namespace seirinki::EvePtnCtrl {
namespace {

constexpr int kSpinPattern = 10;

/// The values of `trans_mode` that each animation cycles through.
constexpr std::array<std::array<int, 4>, 3> kRotations{{{}, {0, 3, 2, 1}, {4, 5, 6, 7}}};

EventPattern* find(const GameLib& app, int chr) {
    auto& all = app.sys->event_patterns;
    const auto found = std::ranges::find(all, chr, &EventPattern::chr);
    return found == all.end() ? nullptr : &*found;
}

}  // namespace

void Request(GameLib& app, int chr, int tno, int spd) {
    if (tno < 0 || tno >= static_cast<int>(kRotations.size())) {
        rt::log_once("there is no event animation " + std::to_string(tno));
        return;
    }
    if (tno == 0) return Free(app, chr);
    EventPattern* pattern = find(app, chr);
    if (!pattern) pattern = find(app, -1);
    if (!pattern || chr < 0) return;
    const int step = pattern->step;  // a running spin continues from its current step
    *pattern = {chr, tno, step, spd, spd};
}

void Free(GameLib& app, int chr) {
    if (EventPattern* pattern = find(app, chr)) *pattern = {};
}

void Clear(GameLib& app) { app.sys->event_patterns.fill({}); }

bool IsActive(const GameLib& app, int chr) { return chr >= 0 && find(app, chr); }

std::optional<Pattern> GetPattern(GameLib& app, int chr) {
    const EventPattern* pattern = chr >= 0 ? find(app, chr) : nullptr;
    if (!pattern || chr >= static_cast<int>(app.gchr_image_num.size())) return std::nullopt;
    app.trans_mode = static_cast<std::int16_t>(kRotations[pattern->tno][pattern->step]);
    return Pattern{character_sprite(app.gchr_image_num[chr]).img, kSpinPattern};
}

void Update(GameLib& app) {
    for (EventPattern& pattern : app.sys->event_patterns) {
        if (pattern.chr < 0 || --pattern.cnt > 0) continue;
        pattern.step = (pattern.step + 1) % 4;
        pattern.cnt = pattern.spd;
    }
}

}  // namespace seirinki::EvePtnCtrl
