/*
 * Turns positions, held keys and glances into facing numbers. These numbers don't follow the
 * circle, so turns are counted in lists that run counter-clockwise, with eight facings or four
 * depending on the character's image. Angles of movement are cut into equal sectors that lead to
 * the same lists. For looking around, `GetFuruMuki` applies the turn of a glance, and
 * `IsChangeFuruMuki` tells when its time is up.
 */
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

/// The facings, counter-clockwise from the right.
constexpr std::array<int, 8> kFacings8{facing::right,   facing::up_right,  facing::up,
                                       facing::up_left, facing::left,      facing::down_left,
                                       facing::down,    facing::down_right};

// The index in this list and in `kStraightFacings` for each sector of a full turn. Diagonals cover
// three times as many sectors as straight facings.
constexpr std::array kSectors8{0, 1, 1, 1, 1, 1, 1, 2, 2, 3, 3, 3, 3, 3, 3, 4,
                               4, 5, 5, 5, 5, 5, 5, 6, 6, 7, 7, 7, 7, 7, 7, 0};
// Each sector covers 45 degrees, so sectors 1 and 2, from 45 to 134 degrees, both give index 1,
// which is up.
constexpr std::array kSectors4{0, 1, 1, 2, 2, 3, 3, 0};

constexpr int kMinMoveDistance = 13, kMaxFrontalGlanceFrames = 5;

bool has_eight_facings(const GameLib& app, int num) { return IsChrVec8(app.gchr_image_num[num]); }

std::span<const int> GetVecTbl(const GameLib& app, int num) {
    if (has_eight_facings(app, num)) return kFacings8;
    return kStraightFacings;
}

}  // namespace

int GetMukiHokan(const GameLib& app, int num, int facing, int steps) {
    const auto facings = GetVecTbl(app, num);
    const auto found = std::find(facings.begin(), facings.end(), facing);
    // A diagonal isn't in the list of a character with four facings, so it is returned without
    // turning.
    if (found == facings.end()) return facing;
    const int count = static_cast<int>(facings.size());
    const int index = static_cast<int>(found - facings.begin()) + steps;
    // The remainder of a negative index is negative, so the count is added. One step back from
    // index 0 of 4 gives -1, then 3: from right to down.
    return facings[((index % count) + count) % count];
}

int GetMoveMuki(const GameLib& app, int num, int from_x, int from_y, int to_x, int to_y,
                int current) {
    // The distance is the sum of both axes: 6 + 6 pixels keep the current facing, 6 + 7 don't.
    if (current != -1 && std::abs(to_x - from_x) + std::abs(to_y - from_y) < kMinMoveDistance)
        return current;
    const int degrees = sub_deg_get(from_x, from_y, to_x, to_y);
    const auto sector = [&](int sector_count) {
        // The last remainder brings 360 degrees back to sector 0. With 32 sectors, 90 degrees give
        // sector 8, whose index 2 is up.
        return degrees * sector_count / 360 % sector_count;
    };
    if (has_eight_facings(app, num)) return kFacings8[kSectors8[sector(kSectors8.size())]];
    return kStraightFacings[kSectors4[sector(kSectors4.size())]];
}

int key_vect_get(const GameLib& app, std::int64_t keys) {
    const bool up = keys & kUp, down = keys & kDown, left = keys & kLeft, right = keys & kRight;
    // Diagonals are tested first, since a single key would match them, too. Of two opposite keys
    // alone, left wins over right and up over down.
    if (up && left) return facing::up_left;
    if (left && down) return facing::down_left;
    if (right && up) return facing::up_right;
    if (right && down) return facing::down_right;
    if (left) return facing::left;
    if (right) return facing::right;
    if (up) return facing::up;
    if (down) return facing::down;
    return app.jidou_muki;
}

int move_muki_get(int from_x, int from_y, int to_x, int to_y) {
    if (std::abs(to_x - from_x) < std::abs(to_y - from_y))
        return from_y < to_y ? facing::down : facing::up;
    // Two equal positions give right.
    return to_x < from_x ? facing::left : facing::right;
}

int GetFuruMuki(const GameLib& app, int num, int facing, int glance) {
    constexpr int kTurns[] = {1, 0, -1, 0};
    if (glance < 0 || IsFuruEnd(glance)) return facing;
    return GetMukiHokan(app, num, facing, kTurns[glance]);
}

bool IsChangeFuruMuki(const GameLib& app, int num) {
    const int wait = app.gchr_furu_wait[num];
    const bool is_frontal = app.gchr_furu_idx[num] % 2 != 0;
    // Durations above 127 are stored as negative values.
    int frames = static_cast<std::uint8_t>(wait);
    // Glances ahead have odd numbers. A wait of 40 frames is cut to 5 for them, but holds in full
    // for a glance to the side.
    if (is_frontal && wait > kMaxFrontalGlanceFrames) frames = kMaxFrontalGlanceFrames;
    return app.gchr_furu_wait_cnt[num] >= frames;
}

}  // namespace seirinki
