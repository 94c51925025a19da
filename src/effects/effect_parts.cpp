/*
 * Moves the parts of a battle effect and changes the fighters it involves. The components that run
 * by themselves look up the `EffectPlayer` above them and read its battlers, and the timed ones
 * also read its clock. Positions that later frames build on are captured in `start()`, or for a
 * `FighterMotion` when it first takes effect, and `late_update()` then sets the state for the
 * current time. `EffectLight` is driven by calls instead: `switch_on` has to come first, as
 * `set_brightness` does nothing without a light. `FighterMotion` writes to models that several
 * motions may share, so it also keeps what it needs to restore them.
 */
#include "effects/effect_parts.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <optional>
#include <utility>

#include "battle/flow/battlers.h"
#include "battle/positions.h"
#include "battle/view/colours.h"
#include "common/easing.h"
#include "effects/battle_effects.h"
#include "effects/effect_book.h"
#include "effects/fighters.h"
#include "effects/requests.h"
#include "effects/shown_effect.h"
#include "render/models.h"
#include "runtime/particles.h"
#include "runtime/renderer.h"
#include "state/game_system.h"
#include "state/picture_quality.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

/// Returns the position of a part relative to its effect.
rt::Vec3 offset_in_effect(const rt::Object& part) {
    // The direct parent counts as the effect, so a part nested deeper gets its distance from the
    // part above it. Without a parent, the distance is 0.
    const rt::Object* effect = part.parent();
    return effect ? part.world_position() - effect->world_position() : rt::Vec3(0);
}

/// Returns the starting point of a flight: in front of the sender's hands, so that it doesn't start
/// in the face.
rt::Vec3 launch_point(const rt::Vec3& sender, const rt::Vec3& goal) {
    constexpr float kMaxForward = 0.6f;
    // A quarter of the way along x, but at most 0.6 in either direction: a goal 2 units away gives
    // 0.5, and one 4 units away gives 0.6.
    const float forward = (goal.x - sender.x) / 4;
    return sender + rt::Vec3(std::clamp(forward, -kMaxForward, kMaxForward), 0, 0);
}

/// Returns the position of the light for an effect on a whole side, relative to the effect.
/// `target` is one of the battlers on that side.
Vec3 side_light_offset(GameLib& app, int target) {
    constexpr int kPartyArea = 0;
    const bool is_on_enemies = target >= app.btl_ply_max;
    // This call has to come before the position is read below, because it selects which area's
    // light position is stored.
    efe_point_light_set(app, kSideCentreLight, is_on_enemies ? kFirstEnemyArea : kPartyArea);
    const Vec3 stored = GetEfePointLightPos(app);
    const auto coordinate = [](float value) {
        return std::abs(value) == kSameAsEffect ? 0 : value;  // this value can be negative, too
    };
    const Vec3 offset(coordinate(stored.x), coordinate(stored.y), coordinate(stored.z));
    // The offset for enemies is stored as seen from their side, so x and z have the opposite sign.
    return is_on_enemies ? Vec3(-offset.x, offset.y, -offset.z) : offset;
}

}  // namespace

void Flight::start() {
    const EffectPlayer* effect = object().above<EffectPlayer>();
    // Both ends begin at the part's own position, and the route then replaces one of them. If the
    // battler has no position, the part therefore has no distance to cover.
    start_position_ = end_position_ = object().world_position();
    if (!effect || !effect->app) return;
    constexpr int kFirstMember = 0;  // stands for the whole party
    const int battler = route == Route::to_party ? kFirstMember : effect->actor;
    if (const auto centre = battler_centre(*effect->app, battler)) {
        // The part's offset is kept at the fighter's end too, so parts that fly together keep
        // their arrangement.
        const rt::Vec3 position = *centre + offset_in_effect(object());
        if (route == Route::from_actor) {
            start_position_ = launch_point(position, end_position_);
        } else {
            end_position_ = position;
        }
    }
    // Places the part at its starting point at once, before the first `late_update()`.
    object().set_world_position(start_position_);
}

void Flight::late_update() {
    const EffectPlayer* effect = object().above<EffectPlayer>();
    if (!effect) return;
    // The clamp holds the part at its start before the flight and at its end afterwards. With a
    // start of 0.2 and a duration of 0.4, a time of 0.3 gives 0.25.
    const float progress = std::clamp((effect->time() - start_seconds) / duration, 0.0f, 1.0f);
    rt::Vec3 position = start_position_ + (end_position_ - start_position_) * progress;
    // The sine is 0 at both ends and 1 halfway, so `arc` is the greatest height added to the
    // straight path.
    position.y += arc * std::sin(progress * std::numbers::pi_v<float>);
    object().set_world_position(position);
}

void OnGround::start() {
    const EffectPlayer* effect = object().above<EffectPlayer>();
    if (!effect || !effect->app) return;
    rt::Vec3 ground = object().world_position();
    // Height 0 below the part is only the fallback for a target without a position. Otherwise the
    // feet replace the whole position, including the part's offset in the effect.
    ground.y = 0;
    ground = feet_position(*effect->app, effect->target).value_or(ground);
    object().set_world_position(ground);
}

