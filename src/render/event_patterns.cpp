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
constexpr int kSteps = 4;         ///< steps of an animation
constexpr int kStop = 0;          ///< value of `tno` that stops an animation
constexpr int kNoCharacter = -1;  ///< value of `chr` in unused entries

/// The values of `trans_mode` that each animation cycles through. The first row is for `kStop`.
constexpr std::array<std::array<int, kSteps>, 3> kRotations{{{}, {0, 3, 2, 1}, {4, 5, 6, 7}}};

EventAnimation* find_animation(const GameLib& app, int chr) {
    auto& all = app.sys->event_animations;
    const auto found = std::ranges::find(all, chr, &EventAnimation::chr);
    return found == all.end() ? nullptr : &*found;
}

}  // namespace

void Request(GameLib& app, int chr, int tno, int spd) {
    if (tno < 0 || tno >= static_cast<int>(kRotations.size())) {
        rt::log_once("there is no event animation " + std::to_string(tno));
        return;
    }
    if (tno == kStop) return Free(app, chr);
    EventAnimation* animation = find_animation(app, chr);
    if (!animation) animation = find_animation(app, kNoCharacter);
    if (!animation || chr < 0) return;
    const int step = animation->step;  // a running spin continues from its current step
    *animation = {chr, tno, step, spd, spd};
}

void Free(GameLib& app, int chr) {
    if (EventAnimation* animation = find_animation(app, chr)) *animation = {};
}

void Clear(GameLib& app) { app.sys->event_animations.fill({}); }

bool IsActive(const GameLib& app, int chr) { return chr >= 0 && find_animation(app, chr); }

/// Also sets `trans_mode`, the rotation with which the caller draws the pattern.
std::optional<Pattern> GetPattern(GameLib& app, int chr) {
    const EventAnimation* animation = chr >= 0 ? find_animation(app, chr) : nullptr;
    if (!animation || chr >= static_cast<int>(app.gchr_image_num.size())) return std::nullopt;
    app.trans_mode = static_cast<std::int16_t>(kRotations[animation->tno][animation->step]);
    return Pattern{character_sprite(app.gchr_image_num[chr]).img, kSpinPattern};
}

void Update(GameLib& app) {
    for (EventAnimation& animation : app.sys->event_animations) {
        if (animation.chr == kNoCharacter) continue;
        --animation.cnt;
        if (animation.cnt > 0) continue;
        animation.step = (animation.step + 1) % kSteps;
        animation.cnt = animation.spd;
    }
}

}  // namespace seirinki::EvePtnCtrl
