#include "effects/shown_effect.h"

#include <algorithm>
#include <utility>

#include "effects/battle_effects.h"
#include "effects/effect_parts.h"
#include "effects/fighters.h"
#include "runtime/particles.h"

namespace seirinki {

bool ShownEffect::loops() const {
    return std::ranges::any_of(object().all<rt::Particles>(),
                               [](const rt::Particles* one) { return one->style->loop; });
}

void ShownEffect::bend_time(float speed, float seconds) {
    scene().clock.scale = speed;
    bent_ = {speed, seconds, seconds};
}

void ShownEffect::run_clock() {
    // The fraction of the duration, at its end, in which the clock returns to normal speed.
    constexpr float kReturns = 0.4f;
    if (bent_.left <= 0) return;
    bent_.left -= scene().clock.real_delta * (pace ? *pace : 1);
    const float held = std::clamp(bent_.left / (bent_.seconds * kReturns), 0.0f, 1.0f);
    const float bend = bent_.speed > 0 ? held * held * (3 - 2 * held) : 1;
    scene().clock.scale = bent_.left > 0 ? 1 + (bent_.speed - 1) * bend : 1;
}

void ShownEffect::start() {
    particles_ = object().all<rt::Particles>();
    if (app && !Rich::shows(*app)) {
        std::erase_if(particles_, [](rt::Particles* one) {
            if (!one->object().above<Rich>()) return false;
            one->set_on(false);
            return true;
        });
    }
    if (misses) {
        std::erase_if(particles_, [&](rt::Particles* one) {
            if (one->style->delay < plan->hits) return false;
            one->set_on(false);
            return true;
        });
    }
    for (rt::Particles* one : particles_) {
        // The battle waits at most this many seconds for a particle to disappear.
        constexpr float kDying = 0.3f;
        // Fraction of a particle's lifetime after which it has faded so far that it no longer seems
        // to hurt the target.
        constexpr float kSeen = 0.7f;
        const rt::ParticleStyle& style = *one->style;
        const float throws = style.delay + (style.rate > 0 ? style.emits : 0);
        busy_until_ = std::max(busy_until_, throws + std::min(style.life.high, kDying));
        burns_until_ = std::max(burns_until_, throws + style.life.high * kSeen);
        one->pause(false);
    }
    for (const auto* motion : object().all<FighterMotion>()) {
        busy_until_ = std::max(busy_until_, motion->at + motion->lasts);
    }
    for (auto* renderer : object().all<rt::Renderer>()) {
        painted_.push_back({renderer, renderer->sort_order});
    }
    const bool calm = app && effects_are_light(*app);
    for (const Cue& cue : plan->cues) {
        busy_until_ = std::max(busy_until_, cue.at);
        const bool happens = (leads || cue.of_target) && !(misses && cue.at >= plan->hits) &&
                             !(calm && cue.restless);
        cues_.push_back(happens ? Run::waits : Run::over);
    }
}

float ShownEffect::passed() const { return scene().clock.delta * (pace ? *pace : 1); }

void ShownEffect::begin() {
    begun_ = true;
    for (rt::Particles* one : particles_) one->play(false);
}

void ShownEffect::update() {
    run_clock();
    if (wait > 0) wait -= passed();
    if (wait > 0) return;
    if (!begun_) begin();
    for (rt::Particles* one : particles_) one->speed = pace ? *pace : 1;
    follow_cues();
    if (plan->hits > 0 && time_ >= plan->hits && lands) std::exchange(lands, nullptr)();
    time_ += passed();
    if (!is_over()) return;
    if (ends) std::exchange(ends, nullptr)();
    object().destroy();
}

void ShownEffect::late_update() {
    if (!app) return;
    for (const Painted& painted : painted_) {
        paint_effect(*this, *painted.renderer, painted.order);
    }
}

void ShownEffect::destroyed() {
    for (std::size_t i = 0; i < cues_.size(); ++i) finish(i);
    if (bent_.left > 0) scene().clock.scale = 1;
}

void ShownEffect::follow_cues() {
    for (std::size_t i = 0; i < cues_.size(); ++i) {
        const Cue& cue = plan->cues[i];
        if (cues_[i] == Run::over || time_ < cue.at) continue;
        if (std::exchange(cues_[i], Run::runs) == Run::waits && cue.begins) cue.begins(*this);
        const float share = cue.lasts > 0 ? std::min((time_ - cue.at) / cue.lasts, 1.0f) : 1;
        if (cue.goes_on) cue.goes_on(*this, share);
        if (share >= 1) finish(i);
    }
}

void ShownEffect::finish(std::size_t cue) {
    const auto& ends = plan->cues[cue].ends;
    if (std::exchange(cues_[cue], Run::over) == Run::runs && ends) ends(*this);
}

bool ShownEffect::is_over() const {
    if (std::ranges::any_of(particles_, [](const auto* one) { return one->alive(false); })) {
        return false;
    }
    if (bent_.left > 0 || std::ranges::count(cues_, Run::over) < std::ssize(cues_)) return false;
    const auto flights = object().all<Flight>();
    return std::ranges::all_of(flights, [&](const Flight* one) { return one->ends() <= time_; });
}

}  // namespace seirinki
