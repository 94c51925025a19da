#include "battle/positions.h"

#include <algorithm>
#include <initializer_list>
#include <iterator>

#include "battle/flow/battlers.h"
#include "battle/flow/enemies.h"
#include "battle/flow/enemy_areas.h"
#include "data/tables/battle_areas.h"
#include "data/tables/battle_backgrounds.h"
#include "party/roster.h"
#include "state/game_system.h"
#include "state/model_slots.h"

namespace seirinki {
namespace {

/// Returns the first row for an enemy size in `btl_emy_pos_dat`.
int first_row_of_size(int size) {
    using namespace enemy_size;
    constexpr int kSizes[] = {single, block,          column,     enemy_size::row, all_areas,
                              giant,  pair_in_column, pair_in_row};  // in the table's order
    const auto found = std::ranges::find(kSizes, size);
    return found == std::end(kSizes) ? 0 : static_cast<int>(found - kSizes) * kEnemyAreas;
}

/// Whether the screen is at most 1.5 times as wide as high.
bool is_narrow_screen(const gameSystem& sys) {
    const int width = kCanvasWidth + 2 * sys.screen_ofx,
              height = kCanvasHeight + 2 * sys.screen_ofy;
    return width * 2 <= height * 3;
}

/// Returns how many enemies have one of these sizes.
int count_enemies_of_size(const GameLib& app, std::initializer_list<int> sizes) {
    int count = 0;
    for (int idx = app.btl_ply_max; idx < app.btl_chr_max; ++idx) {
        if (std::ranges::count(sizes, int{app.btl_chr_size[idx]})) ++count;
    }
    return count;
}

constexpr int kAreasPerLane = 3;  ///< one behind the other

/// Returns how many small enemies stand on the areas from `first` to `last`.
int count_small_enemies(const GameLib& app, int first, int last) {
    int count = 0;
    for (int idx = app.btl_ply_max; idx < app.btl_chr_max; ++idx) {
        if (app.btl_chr_size[idx] != enemy_size::single) continue;
        const int position = app.btl_chr_area[idx] - kFirstEnemyArea;
        if (position >= first && position <= last) ++count;
    }
    return count;
}

/// Whether an enemy was placed on the area of the front row that is closest to the camera. If so,
/// wide enemies must not be moved closer to the camera: a small enemy in this area would stand in
/// front of the wide one next to it, and a wide enemy in this area would be covered by the party's
/// windows.
bool is_corner_taken(const GameLib& app) {
    constexpr int kCorner = kFirstEnemyArea + 2;
    for (int idx = app.btl_ply_max; idx < app.btl_chr_max; ++idx) {
        const int area = app.mon_set_area_tbl[static_cast<std::size_t>(idx - app.btl_ply_max)];
        const int size = app.btl_chr_size[idx];
        if (size == enemy_size::single && area == kCorner) return true;
        // A wide pair covers its own area and the next one.
        if (size == enemy_size::pair_in_row && area + 1 == kCorner) return true;
    }
    return false;
}

/// Returns how far a small enemy moves sideways out of its lane, so that the enemies behind it are
/// visible. If two stand directly behind each other and the next lane is empty, the one closer to
/// the camera moves by half a lane. At a smaller distance, one enemy would seem to stand on top of
/// the other.
float sideways_offset(const GameLib& app, int position) {
    constexpr float kStepAtEdge = 0.2f, kUsualStep = 0.6f, kHalfLane = 1.3f;
    const int lane_start = position / kAreasPerLane * kAreasPerLane,
              next_lane_start = lane_start + kAreasPerLane;
    const int enemies_behind = count_small_enemies(app, lane_start, position - 1);
    if (enemies_behind == 0) return 0;
    // The last lane is at the edge of the screen, so the step is small.
    if (next_lane_start >= kEnemyAreas) return static_cast<float>(enemies_behind) * kStepAtEdge;
    const bool is_front_of_pair = count_small_enemies(app, position - 1, position) == 2 &&
                                  count_small_enemies(app, lane_start, next_lane_start - 1) == 2;
    const bool is_next_lane_empty =
        count_small_enemies(app, next_lane_start, next_lane_start + kAreasPerLane - 1) == 0;
    return static_cast<float>(enemies_behind) *
           (is_front_of_pair && is_next_lane_empty ? kHalfLane : kUsualStep);
}

/// Returns the depth offset (z) of a wide enemy that stands beside other wide ones.
float diagonal_depth_offset(const GameLib& app, int size, BattleArea area) {
    // Further back than `kMinOffset`, the enemy would stand on the hills.
    constexpr float kDepthPerStep = 3.5f, kMinOffset = -4;
    // An enemy stands one step further back for each lane between it and the party.
    const int lane = (area - kFirstEnemyArea) / kAreasPerLane;
    const int first_step = size == enemy_size::pair_in_row && is_corner_taken(app) ? 0 : 1;
    const int steps = first_step - lane;
    return std::max(static_cast<float>(steps) * kDepthPerStep, kMinOffset);
}

/// Returns how far an enemy is moved from its default position, so that enemies don't hide each
/// other. Of enemies behind each other, those closer to the camera stand further from the party.
/// Large enemies side by side stand in a diagonal line, like the party.
Vec3 crowding_offset(const GameLib& app, int idx, BattleArea area) {
    using namespace enemy_size;
    const int size = app.btl_chr_size[idx];
    const int wide_enemy_count = count_enemies_of_size(app, {enemy_size::row, pair_in_row});
    switch (size) {
        case single:
            return {sideways_offset(app, area - kFirstEnemyArea), 0, 0};
        case enemy_size::row:
        case pair_in_row: {
            const float snout_offset = size == pair_in_row ? 0.6f : 0;  // keeps it out of the party
            const bool has_wide_neighbour = wide_enemy_count > 1;
            return {snout_offset, 0,
                    has_wide_neighbour ? diagonal_depth_offset(app, size, area) : 0};
        }
        case column:
        case pair_in_column: {
            // The first area is the one furthest from the camera, so an enemy there hides no other.
            const bool hides_other_enemy =
                area != kFirstEnemyArea && count_enemies_of_size(app, {column, pair_in_column}) > 1;
            constexpr float kUsualOffset = 2.1f, kOffsetBesideWideEnemy = 0.6f;
            if (!hides_other_enemy) return Vec3(0);
            return {wide_enemy_count > 0 ? kOffsetBesideWideEnemy : kUsualOffset, 0, 0};
        }
        default:
            return Vec3(0);
    }
}

/// Returns how far an enemy at the back of the scene moves away from the first party member, who
/// stands right beside it.
float offset_from_party(const Vec3& position, int size) {
    constexpr float kMaxDepth = 9, kMaxX = 5.5f, kMaxOffset = 0.75f;
    const bool is_compact = size == enemy_size::single || size == enemy_size::block;
    if (!is_compact || position.z > kMaxDepth) return 0;
    return std::max(kMaxOffset * (1 - position.x / kMaxX), 0.0f);
}

}  // namespace

Vec3 GetBtlchrPosData(const GameLib& app, BattleArea area) {
    constexpr float kDepthPerMissingMember = 1.5f;
    const int missing_members = kPartyBattlers - app.player_max;
    const Point3 position = GDAT::btl_chr_pos_dat_sub[area].position;
    return {position.x, position.y, position.z + missing_members * kDepthPerMissingMember};
}

Vec3 BtlEmyPositionDataGet(const GameLib& app, int idx, BattleArea area, int size) {
    const int area_index = std::max(0, area - kFirstEnemyArea);
    const EnemyPosition base = GDAT::btl_emy_pos_dat[first_row_of_size(size) + area_index];
    const bool narrow = is_narrow_screen(*app.sys);
    Vec3 position(narrow ? base.narrow_x : base.x, base.y, base.z);
    if (!is_battler(idx)) return position;
    position.x += offset_from_party(position, size);
    const Point3 model_offset = GDAT::emy_pos_hosei[app.btl_chr_img_no[idx]];
    return position + crowding_offset(app, idx, area) +
           Vec3(narrow ? 0 : model_offset.x, model_offset.y, model_offset.z);
}

Vec3 BtlEmyPositionDataGet(const GameLib& app, int idx, BattleArea area) {
    return BtlEmyPositionDataGet(app, idx, area,
                                 is_battler(idx) ? int{app.btl_chr_size[idx]} : enemy_size::single);
}

Vec3 home_position(const GameLib& app, PartySlot slot) {
    const auto& [x, y, z, x_angle, y_angle, z_angle] = app.btl_chr_pos_dat[slot];
    return {x, y, z};
}

void set_home_position(GameLib& app, PartySlot slot, const Vec3& position) {
    auto& [x, y, z, x_angle, y_angle, z_angle] = app.btl_chr_pos_dat[slot];
    x = position.x;
    y = position.y;
    z = position.z;
}

Vec3 BtlKijyunAreaGet(const GameLib& app, int tag_idx) {
    if (tag_idx < app.btl_ply_max)
        return GetBtlchrPosData(app, std::max<int>(app.area_check, 0) % kPartyColumns);
    return BtlEmyPositionDataGet(app, kNoBattler, std::max<int>(app.area_check, kFirstEnemyArea),
                                 enemy_size::single);
}

Vec3 BtlChrKijyunAreaGet(const GameLib& app, int charaID) {
    constexpr int kFirstSlot = 0;  // for a character who isn't in the line-up
    return home_position(app, hen_narabi_idx_get(app, charaID, kFirstSlot));
}

Vec3 btl_chr_ippo_temae_get(const GameLib& app, const Vec3& vec, int tag_idx) {
    constexpr float kEdge = 7, kPixelsPerUnit = 100;
    constexpr float kGapBeforeMember = 0.5f, kGapBeforeEnemy = 1;
    constexpr int kWidthPercent = 105;  // a little wider than the battler, so that there is a gap
    const int width = app.btl_chr_width[tag_idx] * kWidthPercent / 100;
    const float half_width = static_cast<float>(width) / (2 * kPixelsPerUnit);
    Vec3 position(vec.x, 0, vec.z);
    if (tag_idx < app.btl_ply_max) {
        position.x += half_width + kGapBeforeMember;
    } else {
        const int size = app.btl_chr_size[tag_idx];
        // These enemies cover the middle of their side.
        if (size == enemy_size::all_areas || size == enemy_size::giant) {
            constexpr float kMiddleX = 1.76f, kMiddleXOfMimic = 3.76f, kMiddleZ = 11.5f;
            const bool is_mimic = IsNonHeniEmy(enemy_kind(app, tag_idx));
            position = {is_mimic ? kMiddleXOfMimic : kMiddleX, 0, kMiddleZ};
        }
        position.x -= half_width + kGapBeforeEnemy;
    }
    position.x = std::clamp(position.x, -kEdge, kEdge);
    return position;
}

int BtlChrObjIdxGet(const GameLib& app, int idx) {
    if (idx >= app.btl_ply_max) return model_slot::enemies + idx - app.btl_ply_max;
    return idx < BtlPlayerMaxGet(app) ? int{GetCharaID(app, idx)} : model_slot::companions + idx;
}

int BtlChrObjIdxGetKage(const GameLib& app, int idx) {
    if (idx >= app.btl_ply_max) return model_slot::enemy_shadows + idx - app.btl_ply_max;
    return idx < BtlPlayerMaxGet(app) ? model_slot::shadows + GetCharaID(app, idx)
                                      : model_slot::companion_shadows + idx;
}

}  // namespace seirinki
