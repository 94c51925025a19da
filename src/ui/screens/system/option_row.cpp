/*
 * Draws one row of the options from the option data and hands slider input to its owner through
 * callbacks. `Show` picks the parts that suit the kind of row and stores its number in `Id`, which
 * `drag` and `Update` then use to look the option up. The row keeps no copy of the value.
 */
#include "ui/screens/system/option_row.h"

#include "ui/data/options.h"
#include "ui/framework/layout.h"

namespace seirinki::XdGUI {
namespace {

namespace Option = Bridge::Option;

}  // namespace

void OptElements::OtherInit() {
    ValueRow::OtherInit();
    slider_ = m_Mapper.get<rt::ui::Slider>("volume_slider");
    slider_->on_change.add([this](float fraction) { drag(fraction); });
    slider_->on_release.add([this] {
        if (on_release) on_release();
    });
}

void OptElements::drag(float fraction) {
    constexpr float kRoundingError = 0.001f;  // for example, 0.53f * 100 is just below 53
    const int value = static_cast<int>(fraction * 100 + kRoundingError);
    if (on_drag) on_drag(Id, value);
    // Reads the option back. If `on_drag` didn't apply the value, as on the options page just
    // after a touch has selected the row, the slider returns to the old one.
    Update();
}

void OptElements::Show(int row) {
    Id = row;
    const bool is_heading = Option::IsHeadItem(row), is_gauge = Option::IsGauge(row);
    const std::string name(Option::GetListItemName(row));
    GetObj("odaimoku")->set_active(is_heading);
    GetText("odaimoku/TEXT1")->text = name;
    GetText("option_name")->text = is_heading ? "" : name;
    GetObj("face")->set_active(!is_heading);
    GetObj("value")->set_active(!is_heading && !is_gauge);
    GetObj("volume")->set_active(is_gauge);
    Update();
}

void OptElements::Update() {
    const bool can_change = Option::IsTitleChageItem(app, Id);
    rt::ui::Text& value = *GetText("value/TEXT1");
    value.text = Option::GetSelectText(app, Id);
    value.colour = Layout::GetFontColor(!can_change);
    if (!Option::IsGauge(Id)) return;
    const int volume = Option::GetSelectNum(app, Id);
    constexpr bool kShouldNotify = false;
    // Notifying here would run `drag`, which calls `Update` and so would set the slider again.
    slider_->set_value(static_cast<float>(volume) / 100, kShouldNotify);
    GetText("volume/TEXT1")->text = std::to_string(volume);
}

void OptElements::SetEditable(bool editable) {
    ShowArrows(editable && !Option::IsNonArrowDrawOption(Id));
}

}  // namespace seirinki::XdGUI
