/*
 * Animates the arrows beside lists and buttons, and the marks that show the current page. Each
 * arrow stores its resting coordinate when it is built, and every frame's position is that
 * coordinate plus or minus a common offset, so errors don't add up and a reset is exact. UiArrow
 * stands alone and can move along either axis, UiButtonArrow drives a pair of arrows found near
 * its button, and UiButtonArrowOnly moves itself. The objects must therefore be in their resting
 * places when these classes are constructed.
 */
#include "ui/framework/arrows.h"

#include <algorithm>

#include "ui/framework/common.h"
#include "ui/framework/driver.h"
#include "ui/framework/layout.h"

namespace seirinki::XdGUI {
namespace {

// Depends on the scene's clock instead of a counter per arrow, so arrows in the same scene move in
// step.
float arrow_offset(const rt::Object& object) {
    return Common::BezieCursorMoveGet(Common::kArrowTravel, object.scene().clock.now);
}

float& x_of(const Handle<rt::Object>& object) { return rt::ui::box_of(*object).position.x; }

/// Returns the coordinate in which a `UiArrow` moves.
float& moving_coordinate(rt::Object& object, UiArrow::EType type) {
    rt::Vec2& position = rt::ui::box_of(object).position;
    const bool is_vertical = type == UiArrow::EType::Up || type == UiArrow::EType::Down;
    return is_vertical ? position.y : position.x;
}

}  // namespace

UiArrow::UiArrow(GameLib& app, EType type, rt::Object& object)
    : app(app), root_(object), m_Type(type) {
    Id = static_cast<int>(type);
    // Must be read before the first UpdateAnime, which overwrites the coordinate.
    m_BasePos = moving_coordinate(object, type);
    for (rt::Object* child : object.children()) {
        // Only the first child with an image is used; later ones keep their colour.
        if (!Image) Image = child->get<rt::ui::Image>();
    }
    Button = object.get<rt::ui::Button>();
    if (!Button) return;
    if (Button->transition != rt::ui::Button::Transition::animation) {
        Button->transition = rt::ui::Button::Transition::none;  // looks the same while it is held
    }
    // m_Action is looked up at the click, so it can be set or replaced after construction. The
    // listener holds `this`, so the arrow must stay at its address while the button can call it.
    add_click_listener(Button, [this](int) {
        if (m_Action) m_Action();
    });
}

void UiArrow::SetInteractable(bool active) {
    if (Button) Button->interactable = active;
    if (Image) Image->colour = active ? rt::Colour() : m_InactiveColor;
}

void UiArrow::UpdateAnime() {
    if (!root_) return;
    // An arrow without a button can't be disabled and is treated as active.
    const bool active = !Button || Button->interactable;
    if (active) {
        // The up and down arrows move in their own direction, but the left and right arrows move
        // towards each other.
        const bool moves_up = m_Type == EType::Up, moves_right = m_Type == EType::Left;
        // With an offset of 4 and a base of 100, the left arrow is drawn at 104 and the right one
        // at 96. Up adds the offset like left, and down subtracts it.
        const float offset = arrow_offset(*root_);
        moving_coordinate(*root_, m_Type) =
            m_BasePos + (moves_up || moves_right ? offset : -offset);
    }
    if (!Image) return;
    Image->colour = active ? rt::Colour() : m_InactiveColor;
    // Has to follow the assignment of the colour, which would otherwise overwrite the pulsing
    // opacity.
    if (IsSelected) Image->colour.a = Common::pulse_opacity(Driver::FrameCount(app));
}

UiButtonArrow::UiButtonArrow(GameLib& app, rt::Object& object, int id) : UiButton(app, object, id) {
    bind_arrow(left_, "scroll_L_sc_button");
    bind_arrow(right_, "scroll_R_sc_button");
}

// If the container or the named child doesn't exist, the arrow stays empty. The other methods
// therefore test its object, image or button before using it.
void UiButtonArrow::bind_arrow(Arrow& arrow, std::string_view name) const {
    const rt::Object* parent = Root()->parent();
    const rt::Object* container = parent ? parent->parent() : nullptr;
    if (!container) return;
    // The arrows are beside the button's parent.
    for (rt::Object* child : container->children()) {
        if (child->name != name) continue;
        const auto images = child->all<rt::ui::Image>();
        // Images without a sprite are passed over, so that the tint in SetGrayDown goes to one
        // that has a picture.
        const auto visible = std::ranges::find_if(
            images, [](const rt::ui::Image* image) { return image->sprite != nullptr; });
        arrow = {child, visible == images.end() ? nullptr : *visible, child->get<rt::ui::Button>(),
                 rt::ui::box_of(*child).position.x};
        return;
    }
}

// Here the arrows move apart, the left one by minus the offset and the right one by plus, unlike
// the pair in UiArrow. Hidden arrows are not moved.
void UiButtonArrow::Run() {
    UiButton::Run();
    if (left_.object && left_.object->active()) {
        x_of(left_.object) = left_.rest_x - arrow_offset(*left_.object);
    }
    if (right_.object && right_.object->active()) {
        x_of(right_.object) = right_.rest_x + arrow_offset(*right_.object);
    }
}

void UiButtonArrow::ArrowPosReset() {
    for (const Arrow* arrow : {&left_, &right_}) {
        if (arrow->object) x_of(arrow->object) = arrow->rest_x;
    }
}

void UiButtonArrow::SetCursor(bool active) {
    UiButton::SetCursor(active);
    // When isActiveNonArrowDraw is set, the arrows don't follow the cursor, and SetActiveArrow has
    // to be called separately to show or hide them.
    if (!isActiveNonArrowDraw) SetActiveArrow(active);
}

void UiButtonArrow::SetActiveArrow(bool active) {
    for (const Arrow* arrow : {&left_, &right_}) {
        if (arrow->object) arrow->object->set_active(active);
    }
}

// Removes the listeners of the button itself as well as those of both arrows, so all three need
// new ones afterwards.
void UiButtonArrow::ClearOnLRClickListener() {
    ClearOnClickListener();
    for (const Arrow* arrow : {&left_, &right_}) {
        if (arrow->button) arrow->button->on_click.clear();
    }
}

void UiButtonArrow::SetGrayDown(bool isGrayDown) {
    constexpr bool kHidesCursor = false;
    SetInteractable(!isGrayDown, kHidesCursor);
    const rt::Colour tint = Layout::GetFontColor(isGrayDown);
    // The cursor is tinted along with the arrows, and the same loop restores the normal colour
    // when isGrayDown is false.
    for (const auto& image : {CursorImg, left_.image, right_.image}) {
        if (image) image->colour = tint;
    }
}

UiButtonArrowOnly::UiButtonArrowOnly(GameLib& app, rt::Object& object, int id)
    : UiButton(app, object, id, {.isBtnText = false}),
      m_arrowBasePosX(rt::ui::box_of(object).position.x) {}

void UiButtonArrowOnly::Run() {
    if (!Root() || !Root()->active()) return;
    const float offset = arrow_offset(*Root());
    // Calculated from the stored base, not from the current position, so the direction can change
    // between frames without a shift.
    rt::ui::box_of(*Root()).position.x = m_arrowBasePosX + (m_isArrowLeft ? -offset : offset);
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
    // Starts unselected, which also hides the check icon, whatever state the layout gave it.
    UiPage::SetSelected(false);
}

void UiPage::SetSelected(bool selected) {
    IsSelected = selected;
    // A page without a check icon still records its selection in IsSelected.
    if (m_Icon) m_Icon->set_active(selected);
}

void UiPage::SetOnClickListener(std::function<void(int)> action) {
    add_click_listener(Button, std::move(action));
}

void UiPage::ClearOnClickListener() {
    if (Button) Button->on_click.clear();
}

}  // namespace seirinki::XdGUI
