/*
 * Runs an on-screen button: it finds the button's elements, turns pointer events into presses and
 * releases, and recolours the images. `OtherInit` fills the handles that the setters use, and the
 * text and image setters do nothing if their element is missing. A tap passes through `press` and
 * `release` to `SelectActionInvoke`, while a special key goes there directly. `is_pressed_` links
 * the two pointer steps, so that one press calls the action at most once.
 */
#include "ui/framework/soft_button.h"

#include <utility>

#include "ui/framework/input_focus.h"
#include "ui/framework/layout.h"
#include "ui/framework/pattern.h"
#include "ui/framework/press_animation.h"

namespace seirinki::XdGUI {
namespace {

void set_rgb(rt::Colour& colour, const rt::Colour& from) {
    colour = {from.r, from.g, from.b, colour.a};
}

}  // namespace

void UiSoftButton::OtherInit() {
    rt::Object* root = Root();
    if (!root) return;
    IconImg = m_Mapper.find<rt::ui::Image>("icon");
    TextImg = m_Mapper.find<rt::ui::Image>("emoji");
    Text = m_Mapper.find<rt::ui::Text>("./TEXT1");
    auto* cursor = m_Mapper.find<rt::ui::Image>("CursorSA");
    Cursor = SelectableCursor(app, cursor);
    for (rt::Object* child : root->children()) {
        // Objects without an image leave null entries, which `tint_images` skips. The list covers
        // two levels below the root, so the root's own image is never tinted.
        m_ImageList.emplace_back(child->get<rt::ui::Image>());
        for (rt::Object* below : child->children()) {
            m_ImageList.emplace_back(below->get<rt::ui::Image>());
        }
    }
    add_pointer_events(*root);
}

/// Makes this class handle presses on the button, in place of the toolkit's own button.
void UiSoftButton::add_pointer_events(rt::Object& root) {
    if (auto* button = root.get<rt::ui::Button>()) button->destroy();
    if (auto* image = root.get<rt::ui::Image>()) image->is_hit_target = true;
    auto& events = root.add<rt::ui::PointerEvents>();
    const auto while_button_exists = [this](auto act) {
        const ISelectable* self = this;
        // `act` uses the button through `this`, so the handle is tested first in case an event
        // arrives after the button is gone.
        return [self = Handle<const ISelectable>(self), act] {
            if (self) act();
        };
    };
    events.on_down = while_button_exists([this] { press(); });
    constexpr bool kInside = true;
    events.on_up = while_button_exists([this] { release(kInside); });
    events.on_exit = while_button_exists([this] { release(!kInside); });
}

void UiSoftButton::press() {
    if (!IsActive || is_pressed_ || !Root()) return;
    is_pressed_ = true;
    // A grey button still counts as pressed and can call its action; it just doesn't shrink.
    is_shrunk_ = !IsGrayDown;
    if (is_shrunk_) set_shrunk(*Root(), true);
}

void UiSoftButton::release(bool inside) {
    if (!is_pressed_ || !Root()) return;
    // Leaving the button clears the press, so a later `on_up` finds nothing to release and calls
    // no action.
    is_pressed_ = false;
    if (is_shrunk_) set_shrunk(*Root(), false);
    is_shrunk_ = false;
    if (inside && IsActive) SelectActionInvoke();
}

void UiSoftButton::SelectActionInvoke() {
    // The copy keeps the function alive while it runs, even if the action replaces `OnClickAction`
    // or destroys the button.
    const std::function<void()> action = OnClickAction;
    if (action) action();
}

void UiSoftButton::SetSpecialKey(int keyType, int Layer) {
    const ISelectable* self = this;
    InputFocus::SetSpecialKeyActionSet(
        app,
        [this, self = Handle<const ISelectable>(self)] {
            // The key depends on the object being active, not on `IsActive`.
            if (self && Root() && Root()->active()) SelectActionInvoke();
        },
        keyType, Layer, Root());
}

void UiSoftButton::SetSpecialKeyX(int Layer) { SetSpecialKey(InputFocus::SPECIAL_KEY_X, Layer); }
void UiSoftButton::SetSpecialKeyY(int Layer) { SetSpecialKey(InputFocus::SPECIAL_KEY_Y, Layer); }
void UiSoftButton::SetSpecialKeyStart(int Layer) {
    SetSpecialKey(InputFocus::SPECIAL_KEY_START, Layer);
}

void UiSoftButton::tint_images(bool grey) {
    const rt::Colour tint = Layout::GetFontColor(grey);
    for (const auto& image : m_ImageList) {
        if (image) set_rgb(image->colour, tint);
    }
}

void UiSoftButton::SetActive(bool active) {
    IsActive = active;
    tint_images(!active);
}

void UiSoftButton::SetGrayDown(bool grey) {
    IsGrayDown = grey;
    tint_images(grey);
    if (Text) set_rgb(Text->colour, Layout::GetFontColor(grey));
}

void UiSoftButton::Hide(bool isHide) {
    if (Root()) Root()->set_active(!isHide);
}

void UiSoftButton::SetText(std::string_view text) {
    if (Text) Text->text = text;
}

void UiSoftButton::SetIconImg(int pattern) {
    if (IconImg) IconImg->sprite = UiPattern::sheet_pattern(app, UiPattern::NSYS00_IMG, pattern);
}

void UiSoftButton::SetTextImg(int pattern) {
    if (TextImg) TextImg->sprite = UiPattern::sheet_pattern(app, UiPattern::SYS04_IMG, pattern);
}

}  // namespace seirinki::XdGUI
