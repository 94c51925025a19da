#include "battle/view/shadows.h"

#include <algorithm>
#include <memory>
#include <vector>

#include "render/models.h"
#include "runtime/animator.h"
#include "runtime/material.h"
#include "runtime/renderer.h"
#include "runtime/scene.h"
#include "state/game_system.h"
#include "state/picture_quality.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

/// Keeps a round shadow on the ground under a part of a battler's model.
class BoneStalkerXZ : public rt::Component {
  public:
    rt::Handle<rt::Object> bone;
    Vec2 offset{0};

  protected:
    void late_update() override {
        constexpr float kAboveGround = 0.025f;
        if (!bone) return;
        const Vec3 place = bone->world_position();
        object().set_world_position({place.x + offset.x, kAboveGround, place.z + offset.y});
    }
};

/// A shadow in the shape of a figure: a black copy of the model that lies on the ground and moves
/// with the model. The light comes from the front right, so the shadow falls to the upper left.
class CastShadow : public rt::Component {
  public:
    explicit CastShadow(rt::Object& model) : model_(model) {
        for (rt::Object* node : model.tree()) nodes_.emplace_back(*node);
    }

  protected:
    void start() override {
        for (rt::Object* node : object().tree()) own_.emplace_back(*node);
        for (auto* animator : object().all<rt::Animator>()) animator->set_on(false);
    }

    void late_update() override {
        constexpr float kAboveGround = 0.025f, kLong = 1.1f, kAside = -32;
        rt::Object* model = model_.get();
        if (!model || nodes_.size() != own_.size()) return;
        for (std::size_t i = 1; i < nodes_.size(); ++i) {
            const rt::Object* node = nodes_[i].get();
            if (!node || !own_[i]) return;
            own_[i]->set_position(node->position());
            own_[i]->set_rotation(node->rotation());
            own_[i]->set_scale(node->scale());
        }
        object().set_world_rotation(rt::quat_of_euler({0, kAside, 0}) *
                                    rt::quat_of_euler({-90, 0, 0}));
        const Vec3 size = model->scale();
        object().set_scale({size.x, size.y * kLong, size.z});
        const rt::Object *feet = model->find("shadow"), *own_feet = object().find("shadow");
        if (!feet || !own_feet) return;
        const Vec3 there = feet->world_position();
        const Vec3 way = Vec3(there.x, kAboveGround, there.z) - own_feet->world_position();
        object().set_world_position(object().world_position() + way);
    }

  private:
    rt::Handle<rt::Object> model_;
    std::vector<rt::Handle<rt::Object>> nodes_, own_;
};

/// Gives a battler a shadow in the shape of its figure. Returns false if it can only have a round
/// one.
bool cast_shadow(GameLib& app, const ShadowLook& look) {
    constexpr rt::Colour kDark{0.03f, 0.04f, 0.12f, 0.38f};
    rt::Object* model = model_object(app, look.slot);
    const auto* skin = model ? model->first<rt::MeshRenderer>() : nullptr;
    if (!IsRealShadowDraw(app) || look.model.empty() || !skin || skin->materials.empty()) {
        return false;
    }
    model_data_read(app, look.shadow_slot, look.model);
    rt::Object* shadow = model_object(app, look.shadow_slot);
    if (!shadow) return false;
    const auto dark = std::make_shared<rt::Material>(*skin->materials[0]);
    dark->parameters.set("_Color", kDark);
    dark->parameters.set("_LineAlpha", 0.0f);
    for (auto* renderer : shadow->all<rt::MeshRenderer>()) {
        std::ranges::fill(renderer->materials, dark);
        renderer->own.set("_Color", kDark);
    }
    shadow->add(std::make_unique<CastShadow>(*model));
    return true;
}

BoneStalkerXZ* follower(const GameLib& app, int shadow_slot) {
    const rt::Object* shadow = model_object(app, shadow_slot);
    return shadow ? shadow->get<BoneStalkerXZ>() : nullptr;
}

}  // namespace

bool IsRealShadowDraw(const GameLib& app) {
    return app.shadow_use_flg && picture_quality(app) == PictureQuality::high;
}

bool has_shadows(const GameLib& app) { return !app.shadowOffBtlFlg; }

void add_shadow(GameLib& app, const ShadowLook& look) {
    if (!has_shadows(app) || cast_shadow(app, look)) return;
    model_data_read(app, look.shadow_slot, "chr/S");
    rt::Object* shadow = model_object(app, look.shadow_slot);
    if (!shadow) return;
    set_model_material(app, look.shadow_slot, "chr/Materials/S");
    auto& follows = shadow->add<BoneStalkerXZ>();
    follows.bone = ObjBoneTransGet(app, look.slot, look.bone);
    M_postRotate(app, look.shadow_slot, -90, 0, 0);
    change_shadow(app, look.shadow_slot, look.offset, look.size);
}

void change_shadow(GameLib& app, int shadow_slot, const Vec2& offset, const Vec2& size) {
    BoneStalkerXZ* follows = follower(app, shadow_slot);
    if (!follows) return;
    follows->offset = offset;
    M_postScale(app, shadow_slot, size.x, size.y, 1);
}

}  // namespace seirinki
