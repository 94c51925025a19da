#include "ui/framework/arrows.h"

#include <algorithm>

#include "ui/framework/common.h"
#include "ui/framework/driver.h"
#include "ui/framework/layout.h"

namespace seirinki::XdGUI {
namespace {

constexpr float kNudge = 4;

float nudge(const rt::Object& object) {
    return Common::BezieCursorMoveGet(kNudge, object.scene().clock.now);
}

float& x_of(const Handle<rt::Object>& object) { return rt::ui::box_of(*object).position.x; }

}  // namespace

UiArrow::UiArrow(GameLib& app, EType type, rt::Object& object)
    : app(app), root_(object), m_Type(type) {
    Id = static_cast<int>(type);
    const bool upright = type == EType::Up || type == EType::Down;
    m_BasePos = rt::ui::box_of(object).position[upright ? 1 : 0];
    for (rt::Object* child : object.children()) {
        if (!Image) Image = child->get<rt::ui::Image>();
    }
    Button = object.get<rt::ui::Button>();
    if (!Button) return;
    if (Button->transition != rt::ui::Button::Transition::animation) {
        Button->transition = rt::ui::Button::Transition::none;
    }
    listen(Button, [this](int) {
        if (m_Action) m_Action();
    });
}

void UiArrow::SetInteractable(bool active) {
    if (Button) Button->interactable = active;
    if (Image) Image->colour = active ? rt::Colour() : m_InactiveColor;
}

void UiArrow::UpdateAnime() {
    if (!root_) return;
    const bool active = !Button || Button->interactable;
    if (active) {
        const bool upright = m_Type == EType::Up || m_Type == EType::Down;
        const bool forward = m_Type == EType::Up || m_Type == EType::Left;
        rt::ui::box_of(*root_).position[upright ? 1 : 0] =
            m_BasePos + (forward ? nudge(*root_) : -nudge(*root_));
    }
    if (!Image) return;
    Image->colour = active ? rt::Colour() : m_InactiveColor;
    if (IsSelected) Image->colour.a = Common::pulse(Driver::FrameCount(app));
}

UiButtonArrow::UiButtonArrow(GameLib& app, rt::Object& object, int id) : UiButton(app, object, id) {
    find(left_, "scroll_L_sc_button");
    find(right_, "scroll_R_sc_button");
}

void UiButtonArrow::find(Arrow& arrow, std::string_view name) const {
    const rt::Object* parent = Root()->parent();
    const rt::Object* beside = parent ? parent->parent() : nullptr;
    if (!beside) return;
    for (rt::Object* child : beside->children()) {
        if (child->name != name) continue;
        const auto images = child->all<rt::ui::Image>();
        const auto seen = std::ranges::find_if(
            images, [](const rt::ui::Image* image) { return image->sprite != nullptr; });
        arrow = {child, seen == images.end() ? nullptr : *seen, child->get<rt::ui::Button>(),
                 rt::ui::box_of(*child).position.x};
        return;
    }
}

void UiButtonArrow::Run() {
    UiButton::Run();
    if (left_.object && left_.object->active()) {
        x_of(left_.object) = left_.rest - nudge(*left_.object);
    }
    if (right_.object && right_.object->active()) {
        x_of(right_.object) = right_.rest + nudge(*right_.object);
    }
}

void UiButtonArrow::ArrowPosReset() {
    for (const Arrow* arrow : {&left_, &right_}) {
        if (arrow->object) x_of(arrow->object) = arrow->rest;
    }
}

void UiButtonArrow::SetCursor(bool active) {
    UiButton::SetCursor(active);
    if (!isActiveNonArrowDraw) SetActiveArrow(active);
}

void UiButtonArrow::SetActiveArrow(bool active) {
    for (const Arrow* arrow : {&left_, &right_}) {
        if (arrow->object) arrow->object->set_active(active);
    }
}

void UiButtonArrow::ClearOnLRClickListener() {
    ClearOnClickListener();
    for (const Arrow* arrow : {&left_, &right_}) {
        if (arrow->button) arrow->button->on_click.clear();
    }
}

void UiButtonArrow::SetGrayDown(bool isGrayDown) {
    SetInteractable(!isGrayDown, false);
    const rt::Colour face = Layout::GetFontColor(isGrayDown);
    for (const auto& image : {CursorImg, left_.image, right_.image}) {
        if (image) image->colour = face;
    }
}

UiButtonArrowOnly::UiButtonArrowOnly(GameLib& app, rt::Object& object, int id)
    : UiButton(app, object, id, {.isBtnText = false}),
      m_arrowBasePosX(rt::ui::box_of(object).position.x) {}

void UiButtonArrowOnly::Run() {
    if (!Root() || !Root()->active()) return;
    const float way = nudge(*Root());
    rt::ui::box_of(*Root()).position.x = m_arrowBasePosX + (m_isArrowLeft ? -way : way);
}

void UiButtonArrowOnly::ArrowPosReset() {
    if (Root()) rt::ui::box_of(*Root()).position.x = m_arrowBasePosX;
}

UiPage::UiPage(rt::Object& object, int id) : root_(object) {
    Id = id;
    Button = object.get<rt::ui::Button>();
    for (rt::Object* child : object.children()) {
        if (child->name == "check_icon") m_Icon = child;
    }
    UiPage::SetSelected(false);
}

void UiPage::SetSelected(bool selected) {
    IsSelected = selected;
    if (m_Icon) m_Icon->set_active(selected);
}

void UiPage::SetOnClickListener(std::function<void(int)> action) {
    listen(Button, std::move(action));
}

void UiPage::ClearOnClickListener() {
    if (Button) Button->on_click.clear();
}

}  // namespace seirinki::XdGUI
