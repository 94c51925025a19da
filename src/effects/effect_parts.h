#pragma once

#include <string>

#include "runtime/scene.h"

namespace seirinki {
struct GameLib;
class ShownEffect;

// Where parts of an effect are while it runs; the effect itself stays where it was asked for.

/// Flies from whoever acts to the effect's place, back to them, or from there to the party's first;
/// in an arc if it has a height.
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

/// Lies at the feet of the fighter, under all figures.
class OnGround : public rt::Component {
  protected:
    void start() override;
};

/// Shown with the highest quality only.
class Rich : public rt::Component {
  public:
    static bool shows(const GameLib& app);
};

/// The light of an effect. Whoever stands nearer gets more of it, and all effects together leave
/// people their colours.
class Lamp : public rt::Component {
  public:
    Lamp(rt::Colour colour, float strength) : colour_(colour), strength_(strength) {}
    void place(const ShownEffect& effect);
    void shine(float share);
    void put_out();

  private:
    void show_lit(GameLib& app, const ShownEffect& effect);

    rt::Handle<rt::Object> lit_;  ///< what it shows on the ground and in the air
    rt::Colour colour_;
    float strength_;
};

/// Stays on a part of the fighter who acts, or of the target, while that moves; as far beside it
/// as the part's own place says.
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

/// Moves a fighter itself. When the effect is over, or cut short, the fighter is exactly as it was.
class FighterMotion : public rt::Component {
  public:
    enum class Kind { goes, turns, grows, tints };
    enum class Where { home, target, aside };

    Kind kind = Kind::goes;
    bool actor = true;
    float at = 0, lasts = 0;  ///< seconds
    Where where = Where::aside;
    rt::Vec3 by{0};  ///< aside: units; degrees; how many times as large; or a colour

  protected:
    void late_update() override;
    void destroyed() override;

  private:
    rt::Vec3 goal(const ShownEffect& effect) const;
    void tint(float share) const;
    /// Another effect that moves the same fighter, and knows how it was before.
    const FighterMotion* under_way() const;

    GameLib* app_ = nullptr;
    int battler_ = -1;
    rt::Handle<rt::Object> model_;
    rt::Vec3 home_{0}, from_{0}, left_at_{0}, size_{1}, from_size_{1};
    rt::Quat turn_{1, 0, 0, 0};
};

}  // namespace seirinki
