/*
 * Ties particle effects to the motions of the model in one slot. `add_motion_effects` puts a
 * component on the object that holds the slot's animator. Whenever a state is entered, the
 * component removes the effect of the previous state and, during a battle, creates the one that
 * the effect library lists under the new state's name. It therefore holds at most one effect at a
 * time, and removes that one when it is destroyed itself.
 */
#include "battle/view/motion_effects.h"

#include <utility>

#include "battle/positions.h"
#include "effects/effect_book.h"
#include "effects/effect_parts.h"
#include "effects/requests.h"
#include "effects/shown_effect.h"
#include "render/models.h"
#include "runtime/animator.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

class MotionEffects : public rt::Component, public rt::StateListener {
  public:
    MotionEffects(GameLib& app, int slot) : app_(app), slot_(slot) {}

    void on_state_entered(rt::Animator&, const rt::AnimatorPlan::State& state) override {
        // Comes before the early returns, so that a motion without an effect still ends the
        // previous one.
        if (effect_) effect_->destroy();
        effect_ = nullptr;
        const EffectLibrary* library = effect_library(app_);
        const MotionEffect* motion_effect = library ? library->motion_effect(state.name) : nullptr;
        if (!motion_effect || !app_.sys->game_btl_flg) return;
        // Motions advance at the end of a frame, when `cam_layer` is no longer the layer of the
        // battlers. The effect has to be created on that layer.
        const auto previous_layer = std::exchange(app_.sys->cam_layer, object().layer());
        rt::Object* effect =
            efe_particle_set_sub(app_, motion_effect->effect_id, object().world_position());
        // Restored before the null check, so that a failed creation can't leave the wrong layer
        // set.
        app_.sys->cam_layer = previous_layer;
        if (!effect) return;
        effect->get<EffectPlayer>()->target = battler();
        effect->add<BoneFollower>().bone = motion_effect->bone;
        effect_ = effect;
    }

  protected:
    void on_destroyed() override {
        if (effect_) effect_->destroy();
    }

  private:
    // Searches the battlers for the one whose model is in `slot_`; -1 if there is none.
    int battler() const {
        for (int idx = 0; idx < app_.btl_chr_max; ++idx) {
            if (BtlChrObjIdxGet(app_, idx) == slot_) return idx;
        }
        return -1;
    }

    GameLib& app_;
    int slot_;
    rt::Handle<rt::Object> effect_;
};

}  // namespace

void add_motion_effects(GameLib& app, int slot) {
    if (rt::Animator* animator = model_animator(app, slot)) {
        animator->object().add(std::make_unique<MotionEffects>(app, slot));
    }
}

}  // namespace seirinki
