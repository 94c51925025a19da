#include "battle/view/ground_markers.h"

#include <algorithm>
#include <cmath>

#include "battle/flow/battlers.h"
#include "battle/flow/enemy_areas.h"
#include "battle/flow/phases.h"
#include "battle/flow/target_cursor.h"
#include "battle/positions.h"
#include "battle/view/party_positions.h"
#include "battle/view/target_panel.h"
#include "render/model_layers.h"
#include "render/models.h"
#include "runtime/renderer.h"
#include "runtime/scene.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

constexpr int kFirstSlot = 17;                 ///< model place of the cursor's marker
constexpr int kMarkerCount = 1 + kPartyAreas;  ///< one for the cursor and one per area of a side
constexpr Colour kEnemyColour{1, 0.33f, 0.33f, 1};  ///< colour of the markers among enemies
constexpr Colour kPartyColour{0.35f, 0.7f, 1, 1};

struct Marker {
    Vec3 position;
    float size;
    float opacity;
};

void draw_marker(GameLib& app, int index, const Colour& colour, const Marker& marker) {
    constexpr float kAboveGround = 0.02f;
    constexpr float kRotationSpeed = 0.5f;  ///< degrees per frame
    const int slot = kFirstSlot + index;
    M_postTranslate2(app, slot, marker.position.x, kAboveGround, marker.position.z);
    M_postRotate(app, slot, -90, 0,
                 std::fmod(static_cast<float>(app.sysTim) * kRotationSpeed, 360.0f));
    M_postScale(app, slot, marker.size, marker.size, 1);
    g3d_col_set(app, slot, {colour.r, colour.g, colour.b, marker.opacity});
    g3d_req(app, slot);
}

Vec3 area_position(const GameLib& app, BattleArea area) {
    return area < kFirstEnemyArea ? displayed_position(GetBtlchrPosData(app, area))
                                  : BtlEmyPositionDataGet(app, -1, area, 0);
}

/// Returns the marker under the cursor. For an enemy, it is below the enemy's middle, regardless of
/// which of the enemy's areas the cursor is on, and wide enough to be visible around the enemy's
/// feet.
Marker cursor_marker(const GameLib& app, BattleArea area, int enemy) {
    constexpr float kMinSize = 1.9f;
    constexpr float kPixelsPerUnit = 46;  // pixels of enemy width per unit of size
    const float pulse = 1 + 0.06f * std::sin(static_cast<float>(app.sysTim) / 8);
    if (enemy < 0) return {area_position(app, area), kMinSize * pulse, 1};
    const float size =
        std::max(kMinSize, static_cast<float>(app.btl_chr_width[enemy]) / kPixelsPerUnit);
    return {BtlEmyPositionDataGet(app, enemy, app.btl_chr_area[enemy]), size * pulse, 1};
}

}  // namespace

void load_ground_markers(GameLib& app) {
    for (int i = 0; i < kMarkerCount; ++i) {
        model_data_read(app, kFirstSlot + i, "chr/mark");
        rt::Object* marker = model_object(app, kFirstSlot + i);
        if (!marker) return;
        set_model_material(app, kFirstSlot + i, "chr/Materials/mark");
        marker->add<rt::SortGroup>().sort_layer = 1;  // below all shadows
    }
}

void draw_ground_markers(GameLib& app) {
    constexpr float kSize = 1.6f, kOpacity = 0.6f;
    for (int i = 0; i < kMarkerCount; ++i) g3d_del_req(app, kFirstSlot + i);
    if (!is_choosing_target(app) || !is_target_selected(app) || app.area_check < 0) return;
    update_target_range(app);
    const bool are_enemies_targeted = app.btl_pha == battle_phase::choose_enemy_target;
    const int first = are_enemies_targeted ? kFirstEnemyArea : 0,
              area_count = are_enemies_targeted ? kEnemyAreas : kPartyAreas;
    const Colour& colour = are_enemies_targeted ? kEnemyColour : kPartyColour;
    const int target = are_enemies_targeted ? int{BtlEmyAreaIdxGet(app, app.area_check)} : -1;
    draw_marker(app, 0, colour, cursor_marker(app, app.area_check, target));
    for (int i = 0; i < area_count; ++i) {
        const bool is_target = target >= 0 && BtlEmyAreaIdxGet(app, first + i) == target;
        if (app.selAreaPtnID[i] != area_coverage::covered || is_target) continue;
        draw_marker(app, 1 + i, colour, {area_position(app, first + i), kSize, kOpacity});
    }
}

}  // namespace seirinki
