/*
 * Runs one shown effect from its delay to the removal of its object. `start` picks the particles
 * and cues that take part and works out how long the effect keeps the battle busy. Then `update`
 * waits, advances `time_`, runs the cues and the hit callback against it, and destroys the object
 * once nothing is left to show. An effect can also change the speed of the scene's clock, which
 * `on_destroyed` restores if the effect is removed early.
 */
#include "effects/shown_effect.h"

#include <algorithm>
#include <utility>

#include "effects/battle_effects.h"
#include "effects/effect_parts.h"
#include "effects/fighters.h"
#include "runtime/particles.h"

namespace seirinki {
namespace {
constexpr bool kWithoutChildren = false;  ///< value for `include_children` of particles
}

// Asks the object and not `particles_`, so the answer doesn't depend on `start` having filled that
// list.
bool EffectPlayer::is_looping() const {
    return std::ranges::any_of(object().all<rt::Particles>(), [](const rt::Particles* particles) {
        return particles->style->loop;
    });
}

// Takes effect at once and replaces a change that is still running; `update_clock` counts it down.
void EffectPlayer::set_clock_speed(float speed, float seconds) {
    scene().clock.scale = speed;
    clock_change_ = {speed, seconds, seconds};
}

void EffectPlayer::update_clock() {
    // The fraction of the duration, at its end, in which the clock returns to normal speed.
    constexpr float kReturnFraction = 0.4f;
    // The clock is shared by the scene. An effect without a change of its own must leave the scale
    // alone, or it would cancel that of another effect.
    if (clock_change_.remaining <= 0) return;
    // Counts in real time: at speed 0 the scaled time stands still, and the change would never
    // end.
    clock_change_.remaining -= scene().clock.real_delta * (time_scale ? *time_scale : 1);
    if (clock_change_.remaining <= 0) {
        scene().clock.scale = 1;
        return;
    }
    const bool is_stopped = clock_change_.speed == 0;
    if (is_stopped) {  // until the end, without a gradual return
        scene().clock.scale = 0;
        return;
    }
    // For a change to speed 0.5 over 1 second, the fraction stays at 1 until 0.4 seconds remain.
    // At 0.2 seconds it is 0.5, the smoothed strength is 0.25 * 2 = 0.5, and the scale is 0.75.
    const float remaining_fraction =
        std::clamp(clock_change_.remaining / (clock_change_.seconds * kReturnFraction), 0.0f, 1.0f);
    const float change_strength =
        remaining_fraction * remaining_fraction * (3 - 2 * remaining_fraction);
    scene().clock.scale = 1 + (clock_change_.speed - 1) * change_strength;
}

void EffectPlayer::start() {
    // Has to come before measuring, so that particles left out don't prolong the effect.
    select_particles();
    measure_particles();
    // Holds the particles back until `wait` is over; `start_particles` plays them.
    for (rt::Particles* particles : particles_) particles->pause(kWithoutChildren);
    for (const auto* motion : object().all<FighterMotion>()) {
        busy_until_ = std::max(busy_until_, motion->start_seconds + motion->duration);
    }
    for (auto* renderer : object().all<rt::Renderer>()) {
        // Keeps the original order, so that `late_update` starts from the same value in each frame
        // and not from its own last result.
        renderers_.push_back({renderer, renderer->sort_order});
    }
    prepare_cues();
}

void EffectPlayer::select_particles() {
    particles_ = object().all<rt::Particles>();
    // Disabled particles also leave `particles_`, so they are neither measured, played nor waited
    // for.
    const auto disable_if = [&](const auto& condition) {
        std::erase_if(particles_, [&](rt::Particles* particles) {
            if (!condition(*particles)) return false;
            particles->set_enabled(false);
            return true;
        });
    };
    if (app && !HighQualityOnly::is_enabled(*app))
        disable_if([](const rt::Particles& particles) {
            return particles.object().above<HighQualityOnly>() != nullptr;
        });
    if (is_miss)
        disable_if([&](const rt::Particles& particles) {
            // With a hit at 0.5 seconds, particles with a delay of 0.4 are kept and those with 0.5
            // are dropped.
            return particles.style->delay >= settings->hit_seconds;
        });
}

void EffectPlayer::measure_particles() {
    for (const rt::Particles* particles : particles_) {
        // The battle waits at most this many seconds for a particle to disappear.
        constexpr float kMaxFadeSeconds = 0.3f;
        // Fraction of a particle's lifetime after which it has faded so far that it no longer seems
        // to hurt the target.
        constexpr float kHurtingFraction = 0.7f;
        const rt::ParticleStyle& style = *particles->style;
        // All times here count from the end of `wait`. With a delay of 0.2, 1 second of emission
        // and lifetimes up to 2 seconds, emission ends at 1.2, the battle waits until 1.5, and the
        // effect hurts until 2.6.
        const float emission_end = style.delay + (style.rate > 0 ? style.emit_seconds : 0);
        busy_until_ =
            std::max(busy_until_, emission_end + std::min(style.lifetime.high, kMaxFadeSeconds));
        hurts_until_ =
            std::max(hurts_until_, emission_end + style.lifetime.high * kHurtingFraction);
    }
}

void EffectPlayer::prepare_cues() {
    const bool is_reduced = app && are_effects_reduced(*app);
    for (const Cue& cue : settings->cues) {
        // Counts the start of a cue but not its duration, and does so even for cues that are
        // skipped below.
        busy_until_ = std::max(busy_until_, cue.start_seconds);
        // An effect that isn't primary only runs the cues meant for each target.
        const bool should_run = (is_primary || cue.per_target) &&
                                !(is_miss && cue.start_seconds >= settings->hit_seconds) &&
                                !(is_reduced && cue.causes_motion);
        // Skipped cues get an entry too, because `cue_states_` and `settings->cues` share their
        // indices.
        cue_states_.push_back(should_run ? CueState::waiting : CueState::finished);
    }
}

float EffectPlayer::time_step() const {
    return scene().clock.delta * (time_scale ? *time_scale : 1);
}

void EffectPlayer::start_particles() {
    has_started_ = true;
    for (rt::Particles* particles : particles_) particles->play(kWithoutChildren);
}

void EffectPlayer::update() {
    // Comes before the check of `wait`, so a change of the clock goes on during the delay.
    update_clock();
    if (wait > 0) wait -= time_step();
    if (wait > 0) return;
    if (!has_started_) start_particles();
    // Set in every frame, so that a new `time_scale` also reaches particles that are already
    // playing.
    for (rt::Particles* particles : particles_) particles->speed = time_scale ? *time_scale : 1;
    update_cues();
    // A `hit_seconds` of 0 means that there is no hit to report.
    const bool has_hit = settings->hit_seconds > 0 && time_ >= settings->hit_seconds;
    if (has_hit && on_hit) std::exchange(on_hit, nullptr)();  // is only called once
    // Advances after the cues, so the first frame runs them at time 0.
    time_ += time_step();
    if (!is_finished()) return;
    // Called while the object still exists, and only at a regular end: `on_destroyed` doesn't call
    // it.
    if (on_end) std::exchange(on_end, nullptr)();
    object().destroy();
}

void EffectPlayer::late_update() {
    if (!app) return;
    for (const SortedRenderer& entry : renderers_) {
        set_effect_order(*this, *entry.renderer, entry.order);
    }
}

void EffectPlayer::on_destroyed() {
    // Gives running cues their `on_end`, so that they can undo what they changed. Waiting cues are
    // just marked as finished.
    for (std::size_t i = 0; i < cue_states_.size(); ++i) finish_cue(i);
    if (clock_change_.remaining > 0) scene().clock.scale = 1;
}

void EffectPlayer::update_cues() {
    for (std::size_t i = 0; i < cue_states_.size(); ++i) {
        const Cue& cue = settings->cues[i];
        if (cue_states_[i] == CueState::finished || time_ < cue.start_seconds) continue;
        const bool is_starting = cue_states_[i] == CueState::waiting;
        cue_states_[i] = CueState::running;
        if (is_starting && cue.on_start) cue.on_start(*this);
        // A cue that starts at 0.5 and lasts 2 seconds is at 0.5 when `time_` is 1.5. The limit
        // makes the last update get exactly 1, even if a frame overshoots. Without a duration, a
        // cue starts, updates and ends in one frame.
        const float progress =
            cue.duration > 0 ? std::min((time_ - cue.start_seconds) / cue.duration, 1.0f) : 1;
        if (cue.on_update) cue.on_update(*this, progress);
        if (progress >= 1) finish_cue(i);
    }
}

void EffectPlayer::finish_cue(std::size_t cue) {
    const auto& on_end = settings->cues[cue].on_end;
    const bool was_running = cue_states_[cue] == CueState::running;
    // Set before the callback, so that finishing the cue again can't call `on_end` twice.
    cue_states_[cue] = CueState::finished;
    if (was_running && on_end) on_end(*this);
}

bool EffectPlayer::is_finished() const {
    const bool are_particles_alive = std::ranges::any_of(
        particles_, [](const auto* particles) { return particles->is_alive(kWithoutChildren); });
    const bool are_cues_finished = std::ranges::all_of(
        cue_states_, [](CueState state) { return state == CueState::finished; });
    // Also waits for the clock, since destroying the object earlier would make the speed jump back
    // to normal.
    if (are_particles_alive || !are_cues_finished || clock_change_.remaining > 0) return false;
    const auto flights = object().all<Flight>();
    return std::ranges::all_of(
        flights, [&](const Flight* flight) { return flight->end_seconds() <= time_; });
}

}  // namespace seirinki
