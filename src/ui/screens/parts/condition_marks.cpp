#include "ui/screens/parts/condition_marks.h"

#include <array>
#include <string>

#include "runtime/ui/image.h"
#include "ui/framework/pattern.h"

namespace seirinki::XdGUI {

void UiCondition::SetCondition(int condition) {
    conditions_.clear();
    for (int bit = 0; bit < TAISEI_MAX; ++bit)
        if (condition & 1 << bit) conditions_.push_back(bit);
    first_visible_ = -1;  // makes `ConditionUpdate` draw the icons again
    ConditionUpdate(0);
}

void UiCondition::ConditionUpdate(int conditionTimer) {
    constexpr int kSlots = 2;
    constexpr std::array kIcons{229, 241, 259, 231};  // poison, paralysis, darkness, sleep
    const int count = static_cast<int>(conditions_.size());
    const int page_count = count == 0 ? 1 : (count - 1) / kSlots + 1;
    const int first = conditionTimer % page_count * kSlots;
    if (first == first_visible_) return;
    first_visible_ = first;
    for (int slot = 0; slot < kSlots; ++slot) {
        const std::string number = std::to_string(slot + 1);
        const auto index = static_cast<std::size_t>(first + slot);
        const bool is_visible = index < conditions_.size();
        rt::ui::Image& icon = *GetImage("StatusIcon" + number);
        icon.object().set_active(is_visible);
        GetObj("StatusIconX" + number)->set_active(is_visible);  // the cross over the icon
        if (is_visible) {
            icon.sprite = UiPattern::sheet_pattern(
                app, UiPattern::SYS01_IMG, kIcons[static_cast<std::size_t>(conditions_[index])]);
        }
    }
}

}  // namespace seirinki::XdGUI
