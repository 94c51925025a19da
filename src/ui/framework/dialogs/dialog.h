#pragma once

#include "ui/framework/bridge.h"
#include "ui/framework/bridge_dialogs.h"
#include "ui/framework/driver.h"
#include "ui/framework/elements.h"
#include "ui/framework/sound.h"

namespace seirinki::XdGUI {

/// The base class of all dialog views. It fades the dialog in and out.
class DialogView : public ViewBase {
  public:
    using ViewBase::ViewBase;
    void ExitFade();

  protected:
    void start_fade_in();
    /// Moves the window if necessary, so that `answer`, which costs the player something, isn't at
    /// the point where the player pressed to open the dialog. Otherwise an accidental second click
    /// would choose it. Call this function before adding anything else to the dialog.
    void move_away_from_pointer(rt::Object& answer);
};

/// The base class of all dialog controllers. It waits until the dialog has faded in, runs the
/// dialog, and passes on the result once the dialog has faded out.
class DialogController : public ControllerBase {
  public:
    explicit DialogController(GameLib& app) : ControllerBase(app) { needs_reading_time = true; }

    void Initialize() override;
    void Run() final;
    bool Back() final;

  protected:
    enum class EPhase { Init, Efect, Run, Exit };
    EPhase m_Phase = EPhase::Init;
    int m_Result = 0;
    static constexpr int kNoChoice = 0;  ///< the result of a dialog without answers to choose from

    /// Called once the dialog has faded in. Starts to run the dialog.
    virtual void on_opened() { m_Phase = EPhase::Run; }
    /// Called once per frame, in every phase.
    virtual void on_frame() {}
    virtual void on_back() = 0;
    /// Called right after the result has been passed on.
    virtual void on_closed() {}

    /// Starts to close the dialog. Does nothing if the dialog is already closing.
    void close(int result, ESound sound);
    bool is_key_input() const;
};

/// Widens a window if necessary, so that the longest line of a text fits.
void widen_to_fit(rt::ui::Box& window, const rt::ui::Text& text);

/// The window of a message. It has the focus, and also detects taps outside the window.
class MessageWindow : public UiElementsBaseMove {
  public:
    using UiElementsBaseMove::UiElementsBaseMove;

    /// Set when the player taps outside the window. The code that handles the tap clears it.
    bool m_isBackSelect = false;

    void SetText(std::string_view text);
    void SetSubText(std::string_view text);
    /// Animates the arrow that shows that the message waits for a press.
    void Run(double time);
    void SetActive(bool active);

  protected:
    void OtherInit() override;

  private:
    void fit_to_text();

    Handle<rt::ui::Text> m_Text;
    Handle<rt::Object> m_Frame, m_Arrow;
    float m_ArrowY = 0;
};

/// Adds a dark backdrop behind everything in an object. `on_tap` is called when the player releases
/// a press on the backdrop.
void add_backdrop(GameLib& app, rt::Object& object, std::function<void()> on_tap = {});

}  // namespace seirinki::XdGUI
