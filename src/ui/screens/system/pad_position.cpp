/*
 * Lets the player place the direction pad by finger or by key, and change the opacity of the pad
 * and of the other buttons. Touches, key steps and the stored position all go through
 * `PadArea::MoveTo`, which limits the corner, moves the picture and passes the new offset to
 * `key_pos_chg`. The controller moves the focus between its two buttons and the area, and after
 * each press reads the opacities back to redraw them.
 */
#include "ui/screens/system/pad_position.h"

#include <algorithm>

#include "data/engine/keys.h"
#include "field/actors/virtual_pad.h"
#include "messages/system.h"
#include "runtime/ui/pointer.h"
#include "state/game_system.h"
#include "ui/data/options.h"
#include "ui/framework/bridge.h"
#include "ui/framework/common.h"
#include "ui/framework/common_elements.h"
#include "ui/framework/focus_links.h"
#include "ui/framework/input_focus.h"
#include "ui/framework/pattern.h"
#include "ui/framework/sound.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {
namespace {

/// Reports where a finger touches its object, relative to the upper left corner.
class TouchArea : public rt::ui::Touchable {
  public:
    explicit TouchArea(std::function<void(rt::Vec2)> on_touch) : on_touch_(std::move(on_touch)) {}
    TouchArea(const TouchArea&) = delete;

    unsigned handled_events() const override { return kPresses | kDrags; }
    void handle_press(const rt::ui::Pointer& pointer) override { report_touch(pointer); }
    void handle_drag(const rt::ui::Pointer& pointer) override { report_touch(pointer); }

  private:
    void report_touch(const rt::ui::Pointer& pointer) {
        const rt::Rect rect = rt::ui::box_of(object()).rect();
        const rt::Vec4 local = glm::inverse(object().to_world()) * rt::Vec4(pointer.point, 0, 1);
        // The local y axis points up, but the result counts down from the upper edge. With a rect
        // from y = -100 and a height of 200, a touch at y = 60 gives -100 + 200 - 60 = 40.
        on_touch_({local.x - rect.x, rect.y + rect.h - local.y});
    }

    std::function<void(rt::Vec2)> on_touch_;
};

/// Distance from the default position of the pad up to the upper edge of the area for the pad.
constexpr float kAreaOffsetY = 170;

/// The buttons that change the opacity of the pad and of the other on-screen buttons.
enum OpacityButton : int { kPadOpacity, kOthersOpacity };

}  // namespace

void PadArea::OtherInit() {
    Cursor = SelectableCursor(app, GetImage("CursorSA"));
    show_pad();
    // Half the size is subtracted so that the pad's centre lies under the finger: for a pad 200
    // wide, a touch at x = 300 puts the corner at 200.
    Root()->add<TouchArea>([this](rt::Vec2 finger) { MoveTo(finger - pad_->size_offset / 2.0f); });
    bind_arrow_keys();
}

/// Shows the pad at its current position.
void PadArea::show_pad() {
    constexpr int kPadImage = 2;
    rt::ui::Image& picture = *GetImage("pad");
    picture.sprite = UiPattern::sheet_pattern(app, SYSDAT::texture_tbl[kPadImage], 0);
    pad_ = &rt::ui::box_of(picture.object());
    const ImageSize size = SYSDAT::image_file_size[kPadImage];
    const auto zoom = static_cast<float>(pad_size_percent(app)) / 100;
    // Has to be set before `MoveTo`, which uses the size to find the furthest corner.
    pad_->size_offset = rt::Vec2(size.width, size.height) * zoom;
    constexpr int kPad = 0;
    const KeyOfs offset = app.sys->shared_data.key_disp_ofs[kPad];
    // The stored offset is relative to the default position, while `corner_` counts from the top
    // of the area. A stored y of -50 becomes 120 here, and `MoveTo` turns it back into -50.
    MoveTo(rt::Vec2(offset.ofsX, offset.ofsY) + rt::Vec2(0, kAreaOffsetY));
}

void PadArea::bind_arrow_keys() {
    // `FuncDir` is only called for keys with a target, so the area is its own target.
    for (const auto dir :
         {ESelectableDir::Left, ESelectableDir::Right, ESelectableDir::Up, ESelectableDir::Down}) {
        Move.link(dir, this);
    }
    Move.FuncDir = [this](ESelectableDir dir) { return move_by_key(dir); };
}

// Up is negative because `corner_.y` grows downwards. At an edge, `MoveTo` cuts the step short.
bool PadArea::move_by_key(ESelectableDir dir) {
    constexpr float kStep = 12;
    const bool is_horizontal = dir == ESelectableDir::Left || dir == ESelectableDir::Right;
    const bool is_negative = dir == ESelectableDir::Left || dir == ESelectableDir::Up;
    const float distance = is_negative ? -kStep : kStep;
    MoveTo(corner_ + (is_horizontal ? rt::Vec2(distance, 0) : rt::Vec2(0, distance)));
    return false;  // the focus stays in the area
}

