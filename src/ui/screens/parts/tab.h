#pragma once

#include <memory>
#include <string_view>

#include "runtime/ui/image.h"
#include "ui/framework/elements.h"
#include "ui/framework/ui_button.h"

namespace seirinki::XdGUI {

/// A tab, or an entry of the main menu: a button with a marker for news and, optionally, a face.
class UiTab : public UiElementsBaseMove {
  public:
    using UiElementsBaseMove::UiElementsBaseMove;

    int m_TabMax = 1;  ///< number of tabs in the row; a single tab has no cursor

    void SetId(int id);
    void SetText(std::string_view text) { button_->SetText(text); }
    void SetKao(SpritePtr face);
    void ShowIconInfo(bool active);
    void SetGrayDown(bool grey);
    void SetSelected(bool selected) override;
    void SetCursor(bool selected);
    /// Shows whether the keys currently move between the tabs.
    void SetSelectTabMode(bool on);
    void SetOnClickAction(std::function<void(int)> action);
    void Run() { button_->Run(); }
    UiButton& GetUibutton() const { return *button_; }

  protected:
    void OtherInit() override;

  private:
    std::unique_ptr<UiButton> button_;
    Handle<rt::ui::Image> face_, news_icon_;
};

}  // namespace seirinki::XdGUI
