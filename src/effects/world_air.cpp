/*
 * Draws the ship's wake and the drifting clouds with their shadows over the world map. The wake is
 * a list of past ship positions, newest first, which is kept in the game's effects; drawing it
 * also adds and removes points, so it should be drawn once per frame. The clouds keep no state:
 * their places follow from a hash of the grid cell, and their drift from the system timer.
 */
#include "effects/world_air.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "effects/effect_work.h"
#include "field/actors/directions.h"
#include "field/actors/rides.h"
#include "field/map/world_relief.h"
#include "render/colours.h"
#include "render/shapes.h"
#include "render/sprites.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

// Numbers 0 and 1 are the two looks of a cloud, 2 and 3 those of its shadow. Each picture starts 5
// after the one before: 1020, 1025, 1030, 1035.
Cut picture(int number) {
    constexpr int kFirstCloud = 1020, kWide = 5, kHigh = 3, kEdge = 2;
    return landscape_cut(kFirstCloud + kWide * number, kWide, kHigh, kEdge);
}

struct Cloud {
    Vec2 at;
    float size;
    int look;
};

/// The sky is a drifting grid of cloud positions. It is as large as the world map. Both wrap around
/// at their edges, so that there is no visible seam.
struct Sky {
    static constexpr int kColumns = 16, kRows = 20;
    static constexpr float kRound = 262 * 60, kWide = kRound / kColumns, kHigh = kRound / kRows;

    // Returns false and leaves `cloud` untouched if the cell is empty. The same cell gives the
    // same cloud every time, so clouds don't flicker or change between frames.
    static bool cloud(int column, int row, Cloud& cloud) {
        // Also wraps negative numbers, for which `%` alone would give a negative result: column -1
        // of 16 becomes 15.
        const auto around = [](int number, int count) { return (number % count + count) % count; };
        const unsigned mixed = (static_cast<unsigned>(around(column, kColumns)) * 73856093U ^
                                static_cast<unsigned>(around(row, kRows)) * 19349663U) *
                                   2654435761U >>
                               8;
        // Leaves about three in eight cells empty, for an uneven sky.
        if (mixed % 8 < 3) return false;
        constexpr std::array kSizes{1.1F, 1.4F, 1.8F};
        // Uses the column and row before wrapping, so that the grid continues past the edge of the
        // map. The offset of at most 255 keeps the position inside its cell, which the search in
        // `draw_clouds` depends on.
        cloud = {Vec2(static_cast<float>(column) * kWide + static_cast<float>(mixed >> 4 & 255),
                      static_cast<float>(row) * kHigh + static_cast<float>(mixed >> 9 & 255)),
                 kSizes[mixed >> 12 & 1 ? 1 : mixed >> 13 & 2], static_cast<int>(mixed >> 15 & 1)};
        return true;
    }
};

}  // namespace

