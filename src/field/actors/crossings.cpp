/*
 * Keeps the rectangles in which two height levels share the same cells, and the levels at each
 * character's four corners. `CreateMLCData` has to fill the list before `HeightCreateMLCData` can
 * add the upper levels. The player's way below a bridge is held twice: as a flag with a level in
 * `gameSystem`, and as `crossing_level` in the save. `enter_crossing` sets both, and
 * `UpdateMultiLevelCrossing` resets the flag and the saved level. While the flag is set,
 * `chr_height_set` takes the player's levels from there and not from the map.
 */
#include "field/actors/crossings.h"

#include <algorithm>
#include <cstdint>
#include <vector>

#include "field/actors/character_flags.h"
#include "field/actors/terrain.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

// Distance in pixels from a character's y up to the row where its head is tested.
constexpr int kHeadHeight = 45;

// A level of -1 counts as being on either side. The bridge's own level belongs to the upper side:
// with a height of 3, level 3 is above and level 2 is below.
bool is_on_side(int level, const MLCData& crossing, bool above) {
    return level == -1 || (above ? level >= crossing.height : level < crossing.height);
}

constexpr bool kIncludeHead = true, kAbove = true;  ///< arguments of the functions below

const MLCData* player_crossing(const GameLib& app, bool include_head = false) {
    return GetMLCData(app, app.gchr_x[app.plyIdx], app.gchr_y[app.plyIdx], include_head);
}

}  // namespace

void CreateMLCData(GameLib& app, std::span<const std::int8_t> file) {
    gameSystem& sys = *app.sys;
    sys.MLCDataTbl.clear();
    sys.m_IsMultiLevelCrossing = sys.m_IsLockNuruMoveCheck = false;
    sys.m_IsDrawMapMLC = sys.m_IsOnStairs = false;
    // The list and the flags are already cleared here, so an empty file leaves nothing of the
    // previous map behind.
    if (file.size() < 2) return;
    const auto byte = [&](std::size_t at) { return static_cast<std::uint8_t>(file[at]); };
    constexpr std::size_t kHeadBytes = 1, kRecordBytes = 4;
    // The count in the file is limited to the complete records that follow it. With a count of 5
    // in a file of 10 bytes, (10 - 1) / 4 = 2 records are read.
    const std::size_t count =
        std::min<std::size_t>(byte(0), (file.size() - kHeadBytes) / kRecordBytes);
    for (std::size_t i = 0; i < count; ++i) {
        const std::size_t at = kHeadBytes + i * kRecordBytes;
        sys.MLCDataTbl.push_back(
            {.mapX = byte(at), .mapY = byte(at + 1), .sizX = byte(at + 2), .sizY = byte(at + 3)});
    }
}

void HeightCreateMLCData(GameLib& app) {
    for (MLCData& crossing : app.sys->MLCDataTbl) {
        // The top left cell supplies the level for the whole crossing, and a negative level
        // becomes 0.
        crossing.height = std::max(0, map_dat_height_get(app, crossing.mapX, crossing.mapY));
    }
}

bool IsThereMLCData(const GameLib& app) { return !app.sys->MLCDataTbl.empty(); }

int GetIdxOnMLCData(const GameLib& app, int mx, int my) {
    const auto& all = app.sys->MLCDataTbl;
    const auto found = std::ranges::find_if(all, [&](const MLCData& c) { return c.IsOn(mx, my); });
    return found == all.end() ? -1 : static_cast<int>(found - all.begin());
}

bool IsOnMLCData(const GameLib& app, int mx, int my) { return GetIdxOnMLCData(app, mx, my) >= 0; }

const MLCData* GetMLCData(const GameLib& app, int x, int y, bool include_head) {
    if (!IsThereMLCData(app)) return nullptr;
    // These are the last pixels inside the body. Without the -1, a character exactly on the grid
    // would also touch the next cells.
    const int right = x + kCellSize - 1, bottom = y + kCellSize - 1;
    const int head = y - kHeadHeight;
    const PixelPosition body_corners[] = {{x, y}, {right, y}, {x, bottom}, {right, bottom}};
    const PixelPosition head_corners[] = {{x, head}, {right, head}};
    const auto find_at = [&](std::span<const PixelPosition> corners) -> const MLCData* {
        for (const PixelPosition at : corners) {
            const int found = GetIdxOnMLCData(app, at.x / kCellSize, at.y / kCellSize);
            // This points into the table itself, so the result must not be kept beyond the next
            // `CreateMLCData`.
            if (found >= 0) return &app.sys->MLCDataTbl[found];
        }
        return nullptr;
    };
    // The body takes precedence: a crossing that only the head touches is returned just when no
    // corner of the body is on one.
    const MLCData* at_body = find_at(body_corners);
    if (at_body || !include_head) return at_body;
    return find_at(head_corners);
}

bool IsFairyMultiLevelCrossing(const GameLib& app, bool above) {
    if (!IsThereMLCData(app)) return false;
    const MLCData* crossing = player_crossing(app, kIncludeHead);
    // The lowest of the four corners decides the side, so a player standing partly on a step
    // counts with its lower level.
    if (crossing && is_on_side(GetGchrHeightLow(app, app.plyIdx), *crossing, above)) return true;
    for (std::size_t i = 0; i < app.fairy_narabi.size(); ++i) {
        // Negative entries are places in the row without a follower to test.
        if (app.fairy_narabi[i] < 0) continue;
        crossing = GetMLCData(app, app.fairy_x[i], app.fairy_y[i], kIncludeHead);
        if (crossing && is_on_side(app.fairy_h[i], *crossing, above)) return true;
    }
    return false;
}

