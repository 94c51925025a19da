#include "ui/framework/scroll_bars.h"

#include <algorithm>
#include <cmath>

namespace seirinki::XdGUI {

ListMeasure SetupScrollList(const Mapper& mapper, int itemInView, float itemHeight,
                            std::string_view pathScrollRect, std::string_view pathLayoutGroup,
                            bool spacePack) {
    ListMeasure list;
    list.view = mapper.get<rt::ui::ScrollView>(pathScrollRect);
    if (!pathLayoutGroup.empty()) list.group = mapper.get<rt::ui::Arrangement>(pathLayoutGroup);
    list.ItemHeight = itemHeight;
    if (list.group) {
        list.ItemHeight +=
            list.group->padding.y + list.group->padding.w + std::trunc(list.group->spacing.y);
    }
    if (!list.view || list.ItemHeight <= 0) return list;
    const float height = rt::ui::box_of(list.view->object()).size().y;
    // The last row has no spacing below it.
    const float spacing = list.group ? list.group->spacing.y : 0;
    const int fitting = std::max(1, static_cast<int>((height + spacing) / list.ItemHeight));
    const bool packs = spacePack && itemInView >= 0;
    list.ItemInView = itemInView < 0 ? fitting : packs ? std::min(itemInView, fitting) : itemInView;
    if (!packs) return list;
    const auto rows = static_cast<float>(list.ItemInView);
    const float add = std::round(std::abs(height - list.ItemHeight * rows) / rows);
    list.ItemHeight += add;
    if (list.group) list.group->spacing.y += add;
    return list;
}

void UiScrollBarH::OtherInit() {
    bar_ = m_Mapper.get<rt::ui::ScrollBar>("./sound_rail_off");
    gauge_ = m_Mapper.get<rt::ui::Image>("scroll_rail_area/sound_rail_on");
    if (!bar_) return;
    bar_->set_length(0);  // the handle is a knob, whose size doesn't change
    bar_->on_change.add([this, alive = std::weak_ptr<bool>(alive_)](float value) {
        if (alive.lock()) slider_change(value);
    });
}

void UiScrollBarH::setPosition(float position) {
    accepted_ = position;
    if (bar_) bar_->set_value(position);
}

void UiScrollBarH::SetScrollGage(float share) {
    if (gauge_) gauge_->filled = share;
}

/// Passes a new value to the receiver. Ignores changes that the receiver itself makes.
void UiScrollBarH::slider_change(float value) {
    if (busy_) return;
    busy_ = true;
    if (receiver_) {
        const float before = accepted_;
        receiver_(value);
        accepted_ = answer_ == accept ? value : before;
        if (answer_ == refuse_and_click && click_) click_();
    }
    busy_ = false;
}

}  // namespace seirinki::XdGUI
