#include "ui/framework/presets.h"

#include <array>

namespace seirinki::XdGUI {

void SetAnchor(rt::ui::Box& box, AnchorPresets preset, float x, float y) {
    struct Corners {
        rt::Vec2 min, max;
    };
    static constexpr float kMiddle = 0.5f;
    // Indexed by `AnchorPresets`.
    const std::array<Corners, 17> kCorners{{
        {{0, 1}, {0, 1}},
        {{kMiddle, 1}, {kMiddle, 1}},
        {{1, 1}, {1, 1}},
        {{0, kMiddle}, {0, kMiddle}},
        {{kMiddle, kMiddle}, {kMiddle, kMiddle}},
        {{1, kMiddle}, {1, kMiddle}},
        {{0, 0}, {0, 0}},
        {{kMiddle, 0}, {kMiddle, 0}},
        {{1, 0}, {1, 0}},
        {box.anchor_min, box.anchor_max},
        {{0, 0}, {0, 1}},
        {{1, 0}, {1, 1}},
        {{kMiddle, 0}, {kMiddle, 1}},
        {{0, 1}, {1, 1}},
        {{0, kMiddle}, {1, kMiddle}},
        {{0, 0}, {1, 0}},
        {{0, 0}, {1, 1}},
    }};
    box.position = {x, y};
    const auto index = static_cast<std::size_t>(preset);
    if (index >= kCorners.size()) return;
    box.anchor_min = kCorners[index].min;
    box.anchor_max = kCorners[index].max;
}

void SetPivot(rt::ui::Box& box, PivotPresets preset) {
    constexpr int kPerRow = 3;
    const int column = static_cast<int>(preset) % kPerRow, row = static_cast<int>(preset) / kPerRow;
    box.pivot = {static_cast<float>(column) / 2, 1 - static_cast<float>(row) / 2};
}

}  // namespace seirinki::XdGUI
