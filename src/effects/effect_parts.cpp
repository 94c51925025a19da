#include "effects/effect_parts.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>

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
#include "state/save_map.h"

namespace seirinki {
namespace {

/// Returns the position of a part relative to its effect.
rt::Vec3 own_place(const rt::Object& part) {
    const rt::Object* effect = part.parent();
    return effect ? part.world_position() - effect->world_position() : rt::Vec3(0);
}

/// Returns the starting point of a flight: in front of the sender's hands, so that it doesn't start
/// in the face.
rt::Vec3 before(const rt::Vec3& sender, const rt::Vec3& goal) {
    constexpr float kBefore = 0.6f;
    const float way = (goal.x - sender.x) / 4;
    return sender + rt::Vec3(std::clamp(way, -kBefore, kBefore), 0, 0);
}

}  // namespace

void Flight::start() {
    const ShownEffect* effect = object().above<ShownEffect>();
    from_ = to_ = object().world_position();
    if (!effect || !effect->app) return;
    const int other = way == Way::to_party ? 0 : effect->actor;
    if (const auto middle = middle_of(*effect->app, other)) {
        const rt::Vec3 place = *middle + own_place(object());
        if (way == Way::there) {
            from_ = before(place, to_);
        } else {
            to_ = place;
        }
    }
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
    ground = feet_of(*effect->app, effect->target).value_or(ground);
    object().set_world_position(ground);
}

bool Rich::shows(const GameLib& app) { return picture_quality(app) == PictureQuality::high; }

void Lamp::place(const ShownEffect& effect) {
    constexpr float kReach = 9, kReachOfSide = 26;
    auto* light = object().get<rt::Light>();
    if (!light) light = &object().add<rt::Light>();
    light->colour = colour_;
    light->intensity = 0;
    light->range = effect.plan->covers_all ? kReachOfSide : kReach;
    if (!effect.app) return;
    GameLib& app = *effect.app;
    const bool enemies = effect.target >= app.btl_ply_max;
    constexpr int kParty = 0, kEnemies = 18;
    efe_point_light_set(app, effect.plan->covers_all ? kLitSide : -1, enemies ? kEnemies : kParty);
    Vec3 place = effect.object().world_position();
    if (effect.plan->covers_all) {
        // In the table for enemies, x and z have the opposite sign.
        const Vec3 away = GetEfePointLightPos(app) * Vec3(enemies ? -1 : 1, 1, enemies ? -1 : 1);
        if (std::abs(away.x) != kOwnPlace) place.x += away.x;
        if (std::abs(away.y) != kOwnPlace) place.y += away.y;
        if (std::abs(away.z) != kOwnPlace) place.z += away.z;
    }
    object().set_world_position(place);
    show_lit(app, effect);
}

void Lamp::show_lit(GameLib& app, const ShownEffect& effect) {
    constexpr float kOfSide = 2.6f;
    EffectBook* book = effect_book(app);
    if (!book || picture_quality(app) == PictureQuality::low) return;
    const float size = effect.plan->covers_all ? kOfSide : 1;
    const int layer = std::exchange(app.sys->cam_layer, effect.object().layer());
    rt::Object* lit =
        efe_particle_set_sub(app, book->number_of("lit"), effect.object().world_position(),
                             {.size = size, .sounds = false});
    app.sys->cam_layer = layer;
    if (!lit) return;
    lit->get<ShownEffect>()->target = effect.target;
    lit_ = *lit;
}

void Lamp::put_out() {
    if (auto* light = object().get<rt::Light>()) light->intensity = 0;
    if (lit_) lit_->destroy();
    lit_ = nullptr;
}

void Lamp::shine(float share) {
    constexpr float kMost = 0.35f;
    auto* light = object().get<rt::Light>();
    if (!light) return;
    float others = 0;
    for (const rt::Light* other : object().scene().running<rt::Light>()) {
        if (other != light) others += other->intensity;
    }
    light->intensity = std::clamp(strength_ * share, 0.0f, std::max(kMost - others, 0.0f));
    if (!lit_) return;
    const float seen = std::min(strength_ / kMost, 1.0f) * share;
    for (auto* part : lit_->all<rt::Particles>())
        part->own.set("_Color", rt::Colour{colour_.r, colour_.g, colour_.b, seen});
}

void Follower::start() { aside_ = own_place(object()); }

void Follower::late_update() {
    const ShownEffect* effect = object().above<ShownEffect>();
    if (!effect || !effect->app) return;
    const int battler = actor ? effect->actor : effect->target;
    if (battler < 0) return;
    const int slot = BtlChrObjIdxGet(*effect->app, battler);
    const rt::Object* part = ObjBoneTransGet(*effect->app, slot, bone);
    if (!part) part = model_object(*effect->app, slot);
    if (part) object().set_world_position(part->world_position() + aside_);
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
    const auto& own = app_->btl_chr_col[battler_];
    const rt::Vec3 usual(own[0], own[1], own[2]);
    const float opacity = app_->btl_chr_alpha_now[battler_];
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
    // Each target has its own copy of the effect, but there is only one actor to move.
    if (actor && !effect->leads) return;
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
        size_ = from_size_ = model_->scale();
        if (const FighterMotion* other = under_way()) {
            turn_ = other->turn_;
            size_ = other->size_;
        }
    }
    const float share = lasts > 0 ? std::min((effect->time() - at) / lasts, 1.0f) : 1;
    const float eased = Easing::CubicOut(share, 1, 0, 1);
    if (kind == Kind::goes) {
        model_->set_position(from_ + (goal(*effect) - from_) * eased);
        left_at_ = model_->position();
    }
    if (kind == Kind::turns) model_->set_rotation(turn_ * rt::quat_of_euler(by * share));
    if (kind == Kind::grows) model_->set_scale(from_size_ + (size_ * by - from_size_) * eased);
    if (kind == Kind::tints) tint(std::sin(share * std::numbers::pi_v<float>));
    if (share >= 1) set_on(false);
}

void FighterMotion::destroyed() {
    if (!model_) return;
    // Don't move the fighter back if something else has moved the fighter in the meantime. The
    // fighter's default position may also have changed.
    if (kind == Kind::goes && model_->position() == left_at_) {
        model_->set_position(feet_of(*app_, battler_, Feet::at_home).value_or(home_));
    }
    if (kind == Kind::turns) model_->set_rotation(turn_);
    if (kind == Kind::grows) model_->set_scale(size_);
    if (kind == Kind::tints) tint(0);
}

}  // namespace seirinki
