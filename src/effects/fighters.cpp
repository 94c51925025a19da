/*
 * Finds where an effect belongs on a battler and how it sorts against the battler's model. A
 * current position is read from the model, preferably from a named child object, and falls back to
 * the position that battler_position gives. The centre falls back to the feet in the same way, so
 * a caller gets nothing only if the last step has nothing. The drawing order depends on the model
 * of the effect's target.
 */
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

// Checks the number before it is used as an index; callers must handle null.
rt::Object* battler_model(const GameLib& app, int battler) {
    return is_battler(battler) ? model_object(app, BtlChrObjIdxGet(app, battler)) : nullptr;
}

}  // namespace

std::optional<Vec3> feet_position(const GameLib& app, int battler, PositionKind kind) {
    // PositionKind::home skips the model even if there is one, so it always ends at
    // battler_position.
    if (rt::Object* model = kind == PositionKind::current ? battler_model(app, battler) : nullptr) {
        Vec3 position = model->world_position();
        // Large models are drawn in front of their object's position, so use the position of their
        // shadow.
        if (const rt::Object* feet = model->find("shadow")) {
            // Only x and z are taken from the shadow; y stays that of the model.
            position.x = feet->world_position().x;
            position.z = feet->world_position().z;
        }
        return position;
    }
    return battler_position(app, battler);
}

std::optional<Vec3> battler_centre(const GameLib& app, int battler) {
    if (rt::Object* model = battler_model(app, battler)) {
        // A model without a "center" object falls through to its feet.
        if (const rt::Object* centre = model->find("center")) return centre->world_position();
    }
    return feet_position(app, battler);
}

void set_effect_order(const EffectPlayer& effect, rt::Renderer& part, int order) {
    const rt::Object& object = part.object();
    if (object.above<OnGround>()) {
        part.sort_layer = draw_order::ground;
        part.sort_order = order + 1;  // above the floor
        return;
    }
    const rt::Object* model = battler_model(*effect.app, effect.target);
    const auto* group = model ? model->get<rt::SortGroup>() : nullptr;
    // A target without a model or sort group counts as in front, so group is never null where its
    // layer is read below.
    const bool is_in_front = !group || effect.settings->covers_all || object.above<Flight>();
    part.sort_layer = is_in_front ? draw_order::top : group->sort_layer;
    // The sign picks the base: -1 becomes figure - 1, while 0 becomes in_front.
    part.sort_order = order + (order < 0 ? draw_order::figure : draw_order::in_front);
}

}  // namespace seirinki