bool HighQualityOnly::is_enabled(const GameLib& app) {
    return graphics_quality(app) == GraphicsQuality::high;
}

void EffectLight::switch_on(const EffectPlayer& effect) {
    constexpr float kRange = 9, kSideRange = 26;
    auto* light = object().get<rt::Light>();
    if (!light) light = &object().add<rt::Light>();
    light->colour = colour_;
    // The light stays dark until `set_brightness` is called, and until then takes nothing from the
    // limit shared by all lights.
    light->intensity = 0;
    light->range = effect.settings->covers_all ? kSideRange : kRange;
    if (!effect.app) return;
    Vec3 position = effect.object().world_position();
    if (effect.settings->covers_all) position += side_light_offset(*effect.app, effect.target);
    object().set_world_position(position);
    show_glow(*effect.app, effect);
}

void EffectLight::show_glow(GameLib& app, const EffectPlayer& effect) {
    constexpr float kSideSize = 2.6f;
    EffectLibrary* library = effect_library(app);
    if (!library || graphics_quality(app) == GraphicsQuality::low) return;
    const float size = effect.settings->covers_all ? kSideSize : 1;
    // New effects are shown on the current layer, so switch to that of the effect for a moment.
    const int layer = std::exchange(app.sys->cam_layer, effect.object().layer());
    rt::Object* glow =
        efe_particle_set_sub(app, library->id_of("lit"), effect.object().world_position(),
                             {.size = size, .has_sound = false});
    // Restored before the null check, so that later effects don't end up on this effect's layer if
    // no glow was created.
    app.sys->cam_layer = layer;
    if (!glow) return;
    glow->get<EffectPlayer>()->target = effect.target;
    glow_ = *glow;
}

void EffectLight::switch_off() {
    if (auto* light = object().get<rt::Light>()) light->intensity = 0;
    if (glow_) glow_->destroy();
    // Clearing the handle makes a repeated call harmless and keeps `set_brightness` from using the
    // destroyed glow.
    glow_ = nullptr;
}

void EffectLight::set_brightness(float fraction) {
    constexpr float kMaxIntensity = 0.35f;  // of all lights together
    auto* light = object().get<rt::Light>();
    if (!light) return;
    // This light is left out of the sum, or its own value from the last frame would count against
    // it.
    float other_intensity = 0;
    for (const rt::Light* other : object().scene().running_components<rt::Light>()) {
        if (other != light) other_intensity += other->intensity;
    }
    // The light gets only what the others leave over. If they add up to 0.25 and this one wants
    // 0.3 * 0.5 = 0.15, it gets 0.1. The inner `max` keeps the upper bound from falling below 0.
    light->intensity =
        std::clamp(strength_ * fraction, 0.0f, std::max(kMaxIntensity - other_intensity, 0.0f));
    if (!glow_) return;
    // Based on the strength and not on the limited intensity, so the glow stays visible even when
    // other lights have used up the limit.
    const float opacity = std::min(strength_ / kMaxIntensity, 1.0f) * fraction;
    for (auto* part : glow_->all<rt::Particles>())
        part->overrides.set("_Color", rt::Colour{colour_.r, colour_.g, colour_.b, opacity});
}

// Measured once, before the part starts to follow the bone. Measuring it again later would include
// the movement itself.
void BoneFollower::start() { offset_ = offset_in_effect(object()); }

void BoneFollower::late_update() {
    const EffectPlayer* effect = object().above<EffectPlayer>();
    if (!effect || !effect->app) return;
    const int battler = follows_actor ? effect->actor : effect->target;
    if (battler < 0) return;
    const int slot = BtlChrObjIdxGet(*effect->app, battler);
    const rt::Object* part = ObjBoneTransGet(*effect->app, slot, bone);
    // If the bone isn't found, the part follows the model as a whole. Without a model, it stays
    // where it is.
    if (!part) part = model_object(*effect->app, slot);
    if (part) object().set_world_position(part->world_position() + offset_);
}

rt::Vec3 FighterMotion::destination_position(const EffectPlayer& effect) const {
    // The offset counts from the fighter's home position, not from where the motion starts, so
    // consecutive moves don't add up.
    if (destination == Destination::offset) return home_position_ + value;
    if (destination == Destination::home) return home_position_;
    const int target = moves_actor ? effect.target : effect.actor;
    const std::optional<rt::Vec3> target_feet = feet_position(*effect.app, target);
    if (!target_feet) return home_position_;  // the battler has no position
    constexpr float kDistance = 1.8f, kDepthOffset = 0.1f;
    // Stops 1.8 units short of the other fighter, on the side where home is. With home at x = -2
    // and the target at x = 3, the fighter goes to x = 1.2.
    return *target_feet +
           rt::Vec3(home_position_.x > target_feet->x ? kDistance : -kDistance, 0, kDepthOffset);
}

