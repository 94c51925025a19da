#pragma once

#include <functional>
#include <string_view>

#include "runtime/ui/arrange.h"
#include "runtime/ui/scroll.h"
#include "ui/framework/elements.h"

namespace seirinki::XdGUI {

/// The number of rows that fit into a list's view, and the distance between rows.
struct ListMetrics {
    float ItemHeight = 0;  ///< distance from one row to the next
    int ItemInView = 1;
    Handle<rt::ui::ScrollView> view;
    /// The element whose padding and spacing the rows use. May be null.
    Handle<rt::ui::Arrangement> group;
};

/// Measures a list whose rows are `itemHeight` high. `itemInView` is the number of visible rows, or
/// -1 for as many as fit. With `spacePack`, the number is limited to the rows that fit, and the
/// remaining height is distributed between the rows, so that they fill the view exactly.
ListMetrics SetupScrollList(const Mapper& mapper, int itemInView, float itemHeight,
                            std::string_view pathScrollRect, std::string_view pathLayoutGroup,
                            bool spacePack);

/// The scroll bar beside a list or a long text. In some templates, it has buttons that scroll by
/// whole pages.
class UiScrollBarV : public UiElementsBase {
  public:
    using UiElementsBase::UiElementsBase;

    rt::ui::ScrollBar* bar() const { return bar_.get(); }
    float ScrollPos() const { return bar_ ? bar_->value() : 1; }  ///< 1 at the top, 0 at the bottom
    bool IsTop() const { return ScrollPos() >= 1; }
    bool IsBottom() const { return ScrollPos() <= 0; }

    /// `action` is called with -1 for a page up and with 1 for a page down.
    void SetButtonAction(std::function<void(int)> action) { on_page_ = std::move(action); }
    void ClearButtonAction() { on_page_ = nullptr; }
    void OnClickButtonUp() const { step(-1); }
    void OnClickButtonDown() const { step(1); }

  protected:
    void OtherInit() override { bar_ = m_Mapper.get<rt::ui::ScrollBar>("scrollbar_main"); }

  private:
    void step(int direction) const {
        if (on_page_) on_page_(direction);
    }

    Handle<rt::ui::ScrollBar> bar_;
    std::function<void(int)> on_page_;
};

/// A slider of a template. The screen accepts or refuses each change of its value.
class UiScrollBarH : public UiElementsBase {
  public:
    using UiElementsBase::UiElementsBase;

    enum Answer : int { refuse_and_click = -1, refuse = 0, accept = 1 };

    /// `action` is called with each new value, and has to respond by calling `action_return`.
    void SetSliderActionSlider(std::function<void(float)> action) {
        on_change_ = std::move(action);
    }
    /// `action` is called if the receiver responds to a new value with `refuse_and_click`. The
    /// player's touch then counts as a click.
    void SetButtonClickAction(std::function<void()> action) { on_click_ = std::move(action); }
    void action_return(int answer) { answer_ = answer; }

    void setPosition(float position);
    float scroll_posi_old() const { return accepted_value_; }
    /// Sets how much of the rail is filled, from 0 to 1.
    void SetScrollGage(float fraction);

  protected:
    void OtherInit() override;

  private:
    void slider_change(float value);

    Handle<rt::ui::ScrollBar> bar_;
    Handle<rt::ui::Image> gauge_;
    std::function<void(float)> on_change_;
    std::function<void()> on_click_;
    float accepted_value_ = 0;  ///< the last value that was accepted
    int answer_ = accept;
    bool is_changing_ = false;
    std::shared_ptr<bool> alive_ = std::make_shared<bool>(true);
};

}  // namespace seirinki::XdGUI
