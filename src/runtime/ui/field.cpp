/*
 * Edits text with the keyboard and an input method, and shows it in a label with a caret. `text_`
 * is UTF-8, but `cursor_` counts code points, so edits convert to UTF-32 and back. In each frame,
 * `update` takes over typed text and keys, reports changes and refreshes the label; `late_update`
 * then places the caret. Text that is still being composed is kept apart in `composing_text_` and
 * appears only in the label until it is finished or editing stops.
 */
#include "runtime/ui/field.h"

#include <cmath>

#include "runtime/machine.h"
#include "runtime/text/font.h"
#include "runtime/text/utf8.h"

namespace rt::ui {

void TextField::on_created() {
    if (!label) label = object().first<Text>();
    if (label) label->rich = false;
    update_label();
}

void TextField::relink(const CloneMap& clones) {
    clones.remap(label);
    clones.remap(caret);
}

TextField* TextField::find_edited(const Scene& scene) {
    for (TextField* field : scene.running_components<TextField>()) {
        if (field->is_editing_) return field;
    }
    return nullptr;
}

void TextField::set_text(std::string text) {
    text_ = std::move(text);
    // The cursor moves to the end. `on_change` isn't called for text that is set by code.
    cursor_ = to_utf32(text_).size();
    update_label();
}

void TextField::start_editing() {
    if (is_editing_ || !interactable) return;
    // Only one field is edited at a time, so the other one finishes first, including its
    // callbacks.
    if (TextField* other = find_edited(scene())) other->stop_editing();
    is_editing_ = true;
    caret_moved_at_ = scene().clock.real_now;
    Machine* machine = scene().machine;  // the window and its devices
    if (!machine) return;
    const Canvas* canvas = object().above<Canvas>();
    Box* box = object().get<Box>();
    const bool is_visible = canvas && canvas->camera && box;
    const Rect field_area = is_visible ? box->screen_rect(*canvas->camera) : Rect();
    machine->set_text_input(true, field_area);
}

void TextField::stop_editing() {
    if (!is_editing_) return;
    // Cleared before the callbacks, so that a listener that calls `stop_editing` again has no
    // effect.
    is_editing_ = false;
    insert_text(std::exchange(composing_text_, {}));  // text that is still being composed is kept
    const bool has_changed = std::exchange(has_changed_, false);
    if (has_changed) on_change.call();
    if (scene().machine) scene().machine->set_text_input(false);
    update_label();
    on_edit_end.call();
}

void TextField::handle_click(const Pointer&) { start_editing(); }

void TextField::insert_text(std::string_view typed) {
    std::u32string characters = to_utf32(text_);
    std::u32string new_characters;
    for (const char32_t c : to_utf32(typed)) {
        // Drops control characters such as tabs and line breaks: "a", tab, "b" becomes "ab".
        if (c >= ' ') new_characters += c;
    }
    if (new_characters.empty()) return;
    // The cursor must not be beyond the end of the text, or `insert` throws.
    characters.insert(cursor_, new_characters);
    cursor_ += new_characters.size();
    text_ = to_utf8(characters);
    has_changed_ = true;
}

void TextField::erase(std::size_t first, std::size_t count) {
    std::u32string characters = to_utf32(text_);
    // Makes the delete key do nothing at the end of the text.
    if (first >= characters.size()) return;
    characters.erase(first, count);
    text_ = to_utf8(characters);
    cursor_ = first;
    has_changed_ = true;
}

void TextField::read_keys() {
    const Devices& devices = scene().machine->devices;
    const auto pressed = [&](Key key) { return devices.key(key).pressed; };
    const std::size_t length = to_utf32(text_).size();
    if (pressed(Key::backspace) && cursor_ > 0) erase(cursor_ - 1, 1);
    if (pressed(Key::del)) erase(cursor_, 1);
    if (pressed(Key::left) && cursor_ > 0) --cursor_;
    if (pressed(Key::right) && cursor_ < length) ++cursor_;
    if (pressed(Key::home)) cursor_ = 0;
    if (pressed(Key::end)) cursor_ = length;
    if (pressed(Key::enter) || pressed(Key::pad_enter) || pressed(Key::escape)) stop_editing();
}

void TextField::update() {
    if (!is_editing_ || !scene().machine) return;
    const Devices& devices = scene().machine->devices;
    const std::size_t cursor_before = cursor_;
    // Keys pressed while the input method is composing text are not meant for the field.
    const bool was_composing = !composing_text_.empty();
    composing_text_ = devices.composing_text();
    insert_text(devices.typed_text());
    // Keys are also skipped in the frame in which composing ends. Otherwise, the enter key that
    // confirms the composed text would also stop editing.
    if (!was_composing && composing_text_.empty()) read_keys();
    // Restarts the blinking, so that the caret is visible while typing or moving. This must come
    // before `has_changed_` is reset.
    if (has_changed_ || cursor_ != cursor_before) caret_moved_at_ = scene().clock.real_now;
    const bool has_changed = std::exchange(has_changed_, false);
    if (has_changed) on_change.call();
    // `read_keys` measures the length before it erases, so backspace and end in the same frame can
    // put the cursor one past the end. `substr` in `update_label` would throw there.
    cursor_ = std::min(cursor_, to_utf32(text_).size());
    update_label();
}

void TextField::update_label() {
    if (!label) return;
    const std::u32string characters = to_utf32(text_);
    const std::string before = to_utf8(characters.substr(0, cursor_));
    label->text = before + composing_text_ + to_utf8(characters.substr(cursor_));
}

/// Updates the blinking caret and places it after the text before the cursor.
void TextField::late_update() {
    if (!caret || !label || !label->font) return;
    const double elapsed = scene().clock.real_now - caret_moved_at_;
    constexpr double kBlinkSeconds = 1, kVisibleSeconds = 0.6;
    // The caret is visible for the first 0.6 of each second: after 2.3 seconds the remainder is
    // 0.3 and it shows, after 2.7 it is 0.7 and it doesn't.
    caret->object().set_active(is_editing_ && std::fmod(elapsed, kBlinkSeconds) < kVisibleSeconds);
    const std::u32string characters = to_utf32(text_);
    const std::string before = to_utf8(characters.substr(0, cursor_)) + composing_text_;
    const float text_width = label->font->width(label->text, label->font_size);
    const Rect label_area = label->box().rect();
    const float left = line_start(label->align_x, label_area.w - text_width);
    // Anchored to the left edge, so `position.x` below is a distance from that edge.
    caret->set_anchor({0, 0.5f});
    // The label's position is read next and may be out of date until its layout is applied.
    label->box().apply_layout();
    const Box* field = object().get<Box>();
    // Distance from the field's left edge to the label's. For a centred label 280 wide in a field
    // 300 wide, both with pivot 0.5, this is 0 - 140 + 150 = 10.
    const float start = label->object().position().x + label_area.x - (field ? field->rect().x : 0);
    caret->position.x = start + left + label->font->width(before, label->font_size);
}

}  // namespace rt::ui
