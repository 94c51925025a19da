#include "effects/fighters.h"

#include "battle/flow/battlers.h"
#include "battle/positions.h"
#include "battle/view/battlers.h"
#include "effects/battle_effects.h"
#include "effects/effect_parts.h"
#include "effects/shown_effect.h"
#include "render/models.h"
#include "runtime/renderer.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

rt::Object* model_of(const GameLib& app, int battler) {
    return is_battler(battler) ? model_object(app, BtlChrObjIdxGet(app, battler)) : nullptr;
}

}  // namespace

std::optional<Vec3> feet_of(const GameLib& app, int battler, Feet when) {
    if (rt::Object* model = when == Feet::now ? model_of(app, battler) : nullptr) {
        Vec3 place = model->world_position();
        // Large models are drawn in front of their object's position, so use the position of their
        // shadow.
        if (const rt::Object* feet = model->find("shadow")) {
            place.x = feet->world_position().x;
            place.z = feet->world_position().z;
        }
        return place;
    }
    return standing_place(app, battler);
}

std::optional<Vec3> middle_of(const GameLib& app, int battler) {
    if (rt::Object* model = model_of(app, battler)) {
        if (const rt::Object* centre = model->find("center")) return centre->world_position();
    }
    return feet_of(app, battler);
}

void paint_effect(const ShownEffect& effect, rt::Renderer& part, int order) {
    const rt::Object& object = part.object();
    if (object.above<OnGround>()) {
        part.sort_layer = paint::ground;
        part.sort_order = order + 1;  // above the floor
        return;
    }
    const rt::Object* model = model_of(*effect.app, effect.target);
    const auto* group = model ? model->get<rt::SortGroup>() : nullptr;
    const bool over_all = !group || effect.plan->covers_all || object.above<Flight>();
    part.sort_layer = over_all ? paint::top : group->sort_layer;
    part.sort_order = order + (order < 0 ? paint::figure : paint::before_figure);
}

}  // namespace seirinki
