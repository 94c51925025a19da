#pragma once

#include "runtime/ui/button.h"
#include "runtime/ui/text.h"

namespace rt::ui {

/// A line of text that people type, with an input method where their language needs one.
class TextField : public Touchable {
  public:
    Handle<Text> label;  ///< shows the text; the first below its object when not set
    Handle<Box> caret;
    bool interactable = true;
    Listeners<> on_change, on_end;

    const std::string& text() const { return text_; }
    void set_text(std::string text);

    /// Whether keys go to this field now.
    bool editing() const { return editing_; }
    void begin();
    void end();

    unsigned takes() const override { return kPresses | kClicks; }
    void clicked(const Pointer&) override;

    /// The field that is being edited in a scene; or none. While there is one, nothing else should
    /// react to keys.
    static TextField* edited_in(const Scene& scene);

  protected:
    void created() override;
    void relink(const Clones& clones) override;
    void update() override;
    void late_update() override;
    void hidden() override { end(); }
    int update_order() const override { return -450; }

  private:
    void type(std::string_view typed);
    void erase(std::size_t first, std::size_t count);
    void read_keys();
    void show();

    std::string text_;
    std::string composing_;
    std::size_t cursor_ = 0;  ///< in characters
    bool editing_ = false;
    bool changed_ = false;
    double since_ = 0;  ///< when the caret last moved
};

}  // namespace rt::ui
