#include "runtime/particles.h"

#include <algorithm>
#include <cmath>
#include <glm/gtc/constants.hpp>

namespace rt {
namespace {

/// Interpolates between evenly spaced values. `share` is 0 for the first value and 1 for the last.
template <class T, class Mix>
T along(const std::vector<T>& values, float share, Mix mix_two) {
    const float place = std::clamp(share, 0.0f, 1.0f) * static_cast<float>(values.size() - 1);
    const auto first = static_cast<std::size_t>(place);
    if (first + 1 >= values.size()) return values.back();
    return mix_two(values[first], values[first + 1], place - static_cast<float>(first));
}

float along(const std::vector<float>& values, float share) {
    return along(values, share, [](float a, float b, float t) { return a + (b - a) * t; });
}

Colour along(const std::vector<Colour>& values, float share) {
    return along(values, share,
                 [](const Colour& a, const Colour& b, float t) { return mix(a, b, t); });
}

constexpr std::size_t kMostThrown = 10'000;

}  // namespace

// Particles

Particles::Particles(std::shared_ptr<const ParticleStyle> given)
    : style(std::move(given)), material(style->material) {}

Particles::Particles(const Particles& other)
    : Renderer(other),
      style(other.style),
      speed(other.speed),
      size(other.size),
      material(other.material),
      playing_(other.playing_) {}

/// Seeds the random numbers with the object's id, so that the same scene always emits the same
/// particles.
void Particles::created() { chance_.seed(static_cast<std::uint32_t>(object().id())); }

template <class Do>
void Particles::each(bool with_all, Do action) {
    action(*this);
    if (!with_all) return;
    for (Particles* below : object().all<Particles>()) {
        if (below != this) action(*below);
    }
}

void Particles::play(bool with_all) {
    each(with_all, [](Particles& p) {
        if (!p.throws()) p.time_ = p.owed_ = 0;
        p.playing_ = true;
    });
}

void Particles::pause(bool with_all) {
    each(with_all, [](Particles& p) { p.playing_ = false; });
}

void Particles::repeat() {
    constexpr float kFrame = 1.0f / 60, kSome = 3;
    const float until = style->loop ? kSome : time_;
    thrown_.clear();
    chance_.seed(1);
    for (time_ = owed_ = 0; time_ < until;) advance(std::min(kFrame, until - time_));
}

bool Particles::throws() const {
    const float lasts = style->rate > 0 ? style->emits : 0;
    return style->loop || time_ <= style->delay + lasts;
}

bool Particles::alive(bool with_all) const {
    if (throws() || !thrown_.empty()) return true;
    if (!with_all) return false;
    const auto below = object().all<Particles>();
    return std::ranges::any_of(
        below, [](const Particles* p) { return p->throws() || !p->thrown_.empty(); });
}

void Particles::animate() {
    if (playing_) advance(scene().clock.delta * speed);
}

void Particles::advance(float seconds) {
    // Flat effects orbit in the xy plane, all others parallel to the ground.
    const Quat whirl = glm::angleAxis(glm::radians(style->orbit * seconds),
                                      style->flat ? Vec3(0, 0, 1) : Vec3(0, 1, 0));
    for (Thrown& one : thrown_) {
        if (style->orbit != 0) {
            one.place = whirl * one.place;
            one.way = whirl * one.way;
        }
        one.age += seconds;
        one.way.y -= style->fall * seconds;
        one.way *= std::max(0.0f, 1 - style->drag * seconds);
        one.place += one.way * seconds;
        one.turn += one.spin * seconds;
    }
    std::erase_if(thrown_, [](const Thrown& one) { return one.age >= one.life; });
    emit(seconds);
    time_ += seconds;
}

void Particles::emit(float seconds) {
    if (!throws()) return;
    const float before = time_ - style->delay, now = before + seconds;
    if (now <= 0) return;
    // Emit a burst at the start and, if the style loops, again every `emits` seconds.
    const float round = std::max(style->emits, 1.0f / 60);
    const bool starts =
        before <= 0 || (style->loop && std::floor(now / round) > std::floor(before / round));
    if (starts) {
        for (int i = 0; i < style->burst; ++i) throw_one();
    }
    for (owed_ += style->rate * seconds; owed_ >= 1; --owed_) throw_one();
}

float Particles::draw_lots(const Between& between) {
    const float share = static_cast<float>(chance_() - chance_.min()) /
                        static_cast<float>(chance_.max() - chance_.min());
    return between.low + (between.high - between.low) * share;
}

Vec3 Particles::draw_way() {
    const float spread = glm::radians(style->spread);
    if (style->flat) {
        const float aside = draw_lots({-spread, spread});
        return {std::sin(aside), std::cos(aside), 0};
    }
    const float around = draw_lots({0, 2 * glm::pi<float>()});
    const float up = draw_lots({std::cos(spread), 1});
    const float out = std::sqrt(std::max(0.0f, 1 - up * up));
    return {out * std::cos(around), up, out * std::sin(around)};
}

void Particles::throw_one() {
    if (thrown_.size() >= kMostThrown) return;
    const auto side = [&] { return draw_lots({-1, 1}); };
    const Vec3 way = draw_way();
    Thrown one{style->area * Vec3(side(), side(), side()) + way * draw_lots(style->radius),
               way * draw_lots(style->speed) + Vec3(0, draw_lots(style->rise), 0),
               0,
               std::max(draw_lots(style->life), 0.001f),
               draw_lots(style->size),
               draw_lots(style->turn),
               draw_lots(style->spin),
               style->tints[chance_() % style->tints.size()]};
    if (style->stays) {
        const Mat4& to_world = object().to_world();
        one.place = Vec3(to_world * Vec4(one.place, 1));
        one.way = Vec3(to_world * Vec4(one.way, 0));
    }
    thrown_.push_back(one);
}

void Particles::draw(Painter& painter) {
    if (thrown_.empty() || !material) return;
    const Painter::View view = painter.view();
    const Mat4& to_world = object().to_world();
    const Vec3 scale = glm::abs(object().world_scale());
    const float unit = std::max({scale.x, scale.y, scale.z}) * size;
    const int cells = style->columns * style->rows;
    const bool mirrored = glm::determinant(glm::mat3(to_world)) < 0;
    const Vec3 across = (style->lies ? Vec3(1, 0, 0) : view.right) * (mirrored ? -1.0f : 1.0f);
    const Vec3 along_it = style->lies ? Vec3(0, 0, 1) : view.up;

    mesh_.clear();
    for (const Thrown& one : thrown_) {
        const float share = one.age / one.life;
        const Vec3 place = style->stays ? one.place : Vec3(to_world * Vec4(one.place, 1));
        const float half = one.size * along(style->grow, share) * unit * 0.5f;
        const float angle = glm::radians(one.turn);
        Vec3 right = (across * std::cos(angle) + along_it * std::sin(angle)) * half;
        Vec3 up = (along_it * std::cos(angle) - across * std::sin(angle)) * half;
        right *= style->wide;
        if (style->stretch > 0) {
            const Vec3 way = style->stays ? one.way : Vec3(to_world * Vec4(one.way, 0));
            const Vec3 flat = way - view.forward * glm::dot(way, view.forward);
            const float speed = glm::length(flat);
            if (speed > 0.0001f) {
                up = flat / speed * (half + speed * style->stretch * 0.5f);
                right = glm::normalize(glm::cross(up, view.forward)) * half * style->wide;
            }
        }
        const int cell = std::min(static_cast<int>(share * static_cast<float>(cells)), cells - 1);
        const Vec2 step(1.0f / static_cast<float>(style->columns),
                        1.0f / static_cast<float>(style->rows));
        const Vec2 low =
            step * Vec2(cell % style->columns, style->rows - 1 - cell / style->columns);
        const Colour colour = along(style->colours, share) * one.tint;
        const auto first = static_cast<std::uint32_t>(mesh_.vertices.size());
        mesh_.vertices.push_back({place - right + up, low + step * Vec2(0, 1), colour});
        mesh_.vertices.push_back({place + right + up, low + step, colour});
        mesh_.vertices.push_back({place + right - up, low + step * Vec2(1, 0), colour});
        mesh_.vertices.push_back({place - right - up, low, colour});
        mesh_.add_quad_indices(first);
    }
    mesh_.parts = {{0, static_cast<std::uint32_t>(mesh_.indices.size())}};
    painter.draw(mesh_, mesh_.parts[0], *material, own, Mat4(1));
}

// Trail

void Trail::animate() {
    const float seconds = scene().clock.delta;
    for (Point& point : points_) point.age += seconds;
    std::erase_if(points_, [&](const Point& point) { return point.age >= style->seconds; });
    const Vec3 here = object().world_position();
    if (points_.empty() || glm::distance(points_.back().place, here) >= style->step)
        points_.push_back({here, 0});
}

void Trail::draw(Painter& painter) {
    if (points_.size() < 2 || !style->material) return;
    const Vec3 forward = painter.view().forward;
    const Vec3 scale = glm::abs(object().world_scale());
    const float unit = std::max({scale.x, scale.y, scale.z}) * 0.5f;

    mesh_.clear();
    for (std::size_t i = 0; i < points_.size(); ++i) {
        const Vec3 way =
            points_[std::min(i + 1, points_.size() - 1)].place - points_[i == 0 ? 0 : i - 1].place;
        Vec3 side = glm::cross(way, forward);
        if (glm::dot(side, side) > 0) side = glm::normalize(side);
        const float share = points_[i].age / style->seconds;
        side *= along(style->width, share) * unit;
        const Colour colour = along(style->colours, share);
        mesh_.vertices.push_back({points_[i].place + side, {share, 1}, colour});
        mesh_.vertices.push_back({points_[i].place - side, {share, 0}, colour});
        if (i == 0) continue;
        const auto last = static_cast<std::uint32_t>(mesh_.vertices.size()) - 4;
        mesh_.indices.insert(mesh_.indices.end(),
                             {last, last + 1, last + 3, last + 3, last + 2, last});
    }
    mesh_.parts = {{0, static_cast<std::uint32_t>(mesh_.indices.size())}};
    painter.draw(mesh_, mesh_.parts[0], *style->material, own, Mat4(1));
}

}  // namespace rt
