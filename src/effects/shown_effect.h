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

/// An action of an effect other than emitting particles, such as shaking the camera.
struct Cue {
    float at = 0, lasts = 0;                                 ///< seconds
    std::function<void(ShownEffect&)> begins;                ///< called once, at the start
    std::function<void(ShownEffect&, float share)> goes_on;  ///< every frame; `share` goes 0 to 1
    std::function<void(ShownEffect&)> ends;  ///< also called when the effect is interrupted
    bool of_target = false;                  ///< runs for every target, not once for all targets
    bool restless = false;                   ///< moves the camera or causes flicker
};

/// Where an effect is placed on a fighter.
enum class Stand { centre, feet };

/// The settings in an effect's file that apply to the whole effect.
struct EffectPlan {
    Stand stand = Stand::centre;
    bool covers_all = false;  ///< drawn in front of all fighters
    float hits = 0;  ///< time of the hit in seconds; parts that start at or after this time belong
                     ///< to the hit
    /// When the target's pain animation starts, if that is before the hit; otherwise -1.
    float grips = -1;
    std::vector<Cue> cues;
};

/// Component on the root object of every effect that is shown. Starts the effect after its delay,
/// runs it at the battle's speed, and removes it when the last particle is gone.
class ShownEffect : public rt::Component {
  public:
    std::shared_ptr<EffectPlan> plan = std::make_shared<EffectPlan>();

    // The code that shows the effect sets the fields below.
    GameLib* app = nullptr;
    int actor = -1, target = -1;  ///< battlers, -1 for none
    /// If false, the effect has no sound and doesn't change the clock, the camera or the light.
    bool leads = true;
    bool misses = false;  ///< the attack misses, so the parts of the effect for the hit are skipped
    float wait = 0;       ///< delay in seconds
    const float* pace = nullptr;  ///< speed factor for its time; null = normal speed
    std::function<void()> lands;  ///< called once, when the effect hits
    std::function<void()> ends;   ///< called once, when the effect is over

    float time() const { return time_; }
    bool loops() const;
    /// Whether the effect is still active and not just fading out.
    bool busy() const { return !loops() && time_ < busy_until_; }
    /// Whether its particles still look as if they hurt the target. Towards their end, they only
    /// fade out.
    bool burns() const { return time_ < burns_until_; }
    /// Runs the game's clock at `speed` for `seconds` of real time (shorter if battles are set to
    /// run faster). After slow motion, the clock gradually returns to normal speed.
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
        int order;  ///< its drawing order in the effect's file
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
    } bent_;  ///< its current change to the speed of the clock
    bool begun_ = false;
};

}  // namespace seirinki
