#include "ui/framework/focus_auto.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <iterator>
#include <numbers>

#include "ui/framework/screen_state.h"

namespace seirinki::XdGUI::InputFocus {
namespace {

using Dir = ESelectableDir;

/// The nearest widget found so far. Of widgets at the same distance, it keeps the first.
struct Nearest {
    ISelectable* widget = nullptr;
    float distance = 0;

    void keep_nearer(ISelectable* candidate, float new_distance) {
        if (widget && distance <= new_distance) return;
        widget = candidate;
        distance = new_distance;
    }
};

/// The bounding rectangle of all widgets, with a margin.
struct Bounds {
    rt::Vec2 low, high;

    explicit Bounds(const std::vector<FocusInfo>& infos) {
        low = high = infos.empty() ? rt::Vec2(0) : infos[0].Pos;
        for (const FocusInfo& info : infos) {
            low = glm::min(low, info.Pos);
            high = glm::max(high, info.Pos);
        }
        constexpr float SCREEN_OFFSET = 100;
        low -= SCREEN_OFFSET;
        high += SCREEN_OFFSET;
    }
    /// If a move wraps around, the search for its target starts at the opposite edge. Returns this
    /// starting point.
    rt::Vec2 entry_point(rt::Vec2 pos, std::size_t direction) const {
        const std::array<rt::Vec2, Bearing::directions> starts{
            {{low.x, pos.y}, {pos.x, low.y}, {high.x, pos.y}, {pos.x, high.y}}};
        return starts[direction];
    }
};

/// The arrow keys, in the order of `Bearing::Direction`.
constexpr std::array kArrowKeys{Dir::Right, Dir::Down, Dir::Left, Dir::Up};

using Neighbours = std::array<Nearest, Bearing::directions>;

/// Returns the widget that is nearest to a point in each direction.
Neighbours find_neighbours(rt::Vec2 pos, const std::vector<FocusInfo>& widgets) {
    Neighbours neighbours;
    for (const FocusInfo& info : widgets) {
        const Bearing bearing = SearchAngle(pos, info.Pos);
        neighbours[bearing.direction].keep_nearer(info.Selectable.get(), bearing.distance);
    }
    return neighbours;
}

/// Links a widget with the nearest of the other widgets in each direction. If there is none, the
/// link can wrap around to the opposite edge.
void link_to_neighbours(const FocusInfo& info, const std::vector<FocusInfo>& others,
                        const Bounds& bounds, bool wraps_horizontally, bool wraps_vertically) {
    const Neighbours neighbours = find_neighbours(info.Pos, others);
    for (std::size_t i = 0; i < kArrowKeys.size(); ++i) {
        const bool is_horizontal = i == Bearing::right || i == Bearing::left;
        const bool can_wrap = is_horizontal ? wraps_horizontally : wraps_vertically;
        ISelectable* target = neighbours[i].widget;
        if (!target && can_wrap)
            target = find_neighbours(bounds.entry_point(info.Pos, i), others)[i].widget;
        info.Selectable->Move.link(kArrowKeys[i], target);
    }
}

/// Links a widget with the nearest widget of a layer that is above or below it. Existing links
/// stay. If no widget is in this direction, the link wraps around within `bounds`, unless it is
/// null.
void link_to_layer(const FocusInfo& info, const std::vector<FocusInfo>& infos, int layer,
                   Bearing::Direction direction, const Bounds* bounds) {
    const Dir key = kArrowKeys[direction];
    if (info.Selectable->Move.to(key)) return;
    Nearest nearest, nearest_to_edge;
    for (const FocusInfo& other : infos) {
        ISelectable* widget = other.Selectable.get();
        if (!widget || other.Layer != layer || other.Selectable == info.Selectable) continue;
        const bool is_in_direction =
            direction == Bearing::up ? other.Pos.y < info.Pos.y : other.Pos.y > info.Pos.y;
        if (is_in_direction) nearest.keep_nearer(widget, SearchAngle(info.Pos, other.Pos).distance);
        if (!bounds) continue;
        const rt::Vec2 edge = bounds->entry_point(info.Pos, direction);
        nearest_to_edge.keep_nearer(widget, SearchAngle(edge, other.Pos).distance);
    }
    info.Selectable->Move.link(key, nearest.widget ? nearest.widget : nearest_to_edge.widget);
}

/// Returns the length of the offset (x, y). The part along `direction` counts less than the part to
/// the side, so that widgets straight ahead are preferred.
double weighted_distance(double x, double y, Bearing::Direction direction) {
    constexpr double kForwardWeight = 0.6, kSideWeight = 1.5;
    const bool is_horizontal = direction == Bearing::right || direction == Bearing::left;
    return is_horizontal ? std::hypot(x * kForwardWeight, y * kSideWeight)
                         : std::hypot(x * kSideWeight, y * kForwardWeight);
}

}  // namespace

Bearing SearchAngle(rt::Vec2 pos, rt::Vec2 target) {
    const double x = target.x - pos.x, y = target.y - pos.y;
    // Each direction has a sector of 90 degrees. The angle is shifted by half a sector, so that the
    // first sector, which belongs to `right`, starts at 0.
    const double shifted_angle =
        std::fmod(std::atan2(y, x) * 180 / std::numbers::pi + 360 + 45, 360.0);
    const int sector = std::min(static_cast<int>(shifted_angle / 90), 3);
    const auto direction = static_cast<Bearing::Direction>(sector);
    // From 0 to 90 degrees; at 45, the target is exactly in `direction`.
    const double sector_angle = shifted_angle - sector * 90;
    constexpr double kMargin = 22.5;
    const bool is_diagonal = sector_angle < kMargin || sector_angle >= 90 - kMargin;
    const double distance = is_diagonal ? std::hypot(x, y) : weighted_distance(x, y, direction);
    return {direction, static_cast<float>(distance)};
}

void FocusAutoSetup(GameLib& app, int layer, bool isLoopH, bool isLoopV) {
    const std::vector<FocusInfo>& infos = screen_state(app).focus.infos;
    const Bounds bounds(infos);
    const bool links_all_layers = layer < 0;
    const auto is_included = [&](const FocusInfo& info) {
        return info.Selectable && (links_all_layers || info.Layer == layer);
    };
    for (const FocusInfo& info : infos) {
        if (!is_included(info)) continue;
        if (links_all_layers) info.Selectable->Move.Clear();
        std::vector<FocusInfo> others;
        std::ranges::copy_if(infos, std::back_inserter(others), [&](const FocusInfo& other) {
            return is_included(other) && other.Selectable != info.Selectable;
        });
        if (!others.empty()) link_to_neighbours(info, others, bounds, isLoopH, isLoopV);
    }
}

void FocusLinkLayerUpDown(GameLib& app, int layer, int upLayer, int downLayer, bool isLoop) {
    const std::vector<FocusInfo>& infos = screen_state(app).focus.infos;
    const Bounds bounds(infos);
    for (const FocusInfo& info : infos) {
        if (!info.Selectable || info.Layer != layer) continue;
        link_to_layer(info, infos, upLayer, Bearing::up, isLoop ? &bounds : nullptr);
        link_to_layer(info, infos, downLayer, Bearing::down, isLoop ? &bounds : nullptr);
    }
}

}  // namespace seirinki::XdGUI::InputFocus
