#pragma once

#include "runtime/ui/button.h"
#include "runtime/ui/text.h"

namespace rt::ui {

/// A single-line text field. It supports input methods for languages that need one.
class TextField : public Touchable {
  public:
    Handle<Text> label;  ///< shows the text; if not set, the first `Text` below the object is used
    Handle<Box> caret;
    bool interactable = true;
    Listeners<> on_change, on_edit_end;

    const std::string& text() const { return text_; }
    void set_text(std::string text);

    /// Whether the field currently receives key presses.
    bool is_editing() const { return is_editing_; }
    void start_editing();
    void stop_editing();

    unsigned handled_events() const override { return kPresses | kClicks; }
    void handle_click(const Pointer&) override;

    /// Returns the field that is being edited in a scene, or null. While a field is being edited,
    /// other code should ignore keys.
    static TextField* find_edited(const Scene& scene);

  protected:
    void on_created() override;
    void relink(const CloneMap& clones) override;
    void update() override;
    void late_update() override;
    void on_hidden() override { stop_editing(); }
    int update_order() const override { return -450; }

  private:
    void insert_text(std::string_view typed);
    void erase(std::size_t first, std::size_t count);
    void read_keys();
    void update_label();

    std::string text_;
    std::string composing_text_;
    std::size_t cursor_ = 0;  ///< position in characters
    bool is_editing_ = false;
    bool has_changed_ = false;
    double caret_moved_at_ = 0;  ///< time at which the caret last moved
};

}  // namespace rt::ui
