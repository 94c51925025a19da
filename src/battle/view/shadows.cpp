#include "battle/view/shadows.h"

#include "render/models.h"
#include "runtime/scene.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

/// Keeps its object on the ground under a part of somebody's model.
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

BoneStalkerXZ* follower(const GameLib& app, int shadow_slot) {
    const rt::Object* shadow = model_object(app, shadow_slot);
    return shadow ? shadow->get<BoneStalkerXZ>() : nullptr;
}

}  // namespace

bool has_shadows(const GameLib& app) { return !app.shadowOffBtlFlg; }

void add_shadow(GameLib& app, const ShadowLook& look) {
    if (!has_shadows(app)) return;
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

void release_shadow(GameLib& app, int shadow_slot) {
    if (BoneStalkerXZ* follows = follower(app, shadow_slot)) follows->bone = nullptr;
}

}  // namespace seirinki
