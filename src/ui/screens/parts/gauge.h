#pragma once

#include <array>
#include <string_view>

#include "runtime/ui/binder.h"
#include "runtime/ui/image.h"
#include "ui/data/char_info.h"

namespace seirinki::XdGUI {

/// A bar that is filled in proportion to a value. Every value above 0 fills at least `min_width`
/// pixels, so that it is visible.
class UiStatusGauge {
  public:
    UiStatusGauge() = default;
    explicit UiStatusGauge(rt::ui::Image* bar, float min_width = 0.5f)
        : bar_(bar), min_width_(min_width) {}

    void SetGauge(int num, int max);
    void SetColor(const rt::Colour& colour);

  private:
    rt::Handle<rt::ui::Image> bar_;
    float min_width_ = 0;
};

/// The minimum filling of the HP and EP bars in pixels, so that it is visible beside the frame.
inline constexpr float kMinBarWidth = 6;

/// The three SP bars. Each bar holds `max` points; any points above that fill the next bar.
class SpGauge {
  public:
    SpGauge() = default;
    explicit SpGauge(const rt::ui::Mapper& mapper);

    void SetGauge(int num, int max);

  private:
    std::array<UiStatusGauge, 3> bars_;
};

/// HP, EP and SP as bars with their numbers.
class PointBars {
  public:
    PointBars() = default;
    explicit PointBars(const rt::ui::Mapper& mapper);

    void Set(const CharInfo& info);

  private:
    rt::ui::Mapper mapper_;
    UiStatusGauge hp_, ep_;
    SpGauge sp_;
};

}  // namespace seirinki::XdGUI