void FighterMotion::apply_tint(float strength) const {
    const auto& own = app_->btl_chr_col[battler_];
    // Strength 0 gives the fighter's own colour and 1 the full tint. The current opacity is passed
    // on unchanged, so a tint doesn't disturb a fade.
    const rt::Vec3 normal(own[0], own[1], own[2]), &tint = value;
    const float opacity = app_->btl_chr_alpha_now[battler_];
    g3d_col_set_chr_sub(*app_, battler_, Colour(normal + (tint - normal) * strength, opacity));
}

const FighterMotion* FighterMotion::find_earlier_motion() const {
    rt::Object* root = object().parent();
    while (root && root->parent()) root = root->parent();
    if (!root) return nullptr;
    for (const FighterMotion* other : root->all<FighterMotion>()) {
        // Motions that haven't begun have no model and can't match. Any match will do, because
        // each motion takes over the original state from an earlier one when it attaches.
        if (other != this && other->model_ == model_) return other;
    }
    return nullptr;
}

void FighterMotion::attach_to_fighter(const EffectPlayer& effect) {
    app_ = effect.app;
    battler_ = moves_actor ? effect.actor : effect.target;
    if (battler_ < 0) return;
    model_ = model_object(*app_, BtlChrObjIdxGet(*app_, battler_));
    if (!model_) return;
    start_position_ = model_->position();
    home_position_ = feet_position(*app_, battler_, PositionKind::home).value_or(start_position_);
    original_rotation_ = model_->rotation();
    // `start_scale_` keeps the current size even if the original is replaced below. For a fighter
    // of original size 1 who is now at 1.5, a factor of 2 leads from 1.5 to 2, not to 3.
    original_scale_ = start_scale_ = model_->scale();
    // An earlier motion may already have changed the fighter, but knows the original state.
    if (const FighterMotion* other = find_earlier_motion()) {
        original_rotation_ = other->original_rotation_;
        original_scale_ = other->original_scale_;
    }
}

void FighterMotion::late_update() {
    const EffectPlayer* effect = object().above<EffectPlayer>();
    if (!effect || !effect->app || effect->time() <= start_seconds) return;
    // Each target has its own copy of the effect, but there is only one actor to move.
    if (moves_actor && !effect->is_primary) return;
    // A target that was missed doesn't react to the hit.
    if (!moves_actor && effect->is_miss && start_seconds >= effect->settings->hit_seconds) return;
    // Attaching waits until the motion begins, so that the starting state includes what earlier
    // motions have done by then.
    if (!model_) attach_to_fighter(*effect);
    if (!model_) return set_enabled(false);
    // A motion without a duration is complete in its first frame, which also avoids a division by
    // zero.
    const float progress =
        duration > 0 ? std::min((effect->time() - start_seconds) / duration, 1.0f) : 1;
    apply(*effect, progress);
    // Disabled only after the final state has been applied. The fighter stays in that state until
    // `on_destroyed()`, and later motions can take over.
    if (progress >= 1) set_enabled(false);
}

void FighterMotion::apply(const EffectPlayer& effect, float progress) {
    const float eased_progress = Easing::CubicOut(progress, 1, 0, 1);
    switch (kind) {
        case Kind::move: {
            // The destination is worked out again in each frame, so the path adapts if the other
            // fighter moves.
            const rt::Vec3 path = destination_position(effect) - start_position_;
            model_->set_position(start_position_ + path * eased_progress);
            // Read back from the model, so that `on_destroyed()` can tell by an exact comparison
            // whether anything else has moved the fighter.
            last_position_ = model_->position();
            return;
        }
        case Kind::rotate: {
            // The angles are scaled, not the finished rotation, so 360 degrees makes a full turn
            // at constant speed instead of none.
            const rt::Vec3 degrees = value * progress;
            return model_->set_rotation(original_rotation_ * rt::quat_of_euler(degrees));
        }
        case Kind::scale: {
            const rt::Vec3 final_scale = original_scale_ * value;
            const rt::Vec3 growth = (final_scale - start_scale_) * eased_progress;
            return model_->set_scale(start_scale_ + growth);
        }
        case Kind::tint:
            // The tint is strongest halfway and has faded again at the end.
            return apply_tint(std::sin(progress * std::numbers::pi_v<float>));
    }
}

void FighterMotion::on_destroyed() {
    // A motion that never attached has changed nothing, and `app_` may still be null.
    if (!model_) return;
    // Don't move the fighter back if something else has moved the fighter in the meantime. The
    // fighter's default position may also have changed.
    if (kind == Kind::move && model_->position() == last_position_) {
        model_->set_position(
            feet_position(*app_, battler_, PositionKind::home).value_or(home_position_));
    }
    // The original state dates from before the first motion, so a motion that was interrupted
    // halfway is undone completely.
    if (kind == Kind::rotate) model_->set_rotation(original_rotation_);
    if (kind == Kind::scale) model_->set_scale(original_scale_);
    if (kind == Kind::tint) apply_tint(0);
}

}  // namespace seirinki
