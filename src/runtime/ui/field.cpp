#include "runtime/ui/field.h"

#include <cmath>

#include "runtime/machine.h"
#include "runtime/text/font.h"
#include "runtime/text/utf8.h"

namespace rt::ui {

void TextField::created() {
    if (!label) label = object().first<Text>();
    if (label) label->rich = false;
    show();
}

void TextField::relink(const Clones& clones) {
    clones.follow(label);
    clones.follow(caret);
}

TextField* TextField::edited_in(const Scene& scene) {
    for (TextField* field : scene.running<TextField>()) {
        if (field->editing_) return field;
    }
    return nullptr;
}

void TextField::set_text(std::string text) {
    text_ = std::move(text);
    cursor_ = characters_of(text_).size();
    show();
}

void TextField::begin() {
    if (editing_ || !interactable) return;
    if (TextField* other = edited_in(scene())) other->end();
    editing_ = true;
    since_ = scene().clock.real_now;
    if (!scene().machine) return;
    const Canvas* canvas = object().above<Canvas>();
    Box* box = object().get<Box>();
    const bool seen = canvas && canvas->camera && box;
    scene().machine->set_text_input(true, seen ? box->on_screen(*canvas->camera) : Rect());
}

void TextField::end() {
    if (!editing_) return;
    editing_ = false;
    type(std::exchange(composing_, {}));  // text that is still being composed is kept
    if (std::exchange(changed_, false)) on_change.call();
    if (scene().machine) scene().machine->set_text_input(false);
    show();
    on_end.call();
}

void TextField::clicked(const Pointer&) { begin(); }

void TextField::type(std::string_view typed) {
    std::u32string characters = characters_of(text_);
    std::u32string fresh;
    for (const char32_t c : characters_of(typed)) {
        if (c >= ' ') fresh += c;
    }
    if (fresh.empty()) return;
    characters.insert(cursor_, fresh);
    cursor_ += fresh.size();
    text_ = text_of(characters);
    changed_ = true;
}

void TextField::erase(std::size_t first, std::size_t count) {
    std::u32string characters = characters_of(text_);
    if (first >= characters.size()) return;
    characters.erase(first, count);
    text_ = text_of(characters);
    cursor_ = first;
    changed_ = true;
}

void TextField::read_keys() {
    const Devices& devices = scene().machine->devices;
    const auto pressed = [&](Key key) { return devices.key(key).pressed; };
    const std::size_t length = characters_of(text_).size();
    if (pressed(Key::backspace) && cursor_ > 0) erase(cursor_ - 1, 1);
    if (pressed(Key::del)) erase(cursor_, 1);
    if (pressed(Key::left) && cursor_ > 0) --cursor_;
    if (pressed(Key::right) && cursor_ < length) ++cursor_;
    if (pressed(Key::home)) cursor_ = 0;
    if (pressed(Key::end)) cursor_ = length;
    if (pressed(Key::enter) || pressed(Key::pad_enter) || pressed(Key::escape)) end();
}

void TextField::update() {
    if (!editing_ || !scene().machine) return;
    const Devices& devices = scene().machine->devices;
    const std::size_t cursor_before = cursor_;
    // Keys pressed while the input method is composing text are not meant for the field.
    const bool composed = !composing_.empty();
    composing_ = devices.composing();
    type(devices.typed());
    if (!composed && composing_.empty()) read_keys();
    if (changed_ || cursor_ != cursor_before) since_ = scene().clock.real_now;
    if (std::exchange(changed_, false)) on_change.call();
    cursor_ = std::min(cursor_, characters_of(text_).size());
    show();
}

void TextField::show() {
    if (!label) return;
    const std::u32string characters = characters_of(text_);
    const std::string before = text_of(characters.substr(0, cursor_));
    label->text = before + composing_ + text_of(characters.substr(cursor_));
}

/// Updates the blinking caret and places it after the text before the cursor.
void TextField::late_update() {
    if (!caret || !label || !label->font) return;
    const double since = scene().clock.real_now - since_;
    caret->object().set_active(editing_ && std::fmod(since, 1.0) < 0.6);
    const std::u32string characters = characters_of(text_);
    const std::string before = text_of(characters.substr(0, cursor_)) + composing_;
    const float whole = label->font->width(label->text, label->font_size);
    const Rect room = label->box().rect();
    const float left = label->align_x == AlignX::left     ? 0
                       : label->align_x == AlignX::centre ? (room.w - whole) / 2
                                                          : room.w - whole;
    caret->set_anchor({0, 0.5f});
    label->box().settle();
    const Box* field = object().get<Box>();
    const float start = label->object().position().x + room.x - (field ? field->rect().x : 0);
    caret->position.x = start + left + label->font->width(before, label->font_size);
}

}  // namespace rt::ui
