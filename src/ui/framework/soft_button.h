#pragma once

#include "ui/framework/elements.h"
#include "ui/framework/sprite_state.h"

namespace seirinki::XdGUI {

/// An on-screen button for a gamepad button, with the elements "./TEXT1" (caption), "icon" and
/// "emoji". A tap and the key call the same function.
class UiSoftButton : public UiElementsBaseMove {
  public:
    using UiElementsBaseMove::UiElementsBaseMove;

    bool IsActive = true;     ///< handles taps
    bool IsGrayDown = false;  ///< looks grey; the screen decides what a tap does in this state
    std::function<void()> OnClickAction;

    void SelectActionInvoke();
    /// Assigns a special key (`InputFocus::SpecialKey`) to the button on a layer.
    void SetSpecialKey(int keyType, int Layer);
    void SetSpecialKeyX(int Layer);
    void SetSpecialKeyY(int Layer);
    void SetSpecialKeyStart(int Layer);

    void SetActive(bool active);
    void SetGrayDown(bool grey);
    void Hide(bool isHide);
    void SetText(std::string_view text);
    void SetIconImg(int pattern);  ///< an image of the sheet set_011
    void SetTextImg(int pattern);  ///< an image of the sheet set_020

  protected:
    void OtherInit() override;

  private:
    void add_pointer_events(rt::Object& root);
    void tint_images(bool grey);
    void press();
    void release(bool inside);

    bool is_pressed_ = false;  ///< held down by touch or with the mouse
    /// Drawn smaller while it is held, even if it turns grey in the meantime.
    bool is_shrunk_ = false;
    Handle<rt::ui::Text> Text;
    Handle<rt::ui::Image> IconImg, TextImg;
    std::vector<Handle<rt::ui::Image>> m_ImageList;
};

}  // namespace seirinki::XdGUI
