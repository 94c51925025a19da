#pragma once

#include "ui/framework/ui_button.h"

namespace seirinki::XdGUI {

/// An arrow button that moves back and forth a little, and pulses while it has the focus.
class UiArrow : public ISelectable {
  public:
    enum class EType { Up, Down, Left, Right };

    UiArrow(GameLib& app, EType type, rt::Object& object);

    rt::Object* Root() const override { return root_.get(); }
    void SetAction(std::function<void()> action) { m_Action = std::move(action); }
    void SetInactiveColor(const rt::Colour& colour) { m_InactiveColor = colour; }
    void SetInteractable(bool active);
    void UpdateAnime();  ///< call once per frame

  private:
    GameLib& app;
    Handle<rt::Object> root_;
    Handle<rt::ui::Image> Image;
    std::function<void()> m_Action;
    rt::Colour m_InactiveColor{1, 1, 1, 0.5f};
    EType m_Type;
    float m_BasePos = 0;
};

/// A button whose value is changed with an arrow on either side. The arrows are siblings of the
/// button's parent and are named "scroll_L_sc_button" and "scroll_R_sc_button".
class UiButtonArrow : public UiButton {
  public:
    UiButtonArrow(GameLib& app, rt::Object& object, int id);

    bool isActiveNonArrowDraw = false;  ///< keeps the arrows hidden when the button gets the focus

    /// Whether a tap has marked this button, so that the first press of the confirm key presses it.
    /// Always false here, because the press would change the value that the player has just set by
    /// touch.
    bool IsMarked() const override { return false; }

    void Run();  ///< call once per frame
    void SetCursor(bool active);
    void SetActiveArrow(bool active);
    void ArrowPosReset();
    void SetOnClickListenerL(std::function<void(int)> action) {
        add_click_listener(left_.button, std::move(action));
    }
    void SetOnClickListenerR(std::function<void(int)> action) {
        add_click_listener(right_.button, std::move(action));
    }
    void ClearOnLRClickListener();
    void SetGrayDown(bool isGrayDown);

  private:
    struct Arrow {
        Handle<rt::Object> object;
        Handle<rt::ui::Image> image;
        Handle<rt::ui::Button> button;
        float rest_x = 0;  ///< x position at rest
    };
    void bind_arrow(Arrow& arrow, std::string_view name) const;

    Arrow left_, right_;
};

/// A button that consists of a single arrow.
class UiButtonArrowOnly : public UiButton {
  public:
    UiButtonArrowOnly(GameLib& app, rt::Object& object, int id);

    void SetArrowLeftMode() { m_isArrowLeft = true; }
    void SetArrowRightMode() { m_isArrowLeft = false; }
    void Run();  ///< call once per frame
    void ArrowPosReset();

  private:
    bool m_isArrowLeft = false;
    float m_arrowBasePosX = 0;
};

/// A small mark that stands for one page. The mark of the open page shows a check mark.
class UiPage : public ISelectable {
  public:
    UiPage(rt::Object& object, int id);

    rt::Object* Root() const override { return root_.get(); }
    void SetSelected(bool selected) override;
    void SetOnClickListener(std::function<void(int)> action);
    void ClearOnClickListener();

  private:
    Handle<rt::Object> root_, m_Icon;
};

}  // namespace seirinki::XdGUI
