/*
 * Rebuilds a quad mesh from the elapsed time at each animate() call after the wait. No particle
 * keeps state between calls: its random numbers are hashed from its stream and number, so its path
 * can be computed again for any moment. The object destroys itself at the end unless the look
 * loops. rebuild() makes two index ranges, even if one is empty, in the order of the constructor's
 * two materials.
 */
#include "effects/particles.h"

#include <cmath>
#include <numbers>

#include "render/colours.h"
#include "runtime/scene.h"

namespace seirinki {
namespace {

/// A number from 0 to 1 that belongs to a particle; `what` tells its numbers apart.
float fate(int stream, int particle, int what) {
    // The fields don't overlap while `what` is below 16 and the particle number below 65536.
    // Stream 1, particle 2 and `what` 3 give 1048576 + 32 + 3 = 1048611.
    auto n = static_cast<std::uint32_t>(stream << 20 | particle << 4 | what);
    n = n * 747796405u + 2891336453u;
    n = ((n >> ((n >> 28) + 4)) ^ n) * 277803737u;
    return static_cast<float>((n >> 22 ^ n) & 0xffffffu) / 0x1000000;
}

std::shared_ptr<rt::Material> material(const char* shader, std::shared_ptr<rt::Texture> grains) {
    auto made = std::make_shared<rt::Material>(shader);
    made->set_texture(std::move(grains));
    return made;
}

}  // namespace

Particles::Particles(const EffectLook& look, std::shared_ptr<rt::Texture> grains) : look_(&look) {
    mesh = std::make_shared<rt::Mesh>();
    materials = {material("db0bi1co0", grains), material("db1bi1co0", grains)};
}

void Particles::animate() {
    const float passed = scene().clock.delta * (pace ? *pace : 1);
    // Time left over when the wait ends isn't carried on, so the effect begins at time 0 on the
    // next call.
    if (wait > 0) {
        wait -= passed;
        return;
    }
    if (!std::exchange(begun_, true) && begins) begins();
    rebuild();
    time_ += passed;
    if (look_->loops || time_ <= seconds_of(*look_)) return;
    if (ends) std::exchange(ends, nullptr)();
    object().destroy();
}

/// What covers comes first, light lies over it.
void Particles::rebuild() {
    mesh->clear();
    for (const bool light : {false, true}) {
        const auto first = static_cast<std::uint32_t>(mesh->indices.size());
        for (std::size_t i = 0; i < look_->streams.size(); ++i) {
            if (look_->streams[i].light == light) add(look_->streams[i], static_cast<int>(i));
        }
        mesh->parts.push_back({first, static_cast<std::uint32_t>(mesh->indices.size()) - first});
    }
}

void Particles::add(const Shower& stream, int number) {
    for (int i = 0; i < stream.count; ++i) add_particle(stream, number, i);
}

void Particles::add_particle(const Shower& stream, int number, int particle) {
    const auto chance = [&](int what) { return fate(number, particle, what); };
    // Births are spread evenly: start 1, over 2 and count 4 give 1, 1.5, 2 and 2.5.
    const float born = stream.start + stream.over * static_cast<float>(particle) / stream.count;
    float age = time_ - born;
    // The longer time is the period, so a particle isn't reborn before its life ends. With over 2
    // and life 3, age 7 becomes 1.
    if (look_->loops && age > 0) age = std::fmod(age, std::max(stream.over, stream.life));
    if (age < 0 || age > stream.life) return;

    const float share = age / stream.life;
    const float angle = chance(0) * 2 * std::numbers::pi_v<float>;
    const rt::Vec2 way(std::cos(angle), std::sin(angle));
    const float pace = 0.6f + 0.8f * chance(1);
    // Without the square root, the starting points would crowd at the centre of the disc.
    rt::Vec2 place = way * (stream.around * std::sqrt(chance(2)) + stream.outwards * pace * age);
    place.y += stream.up * pace * age - stream.fall * age * age / 2 - stream.low;

    const float size =
        std::lerp(stream.size, stream.end_size, share) * (0.75f + 0.5f * chance(3)) / 2;
    // Drops point where they fly, other grains turn as they like.
    const bool points = stream.grain == Grain::drop;
    const rt::Vec2 flight = way * stream.outwards + rt::Vec2(0, stream.up - stream.fall * age);
    // Turns the quad's upper edge towards the flight: flying right gives about -90 degrees, and
    // `along` then points right.
    const float turn = points ? std::atan2(-flight.x, flight.y + 0.001f)
                              : (stream.spin == 0 ? 0 : angle) +
                                    stream.spin * age * 6.28f * (chance(4) < 0.5f ? 1 : -1);
    const rt::Vec2 across = rt::Vec2(std::cos(turn), std::sin(turn)) * size;
    const rt::Vec2 along(-across.y, across.x);

    const Colour from = colour_of(stream.colour), to = colour_of(stream.end_colour);
    const Colour now = from + (to - from) * share;
    // Fades in during the first eighth of life and out during the last 40 %: at a share of 0.8,
    // alpha is 0.5.
    const float alpha = std::min({share * 8, (1 - share) * 2.5f, 1.0f});
    const rt::Colour colour{now.r, now.g, now.b, alpha};
    const rt::Rect uv = place_of(stream.grain);

    const auto first = static_cast<std::uint32_t>(mesh->vertices.size());
    const auto corner = [&](float x, float y) {
        mesh->vertices.push_back({rt::Vec3(place + across * x + along * y, 0),
                                  {uv.x + uv.w * (x + 1) / 2, uv.y + uv.h * (y + 1) / 2},
                                  colour});
    };
    corner(-1, 1);
    corner(1, 1);
    corner(1, -1);
    corner(-1, -1);
    mesh->add_quad_indices(first);
}

}  // namespace seirinki
