#include "battle/view/ground_marks.h"

#include <algorithm>
#include <cmath>

#include "battle/flow/battlers.h"
#include "battle/flow/enemy_areas.h"
#include "battle/flow/phases.h"
#include "battle/flow/target_cursor.h"
#include "battle/positions.h"
#include "battle/view/party_places.h"
#include "battle/view/target_panel.h"
#include "render/models.h"
#include "render/stage.h"
#include "runtime/renderer.h"
#include "runtime/scene.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

constexpr int kFirst = 17;                      ///< model place of the cursor's marker
constexpr int kMarks = 1 + kPartyAreas;         ///< one for the cursor and one per area of a side
constexpr Colour kEnemies{1, 0.33f, 0.33f, 1};  ///< colour of the markers among enemies
constexpr Colour kParty{0.35f, 0.7f, 1, 1};

struct Mark {
    Vec3 place;
    float size;
    float opacity;
};

void lay(GameLib& app, int number, const Colour& colour, const Mark& mark) {
    constexpr float kAboveGround = 0.02f;
    constexpr float kTurn = 0.5f;  ///< degrees per frame
    const int slot = kFirst + number;
    M_postTranslate2(app, slot, mark.place.x, kAboveGround, mark.place.z);
    M_postRotate(app, slot, -90, 0, std::fmod(static_cast<float>(app.sysTim) * kTurn, 360.0f));
    M_postScale(app, slot, mark.size, mark.size, 1);
    g3d_col_set(app, slot, {colour.r, colour.g, colour.b, mark.opacity});
    g3d_req(app, slot);
}

Vec3 place_of(const GameLib& app, AreaNo area) {
    return area < kPartyAreas ? seen_place(GetBtlchrPosData(app, area))
                              : BtlEmyPositionDataGet(app, -1, area, 0);
}

/// Returns the marker under the cursor. For an enemy, it is below the enemy's middle, regardless of
/// which of the enemy's areas the cursor is on, and wide enough to be visible around the enemy's
/// feet.
Mark cursor_mark(const GameLib& app, AreaNo area, int enemy) {
    constexpr float kWide = 1.9f, kDots = 46;  // `kDots`: pixels of enemy width per unit of size
    const float pulse = 1 + 0.06f * std::sin(static_cast<float>(app.sysTim) / 8);
    if (enemy < 0) return {place_of(app, area), kWide * pulse, 1};
    const float size = std::max(kWide, static_cast<float>(app.btl_chr_width[enemy]) / kDots);
    return {BtlEmyPositionDataGet(app, enemy, app.btl_chr_area[enemy]), size * pulse, 1};
}

}  // namespace

void load_ground_marks(GameLib& app) {
    for (int i = 0; i < kMarks; ++i) {
        model_data_read(app, kFirst + i, "chr/mark");
        rt::Object* mark = model_object(app, kFirst + i);
        if (!mark) return;
        set_model_material(app, kFirst + i, "chr/Materials/mark");
        mark->add<rt::SortGroup>().sort_layer = 1;  // below all shadows
    }
}

void draw_ground_marks(GameLib& app) {
    constexpr float kWide = 1.6f, kFaint = 0.6f;
    for (int i = 0; i < kMarks; ++i) g3d_del_req(app, kFirst + i);
    if (!chooses_target(app) || aims_at_nobody(app) || app.area_check < 0) return;
    mark_range(app);
    const bool enemies = app.btl_pha == battle_phase::choose_enemy;
    const int first = enemies ? kPartyAreas : 0, areas = enemies ? kEnemyAreas : kPartyAreas;
    const Colour& colour = enemies ? kEnemies : kParty;
    const int aimed = enemies ? int{BtlEmyAreaIdxGet(app, app.area_check)} : -1;
    lay(app, 0, colour, cursor_mark(app, app.area_check, aimed));
    for (int i = 0; i < areas; ++i) {
        const bool covered = aimed >= 0 && BtlEmyAreaIdxGet(app, first + i) == aimed;
        if (app.selAreaPtnID[i] != 1 || covered) continue;
        lay(app, 1 + i, colour, {place_of(app, first + i), kWide, kFaint});
    }
}

}  // namespace seirinki
