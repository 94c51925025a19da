/*
 * Wraps a button as a tab with a face and a news marker. `OtherInit` has to run first, because the
 * other methods use the button it creates without a check, whereas both images may be missing from
 * a template.
 */
#include "ui/screens/parts/tab.h"

#include <utility>

#include "ui/framework/layout.h"

namespace seirinki::XdGUI {

void UiTab::OtherInit() {
    button_ = std::make_unique<UiButton>(app, *Root(), 0);
    face_ = m_Mapper.find<rt::ui::Image>("soubi_tab_kao");
    news_icon_ = m_Mapper.find<rt::ui::Image>("info_icon");
    MoveButtonDataInit(*button_);
    ShowIconInfo(false);
    SetSelected(false);
}

void UiTab::SetId(int id) { Id = button_->Id = id; }

void UiTab::SetKao(SpritePtr face) {
    if (face_) face_->sprite = std::move(face);
}

void UiTab::ShowIconInfo(bool active) {
    if (news_icon_) news_icon_->object().set_active(active);
}

void UiTab::SetGrayDown(bool grey) {
    if (face_) face_->colour = Layout::GetFontColor(grey);
    button_->SetGrayDown(grey);
    // Ungreying the tab doesn't bring the marker back; that takes another call of `ShowIconInfo`.
    if (grey) ShowIconInfo(false);
}

void UiTab::SetSelected(bool selected) {
    IsSelected = selected;
    SetCursor(selected);
}

void UiTab::SetCursor(bool selected) {
    // `m_TabMax` starts at 1, so the owner must raise it before a cursor can appear.
    if (m_TabMax > 1) button_->SetCursor(selected);
}

void UiTab::SetSelectTabMode(bool on) {
    if (m_TabMax > 1) button_->SetSelectMode(on);
}

void UiTab::SetOnClickAction(std::function<void(int)> action) {
    button_->SetOnClickListener(std::move(action));
}

}  // namespace seirinki::XdGUI
