#pragma once

#include <functional>
#include <string_view>

#include "runtime/ui/arrange.h"
#include "runtime/ui/scroll.h"
#include "ui/framework/elements.h"

namespace seirinki::XdGUI {

/// How many rows of a list fit into its view, and how far they lie apart.
struct ListMeasure {
    float ItemHeight = 0;  ///< from one row to the next
    int ItemInView = 1;
    Handle<rt::ui::ScrollView> view;
    Handle<rt::ui::Arrangement> group;  ///< lends its padding and spacing; may be none
};

/// Measures a list whose rows are `itemHeight` high. -1 rows: as many as fit. With `spacePack` the
/// height that is left over goes between the rows, so that a whole number of them fills the view.
ListMeasure SetupScrollList(const Mapper& mapper, int itemInView, float itemHeight,
                            std::string_view pathScrollRect, std::string_view pathLayoutGroup,
                            bool spacePack);

/// A slider of a template that asks whether each change may stand.
class UiScrollBarH : public UiElementsBase {
  public:
    using UiElementsBase::UiElementsBase;

    enum Answer : int { refuse_and_click = -1, refuse = 0, accept = 1 };

    /// Gets each new value and answers with `action_return`.
    void SetSliderActionSlider(std::function<void(float)> action) { receiver_ = std::move(action); }
    /// Runs when the receiver refuses with `refuse_and_click`.
    void SetButtonClickAction(std::function<void()> action) { click_ = std::move(action); }
    void action_return(int answer) { answer_ = answer; }

    void setPosition(float position);
    float scroll_posi_old() const { return accepted_; }
    /// How much of the rail is filled, from 0 to 1.
    void SetScrollGage(float share);

  protected:
    void OtherInit() override;

  private:
    void slider_change(float value);

    Handle<rt::ui::ScrollBar> bar_;
    Handle<rt::ui::Image> gauge_;
    std::function<void(float)> receiver_;
    std::function<void()> click_;
    float accepted_ = 0;  ///< the last value that stood
    int answer_ = accept;
    bool busy_ = false;
    std::shared_ptr<bool> alive_ = std::make_shared<bool>(true);
};

}  // namespace seirinki::XdGUI