bool IsDrawMLCData(const GameLib& app, bool above) {
    return app.sys->m_IsMultiLevelCrossing || IsFairyMultiLevelCrossing(app, above) ||
           get(app, saved::crossings_always_drawn);
}

bool IsUpCharMultiLevelCrossing(const GameLib& app, int num) {
    if (!IsThereMLCData(app) || !IsDrawMLCData(app, kAbove)) return false;
    const MLCData* crossing = GetMLCData(app, app.gchr_x[num], app.gchr_y[num], kIncludeHead);
    return crossing && is_on_side(GetGchrHeightLow(app, num), *crossing, kAbove);
}

void UpdateMultiLevelCrossing(GameLib& app) {
    // Only the body is tested, so the passage ends although the head may still be below the
    // bridge. `IsFairyMultiLevelCrossing` includes the head and can keep the bridge in its
    // separate pass until then.
    if (!app.sys->m_IsMultiLevelCrossing || player_crossing(app)) return;
    app.sys->m_IsMultiLevelCrossing = false;
    set(app, saved::crossing_level, 0);
}

void ClearCheckPlyHeightMLC(GameLib& app) {
    // While the flag is set, `UpdateMultiLevelCrossing` does the clearing. This handles a saved
    // level whose passage was never resumed.
    if (app.sys->m_IsMultiLevelCrossing || get(app, saved::crossing_level) < 1) return;
    if (!player_crossing(app)) set(app, saved::crossing_level, 0);
}

void enter_crossing(GameLib& app, int level) {
    app.sys->m_IsMultiLevelCrossing = true;
    app.sys->m_HeiMultiLevelCrossing = level;
    set(app, saved::crossing_level, level);
}

void gchr_hig_set(GameLib& app, int num, int level) {
    app.gchr_height[num].fill(static_cast<std::int8_t>(level));
}

void gchr_hig_get(GameLib& app, int num, int x, int y) {
    gchr_hig_set(app, num, GetCharHeight(app, num, x, y));
}

int GetCharHeight(GameLib& app, int num, int x, int y) {
    const int left = std::max(x, 0), top = std::max(y, 0);
    const int stored_level = get(app, saved::crossing_level);
    const int level = std::max(0, map_dat_height_get(app, left / kCellSize, top / kCellSize));
    if (num == app.plyIdx && stored_level > 0) {
        const MLCData* crossing = GetMLCData(app, left, top);
        // With a stored level of 2 and a bridge at 5, the player resumes on level 2. With a stored
        // level of 5 it is on the bridge, and the map's level applies.
        if (!crossing || stored_level >= crossing->height) return level;
        enter_crossing(app, stored_level);
        return stored_level;
    }
    constexpr int kDefaultLevel = 1;
    // The position (0, 0) counts as not placed yet and gives level 1, whatever the map says there.
    const bool has_position = x > 0 || y > 0;
    return has_position ? level : kDefaultLevel;
}

int GetGchrHeightLow(const GameLib& app, int num) {
    return std::min<int>(kNoFloor, *std::ranges::min_element(app.gchr_height[num]));
}

bool IsGchrHeightStep(const GameLib& app, int num) {
    const auto& levels = app.gchr_height[num];
    return std::ranges::any_of(levels, [&](int level) { return level != levels[0]; });
}

void chr_height_set(GameLib& app, int num) {
    if (has_flags2(app, num, character_flag2::fixed_level)) return;
    const PixelRect body = body_at(app, num, app.gchr_object_x[num], app.gchr_object_y[num]);
    for (int corner = 0; corner < 4; ++corner) {
        std::int8_t& level = app.gchr_height[num][corner];
        // A crossing's height is itself read with `map_dat_height_get`, so reading the map here
        // would lift the player from the passage onto the bridge.
        if (num == app.plyIdx && app.sys->m_IsMultiLevelCrossing) {
            level = static_cast<std::int8_t>(app.sys->m_HeiMultiLevelCrossing);
            continue;
        }
        const PixelPosition at = body.corner(corner);
        // Division rounds towards 0, so a corner less than a cell outside the map still reads cell
        // 0. Beyond that the index would be negative, and the corner keeps its level.
        if (at.x <= -kCellSize || at.y <= -kCellSize) continue;
        const int found = map_dat_height_get(app, at.x / kCellSize, at.y / kCellSize);
        // A negative result also leaves the corner's previous level in place.
        if (found >= 0) level = static_cast<std::int8_t>(found);
    }
}

bool CanMoveHeightUnderMLC(const GameLib& app, int level, int mx, int my) {
    if (map_dat_height_get(app, mx, my) < 0) return false;
    const int upper = app.map_dat_heightMLC[mx][my];
    // Equality is enough: where the stored level is 3, characters on levels up to 3 can pass, but
    // not one on level 4.
    return upper != kNoCrossing && upper >= level;
}

}  // namespace seirinki
