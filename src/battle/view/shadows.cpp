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
#include "state/save_layout.h"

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
        const Vec3 position = bone->world_position();
        object().set_world_position({position.x + offset.x, kAboveGround, position.z + offset.y});
    }
};

/// A shadow in the shape of a figure: a black copy of the model that lies on the ground and moves
/// with the model. The light comes from the front right, so the shadow falls to the upper left.
class ModelShadow : public rt::Component {
  public:
    explicit ModelShadow(rt::Object& model) : model_(model) {
        for (rt::Object* node : model.tree()) nodes_.emplace_back(*node);
    }

  protected:
    void start() override {
        for (rt::Object* node : object().tree()) shadow_nodes_.emplace_back(*node);
        for (auto* animator : object().all<rt::Animator>()) animator->set_enabled(false);
    }

    void late_update() override {
        constexpr float kAboveGround = 0.025f, kStretch = 1.1f, kAngle = -32;
        rt::Object* model = model_.get();
        if (!model || nodes_.size() != shadow_nodes_.size()) return;
        // Copy the pose: the transforms of all parts, but not that of the whole model (node 0).
        for (std::size_t i = 1; i < nodes_.size(); ++i) {
            const rt::Object* node = nodes_[i].get();
            if (!node || !shadow_nodes_[i]) return;
            shadow_nodes_[i]->set_position(node->position());
            shadow_nodes_[i]->set_rotation(node->rotation());
            shadow_nodes_[i]->set_scale(node->scale());
        }
        // Lay the figure on the ground, then turn it away from the light.
        const Quat lying = rt::quat_of_euler({-90, 0, 0});
        object().set_world_rotation(rt::quat_of_euler({0, kAngle, 0}) * lying);
        const Vec3 size = model->scale();
        object().set_scale({size.x, size.y * kStretch, size.z});
        const rt::Object *feet = model->find("shadow"), *shadow_feet = object().find("shadow");
        if (!feet || !shadow_feet) return;
        // Move the shadow so that its feet are at those of the model.
        const Vec3 feet_position = feet->world_position();
        const Vec3 offset =
            Vec3(feet_position.x, kAboveGround, feet_position.z) - shadow_feet->world_position();
        object().set_world_position(object().world_position() + offset);
    }

  private:
    rt::Handle<rt::Object> model_;
    std::vector<rt::Handle<rt::Object>> nodes_, shadow_nodes_;
};

/// Gives a battler a shadow in the shape of its figure. Returns false if it can only have a round
/// one.
bool add_model_shadow(GameLib& app, const ShadowSettings& settings) {
    constexpr rt::Colour kShadowColour{0.03f, 0.04f, 0.12f, 0.38f};
    rt::Object* model = model_object(app, settings.slot);
    const auto* model_renderer = model ? model->first<rt::MeshRenderer>() : nullptr;
    if (!IsRealShadowDraw(app) || settings.model.empty() || !model_renderer ||
        model_renderer->materials.empty()) {
        return false;
    }
    model_data_read(app, settings.shadow_slot, settings.model);
    rt::Object* shadow = model_object(app, settings.shadow_slot);
    if (!shadow) return false;
    const auto material = std::make_shared<rt::Material>(*model_renderer->materials[0]);
    material->parameters.set("_Color", kShadowColour);
    material->parameters.set("_LineAlpha", 0.0f);
    for (auto* renderer : shadow->all<rt::MeshRenderer>()) {
        std::ranges::fill(renderer->materials, material);
        renderer->overrides.set("_Color", kShadowColour);
    }
    shadow->add(std::make_unique<ModelShadow>(*model));
    return true;
}

BoneStalkerXZ* bone_stalker(const GameLib& app, int shadow_slot) {
    const rt::Object* shadow = model_object(app, shadow_slot);
    return shadow ? shadow->get<BoneStalkerXZ>() : nullptr;
}

}  // namespace

bool IsRealShadowDraw(const GameLib& app) {
    return app.shadow_use_flg && graphics_quality(app) == GraphicsQuality::high;
}

bool has_shadows(const GameLib& app) { return !app.shadowOffBtlFlg; }

void add_shadow(GameLib& app, const ShadowSettings& settings) {
    if (!has_shadows(app) || add_model_shadow(app, settings)) return;
    model_data_read(app, settings.shadow_slot, "chr/S");
    rt::Object* shadow = model_object(app, settings.shadow_slot);
    if (!shadow) return;
    set_model_material(app, settings.shadow_slot, "chr/Materials/S");
    auto& stalker = shadow->add<BoneStalkerXZ>();
    stalker.bone = ObjBoneTransGet(app, settings.slot, settings.bone);
    constexpr float kLyingAngle = -90;
    M_postRotate(app, settings.shadow_slot, kLyingAngle, 0, 0);
    change_shadow(app, settings.shadow_slot, settings.offset, settings.size);
}

void change_shadow(GameLib& app, int shadow_slot, const Vec2& offset, const Vec2& size) {
    BoneStalkerXZ* stalker = bone_stalker(app, shadow_slot);
    if (!stalker) return;
    stalker->offset = offset;
    M_postScale(app, shadow_slot, size.x, size.y, 1);
}

}  // namespace seirinki