void PadArea::MoveTo(rt::Vec2 corner) {
    // In an area 400 wide, a pad of 150 can have its corner at 0 to 250. If the pad is larger than
    // the area, the limit would be negative, so it is raised to 0 and the pad stays at the upper
    // left.
    const rt::Vec2 max_corner = rt::ui::box_of(*Root()).size() - pad_->size_offset;
    // Rounding comes before the casts below, which cut towards zero: 119.4 - 170 = -50.6 would be
    // passed on as -50, but the rounded 119 gives -51, which matches the picture.
    corner_ = glm::round(glm::clamp(corner, rt::Vec2(0), glm::max(max_corner, rt::Vec2(0))));
    pad_->position = {corner_.x, -corner_.y};
    key_pos_chg(app, static_cast<int>(corner_.x), static_cast<int>(corner_.y - kAreaOffsetY));
}

void PadArea::SetOpacity(int percent) {
    pad_->object().get<rt::ui::Image>()->colour.a = static_cast<float>(percent) / 100;
}

void PadArea::SetSelected(bool selected) {
    using Mode = SelectableCursor::Mode;
    // `Back` of the controller reads this to tell whether the keys are moving the pad.
    IsSelected = selected;
    Cursor.SetMode(selected ? Mode::Select : Mode::None);
}

void Menu00_Option02_Pad_Controller::Initialize() {
    screen().get<rt::ui::Text>("setumei")->text = message::how_to_place_the_pad;
    area_ = std::make_unique<PadArea>(app);
    area_->Initialize(screen().child("area"));
    for (const char* name : {"pad_button", "key_button"}) {
        // The index becomes the button's id, so the names must be in the order of `OpacityButton`.
        const int id = static_cast<int>(buttons_.size());
        buttons_.push_back(std::make_unique<UiButton>(app, *screen().object(name), id));
        buttons_.back()->SetOnClickListener([this](int button) { on_button_pressed(button); });
    }
    // Needs both the area and the buttons, so it comes last.
    update_opacity();
}

void Menu00_Option02_Pad_Controller::Setup() {
    auto widgets = InputFocus::widgets_of(buttons_);
    InputFocus::ButtonKeyConnectUD(widgets);
    for (ISelectable* button : widgets) {
        // Both sides lead into the area. Its own links point back to itself, so the direction keys
        // can't leave it; the confirm and back keys do.
        button->Move.link(ESelectableDir::Left, area_.get());
        button->Move.link(ESelectableDir::Right, area_.get());
    }
    InputFocus::SetFocusAdd(app, Layer, widgets);
    InputFocus::FocusAdd(
        app, Layer, *area_, [this](bool focused) { area_->SetSelected(focused); },
        [this](bool confirmed) {
            if (confirmed) Back();  // returns to the buttons
        });
    InputFocus::FocusSet(app, widgets.front(), Bridge::IsKeyInput(app));
}

void Menu00_Option02_Pad_Controller::Run() {
    area_->Run();
    for (const auto& button : buttons_) button->Run();
}

/// Handles the back key. While the keys move the pad, it only returns to the buttons.
bool Menu00_Option02_Pad_Controller::Back() {
    if (!area_->IsSelected) return false;
    Bridge::Sound::PlaySe(app, ESound::OK);
    InputFocus::FocusSet(app, buttons_.front().get());
    return true;
}

void Menu00_Option02_Pad_Controller::on_button_pressed(int button) {
    Bridge::Sound::PlaySe(app, ESound::OK);
    if (button == kPadOpacity) {
        Bridge::Option::AddPadAlpha(app);
    } else {
        Bridge::Option::AddKeyAlpha(app);
    }
    update_opacity();
}

void Menu00_Option02_Pad_Controller::update_opacity() {
    const int pad = Bridge::Option::GetPadAlpha(app), others = Bridge::Option::GetKeyAlpha(app);
    buttons_[kPadOpacity]->SetText(Common::GetLargeNumber(pad) + "％");
    buttons_[kOthersOpacity]->SetText(Common::GetLargeNumber(others) + "％");
    area_->SetOpacity(pad);
    // Both pictures show the opacity of the other buttons, even `icon_pad`; the pad's own opacity
    // goes to the area. A value of 75 gives an alpha of 0.75.
    for (const char* part : {"icon_pad", "icon_sample"}) {
        screen().get<rt::ui::Image>(part)->colour.a = static_cast<float>(others) / 100;
    }
}

namespace {

const Screen<Menu00_Option02_Pad_Controller> kMenu00Option02Pad{"Menu00_Option02_Pad"};

}  // namespace

}  // namespace seirinki::XdGUI
