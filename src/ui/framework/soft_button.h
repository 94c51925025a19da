#pragma once

#include "ui/framework/elements.h"
#include "ui/framework/sprite_state.h"

namespace seirinki::XdGUI {

/// A button on the screen that stands for a key of the pad, with its caption "./TEXT1", "icon" and
/// "emoji". A tap and the key run the same function.
class UiSoftButton : public UiElementsBaseMove {
  public:
    using UiElementsBaseMove::UiElementsBaseMove;

    bool IsActive = true;     ///< takes taps
    bool IsGrayDown = false;  ///< looks grey; the screen decides what a tap does then
    std::function<void()> OnClickAction;

    void SelectActionInvoke();
    /// Gives the button a special key (`InputFocus::SpecialKey`) on a layer.
    void SetSpecialKey(int keyType, int Layer);
    void SetSpecialKeyX(int Layer);
    void SetSpecialKeyY(int Layer);
    void SetSpecialKeyStart(int Layer);

    void SetActive(bool active);
    void SetGrayDown(bool grey);
    void Hide(bool isHide);
    void SetText(std::string_view text);
    void SetIconImg(int pattern);  ///< of set_011
    void SetTextImg(int pattern);  ///< of set_020

  protected:
    void OtherInit() override;

  private:
    void colour_images(bool grey);
    void press();
    void release(bool inside);

    bool held_ = false;   ///< a finger or the mouse holds it down
    bool small_ = false;  ///< it is drawn smaller while it is held, even if it turns grey meanwhile
    Handle<rt::ui::Text> Text;
    Handle<rt::ui::Image> IconImg, TextImg;
    std::vector<Handle<rt::ui::Image>> m_ImageList;
};

}  // namespace seirinki::XdGUI