void draw_wake(GameLib& app, Vec2 scroll) {
    constexpr std::size_t kLongest = 26;
    constexpr float kStep = 7, kJump = 150, kHull = 12, kOpens = 1.2F, kStern = 9, kCrest = 4;
    constexpr int kFoam = 0xe6f4fd;
    if (!app.sys->effects) return;
    std::vector<Vec2>& wake = app.sys->effects->wake;
    if (ride_of(app) != Ride::ship) return wake.clear();
    const auto ship = app.plyIdx;
    const Vec2 at(app.gchr_x[ship] + kCell / 2, app.gchr_y[ship] + kCell * 2 / 3);
    // After a jump, the old points would be joined to the ship by one long strip. This has to come
    // before the next check, which then starts a new wake.
    if (!wake.empty() && glm::distance(wake.front(), at) > kJump) wake.clear();
    if (wake.empty() || glm::distance(wake.front(), at) >= kStep) {
        // Points are at least 7 apart, however slowly the ship moves, so the length of the wake
        // depends on the way travelled and not on the frames.
        wake.insert(wake.begin(), at);
        if (wake.size() > kLongest) wake.pop_back();
    } else if (app.sysTim % 2 == 0 && wake.size() > 1) {
        // Without a new point, the tail shrinks by one point on every even tick. The last point
        // stays, as the next distance is measured from it.
        wake.pop_back();
    }
    // Draw foamy water between two crests that spread apart.
    const auto width = [](std::size_t i) { return kHull + kOpens * static_cast<float>(i); };
    // Returns the unit vector at right angles to the course at point `i`. Near the ends it uses
    // the points that exist: point 0 compares 0 with 3, point 5 compares 2 with 8. The fixed
    // result for points that almost coincide avoids a division by zero.
    const auto across = [&](std::size_t i) {
        // Number of neighbouring points on each side that determine the direction, for smooth
        // curves.
        constexpr std::size_t kBend = 3;
        const Vec2 way =
            wake[i < kBend ? 0 : i - kBend] - wake[std::min(i + kBend, wake.size() - 1)];
        const float length = glm::length(way);
        return length > 1 ? Vec2(-way.y, way.x) / length : Vec2(0, 1);
    };
    // Needs two points for a strip, so a single point draws nothing. Neighbouring strips share
    // their edge and its colour, which hides the joints.
    for (std::size_t i = 0; i + 1 < wake.size(); ++i) {
        // The foam becomes stronger behind the hull and fades out further back.
        const auto fades = [&](std::size_t at) {
            const float rises = std::min(1.0F, static_cast<float>(at) / kStern);
            // With 26 points, this is 0 at the ship, peaks at 1 - 9 / 25 = 0.64 at point 9 and is
            // 0 again at the last one.
            return rises * (1 - static_cast<float>(at) / static_cast<float>(wake.size() - 1));
        };
        const Vec2 here = wake[i] - scroll, next = wake[i + 1] - scroll;
        const Vec2 aside = across(i) * width(i), further = across(i + 1) * width(i + 1);
        const Colour near = colour_of(kFoam, 0.3F * fades(i));
        const Colour far = colour_of(kFoam, 0.3F * fades(i + 1));
        fill_quad(app, {here - aside, here + aside, next + further, next - further},
                  {near, near, far, far}, false);
        const Colour crest = colour_of(kFoam, 0.8F * fades(i)),
                     on = colour_of(kFoam, 0.8F * fades(i + 1));
        const Colour none = colour_of(kFoam, 0);
        for (const float side : {-1.0F, 1.0F}) {
            const Vec2 from = here + side * aside, to = next + side * further;
            // One quad to each side of the line, both fading to transparent, gives the crest soft
            // edges.
            for (const float soft : {-kCrest, kCrest}) {
                fill_quad(app, {from, to, to + across(i + 1) * soft, from + across(i) * soft},
                          {crest, on, none, none}, false);
            }
        }
    }
}

void draw_clouds(GameLib& app, Vec2 from, Vec2 seen, Vec2 scroll) {
    constexpr float kDrift = 0.35F, kLargest = 560, kAbove = 150;
    constexpr int kShadows = 2;
    // The grid repeats after exactly `kRound`, so the clouds don't jump when the drift returns to
    // 0.
    const float drift = std::fmod(static_cast<float>(app.sysTim) * kDrift, Sky::kRound);
    const int texture = app.sys->shared_data.all_img[kWorldSheet];
    const auto each = [&](int first, float above) {
        // Rounds down, not towards zero: -560 / 982.5 has to give column -1, or clouds that reach
        // in over the left edge would be missing.
        const auto cell = [](float dots, float size) {
            return static_cast<int>(std::floor(dots / size));
        };
        // Undoes the shift by `above` and the drift to find the cells in view. The margin of
        // `kLargest` takes in clouds that begin before the visible area but extend into it.
        for (int row = cell(from.y + above - kLargest, Sky::kHigh);
             row <= cell(seen.y + above, Sky::kHigh); ++row) {
            for (int column = cell(from.x - drift - kLargest, Sky::kWide);
                 column <= cell(seen.x - drift, Sky::kWide); ++column) {
                Cloud cloud;
                if (!Sky::cloud(column, row, cloud)) continue;
                const Vec2 at = cloud.at + Vec2(drift, -above) - scroll;
                SprReqSubZoomF(app, texture, at.x, at.y, picture(first + cloud.look), cloud.size,
                               cloud.size);
            }
        }
    };
    // Both passes go through the same grid with the same drift, so each cloud floats 150 above its
    // own shadow. Outside the airship, only the shadows are seen.
    each(kShadows, 0);
    if (in_airship(app)) each(0, kAbove);
}

}  // namespace seirinki
