/*
 * Connects screen elements and list rows to the buttons and cursors in their templates.
 * `Initialize` looks these up once, then `Activate` adds the tap listeners and `Deactivate`
 * removes them whenever the list reuses a row. Actions can be set at any time, because the
 * listeners look them up when a tap arrives.
 */
#include "ui/framework/elements.h"

#include "ui/framework/driver.h"
#include "ui/framework/press_animation.h"
#include "ui/framework/ui_button.h"

namespace seirinki::XdGUI {

std::unique_ptr<UiButton> UiElementsBase::GetUiButton(std::string_view path, int id) const {
    rt::Object* object = GetObj(path);
    return object ? std::make_unique<UiButton>(app, *object, id) : nullptr;
}

void UiElementsBaseMove::MoveButtonDataInit(const UiButton& uiButton) {
    Cursor = SelectableCursor(app, uiButton.CursorImg.get());
    Button = uiButton.Button;
}

void UiElementsBaseList::Initialize(const Mapper& mapper) {
    // Happens before the base class calls `OtherInit`, which can therefore replace the cursor. The
    // button is looked up afterwards and overrides one set there.
    if (auto* cursor = mapper.find<rt::ui::Image>("CursorSA"))
        Cursor = SelectableCursor(app, cursor);
    UiElementsBase::Initialize(mapper);
    constexpr bool kIncludesHidden = false;
    Button = Root() ? Root()->first<rt::ui::Button>(kIncludesHidden) : nullptr;
    if (!Button) return;
    if (auto* animation = Button->object().get<ButtonAnimePushMove>()) {
        animation->isKyouseiAnime = true;  // also animate greyed-out rows
    }
}

void UiElementsBaseList::add_click_listener(const Handle<rt::ui::Button>& button,
                                            const std::function<void(int)>& action) {
    if (!button) return;
    // `action` is a member of the row, so the reference is valid as long as the row exists. The
    // screen may assign another function to it later.
    const auto* row = static_cast<const ISelectable*>(this);
    button->on_click.add([row = Handle<const ISelectable>(row), &action] {
        // `row` is tested first because `action` is part of the row and is gone with it. `Id` is
        // read at the tap, since a reused row has a new index.
        if (row && action) action(row->Id);
    });
}

void UiElementsBaseList::SetSelected(bool selected) {
    IsSelected = selected;
    Cursor.SetMode(selected ? SelectableCursor::Mode::Select : SelectableCursor::Mode::None);
}

void UiElementsBaseList::Run() { Cursor.Run(Driver::FrameCount(app)); }

// Without this, a reused row would collect listeners, and one tap would run the action several
// times.
void UiElementsBaseList::Deactivate() {
    if (Button) Button->on_click.clear();
}

void UiElementsBaseList2::Activate() {
    add_click_listener(Button, m_ClickAction);
    add_click_listener(Button2, m_ClickAction2);
}

void UiElementsBaseList2::Deactivate() {
    if (Button) Button->on_click.clear();
    if (Button2) Button2->on_click.clear();
}

}  // namespace seirinki::XdGUI
