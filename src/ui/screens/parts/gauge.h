#pragma once

#include <array>
#include <string_view>

#include "runtime/ui/binder.h"
#include "runtime/ui/image.h"
#include "ui/data/char_info.h"

namespace seirinki::XdGUI {

/// A bar that shows a share of something. What is not nothing always leaves a sliver, of `least`
/// dots.
class UiStatusGauge {
  public:
    UiStatusGauge() = default;
    explicit UiStatusGauge(rt::ui::Image* bar, float least = 0.5f) : bar_(bar), least_(least) {}

    void SetGauge(int num, int max);
    void SetColor(const rt::Colour& colour);

  private:
    rt::Handle<rt::ui::Image> bar_;
    float least_ = 0;
};

/// Of the last points of health or energy so much is seen beside the frame.
inline constexpr float kLastPoints = 6;

/// The three bars of SP: each holds one maximum, the next goes on where it ends.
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
