#include "field/actors/directions.h"

#include <algorithm>
#include <array>
#include <cstdlib>
#include <span>

#include "input/keys.h"
#include "render/angles.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

// The facings, counter-clockwise from the right.
constexpr std::array kFacings8{0, 4, 1, 5, 2, 6, 3, 7};
constexpr std::array kFacings4{0, 1, 2, 3};

// The index in these lists for each sector of a full turn. Diagonals cover three times as many
// sectors as straight facings.
constexpr std::array kSectors8{0, 1, 1, 1, 1, 1, 1, 2, 2, 3, 3, 3, 3, 3, 3, 4,
                               4, 5, 5, 5, 5, 5, 5, 6, 6, 7, 7, 7, 7, 7, 7, 0};
constexpr std::array kSectors4{0, 1, 1, 2, 2, 3, 3, 0};

constexpr int kGlances8[8][4] = {{4, 0, 7, 0}, {5, 1, 4, 1}, {6, 2, 5, 2}, {7, 3, 6, 3},
                                 {1, 4, 0, 4}, {2, 5, 1, 5}, {3, 6, 2, 6}, {0, 7, 3, 7}};
constexpr int kGlances4[4][4] = {{1, 0, 3, 0}, {2, 1, 0, 1}, {3, 2, 1, 2}, {0, 3, 2, 3}};

constexpr int kMinMoveDistance = 13, kMaxFrontalGlanceFrames = 5;

bool has_eight_facings(const GameLib& app, int num) { return IsChrVec8(app.gchr_image_num[num]); }

std::span<const int> GetVecTbl(const GameLib& app, int num) {
    if (has_eight_facings(app, num)) return kFacings8;
    return kFacings4;
}

}  // namespace

int GetMukiHokan(const GameLib& app, int num, int facing, int steps) {
    const auto facings = GetVecTbl(app, num);
    const auto found = std::find(facings.begin(), facings.end(), facing);
    if (found == facings.end()) return facing;
    const int count = static_cast<int>(facings.size());
    const int index = static_cast<int>(found - facings.begin()) + steps;
    return facings[((index % count) + count) % count];
}

int GetMoveMuki(const GameLib& app, int num, int from_x, int from_y, int to_x, int to_y,
                int current) {
    if (current != -1 && std::abs(to_x - from_x) + std::abs(to_y - from_y) < kMinMoveDistance)
        return current;
    const int degrees = sub_deg_get(from_x, from_y, to_x, to_y);
    if (has_eight_facings(app, num)) return kFacings8[kSectors8[degrees * 4 / 45 % 32]];
    return kFacings4[kSectors4[degrees / 45 % 8]];
}

int key_vect_get(const GameLib& app, std::int64_t keys) {
    const bool up = keys & kUp, down = keys & kDown, left = keys & kLeft, right = keys & kRight;
    if (up && left) return 5;
    if (left && down) return 6;
    if (right && up) return 4;
    if (right && down) return 7;
    if (left) return 2;
    if (right) return 0;
    if (up) return 1;
    if (down) return 3;
    return app.jidou_muki;
}

int move_muki_get(int from_x, int from_y, int to_x, int to_y) {
    if (std::abs(to_x - from_x) < std::abs(to_y - from_y)) return from_y < to_y ? 3 : 1;
    return to_x < from_x ? 2 : 0;
}

int GetFuruMuki(const GameLib& app, int num, int facing, int glance) {
    const int facing_count = has_eight_facings(app, num) ? 8 : 4;
    if (facing < 0 || facing >= facing_count || glance < 0 || IsFuruEnd(glance)) return facing;
    return facing_count == 8 ? kGlances8[facing][glance] : kGlances4[facing][glance];
}

bool IsChangeFuruMuki(const GameLib& app, int num) {
    const int wait = app.gchr_furu_wait[num];
    const bool frontal = app.gchr_furu_idx[num] % 2 != 0;
    const int limit = frontal && wait > kMaxFrontalGlanceFrames ? kMaxFrontalGlanceFrames
                                                                : static_cast<std::uint8_t>(wait);
    return app.gchr_furu_wait_cnt[num] >= limit;
}

}  // namespace seirinki
