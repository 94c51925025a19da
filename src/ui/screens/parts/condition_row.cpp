#include "ui/screens/parts/condition_row.h"

#include "runtime/ui/image.h"
#include "ui/framework/layout.h"
#include "ui/framework/pattern.h"

namespace seirinki::XdGUI {

void ConditionRow::OtherInit() {
    groups_ = Layout::Make<ConditionGroup>(
        app, m_Mapper, "data", slot_count,
        [](ConditionGroup& group, int) { group.Root()->set_active(false); });
}

void ConditionRow::ConditionUpdate(int timer, const std::vector<ConditionIcon>& icons) {
    constexpr int kPageFrames = 180;
    const int count = static_cast<int>(icons.size());
    const int page_count = (count - 1) / slot_count + 1;  // 1 if there are no icons
    int next = timer / kPageFrames % page_count * slot_count;
    for (const auto& group : groups_) {
        group->SetCondition(next < count ? icons[next] : ConditionIcon{});
        ++next;
    }
}

void ConditionRow::ConditionGroup::SetCondition(const ConditionIcon& icon) {
    if (icon == displayed_icon) return;
    displayed_icon = icon;
    Root()->set_active(displayed_icon.icon >= 0);
    const auto show = [this](const char* part, int pattern) {
        rt::ui::Image* image = GetImage(part);
        image->object().set_active(pattern >= 0);
        if (pattern >= 0) {
            image->sprite = UiPattern::sheet_pattern(app, UiPattern::SYS01_IMG, pattern);
        }
    };
    show("ground", displayed_icon.background);
    show("icon", displayed_icon.icon);
    show("arrow", displayed_icon.arrow);
}

}  // namespace seirinki::XdGUI
