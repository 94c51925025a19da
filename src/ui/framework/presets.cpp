/*
 * Turns presets into the numbers that a box stores for its anchor and pivot. Anchors come from a
 * lookup table, pivots from the order of `PivotPresets`, so reordering that enum would change the
 * results.
 */
#include "ui/framework/presets.h"

#include <algorithm>
#include <iterator>

namespace seirinki::XdGUI {

namespace {

/// The lower left and the upper right corner of an anchor, as shares of the parent's size.
struct Anchor {
    AnchorPresets preset;
    // Equal corners anchor to a point. `HorStretchTop` differs in x only, from (0, 1) to (1, 1).
    rt::Vec2 min, max;
};
using enum AnchorPresets;
constexpr float kMiddle = 0.5f;
// `BottomStretch` is missing, because it keeps the current anchor.
constexpr Anchor kAnchors[] = {
    {TopLeft, {0, 1}, {0, 1}},
    {TopCenter, {kMiddle, 1}, {kMiddle, 1}},
    {TopRight, {1, 1}, {1, 1}},
    {MiddleLeft, {0, kMiddle}, {0, kMiddle}},
    {MiddleCenter, {kMiddle, kMiddle}, {kMiddle, kMiddle}},
    {MiddleRight, {1, kMiddle}, {1, kMiddle}},
    {BottomLeft, {0, 0}, {0, 0}},
    {BottonCenter, {kMiddle, 0}, {kMiddle, 0}},
    {BottomRight, {1, 0}, {1, 0}},
    {VertStretchLeft, {0, 0}, {0, 1}},
    {VertStretchRight, {1, 0}, {1, 1}},
    {VertStretchCenter, {kMiddle, 0}, {kMiddle, 1}},
    {HorStretchTop, {0, 1}, {1, 1}},
    {HorStretchMiddle, {0, kMiddle}, {1, kMiddle}},
    {HorStretchBottom, {0, 0}, {1, 0}},
    {StretchAll, {0, 0}, {1, 1}},
};

}  // namespace

void SetAnchor(rt::ui::Box& box, AnchorPresets preset, float x, float y) {
    // Set before the lookup, so that a preset without a table entry still moves the box.
    box.position = {x, y};
    const auto* anchor = std::ranges::find(kAnchors, preset, &Anchor::preset);
    if (anchor == std::end(kAnchors)) return;
    box.anchor_min = anchor->min;
    box.anchor_max = anchor->max;
}

void SetPivot(rt::ui::Box& box, PivotPresets preset) {
    constexpr int kPerRow = 3;
    const int column = static_cast<int>(preset) % kPerRow, row = static_cast<int>(preset) / kPerRow;
    // Rows count downwards but y grows upwards, hence the subtraction. `MiddleRight` is 5: column
    // 2, row 1, pivot (1, 0.5).
    box.pivot = {static_cast<float>(column) / 2, 1 - static_cast<float>(row) / 2};
}

}  // namespace seirinki::XdGUI
