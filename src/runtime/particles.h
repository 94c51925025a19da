#pragma once

#include <cstdint>
#include <memory>
#include <random>
#include <vector>

#include "runtime/renderer.h"

namespace rt {

/// The range from which a random value is taken.
struct Between {
    float low = 0, high = 0;
};

/// How particles are thrown and how they look. Lengths are in units of the object, and "up" is the
/// object's own y axis.
struct ParticleStyle {
    float delay = 0;  ///< seconds before the first one
    float emits = 1;  ///< seconds during which `rate` throws them
    bool loop = false;
    float rate = 0;      ///< thrown per second
    int burst = 0;       ///< thrown at once, at the start of each round
    Between life{1, 1};  ///< seconds
    Between speed{0, 0};
    float spread = 0;      ///< degrees away from up; 180 throws them everywhere
    bool flat = false;     ///< they start and fly in the plane of x and y only
    Vec3 area{0};          ///< they start anywhere in a box with these half side lengths
    Between radius{0, 0};  ///< or at this distance from the middle, flying away from it
    Between rise{0, 0};    ///< speed upwards, added to `speed`
    float fall = 0;        ///< speed downwards gained per second
    float drag = 0;        ///< share of speed lost per second
    float orbit = 0;       ///< degrees per second around the middle
    Between size{1, 1};
    float wide = 1;                 ///< their width, as a share of their height
    Between turn{0, 0};             ///< degrees at the start
    Between spin{0, 0};             ///< degrees per second
    float stretch = 0;              ///< lengthens them by the way that they fly in so many seconds
    bool lies = false;              ///< flat on the ground instead of facing the camera
    bool stays = false;             ///< they keep their place in the world when the object moves
    std::vector<Colour> tints{{}};  ///< each particle gets one of them at random
    std::vector<Colour> colours{{}};  ///< over their life, times the tint
    std::vector<float> grow{1};       ///< over their life, times the size
    int columns = 1, rows = 1;  ///< of the picture; its cells are shown in turn over their life
    std::shared_ptr<Material> material;
};

/// Throws particles and draws them. Functions with `with_all` also act on the `Particles` of all
/// objects below, unless it is false.
class Particles : public Renderer {
  public:
    explicit Particles(std::shared_ptr<const ParticleStyle> style);
    Particles(const Particles& other);

    std::shared_ptr<const ParticleStyle> style;
    float speed = 1;                     ///< how fast its time goes
    float size = 1;                      ///< times the style's sizes
    std::shared_ptr<Material> material;  ///< the style's, until it gets another
    Parameters own;                      ///< its own values for the material

    void play(bool with_all = true);
    void pause(bool with_all = true);

    /// Starts anew with a fixed random seed and runs up to the present moment, or for 3 seconds if
    /// the style loops. So two pictures of an effect differ only where its style has changed.
    void repeat();

    bool playing() const { return playing_; }
    /// Whether it still throws particles or any of them are left, here or below.
    bool alive(bool with_all = true) const;
    float time() const { return time_; }
    std::size_t count() const { return thrown_.size(); }

    void draw(Painter& painter) override;

  protected:
    void created() override;
    void animate() override;

  private:
    struct Thrown {
        Vec3 place, way;
        float age, life, size, turn, spin;
        Colour tint;
    };

    template <class Do>
    void each(bool with_all, Do action);
    void advance(float seconds);
    void emit(float seconds);
    void throw_one();
    float draw_lots(const Between& between);
    Vec3 draw_way();
    bool throws() const;

    std::vector<Thrown> thrown_;
    Mesh mesh_;
    std::minstd_rand chance_;
    float time_ = 0;
    float owed_ = 0;  ///< fraction of a particle that `rate` has gathered so far
    bool playing_ = true;
};

/// A ribbon that an object leaves behind where it moves.
class Trail : public Renderer {
  public:
    struct Style {
        float seconds = 0.5f;
        std::vector<float> width{1, 0};   ///< from its head to its end
        std::vector<Colour> colours{{}};  ///< from its head to its end
        float step = 0.02f;               ///< shortest distance between two of its points
        std::shared_ptr<Material> material;
    };
    explicit Trail(std::shared_ptr<const Style> style) : style(std::move(style)) {}
    Trail(const Trail& other) : Renderer(other), style(other.style) {}

    std::shared_ptr<const Style> style;
    Parameters own;  ///< its own values for the material

    void draw(Painter& painter) override;

  protected:
    void hidden() override { points_.clear(); }
    void animate() override;

  private:
    struct Point {
        Vec3 place;
        float age;
    };

    std::vector<Point> points_;  ///< the newest last
    Mesh mesh_;
};

}  // namespace rt
