#include "effects/world_clouds.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <vector>

#include "effects/effect_state.h"
#include "field/actors/current_ride.h"
#include "field/actors/directions.h"
#include "field/map/world_relief.h"
#include "render/colours.h"
#include "render/shapes.h"
#include "render/sprites.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

Cut cloud_cut(int number) {
    constexpr int kFirstCloud = 1020, kCloudColumns = 5, kCloudRows = 3, kEdge = 2;
    return landscape_cut(kFirstCloud + kCloudColumns * number, kCloudColumns, kCloudRows, kEdge);
}

struct Cloud {
    Vec2 at;
    float size;
    int picture;
};

/// The sky is a drifting grid of cloud positions. It is as large as the world map. Both wrap around
/// at their edges, so that there is no visible seam.
struct Sky {
    static constexpr int kColumns = 16, kRows = 20;
    static constexpr int kMapCells = 262;  ///< width and height of the world map
    static constexpr float kMapSize = kMapCells * kCellSize, kCellWidth = kMapSize / kColumns,
                           kCellHeight = kMapSize / kRows;

    /// Returns the cloud in a cell of the grid, if there is one.
    static std::optional<Cloud> cloud_at(int column, int row) {
        const auto wrap = [](int number, int count) { return (number % count + count) % count; };
        // Different bits of this number determine the properties of the cloud.
        const unsigned hash = (static_cast<unsigned>(wrap(column, kColumns)) * 73856093U ^
                               static_cast<unsigned>(wrap(row, kRows)) * 19349663U) *
                                  2654435761U >>
                              8;
        const bool is_empty = hash % 8 < 3;
        if (is_empty) return std::nullopt;
        const Vec2 cell(static_cast<float>(column) * kCellWidth,
                        static_cast<float>(row) * kCellHeight);
        const Vec2 offset(hash >> 4 & 255, hash >> 9 & 255);  // 0 to 255 pixels
        const bool is_medium = hash >> 12 & 1, is_large = hash >> 14 & 1;
        const float size = is_medium ? 1.4F : is_large ? 1.8F : 1.1F;
        const int picture = static_cast<int>(hash >> 15 & 1);
        return Cloud{cell + offset, size, picture};
    }

    /// Returns the clouds that may be visible in an area of the sky.
    static std::vector<Cloud> clouds_in(Vec2 top_left, Vec2 bottom_right) {
        // A cloud extends at most this far to the right of its cell's left edge, and down.
        constexpr float kMaxExtent = 560;
        const auto cell_index = [](float pixels, float size) {
            return static_cast<int>(std::floor(pixels / size));
        };
        const int first_column = cell_index(top_left.x - kMaxExtent, kCellWidth),
                  last_column = cell_index(bottom_right.x, kCellWidth);
        const int first_row = cell_index(top_left.y - kMaxExtent, kCellHeight),
                  last_row = cell_index(bottom_right.y, kCellHeight);
        std::vector<Cloud> clouds;
        for (int row = first_row; row <= last_row; ++row) {
            for (int column = first_column; column <= last_column; ++column) {
                if (const auto cloud = cloud_at(column, row)) clouds.push_back(*cloud);
            }
        }
        return clouds;
    }
};

/// Adds the ship's position to the wake if the ship has moved far enough since the last one.
/// Otherwise shortens the wake in every second frame, so that it disappears when the ship stops.
void update_wake(const GameLib& app, std::vector<Vec2>& wake) {
    constexpr std::size_t kMaxPoints = 26;
    constexpr float kPointDistance = 7, kMaxDistance = 150;
    if (current_ride(app) != Ride::ship) return wake.clear();
    const auto ship = app.plyIdx;
    const Vec2 at(app.gchr_x[ship] + kCellSize / 2, app.gchr_y[ship] + kCellSize * 2 / 3);
    if (!wake.empty() && glm::distance(wake.front(), at) > kMaxDistance) wake.clear();
    if (wake.empty() || glm::distance(wake.front(), at) >= kPointDistance) {
        wake.insert(wake.begin(), at);
        if (wake.size() > kMaxPoints) wake.pop_back();
    } else if (app.sysTim % 2 == 0 && wake.size() > 1) {
        wake.pop_back();
    }
}

