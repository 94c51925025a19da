#include "effects/effect_parts.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "battle/positions.h"
#include "battle/view/colours.h"
#include "common/easing.h"
#include "effects/fighters.h"
#include "effects/shown_effect.h"
#include "render/models.h"
#include "state/game_lib.h"

namespace seirinki {

void Flight::start() {
    const ShownEffect* effect = object().above<ShownEffect>();
    from_ = to_ = object().world_position();
    if (!effect || !effect->app) return;
    const int other = way == Way::to_party ? 0 : effect->actor;
    (way == Way::there ? from_ : to_) = middle_of(*effect->app, other).value_or(to_);
    object().set_world_position(from_);
}

void Flight::late_update() {
    const ShownEffect* effect = object().above<ShownEffect>();
    if (!effect) return;
    const float share = std::clamp((effect->time() - at) / lasts, 0.0f, 1.0f);
    rt::Vec3 place = from_ + (to_ - from_) * share;
    place.y += arc * std::sin(share * std::numbers::pi_v<float>);
    object().set_world_position(place);
}

void OnGround::start() {
    const ShownEffect* effect = object().above<ShownEffect>();
    if (!effect || !effect->app) return;
    rt::Vec3 ground = object().world_position();
    ground.y = 0;
    object().set_world_position(feet_of(*effect->app, effect->target).value_or(ground));
}

void Follower::late_update() {
    const ShownEffect* effect = object().above<ShownEffect>();
    if (!effect || !effect->app) return;
    const int battler = actor ? effect->actor : effect->target;
    if (battler < 0) return;
    const int slot = BtlChrObjIdxGet(*effect->app, battler);
    const rt::Object* part = ObjBoneTransGet(*effect->app, slot, bone);
    if (!part) part = model_object(*effect->app, slot);
    if (part) object().set_world_position(part->world_position());
}

rt::Vec3 FighterMotion::goal(const ShownEffect& effect) const {
    if (where == Where::aside) return home_ + by;
    const int target = actor ? effect.target : effect.actor;
    const auto there = where == Where::target ? feet_of(*effect.app, target) : std::nullopt;
    if (!there) return home_;
    constexpr float kReach = 1.8f, kNearer = 0.1f;
    return *there + rt::Vec3(home_.x > there->x ? kReach : -kReach, 0, kNearer);
}

void FighterMotion::tint(float share) const {
    const auto& own = app_->btl_chr_col[static_cast<std::size_t>(battler_)];
    const rt::Vec3 usual(own[0], own[1], own[2]);
    const float opacity = app_->btl_chr_alpha_now[static_cast<std::size_t>(battler_)];
    g3d_col_set_chr_sub(*app_, battler_, Colour(usual + (by - usual) * share, opacity));
}

const FighterMotion* FighterMotion::under_way() const {
    rt::Object* all = object().parent();
    while (all && all->parent()) all = all->parent();
    if (!all) return nullptr;
    for (const FighterMotion* other : all->all<FighterMotion>()) {
        if (other != this && other->model_ == model_) return other;
    }
    return nullptr;
}

void FighterMotion::late_update() {
    const ShownEffect* effect = object().above<ShownEffect>();
    if (!effect || !effect->app || effect->time() <= at) return;
    if (actor && !effect->leads) return;  // there are as many targets as effects, but one actor
    if (!actor && effect->misses && at >= effect->plan->hits) return;
    if (!model_) {
        app_ = effect->app;
        battler_ = actor ? effect->actor : effect->target;
        if (battler_ < 0) return set_on(false);
        model_ = model_object(*app_, BtlChrObjIdxGet(*app_, battler_));
        if (!model_) return set_on(false);
        from_ = model_->position();
        home_ = feet_of(*app_, battler_, Feet::at_home).value_or(from_);
        turn_ = model_->rotation();
        size_ = model_->scale();
        if (const FighterMotion* other = under_way()) {
            turn_ = other->turn_;
            size_ = other->size_;
        }
    }
    const float share = lasts > 0 ? std::min((effect->time() - at) / lasts, 1.0f) : 1;
    const float eased = Easing::CubicOut(share, 1, 0, 1);
    if (kind == Kind::goes) model_->set_position(from_ + (goal(*effect) - from_) * eased);
    if (kind == Kind::turns) model_->set_rotation(turn_ * rt::quat_of_euler(by * share));
    if (kind == Kind::grows) model_->set_scale(size_ * (1.0f + (by - 1.0f) * eased));
    if (kind == Kind::tints) tint(std::sin(share * std::numbers::pi_v<float>));
    if (share >= 1) set_on(false);
}

void FighterMotion::destroyed() {
    if (!model_) return;
    if (kind == Kind::goes) {  // which may be another place by now
        model_->set_position(feet_of(*app_, battler_, Feet::at_home).value_or(home_));
    }
    if (kind == Kind::turns) model_->set_rotation(turn_);
    if (kind == Kind::grows) model_->set_scale(size_);
    if (kind == Kind::tints) tint(0);
}

}  // namespace seirinki
