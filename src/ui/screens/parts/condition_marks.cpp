#include "ui/screens/parts/condition_marks.h"

#include <array>
#include <string>

#include "runtime/ui/image.h"
#include "ui/framework/pattern.h"

namespace seirinki::XdGUI {

void UiCondition::SetCondition(int condition) {
    list_.clear();
    for (int bit = 0; bit < TAISEI_MAX; ++bit)
        if (condition & 1 << bit) list_.push_back(bit);
    first_ = -1;
    ConditionUpdate(0);
}

void UiCondition::ConditionUpdate(int conditionTimer) {
    constexpr int kPlaces = 2;
    constexpr std::array kIcons{229, 241, 259, 231};  // poison, paralysis, darkness, sleep
    const int count = static_cast<int>(list_.size());
    const int pages = count == 0 ? 1 : (count - 1) / kPlaces + 1;
    const int first = conditionTimer % pages * kPlaces;
    if (first == first_) return;
    first_ = first;
    for (int place = 0; place < kPlaces; ++place) {
        const std::string number = std::to_string(place + 1);
        const auto at = static_cast<std::size_t>(first + place);
        const bool shown = at < list_.size();
        rt::ui::Image& icon = *GetImage("StatusIcon" + number);
        icon.object().set_active(shown);
        GetObj("StatusIconX" + number)->set_active(shown);
        if (shown) {
            icon.sprite = UiPattern::sheet_pattern(app, UiPattern::SYS01_IMG,
                                                   kIcons[static_cast<std::size_t>(list_[at])]);
        }
    }
}

}  // namespace seirinki::XdGUI
