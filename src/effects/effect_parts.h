#pragma once

#include <string>

#include "runtime/scene.h"

namespace seirinki {
struct GameLib;
class ShownEffect;

// Components for the parts of an effect. Most of them move their part while the effect is running.
// The effect itself stays at the position where it was requested.

/// Moves its part between the acting fighter and the effect's position (`there` and `back`), or
/// from the effect's position to the first party member (`to_party`). The path is curved if `arc`
/// isn't 0.
class Flight : public rt::Component {
  public:
    enum class Way { there, back, to_party };

    float at = 0, lasts = 0.3f;  ///< seconds
    Way way = Way::there;
    float arc = 0;

    float ends() const { return at + lasts; }

  protected:
    void start() override;
    void late_update() override;

  private:
    rt::Vec3 from_{0}, to_{0};
};

/// Places its part on the ground at the target's feet, below all fighters.
class OnGround : public rt::Component {
  protected:
    void start() override;
};

/// Marks a part that is only shown at the highest quality.
class Rich : public rt::Component {
  public:
    static bool shows(const GameLib& app);
};

/// The light of an effect. It is stronger on fighters who are closer. The total light of all
/// effects is limited, so that the fighters keep their colours.
class Lamp : public rt::Component {
  public:
    Lamp(rt::Colour colour, float strength) : colour_(colour), strength_(strength) {}
    void place(const ShownEffect& effect);
    void shine(float share);
    void put_out();

  private:
    void show_lit(GameLib& app, const ShownEffect& effect);

    rt::Handle<rt::Object> lit_;  ///< the visible glow on the ground and in the air
    rt::Colour colour_;
    float strength_;
};

/// Follows a bone of the acting fighter or of the target. The position of the component's object in
/// the effect's file is its distance from the bone.
class Follower : public rt::Component {
  public:
    bool actor = false;
    std::string bone;

  protected:
    void start() override;
    void late_update() override;

  private:
    rt::Vec3 aside_{0};
};

/// Moves, turns, resizes or tints a fighter. When the effect ends or is interrupted, the fighter's
/// original state is restored.
class FighterMotion : public rt::Component {
  public:
    enum class Kind { goes, turns, grows, tints };
    enum class Where { home, target, aside };

    Kind kind = Kind::goes;
    bool actor = true;
    float at = 0, lasts = 0;  ///< seconds
    Where where = Where::aside;
    rt::Vec3 by{0};  ///< depends on `kind`: an offset in units, angles in degrees, a size factor,
                     ///< or a colour

  protected:
    void late_update() override;
    void destroyed() override;

  private:
    rt::Vec3 goal(const ShownEffect& effect) const;
    void tint(float share) const;
    /// Returns another motion that is already changing the same fighter, or null if there is none.
    /// That motion has stored the fighter's original state.
    const FighterMotion* under_way() const;

    GameLib* app_ = nullptr;
    int battler_ = -1;
    rt::Handle<rt::Object> model_;
    rt::Vec3 home_{0}, from_{0}, left_at_{0}, size_{1}, from_size_{1};
    rt::Quat turn_{1, 0, 0, 0};
};

}  // namespace seirinki
