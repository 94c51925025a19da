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

/// What the file of an effect says about the whole of it.
struct EffectPlan {
    Stand stand = Stand::centre;
    bool covers_all = false;  ///< painted over every fighter
    float hits = 0;           ///< when its blow lands, in seconds; what begins then is the hit
    float grips = -1;         ///< when it already hurts, before its blow lands
    std::vector<Cue> cues;
};

/// Sits on the first object of every effect that is shown: starts it after its wait, lets its time
/// go by the battle's speed, and takes it away when the last particle is gone.
class ShownEffect : public rt::Component {
  public:
    std::shared_ptr<EffectPlan> plan = std::make_shared<EffectPlan>();

    // Whoever shows it fills these in.
    GameLib* app = nullptr;
    int actor = -1, target = -1;  ///< battlers, -1 for none
    bool leads = true;            ///< others are silent and leave clock, camera and light alone
    bool misses = false;          ///< nothing is shown of the hit
    float wait = 0;               ///< seconds before it begins
    const float* pace = nullptr;  ///< how fast its time goes, 1 without one
    std::function<void()> lands;  ///< once, when its blow lands
    std::function<void()> ends;   ///< once, when it is over

    float time() const { return time_; }
    bool loops() const;
    /// Whether it still does more than die down.
    bool busy() const { return !loops() && time_ < busy_until_; }
    /// Whether what it threw is still there to suffer from; the last of it only fades.
    bool burns() const { return time_ < burns_until_; }
    /// Lets the game's clock run at this speed for some seconds of the player's own, fewer in a
    /// fast battle. From a slow one it comes back softly.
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
        int order;  ///< as its file has it
    };

    float passed() const;
    void run_clock();
    void begin();
    void follow_cues();
    void finish(std::size_t cue);
    bool is_over() const;

    std::vector<rt::Particles*> particles_;
    std::vector<Painted> painted_;
    std::vector<Run> cues_;  ///< of the plan
    float time_ = 0, busy_until_ = 0, burns_until_ = 0;
    struct {
        float speed = 1, seconds = 0, left = 0;
    } bent_;  ///< what it does to the clock
    bool begun_ = false;
};

}  // namespace seirinki
