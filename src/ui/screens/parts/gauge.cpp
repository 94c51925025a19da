#include "ui/screens/parts/gauge.h"

#include <algorithm>
#include <string>

#include "runtime/ui/text.h"

namespace seirinki::XdGUI {

void UiStatusGauge::SetGauge(int num, int max) {
    if (!bar_) return;
    const float fraction = max > 0 ? static_cast<float>(num) / static_cast<float>(max) : 0;
    const float width = std::max(bar_->box().size().x, 1.0f);
    const float min_fraction = std::min(min_width_ / width, 1.0f);
    bar_->filled_fraction = num <= 0 ? 0 : std::clamp(fraction, min_fraction, 1.0f);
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

PointBars::PointBars(const rt::ui::Mapper& mapper)
    : mapper_(mapper),
      hp_(mapper.get<rt::ui::Image>("HPbar/HPbar"), kMinBarWidth),
      ep_(mapper.get<rt::ui::Image>("MPbar/MPbar"), kMinBarWidth),
      sp_(mapper) {}

void PointBars::Set(const CharInfo& info) {
    const auto write = [this](std::string_view path, int value) {
        mapper_.get<rt::ui::Text>(path)->text = std::to_string(value);
    };
    const int full_sp_bars = info.SP / std::max(1, info.MaxSP);
    write("HPbar/TEXT1", info.HP);
    write("HPbar/TEXT2", info.MaxHP);
    write("MPbar/TEXT1", info.MP);
    write("MPbar/TEXT2", info.MaxMP);
    write("SPbar/TEXT1", full_sp_bars);
    hp_.SetGauge(info.HP, info.MaxHP);
    ep_.SetGauge(info.MP, info.MaxMP);
    sp_.SetGauge(info.SP, info.MaxSP);
}

}  // namespace seirinki::XdGUI
