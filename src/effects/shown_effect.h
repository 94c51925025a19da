#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "runtime/renderer.h"
#include "runtime/scene.h"

namespace rt {
class Particles;
}

namespace seirinki {
struct GameLib;
class ShownEffect;

/// Something that an effect does besides throwing particles, such as shaking the camera.
struct Cue {
    float at = 0, lasts = 0;                                 ///< seconds
    std::function<void(ShownEffect&)> begins;                ///< once
    std::function<void(ShownEffect&, float share)> goes_on;  ///< in every frame, from 0 to 1
    std::function<void(ShownEffect&)> ends;                  ///< also when the effect is cut short
    bool of_target = false;  ///< happens to every target, not once for all
    bool restless = false;   ///< moves the picture or makes it flicker
};

/// Where an effect stands if it belongs to a fighter.
enum class Stand { centre, feet };

/// What an effect's file says about the effect as a whole.
struct EffectPlan {
    Stand stand = Stand::centre;
    bool covers_all = false;  ///< painted over every fighter
    float hits = 0;           ///< when its blow lands, in seconds; what begins then is the hit
    float grips = -1;         ///< when the target begins to suffer, if before the blow; or -1
    std::vector<Cue> cues;
};

/// Sits on the root object of every effect that is shown: starts the effect after its wait, runs it
/// at the battle's speed, and removes it when the last particle is gone.
class ShownEffect : public rt::Component {
  public:
    std::shared_ptr<EffectPlan> plan = std::make_shared<EffectPlan>();

    // The code that shows the effect sets these.
    GameLib* app = nullptr;
    int actor = -1, target = -1;  ///< battlers, -1 for none
    bool leads = true;    ///< if false, it makes no sound and leaves clock, camera and light alone
    bool misses = false;  ///< the attack misses, so the effect leaves out the hit
    float wait = 0;       ///< seconds before it begins
    const float* pace = nullptr;  ///< how fast its time goes; null for the usual speed
    std::function<void()> lands;  ///< once, when its blow lands
    std::function<void()> ends;   ///< once, when it is over

    float time() const { return time_; }
    bool loops() const;
    /// Whether it still does more than fade out.
    bool busy() const { return !loops() && time_ < busy_until_; }
    /// Whether its particles still seem to hurt the target; at their end they only fade.
    bool burns() const { return time_ < burns_until_; }
    /// Runs the game's clock at this speed for some seconds of real time, fewer in a fast battle.
    /// After slow motion the clock returns gradually to its usual speed.
    void bend_time(float speed, float seconds);

  protected:
    void start() override;
    void update() override;
    void late_update() override;
    void destroyed() override;

  private:
    enum class Run : char { waits, runs, over };
    struct Painted {
        rt::Renderer* renderer;
        int order;  ///< the order that the effect's file gives it
    };

    float passed() const;
    void run_clock();
    void begin();
    void follow_cues();
    void finish(std::size_t cue);
    bool is_over() const;

    std::vector<rt::Particles*> particles_;
    std::vector<Painted> painted_;
    std::vector<Run> cues_;  ///< the state of each cue of the plan
    float time_ = 0, busy_until_ = 0, burns_until_ = 0;
    struct {
        float speed = 1, seconds = 0, left = 0;
    } bent_;  ///< what it does to the clock
    bool begun_ = false;
};

}  // namespace seirinki
