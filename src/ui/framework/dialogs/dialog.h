#pragma once

#include "ui/framework/bridge.h"
#include "ui/framework/bridge_dialogs.h"
#include "ui/framework/driver.h"
#include "ui/framework/elements.h"
#include "ui/framework/sound.h"

namespace seirinki::XdGUI {

/// The base of all views of dialogs: they fade in and out.
class DialogView : public ViewBase {
  public:
    using ViewBase::ViewBase;
    void ExitFade();

  protected:
    void begin_fade();
    /// Moves the window if necessary, so that `answer`, which costs the player something, doesn't
    /// lie where the player pressed to open the dialog: a second click there isn't meant for it. To
    /// be called before anything else is added to the dialog.
    void keep_from_pointer(rt::Object& answer);
};

/// The base of all controllers of dialogs: they wait until the dialog has faded in, run, and pass
/// on its result once it has faded out.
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

    /// Called once the dialog has faded in. Begins to run.
    virtual void opened() { m_Phase = EPhase::Run; }
    /// Called in every frame and every phase.
    virtual void each_frame() {}
    virtual void back_pressed() = 0;
    /// Called right after the result was passed on.
    virtual void told() {}

    /// Begins to close the dialog. Further calls do nothing.
    void close(int result, ESound sound);
    bool keys_used() const;
};

/// Makes a window wide enough for the longest line of a text.
void make_room(rt::ui::Box& window, const rt::ui::Text& text);

/// The window of a message. It takes the focus; a tap beside the window counts as well.
class MessageWindow : public UiElementsBaseMove {
  public:
    using UiElementsBaseMove::UiElementsBaseMove;

    /// The player has tapped beside the window; the code that reacts to it clears this.
    bool m_isBackSelect = false;

    void SetText(std::string_view text);
    void SetSubText(std::string_view text);
    /// Animates the arrow that shows that the message waits for the player.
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

/// Puts a dark backdrop behind everything in an object. `tapped` runs when a press on it is
/// released.
void add_backdrop(GameLib& app, rt::Object& object, std::function<void()> tapped = {});

}  // namespace seirinki::XdGUI
