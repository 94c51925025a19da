#include "battle/positions.h"

#include <algorithm>
#include <initializer_list>

#include "battle/flow/battlers.h"
#include "data/tables/battle_areas.h"
#include "data/tables/battle_stage.h"
#include "party/roster.h"
#include "state/game_system.h"
#include "state/model_places.h"

namespace seirinki {
namespace {

/// Returns the first row for an enemy size in `btl_emy_pos_dat`.
int block_of(int size) {
    constexpr int kBlocks[10] = {0, 1, 4, 3, 2, 0, 7, 6, 0, 5};
    return size >= 0 && size < 10 ? kBlocks[size] * kEnemyAreas : 0;
}

bool is_narrow(const gameSystem& sys) {
    return (1136 + 2 * sys.screen_ofx) * 2 <= (640 + 2 * sys.screen_ofy) * 3;
}

bool is_battler(const GameLib& app, BattlerNo idx) {
    return idx >= 0 && idx < static_cast<int>(app.btl_chr_size.size());
}

/// Returns how many enemies have one of these sizes.
int enemies_of(const GameLib& app, std::initializer_list<int> sizes) {
    int count = 0;
    for (int idx = app.btl_ply_max; idx < app.btl_chr_max; ++idx) {
        count += std::ranges::count(sizes, int{app.btl_chr_size[idx]}) > 0;
    }
    return count;
}

constexpr int kLaneAreas = 3;  ///< areas in a lane, one behind the other
constexpr int kWide = 6;       ///< size of enemies that cover two areas of a lane

/// Returns how many small enemies stand on the areas from `first` to `last`.
int enemies_from(const GameLib& app, int first, int last) {
    int count = 0;
    for (int idx = app.btl_ply_max; idx < app.btl_chr_max; ++idx) {
        const int own = app.btl_chr_area[idx] - kPartyAreas;
        count += app.btl_chr_size[idx] == 0 && own >= first && own <= last;
    }
    return count;
}

/// Whether an enemy was placed on the area of the front row that is closest to the camera. If so,
/// wide enemies must not be moved closer to the camera: a small enemy in this area would stand in
/// front of the wide one next to it, and a wide enemy in this area would be covered by the party's
/// windows.
bool is_corner_taken(const GameLib& app) {
    constexpr int kCorner = kPartyAreas + 2;
    for (int idx = app.btl_ply_max; idx < app.btl_chr_max; ++idx) {
        const int area = app.mon_set_area_tbl[static_cast<std::size_t>(idx - app.btl_ply_max)];
        const int size = app.btl_chr_size[idx];
        if ((size == 0 && area == kCorner) || (size == kWide && area == kCorner - 1)) return true;
    }
    return false;
}

/// Returns how far a small enemy moves sideways out of its lane, so that the enemies behind it are
/// visible. If two stand directly behind each other and the next lane is empty, the one closer to
/// the camera moves by half a lane. At a smaller distance, one enemy would seem to stand on top of
/// the other.
float step_aside(const GameLib& app, int own) {
    const int lane = own / kLaneAreas * kLaneAreas, next = lane + kLaneAreas;
    const int behind = enemies_from(app, lane, own - 1);
    // The last lane is at the edge of the screen, so the step is small.
    if (next >= kEnemyAreas) return static_cast<float>(behind) * 0.2f;
    const bool room = enemies_from(app, own - 1, own) == 2 && behind == 1 &&
                      enemies_from(app, lane, next - 1) == 2 &&
                      !enemies_from(app, next, next + kLaneAreas - 1);
    return static_cast<float>(behind) * (room ? 1.3f : 0.6f);
}

/// Returns how far an enemy is moved from its default position, so that enemies don't hide each
/// other. Of enemies behind each other, those closer to the camera stand further from the party.
/// Large enemies side by side stand in a diagonal line, like the party.
Vec3 apart(const GameLib& app, int idx, AreaNo area) {
    if (app.btl_chr_size[idx] == 0) return {step_aside(app, area - kPartyAreas), 0, 0};
    constexpr int kRow = 3, kColumn = 4, kDeep = 7;
    const int size = app.btl_chr_size[idx], rows = enemies_of(app, {kRow, kWide});
    const float snout = size == kWide ? 0.6f : 0;  // keeps its snout out of the party
    if ((size == kRow || size == kWide) && rows > 1) {
        // Further back than `kFarthest`, the enemy would stand on the hills.
        constexpr float kNearer = 3.5f, kFarthest = -4;
        const int foremost = size == kWide && is_corner_taken(app) ? 0 : 1;
        const int steps = foremost - (area - kPartyAreas) / kLaneAreas;
        return {snout, 0, std::max(static_cast<float>(steps) * kNearer, kFarthest)};
    }
    const bool behind = (size == kColumn || size == kDeep) && enemies_of(app, {kColumn, kDeep}) > 1;
    if (!behind || area == kPartyAreas) return {snout, 0, 0};
    return {rows > 0 ? 0.6f : 2.1f, 0, 0};
}

/// Returns how far an enemy at the back of the scene moves away from the first party member, who
/// stands right beside it.
float away_from_party(const Vec3& place, int size) {
    constexpr float kDeep = 9, kFarthest = 5.5f, kMost = 0.75f;
    if (size > 1 || place.z > kDeep) return 0;
    return std::max(kMost * (1 - place.x / kFarthest), 0.0f);
}

/// Returns the number of party members. Called companions, which come after them in the numbering,
/// aren't counted.
int members(const GameLib& app) {
    return app.battle_flg ? app.btl_ply_max - app.btl_ply_kara_num : app.player_max;
}

}  // namespace

Vec3 GetBtlchrPosData(const GameLib& app, AreaNo area) {
    const Place3 place = GDAT::btl_chr_pos_dat_sub[area].position;
    return {place.x, place.y, place.z + (6 - app.player_max) * 1.5f};
}

Vec3 BtlEmyPositionDataGet(const GameLib& app, int idx, AreaNo area, int size) {
    const EnemyPlace place =
        GDAT::btl_emy_pos_dat[std::max(0, area - kPartyAreas) + block_of(size)];
    const bool narrow = is_narrow(*app.sys);
    Vec3 position(narrow ? place.narrow_x : place.x, place.y, place.z);
    if (!is_battler(app, idx)) return position;
    position.x += away_from_party(position, size);
    const Place3 model = GDAT::emy_pos_hosei[app.btl_chr_img_no[idx]];
    return position + apart(app, idx, area) + Vec3(narrow ? 0 : model.x, model.y, model.z);
}

Vec3 BtlEmyPositionDataGet(const GameLib& app, int idx, AreaNo area) {
    return BtlEmyPositionDataGet(app, idx, area, is_battler(app, idx) ? app.btl_chr_size[idx] : 0);
}

Vec3 BtlKijyunAreaGet(const GameLib& app, int tag_idx) {
    if (tag_idx < app.btl_ply_max)
        return GetBtlchrPosData(app, std::max<int>(app.area_check, 0) % 6);
    return BtlEmyPositionDataGet(app, -1, std::max<int>(app.area_check, kPartyAreas), 0);
}

Vec3 BtlChrKijyunAreaGet(const GameLib& app, int charaID) {
    const auto& row = app.btl_chr_pos_dat[hen_narabi_idx_get(app, charaID, 0)];
    return {row[0], row[1], row[2]};
}

Vec3 btl_chr_ippo_temae_get(const GameLib& app, const Vec3& vec, int tag_idx) {
    constexpr float kEdge = 7;
    constexpr int kWide = 2, kGiant = 9;  // sizes that cover the middle from any position
    const float half_width = static_cast<float>(app.btl_chr_width[tag_idx] * 105 / 100) / 200;
    Vec3 place(vec.x, 0, vec.z);
    if (tag_idx < app.btl_ply_max) {
        place.x += half_width + 0.5f;
    } else {
        const int size = app.btl_chr_size[tag_idx];
        const int enemy = app.btl_emy_no[tag_idx - app.btl_ply_max];
        if (size == kWide || size == kGiant) {
            const bool chest = enemy >= 999 && enemy <= 1003;
            place = {chest ? 3.76f : 1.76f, 0, 11.5f};
        }
        place.x -= half_width + 1;
    }
    place.x = std::clamp(place.x, -kEdge, kEdge);
    return place;
}

int BtlChrObjIdxGet(const GameLib& app, int idx) {
    if (idx >= app.btl_ply_max) return model_place::enemies + idx - app.btl_ply_max;
    return idx < members(app) ? int{GetCharaID(app, idx)} : model_place::companions + idx;
}

int BtlChrObjIdxGetKage(const GameLib& app, int idx) {
    if (idx >= app.btl_ply_max) return model_place::enemy_shadows + idx - app.btl_ply_max;
    return idx < members(app) ? model_place::shadows + GetCharaID(app, idx)
                              : model_place::companion_shadows + idx;
}

}  // namespace seirinki
