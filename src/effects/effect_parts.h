#pragma once

#include <string>

#include "runtime/scene.h"

namespace seirinki {
struct GameLib;
class EffectPlayer;

// Components for the parts of an effect. Most of them move their part while the effect is running.
// The effect itself stays at the position where it was requested.

/// Moves its part between the acting fighter and the effect's position (`from_actor` and
/// `to_actor`), or from the effect's position to the first party member (`to_party`). The path is
/// curved if `arc` isn't 0.
class Flight : public rt::Component {
  public:
    enum class Route { from_actor, to_actor, to_party };

    float start_seconds = 0, duration = 0.3f;  ///< seconds
    Route route = Route::from_actor;
    float arc = 0;

    float end_seconds() const { return start_seconds + duration; }

  protected:
    void start() override;
    void late_update() override;

  private:
    rt::Vec3 start_position_{0}, end_position_{0};
};

/// Places its part on the ground at the target's feet, below all fighters.
class OnGround : public rt::Component {
  protected:
    void start() override;
};

/// Marks a part that is only shown at the highest quality.
class HighQualityOnly : public rt::Component {
  public:
    static bool is_enabled(const GameLib& app);
};

/// The light of an effect. It is stronger on fighters who are closer. The total light of all
/// effects is limited, so that the fighters keep their colours.
class EffectLight : public rt::Component {
  public:
    EffectLight(rt::Colour colour, float strength) : colour_(colour), strength_(strength) {}
    void switch_on(const EffectPlayer& effect);
    /// Sets the brightness as a fraction of the strength.
    void set_brightness(float fraction);
    void switch_off();

  private:
    void show_glow(GameLib& app, const EffectPlayer& effect);

    rt::Handle<rt::Object> glow_;  ///< the visible glow on the ground and in the air
    rt::Colour colour_;
    float strength_;
};

/// Follows a bone of the acting fighter or of the target. The position of the component's object in
/// the effect's file is its distance from the bone.
class BoneFollower : public rt::Component {
  public:
    bool follows_actor = false;
    std::string bone;

  protected:
    void start() override;
    void late_update() override;

  private:
    rt::Vec3 offset_{0};
};

/// Moves, turns, resizes or tints a fighter. When the effect ends or is interrupted, the fighter's
/// original state is restored.
class FighterMotion : public rt::Component {
  public:
    enum class Kind { move, rotate, scale, tint };
    enum class Destination { home, target, offset };

    Kind kind = Kind::move;
    bool moves_actor = true;
    float start_seconds = 0, duration = 0;  ///< seconds
    Destination destination = Destination::offset;
    rt::Vec3 value{0};  ///< depends on `kind`: an offset in units, angles in degrees, a size
                        ///< factor, or a colour

  protected:
    void late_update() override;
    void on_destroyed() override;

  private:
    /// Finds the model of the fighter and stores its original state. If the fighter has no model,
    /// `model_` stays null.
    void attach_to_fighter(const EffectPlayer& effect);
    rt::Vec3 destination_position(const EffectPlayer& effect) const;
    /// Sets the fighter's state at a point of the motion. `progress` is from 0 to 1.
    void apply(const EffectPlayer& effect, float progress);
    void apply_tint(float strength) const;
    /// Returns another motion that is already changing the same fighter, or null if there is none.
    /// That motion has stored the fighter's original state.
    const FighterMotion* find_earlier_motion() const;

    GameLib* app_ = nullptr;
    int battler_ = -1;
    rt::Handle<rt::Object> model_;
    rt::Vec3 home_position_{0}, start_position_{0}, last_position_{0}, original_scale_{1},
        start_scale_{1};
    rt::Quat original_rotation_{1, 0, 0, 0};
};

}  // namespace seirinki
