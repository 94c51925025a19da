/*
 * Measures the rows of a scroll list and runs a slider whose changes need the receiver's consent.
 * `SetupScrollList` derives the row distance and count from the view and its arrangement, whose
 * spacing it may widen. The slider hands each change of the bar to the receiver, whose answer
 * decides which value counts as accepted.
 */
#include "ui/framework/scroll_bars.h"

#include <algorithm>
#include <cmath>

namespace seirinki::XdGUI {

ListMetrics SetupScrollList(const Mapper& mapper, int itemInView, float itemHeight,
                            std::string_view pathScrollRect, std::string_view pathLayoutGroup,
                            bool spacePack) {
    ListMetrics list;
    list.view = mapper.get<rt::ui::ScrollView>(pathScrollRect);
    if (!pathLayoutGroup.empty()) list.group = mapper.get<rt::ui::Arrangement>(pathLayoutGroup);
    list.ItemHeight = itemHeight;
    if (list.group) {
        const float bottom_padding = list.group->padding.y, top_padding = list.group->padding.w;
        list.ItemHeight += bottom_padding + top_padding + std::trunc(list.group->spacing.y);
    }
    if (!list.view || list.ItemHeight <= 0) return list;
    const float height = rt::ui::box_of(list.view->object()).size().y;
    // The last row has no spacing below it.
    const float spacing = list.group ? list.group->spacing.y : 0;
    // Without padding, a height of 500, rows of 90 and a spacing of 10 give 510 / 100, so 5 rows.
    // A view lower than one row still counts as 1.
    const int fitting_rows = std::max(1, static_cast<int>((height + spacing) / list.ItemHeight));
    list.ItemInView = itemInView < 0 ? fitting_rows : itemInView;
    if (!spacePack || itemInView < 0) return list;
    // Distribute the remaining height between the rows.
    list.ItemInView = std::min(itemInView, fitting_rows);
    const auto rows = static_cast<float>(list.ItemInView);
    // With a height of 500 and 4 rows of 100, each row gets 25 more. The arrangement gets the
    // same, as `UiScrollList` copies its spacing afterwards.
    const float extra_spacing = std::round(std::abs(height - list.ItemHeight * rows) / rows);
    list.ItemHeight += extra_spacing;
    if (list.group) list.group->spacing.y += extra_spacing;
    return list;
}

void UiScrollBarH::OtherInit() {
    bar_ = m_Mapper.get<rt::ui::ScrollBar>("./sound_rail_off");
    gauge_ = m_Mapper.get<rt::ui::Image>("scroll_rail_area/sound_rail_on");
    if (!bar_) return;
    bar_->set_handle_length(0);  // the handle is a knob, whose size doesn't change
    // `alive_` expires with the slider, so a bar that outlives it doesn't use a dangling `this`.
    bar_->on_change.add([this, alive = std::weak_ptr<bool>(alive_)](float value) {
        if (alive.lock()) slider_change(value);
    });
}

void UiScrollBarH::setPosition(float position) {
    accepted_value_ = position;
    if (bar_) bar_->set_value(position);
}

void UiScrollBarH::SetScrollGage(float fraction) {
    if (gauge_) gauge_->filled_fraction = fraction;
}

/// Passes a new value to the receiver. Ignores changes that the receiver itself makes.
void UiScrollBarH::slider_change(float value) {
    if (is_changing_) return;
    is_changing_ = true;
    if (on_change_) {
        // Saved first because the receiver may call `setPosition`, which overwrites
        // `accepted_value_`. If a move from 0.4 to 0.7 is refused, 0.4 stays accepted.
        const float before = accepted_value_;
        on_change_(value);  // calls `action_return`, which stores the response in `answer_`
        accepted_value_ = answer_ == accept ? value : before;
        if (answer_ == refuse_and_click && on_click_) on_click_();
    }
    is_changing_ = false;
}

}  // namespace seirinki::XdGUI