/// A point of a ship's wake on the screen.
struct WakePoint {
    Vec2 centre;
    Vec2 to_side;  ///< a vector of length 1 across the wake
    float half_width;
    float strength;  ///< of the foam, from 0 to 1
};

WakePoint wake_point(const std::vector<Vec2>& wake, std::size_t index, Vec2 scroll) {
    constexpr float kHullWidth = 12, kSpread = 1.2F, kFadeInPoints = 9;
    // Number of neighbouring points on each side that determine the direction, for smooth curves.
    constexpr std::size_t kSmoothing = 3;
    const std::size_t last = wake.size() - 1;
    const Vec2 direction = wake[index < kSmoothing ? 0 : index - kSmoothing] -
                           wake[std::min(index + kSmoothing, last)];
    const float length = glm::length(direction), position = static_cast<float>(index);
    // The foam becomes stronger behind the hull and fades out further back.
    const float fade_in = std::min(1.0F, position / kFadeInPoints);
    return {wake[index] - scroll,
            length > 1 ? Vec2(-direction.y, direction.x) / length : Vec2(0, 1),
            kHullWidth + kSpread * position, fade_in * (1 - position / static_cast<float>(last))};
}

/// Draws foamy water between two points of the wake, and a crest on each side.
void draw_foam(GameLib& app, const WakePoint& near_point, const WakePoint& far_point) {
    constexpr float kCrestWidth = 4, kWaterOpacity = 0.3F, kCrestOpacity = 0.8F;
    constexpr int kFoam = 0xe6f4fd;
    const Vec2 near_offset = near_point.to_side * near_point.half_width,
               far_offset = far_point.to_side * far_point.half_width;
    const Colour near_colour = colour_of(kFoam, kWaterOpacity * near_point.strength),
                 far_colour = colour_of(kFoam, kWaterOpacity * far_point.strength);
    fill_quad(app,
              {near_point.centre - near_offset, near_point.centre + near_offset,
               far_point.centre + far_offset, far_point.centre - far_offset},
              {near_colour, near_colour, far_colour, far_colour}, kBlendNormally);
    const Colour near_crest = colour_of(kFoam, kCrestOpacity * near_point.strength),
                 far_crest = colour_of(kFoam, kCrestOpacity * far_point.strength),
                 transparent = colour_of(kFoam, 0);
    for (const float side : {-1.0F, 1.0F}) {
        const Vec2 from = near_point.centre + side * near_offset,
                   to = far_point.centre + side * far_offset;
        for (const float crest_width : {-kCrestWidth, kCrestWidth}) {
            fill_quad(app,
                      {from, to, to + far_point.to_side * crest_width,
                       from + near_point.to_side * crest_width},
                      {near_crest, far_crest, transparent, transparent}, kBlendNormally);
        }
    }
}

}  // namespace

void draw_wake(GameLib& app, Vec2 scroll) {
    if (!app.sys->effects) return;
    std::vector<Vec2>& wake = app.sys->effects->wake;
    update_wake(app, wake);
    for (std::size_t i = 0; i + 1 < wake.size(); ++i)
        draw_foam(app, wake_point(wake, i, scroll), wake_point(wake, i + 1, scroll));
}

void draw_clouds(GameLib& app, Vec2 top_left, Vec2 bottom_right, Vec2 scroll) {
    constexpr float kDriftSpeed = 0.35F, kGroundHeight = 0, kCloudHeight = 150;
    constexpr int kFirstCloud = 0, kFirstShadow = 2;  // numbers for `cloud_cut`
    const float drift = std::fmod(static_cast<float>(app.sysTim) * kDriftSpeed, Sky::kMapSize);
    const int texture = app.sys->shared_data.all_img[kWorldSheet];
    const auto draw_layer = [&](int first_picture, float height) {
        const Vec2 offset(drift, -height);
        for (const Cloud& cloud : Sky::clouds_in(top_left - offset, bottom_right - offset)) {
            const Vec2 at = cloud.at + offset - scroll;
            SprReqSubZoomF(app, texture, at.x, at.y, cloud_cut(first_picture + cloud.picture),
                           cloud.size, cloud.size);
        }
    };
    draw_layer(kFirstShadow, kGroundHeight);
    if (in_airship(app)) draw_layer(kFirstCloud, kCloudHeight);
}

}  // namespace seirinki
