/*
 * Simulates particle effects and ribbons on the CPU and draws them as meshes that are rebuilt for
 * every draw call. In each frame, `Particles::animate` lets `advance` move the existing particles,
 * remove the expired ones and emit new ones; `draw` then turns each particle into a rectangle.
 * `Trail` records where its object has been and joins these points into a strip. Both write
 * vertices in world space, so they pass an identity matrix to the painter. The lists of colours,
 * tints, scales and widths in a style need at least one entry.
 */
#include "runtime/particles.h"

#include <algorithm>
#include <cmath>
#include <glm/gtc/constants.hpp>

namespace rt {
namespace {

/// Interpolates between evenly spaced values. `fraction` is 0 for the first value and 1 for the
/// last.
template <class T, class Mix>
T interpolate(const std::vector<T>& values, float fraction, Mix mix_two) {
    // Three values and a fraction of 0.75 give index 1.5, which is halfway between the second and
    // the third value.
    const float index = std::clamp(fraction, 0.0f, 1.0f) * static_cast<float>(values.size() - 1);
    const auto first = static_cast<std::size_t>(index);
    // Covers a fraction of 1 and lists with a single value, where there is no next value to mix
    // with.
    if (first + 1 >= values.size()) return values.back();
    return mix_two(values[first], values[first + 1], index - static_cast<float>(first));
}

float interpolate(const std::vector<float>& values, float fraction) {
    return interpolate(values, fraction, [](float a, float b, float t) { return a + (b - a) * t; });
}

Colour interpolate(const std::vector<Colour>& values, float fraction) {
    return interpolate(values, fraction,
                       [](const Colour& a, const Colour& b, float t) { return mix(a, b, t); });
}

/// Returns the part of the texture that shows a particle after this fraction of its lifetime. The
/// animation frames are stored row by row, from the upper left.
Rect texture_cell(const ParticleStyle& style, float fraction) {
    const int count = style.columns * style.rows;
    // With 4 columns, 2 rows and a fraction of 0.7, this is cell 5: column 1 of the lower row, so
    // the result is {0.25, 0, 0.25, 0.5}. The minimum keeps a fraction of 1, or one that rounds up
    // to it, in the last cell.
    const int cell = std::min(static_cast<int>(fraction * static_cast<float>(count)), count - 1);
    const int column = cell % style.columns,
              row_from_bottom = style.rows - 1 - cell / style.columns;
    const float width = 1.0f / static_cast<float>(style.columns),
                height = 1.0f / static_cast<float>(style.rows);
    return {width * static_cast<float>(column), height * static_cast<float>(row_from_bottom), width,
            height};
}

/// Adds a rectangle to a mesh. `right` and `up` lead from its centre to the middle of two sides.
void add_rectangle(Mesh& mesh, const Vec3& centre, const Vec3& right, const Vec3& up,
                   const Rect& uv, const Colour& colour) {
    // Read before the corners are added, so that it is the index of the upper left one. The others
    // follow clockwise, as seen with `right` pointing right and `up` pointing up.
    const auto first = static_cast<std::uint32_t>(mesh.vertices.size());
    mesh.vertices.push_back({centre - right + up, {uv.x, uv.y + uv.h}, colour});
    mesh.vertices.push_back({centre + right + up, {uv.x + uv.w, uv.y + uv.h}, colour});
    mesh.vertices.push_back({centre + right - up, {uv.x + uv.w, uv.y}, colour});
    mesh.vertices.push_back({centre - right - up, {uv.x, uv.y}, colour});
    mesh.add_quad_indices(first);
}

// Applies to each `Particles` component separately. `emit_particle` does nothing once it is
// reached.
constexpr std::size_t kMaxParticles = 10'000;

}  // namespace

// Particles

Particles::Particles(std::shared_ptr<const ParticleStyle> given)
    : style(std::move(given)), material(style->material) {}

// The copy shares the style and the material but starts at time 0 without particles. It is paused
// if the original is.
Particles::Particles(const Particles& other)
    : Renderer(other),
      style(other.style),
      speed(other.speed),
      size(other.size),
      material(other.material),
      playing_(other.playing_) {}

/// Seeds the random numbers with the object's id, so that the same scene always emits the same
/// particles.
void Particles::on_created() { random_.seed(static_cast<std::uint32_t>(object().id())); }

template <class Do>
void Particles::for_each(bool include_children, Do action) {
    action(*this);
    if (!include_children) return;
    for (Particles* below : object().all<Particles>()) {
        // This component has already had its turn above and must not get a second one if the list
        // contains it.
        if (below != this) action(*below);
    }
}

void Particles::play(bool include_children) {
    for_each(include_children, [](Particles& p) {
        // A paused effect that is still emitting continues where it was. One that has finished
        // emitting starts again from time 0, and particles that are still visible stay.
        if (!p.is_emitting()) p.time_ = p.emit_remainder_ = 0;
        p.playing_ = true;
    });
}

void Particles::pause(bool include_children) {
    // Paused particles freeze but are still drawn, because `draw` doesn't look at `playing_`.
    for_each(include_children, [](Particles& p) { p.playing_ = false; });
}

void Particles::replay() {
    constexpr float kFrame = 1.0f / 60;
    constexpr float kLoopSeconds = 3;  // a looping effect may have been playing for minutes
    // Has to be read before the loop below resets `time_`.
    const float until = style->loop ? kLoopSeconds : time_;
    particles_.clear();
    constexpr std::uint32_t kFixedSeed = 1;
    random_.seed(kFixedSeed);
    // The last step is shortened to end at `until`: 0.04 seconds are simulated as two full frames
    // and a step of about 0.007 seconds.
    for (time_ = emit_remainder_ = 0; time_ < until;) advance(std::min(kFrame, until - time_));
}

bool Particles::is_emitting() const {
    // With a rate of 0 there is nothing to emit after the burst, so emission ends with the delay.
    // With a delay of 1 and `emit_seconds` of 2, it ends at 3 seconds if there is a rate,
    // otherwise at 1.
    const float emit_seconds = style->rate > 0 ? style->emit_seconds : 0;
    return style->loop || time_ <= style->delay + emit_seconds;
}

bool Particles::is_alive(bool include_children) const {
    if (is_emitting() || !particles_.empty()) return true;
    if (!include_children) return false;
    const auto below = object().all<Particles>();
    return std::ranges::any_of(
        below, [](const Particles* p) { return p->is_emitting() || !p->particles_.empty(); });
}

void Particles::animate() {
    if (playing_) advance(scene().clock.delta * speed);
}

void Particles::advance(float seconds) {
    // Flat effects orbit in the xy plane, all others parallel to the ground.
    const Quat orbit = glm::angleAxis(glm::radians(style->orbit * seconds),
                                      style->flat ? Vec3(0, 0, 1) : Vec3(0, 1, 0));
    for (Particle& particle : particles_) {
        if (style->orbit != 0) {
            // The velocity turns along with the position, so a particle that flies away from the
            // centre keeps doing so while it orbits.
            particle.position = orbit * particle.position;
            particle.velocity = orbit * particle.velocity;
        }
        particle.age += seconds;
        particle.velocity.y -= style->gravity * seconds;
        // The maximum stops a particle when the step is long. With a drag of 2 and a step of 0.6
        // seconds, the factor would be -0.2, and the particle would fly backwards.
        particle.velocity *= std::max(0.0f, 1 - style->drag * seconds);
        particle.position += particle.velocity * seconds;
        particle.rotation += particle.spin * seconds;
    }
    std::erase_if(particles_,
                  [](const Particle& particle) { return particle.age >= particle.lifetime; });
    // Emitting comes after the movement, so new particles are first drawn at age 0 in their
    // starting place. It must also come before `time_` changes, because `emit` takes `time_` as
    // the start of the step.
    emit(seconds);
    time_ += seconds;
}

void Particles::emit(float seconds) {
    if (!is_emitting()) return;
    // Both times count from the end of the delay. The first burst is due in the one step that
    // begins at or before 0 and ends after it.
    const float before = time_ - style->delay, now = before + seconds;
    if (now <= 0) return;
    // Emit a burst at the start and, if the style loops, again every `emit_seconds`.
    const float cycle = std::max(style->emit_seconds, 1.0f / 60);
    // With a cycle of 2 seconds, a step from 3.99 to 4.01 raises the rounded quotient from 1 to 2
    // and causes a burst. A step that spans several cycles still causes just one.
    const bool is_burst_due =
        before <= 0 || (style->loop && std::floor(now / cycle) > std::floor(before / cycle));
    if (is_burst_due) {
        for (int i = 0; i < style->burst; ++i) emit_particle();
    }
    // Carries fractions over to the next step. A rate of 90 gives 1.5 particles per frame at 60
    // frames per second, so one is emitted in the first frame and two in the second.
    for (emit_remainder_ += style->rate * seconds; emit_remainder_ >= 1; --emit_remainder_)
        emit_particle();
}

float Particles::random_in(const FloatRange& range) {
    // The generator's smallest value isn't 0, so it is subtracted to make the fraction start at 0.
    // A number is drawn even if `low` equals `high`; widening such a range therefore doesn't shift
    // the random numbers that follow.
    const float fraction = static_cast<float>(random_() - random_.min()) /
                           static_cast<float>(random_.max() - random_.min());
    return range.low + (range.high - range.low) * fraction;
}

Vec3 Particles::random_direction() {
    const float spread = glm::radians(style->spread);
    if (style->flat) {
        // The angle is measured from the y axis, so a spread of 0 gives straight up.
        const float angle = random_in({-spread, spread});
        return {std::sin(angle), std::cos(angle), 0};
    }
    // All directions within `spread` are equally likely.
    const float angle = random_in({0, 2 * glm::pi<float>()});
    // Equal ranges of height cover equal areas of a sphere, so the height is picked evenly rather
    // than the angle, which would crowd the directions around "up". A spread of 90 degrees gives
    // heights from 0 to 1, a spread of 180 degrees -1 to 1.
    const float up = random_in({std::cos(spread), 1});
    const float radius = std::sqrt(std::max(0.0f, 1 - up * up));
    return {radius * std::cos(angle), up, radius * std::sin(angle)};
}

void Particles::emit_particle() {
    if (particles_.size() >= kMaxParticles) return;
    const auto random_side = [&] { return random_in({-1, 1}); };
    const Vec3 direction = random_direction();
    // The offset by `radius` and the velocity use the same direction, which makes particles fly
    // outwards from where they start. The lifetime is kept above 0 because `draw` divides by it.
    Particle particle{.position = style->area * Vec3(random_side(), random_side(), random_side()) +
                                  direction * random_in(style->radius),
                      .velocity = direction * random_in(style->speed) +
                                  Vec3(0, random_in(style->upward_speed), 0),
                      .age = 0,
                      .lifetime = std::max(random_in(style->lifetime), 0.001f),
                      .size = random_in(style->size),
                      .rotation = random_in(style->rotation),
                      .spin = random_in(style->spin),
                      .tint = style->tints[random_() % style->tints.size()]};
    if (style->stays_in_world) {
        const Mat4& to_world = object().to_world();
        // The last component is 1 for a position and 0 for a velocity, so that the object's own
        // position is added to the former but not to the latter.
        particle.position = Vec3(to_world * Vec4(particle.position, 1));
        particle.velocity = Vec3(to_world * Vec4(particle.velocity, 0));
    }
    particles_.push_back(particle);
}

/// Stretches a particle's picture along the direction in which it moves.
void Particles::stretch(HalfSides& sides, const Particle& particle, float half_size,
                        const Vec3& view_direction) const {
    const Vec3 velocity = style->stays_in_world
                              ? particle.velocity
                              : Vec3(object().to_world() * Vec4(particle.velocity, 0));
    // Removes the part of the movement that leads towards or away from the camera, as it can't be
    // seen in the picture. This requires a `view_direction` of length 1.
    const Vec3 projected_velocity = velocity - view_direction * glm::dot(velocity, view_direction);
    const float speed = glm::length(projected_velocity);
    // A particle that hardly moves on the screen has no direction to stretch along. It keeps the
    // sides from `draw`, and the division below can't be by zero.
    if (speed <= 0.0001f) return;
    // Replaces the particle's rotation. With a size of 1, a speed of 4 and a stretch of 0.1, half
    // the length is 0.5 + 0.2, so the picture is 1.4 long: its size plus the 0.4 travelled in 0.1
    // seconds.
    sides.up = projected_velocity / speed * (half_size + speed * style->stretch * 0.5f);
    sides.right = glm::normalize(glm::cross(sides.up, view_direction)) * half_size * style->aspect;
}

void Particles::draw(Painter& painter) {
    if (particles_.empty() || !material) return;
    const Painter::View view = painter.view();
    const Mat4& to_world = object().to_world();
    const Vec3 scale = glm::abs(object().world_scale());
    // Uses the largest scale of the three axes, so an unevenly scaled object doesn't distort the
    // pictures. A scale of (1, 2, 1) doubles their size.
    const float unit = std::max({scale.x, scale.y, scale.z}) * size;
    // The determinant is negative if an odd number of axes is flipped. The pictures are then
    // mirrored too, by reversing the right axis.
    const bool mirrored = glm::determinant(glm::mat3(to_world)) < 0;
    const Vec3 right_axis =
        (style->lies_flat ? Vec3(1, 0, 0) : view.right) * (mirrored ? -1.0f : 1.0f);
    const Vec3 up_axis = style->lies_flat ? Vec3(0, 0, 1) : view.up;

    mesh_.clear();
    for (const Particle& particle : particles_) {
        const float fraction = particle.age / particle.lifetime;
        const Vec3 position =
            style->stays_in_world ? particle.position : Vec3(to_world * Vec4(particle.position, 1));
        const float half = particle.size * interpolate(style->scales, fraction) * unit * 0.5f;
        const float angle = glm::radians(particle.rotation);
        // Turns both axes by the particle's rotation. At 90 degrees, `right` points along
        // `up_axis` and `up` against `right_axis`.
        HalfSides sides{
            (right_axis * std::cos(angle) + up_axis * std::sin(angle)) * half * style->aspect,
            (up_axis * std::cos(angle) - right_axis * std::sin(angle)) * half};
        if (style->stretch > 0) stretch(sides, particle, half, view.forward);
        const auto [right, up] = sides;
        const Rect uv = texture_cell(*style, fraction);
        const Colour colour = interpolate(style->colours, fraction) * particle.tint;
        add_rectangle(mesh_, position, right, up, uv, colour);
    }
    mesh_.submeshes = {{0, static_cast<std::uint32_t>(mesh_.indices.size())}};
    painter.draw(mesh_, mesh_.submeshes[0], *material, overrides, Mat4(1));
}

// Trail

void Trail::animate() {
    const float seconds = scene().clock.delta;
    for (Point& point : points_) point.age += seconds;
    std::erase_if(points_, [&](const Point& point) { return point.age >= style->seconds; });
    const Vec3 position = object().world_position();
    // An object at rest adds no points, so its ribbon shortens as the old ones expire. Once the
    // list is empty, one point is added wherever the object is, as the start of the next ribbon.
    if (points_.empty() || glm::distance(points_.back().position, position) >= style->step)
        points_.push_back({position, 0});
}

void Trail::draw(Painter& painter) {
    if (points_.size() < 2 || !style->material) return;
    const Vec3 forward = painter.view().forward;
    const Vec3 scale = glm::abs(object().world_scale());
    // Half of the scale, because `side` leads from the middle of the ribbon to one edge while
    // `widths` holds full widths.
    const float unit = std::max({scale.x, scale.y, scale.z}) * 0.5f;

    mesh_.clear();
    for (std::size_t i = 0; i < points_.size(); ++i) {
        // The direction runs from the previous point to the next one, which smooths the corners.
        // At both ends of the ribbon, the point itself stands in for the missing neighbour.
        const Vec3 direction = points_[std::min(i + 1, points_.size() - 1)].position -
                               points_[i == 0 ? 0 : i - 1].position;
        Vec3 side = glm::cross(direction, forward);
        // The cross product is 0 if the ribbon leads straight towards the camera. Normalising it
        // would divide by zero, so the ribbon has no width there instead.
        if (glm::dot(side, side) > 0) side = glm::normalize(side);
        const float fraction = points_[i].age / style->seconds;
        // With widths of 1 and 0 and a scale of 1, a point at half its lifetime has a width of
        // 0.5, which makes `side` 0.25 long.
        side *= interpolate(style->widths, fraction) * unit;
        const Colour colour = interpolate(style->colours, fraction);
        mesh_.vertices.push_back({points_[i].position + side, {fraction, 1}, colour});
        mesh_.vertices.push_back({points_[i].position - side, {fraction, 0}, colour});
        if (i == 0) continue;
        // Two triangles between the previous point and this one.
        const auto previous = static_cast<std::uint32_t>(mesh_.vertices.size()) - 4;
        // Each point adds two vertices. At the second point there are four, `previous` is 0, and
        // the triangles are 0, 1, 3 and 3, 2, 0.
        mesh_.indices.insert(mesh_.indices.end(), {previous, previous + 1, previous + 3,
                                                   previous + 3, previous + 2, previous});
    }
    mesh_.submeshes = {{0, static_cast<std::uint32_t>(mesh_.indices.size())}};
    painter.draw(mesh_, mesh_.submeshes[0], *style->material, overrides, Mat4(1));
}

}  // namespace rt
