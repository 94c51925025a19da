#pragma once

#include <string>

#include "runtime/scene.h"

namespace seirinki {
struct GameLib;
class ShownEffect;

// Components for parts of an effect. Most move their part while the effect runs; the effect itself
// stays where it was requested.

/// Flies from the acting fighter to the effect's place, from there back to that fighter, or from
/// there to the party's first member; in an arc if `arc` isn't 0.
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

/// Lies at the target's feet, drawn below all figures.
class OnGround : public rt::Component {
  protected:
    void start() override;
};

/// Shown with the highest quality only.
class Rich : public rt::Component {
  public:
    static bool shows(const GameLib& app);
};

/// The light of an effect. Fighters who stand nearer get more of it. All effects together are
/// limited, so that the fighters keep their colours.
class Lamp : public rt::Component {
  public:
    Lamp(rt::Colour colour, float strength) : colour_(colour), strength_(strength) {}
    void place(const ShownEffect& effect);
    void shine(float share);
    void put_out();

  private:
    void show_lit(GameLib& app, const ShownEffect& effect);

    rt::Handle<rt::Object> lit_;  ///< the glow that is visible on the ground and in the air
    rt::Colour colour_;
    float strength_;
};

/// Follows a part of the body of the acting fighter or of the target, at the distance that the
/// effect's file gives the component's object.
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

/// Moves, turns, resizes or tints a fighter. When the effect is over, or cut short, the fighter is
/// exactly as before.
class FighterMotion : public rt::Component {
  public:
    enum class Kind { goes, turns, grows, tints };
    enum class Where { home, target, aside };

    Kind kind = Kind::goes;
    bool actor = true;
    float at = 0, lasts = 0;  ///< seconds
    Where where = Where::aside;
    rt::Vec3 by{0};  ///< by kind: a distance in units, degrees, a factor for the size, or a colour

  protected:
    void late_update() override;
    void destroyed() override;

  private:
    rt::Vec3 goal(const ShownEffect& effect) const;
    void tint(float share) const;
    /// Another motion that is changing the same fighter, and knows how the fighter was before; or
    /// null.
    const FighterMotion* under_way() const;

    GameLib* app_ = nullptr;
    int battler_ = -1;
    rt::Handle<rt::Object> model_;
    rt::Vec3 home_{0}, from_{0}, left_at_{0}, size_{1}, from_size_{1};
    rt::Quat turn_{1, 0, 0, 0};
};

}  // namespace seirinki
