#pragma once

#include <cstdint>
#include <memory>
#include <random>
#include <vector>

#include "runtime/renderer.h"

namespace rt {

/// A range from which a random value is picked.
struct FloatRange {
    float low = 0, high = 0;
};

/// How particles are emitted and how they look. Lengths are in units of the object, and "up" is the
/// object's y axis.
struct ParticleStyle {
    float delay = 0;         ///< seconds before the first particle
    float emit_seconds = 1;  ///< duration in seconds for which particles are emitted at `rate`
    bool loop = false;
    float rate = 0;  ///< particles emitted per second
    /// Particles emitted at once at the start and, if `loop` is set, again every `emit_seconds`.
    int burst = 0;
    FloatRange lifetime{1, 1};  ///< lifetime in seconds
    FloatRange speed{0, 0};
    /// Largest angle between the direction of emission and up, in degrees; 180 = all directions.
    float spread = 0;
    bool flat = false;  ///< particles start and move only in the xy plane
    Vec3 area{0};  ///< particles start at random positions in a box with these half side lengths
    FloatRange radius{0, 0};        ///< start distance from the centre; particles move away from it
    FloatRange upward_speed{0, 0};  ///< upward speed, added to `speed`
    float gravity = 0;              ///< downward acceleration, in units per second squared
    float drag = 0;                 ///< fraction of the speed lost per second
    float orbit = 0;                ///< degrees per second around the centre
    FloatRange size{1, 1};
    float aspect = 1;           ///< width as a fraction of the height
    FloatRange rotation{0, 0};  ///< initial rotation in degrees
    FloatRange spin{0, 0};      ///< rotation speed in degrees per second
    float stretch = 0;  ///< lengthens particles by the distance they travel in this many seconds
    bool lies_flat = false;  ///< particles lie flat on the ground instead of facing the camera
    /// Particles keep their position in the world when the object moves.
    bool stays_in_world = false;
    std::vector<Colour> tints{{}};    ///< each particle gets a random one of these colours
    std::vector<Colour> colours{{}};  ///< colours over the lifetime, multiplied by the tint
    std::vector<float> scales{1};     ///< scale over the lifetime, multiplied by the size
    /// Grid of animation frames in the texture, shown in order over the lifetime.
    int columns = 1, rows = 1;
    std::shared_ptr<Material> material;
};

/// Emits particles and draws them. Functions with the parameter `include_children` also apply to
/// the `Particles` of all objects below, unless it is false.
class Particles : public Renderer {
  public:
    explicit Particles(std::shared_ptr<const ParticleStyle> style);
    Particles(const Particles& other);

    std::shared_ptr<const ParticleStyle> style;
    float speed = 1;                     ///< speed at which the effect runs; 1 = normal
    float size = 1;                      ///< multiplies the sizes of the style
    std::shared_ptr<Material> material;  ///< initially the style's material
    Parameters overrides;                ///< parameters that override the material's

    void play(bool include_children = true);
    void pause(bool include_children = true);

    /// Restarts the effect with a fixed random seed and simulates it up to the time that it had
    /// reached, or for 3 seconds if the style loops. This way, two screenshots of an effect differ
    /// only where its style has changed.
    void replay();

    bool is_playing() const { return playing_; }
    /// Whether particles are still being emitted or are still visible, on this object or below it.
    bool is_alive(bool include_children = true) const;
    float time() const { return time_; }
    std::size_t count() const { return particles_.size(); }

    void draw(Painter& painter) override;

  protected:
    void on_created() override;
    void animate() override;

  private:
    struct Particle {
        Vec3 position, velocity;
        float age, lifetime, size, rotation, spin;
        Colour tint;
    };

    /// Vectors from the centre of a particle's picture to its right and upper edge.
    struct HalfSides {
        Vec3 right, up;
    };

    void stretch(HalfSides& sides, const Particle& particle, float half_size,
                 const Vec3& view_direction) const;
    template <class Do>
    void for_each(bool include_children, Do action);
    void advance(float seconds);
    void emit(float seconds);
    void emit_particle();
    float random_in(const FloatRange& range);
    Vec3 random_direction();
    bool is_emitting() const;

    std::vector<Particle> particles_;
    Mesh mesh_;
    std::minstd_rand random_;
    float time_ = 0;
    /// Fraction of the next particle that `rate` has accumulated so far.
    float emit_remainder_ = 0;
    bool playing_ = true;
};

/// A ribbon that follows the path of a moving object.
class Trail : public Renderer {
  public:
    struct Style {
        float seconds = 0.5f;
        std::vector<float> widths{1, 0};  ///< from the head of the trail to its end
        std::vector<Colour> colours{{}};  ///< from the head of the trail to its end
        float step = 0.02f;               ///< minimum distance between two points of the ribbon
        std::shared_ptr<Material> material;
    };
    explicit Trail(std::shared_ptr<const Style> style) : style(std::move(style)) {}
    Trail(const Trail& other) : Renderer(other), style(other.style) {}

    std::shared_ptr<const Style> style;
    Parameters overrides;  ///< parameters that override the material's

    void draw(Painter& painter) override;

  protected:
    void on_hidden() override { points_.clear(); }
    void animate() override;

  private:
    struct Point {
        Vec3 position;
        float age;
    };

    std::vector<Point> points_;  ///< newest last
    Mesh mesh_;
};

}  // namespace rt
