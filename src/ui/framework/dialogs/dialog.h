#pragma once

#include "ui/framework/bridge.h"
#include "ui/framework/bridge_dialogs.h"
#include "ui/framework/driver.h"
#include "ui/framework/elements.h"
#include "ui/framework/sound.h"

namespace seirinki::XdGUI {

/// What the views of all dialogs share: they fade in and out.
class DialogView : public ViewBase {
  public:
    using ViewBase::ViewBase;
    void ExitFade();

  protected:
    void begin_fade();
    /// Before anything else is put into the dialog. Its window makes way until this answer, which
    /// costs something, doesn't lie where the press was that has called it up: whoever clicks on
    /// there means something else.
    void keep_from_pointer(rt::Object& answer);
};

/// What the controllers of all dialogs share: they wait until the dialog is there, run, and tell
/// their result when it has faded out.
class DialogController : public ControllerBase {
  public:
    explicit DialogController(GameLib& app) : ControllerBase(app) { wants_reading = true; }

    void Initialize() override;
    void Run() final;
    bool Back() final;

  protected:
    enum class EPhase { Init, Efect, Run, Exit };
    EPhase m_Phase = EPhase::Init;
    int m_Result = 0;

    /// The dialog is fully there. Begins to run.
    virtual void opened() { m_Phase = EPhase::Run; }
    /// Every frame, whatever the phase.
    virtual void each_frame() {}
    virtual void back_pressed() = 0;
    /// Right after the result was told.
    virtual void told() {}

    /// Begins to close. Once is enough.
    void close(int result, ESound sound);
    bool keys_used() const;
};

/// Long lines make a window wider.
void make_room(rt::ui::Box& window, const rt::ui::Text& text);

/// The window of a message: it takes the focus, and a tap beside it counts too.
class MessageWindow : public UiElementsBaseMove {
  public:
    using UiElementsBaseMove::UiElementsBaseMove;

    bool m_isBackSelect = false;  ///< somebody tapped beside it; who acts on it clears it

    void SetText(std::string_view text);
    void SetSubText(std::string_view text);
    /// Moves the arrow that waits for the player.
    void Run(double time);
    void SetActive(bool active);

  protected:
    void OtherInit() override;

  private:
    void fit();

    Handle<rt::ui::Text> m_Text;
    Handle<rt::Object> m_Frame, m_Arrow;
    float m_ArrowY = 0;
};

/// Puts a dark backdrop behind everything in an object; `tapped` runs when it was pressed and let
/// go.
void add_backdrop(GameLib& app, rt::Object& object, std::function<void()> tapped = {});

}  // namespace seirinki::XdGUI
