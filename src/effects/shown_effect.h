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
class EffectPlayer;

/// An action of an effect other than emitting particles, such as shaking the camera.
struct Cue {
    float start_seconds = 0, duration = 0;        ///< seconds
    std::function<void(EffectPlayer&)> on_start;  ///< called once, at the start
    std::function<void(EffectPlayer&, float progress)>
        on_update;                              ///< every frame; `progress` goes 0 to 1
    std::function<void(EffectPlayer&)> on_end;  ///< also called when the effect is interrupted
    bool per_target = false;                    ///< runs for every target, not once for all targets
    bool causes_motion = false;                 ///< moves the camera or causes flicker
};

/// Where an effect is placed on a fighter.
enum class EffectAnchor { centre, feet };

/// The settings in an effect's file that apply to the whole effect.
struct EffectSettings {
    EffectAnchor anchor = EffectAnchor::centre;
    bool covers_all = false;  ///< drawn in front of all fighters
    float hit_seconds = 0;  ///< time of the hit in seconds; parts that start at or after this time
                            ///< belong to the hit
    /// When the target's pain animation starts, if that is before the hit; otherwise -1.
    float pain_seconds = -1;
    std::vector<Cue> cues;
};

/// Component on the root object of every effect that is shown. Starts the effect after its delay,
/// runs it at the battle's speed, and removes it when the last particle is gone.
class EffectPlayer : public rt::Component {
  public:
    std::shared_ptr<EffectSettings> settings = std::make_shared<EffectSettings>();

    // The code that shows the effect sets the fields below.
    GameLib* app = nullptr;
    int actor = -1, target = -1;  ///< battlers, -1 for none
    /// If false, the effect has no sound and doesn't change the clock, the camera or the light.
    bool is_primary = true;
    /// The attack misses, so the parts of the effect for the hit are skipped.
    bool is_miss = false;
    float wait = 0;                     ///< delay in seconds
    const float* time_scale = nullptr;  ///< speed factor for its time; null = normal speed
    std::function<void()> on_hit;       ///< called once, when the effect hits
    std::function<void()> on_end;       ///< called once, when the effect is over

    float time() const { return time_; }
    bool is_looping() const;
    /// Whether the effect is still active and not just fading out.
    bool is_busy() const { return !is_looping() && time_ < busy_until_; }
    /// Whether its particles still look as if they hurt the target. Towards their end, they only
    /// fade out.
    bool is_hurting() const { return time_ < hurts_until_; }
    /// Runs the game's clock at `speed` for `seconds` of real time (shorter if battles are set to
    /// run faster). After slow motion, the clock gradually returns to normal speed.
    void set_clock_speed(float speed, float seconds);

  protected:
    void start() override;
    void update() override;
    void late_update() override;
    void on_destroyed() override;

  private:
    enum class CueState : char { waiting, running, finished };
    struct SortedRenderer {
        rt::Renderer* renderer;
        int order;  ///< its drawing order in the effect's file
    };

    /// Disables the particles that the settings or a miss leave out.
    void select_particles();
    /// Determines how long the particles keep the battle busy and seem to hurt the target.
    void measure_particles();
    void prepare_cues();
    float time_step() const;
    void update_clock();
    void start_particles();
    void update_cues();
    void finish_cue(std::size_t cue);
    bool is_finished() const;

    std::vector<rt::Particles*> particles_;
    std::vector<SortedRenderer> renderers_;
    std::vector<CueState> cue_states_;  ///< the state of each cue
    float time_ = 0, busy_until_ = 0, hurts_until_ = 0;
    struct {
        float speed = 1, seconds = 0, remaining = 0;
    } clock_change_;  ///< its current change to the speed of the clock
    bool has_started_ = false;
};

}  // namespace seirinki
