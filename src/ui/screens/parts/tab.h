#pragma once

#include <memory>
#include <string_view>

#include "runtime/ui/image.h"
#include "ui/framework/elements.h"
#include "ui/framework/ui_button.h"

namespace seirinki::XdGUI {

/// A tab, or an entry of the main menu: a button with a mark for news, and perhaps a face.
class UiTab : public UiElementsBaseMove {
  public:
    using UiElementsBaseMove::UiElementsBaseMove;

    int m_TabMax = 1;  ///< tabs in its row; a single one has no cursor

    void SetId(int id);
    void SetText(std::string_view text) { button_->SetText(text); }
    void SetKao(SpritePtr face);
    void ShowIconInfo(bool active);
    void SetGrayDown(bool grey);
    void SetSelected(bool selected) override;
    void SetCursor(bool selected);
    /// Shows whether the keys move along the tabs at the moment.
    void SetSelectTabMode(bool on);
    void SetOnClickAction(std::function<void(int)> action);
    void Run() { button_->Run(); }
    UiButton& GetUibutton() const { return *button_; }

  protected:
    void OtherInit() override;

  private:
    std::unique_ptr<UiButton> button_;
    Handle<rt::ui::Image> face_, news_;
};

}  // namespace seirinki::XdGUI
