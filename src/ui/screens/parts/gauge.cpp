#include "ui/screens/parts/gauge.h"

#include <algorithm>
#include <string>

namespace seirinki::XdGUI {

void UiStatusGauge::SetGauge(int num, int max) {
    if (!bar_) return;
    const float share = max > 0 ? static_cast<float>(num) / static_cast<float>(max) : 0;
    const float width = std::max(bar_->box().size().x, 1.0f);
    bar_->filled = num <= 0 ? 0 : std::clamp(share, 0.5f / width, 1.0f);
}

void UiStatusGauge::SetColor(const rt::Colour& colour) {
    if (bar_) bar_->colour = colour;
}

SpGauge::SpGauge(const rt::ui::Mapper& mapper) {
    for (std::size_t i = 0; i < bars_.size(); ++i) {
        bars_[i] = UiStatusGauge(mapper.get<rt::ui::Image>("SPbar" + std::to_string(i + 1)));
    }
}

void SpGauge::SetGauge(int num, int max) {
    for (UiStatusGauge& bar : bars_) {
        bar.SetGauge(std::clamp(num, 0, max), max);
        num -= max;
    }
}

}  // namespace seirinki::XdGUI
