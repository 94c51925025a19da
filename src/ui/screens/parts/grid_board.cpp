#include "ui/screens/parts/grid_board.h"

#include <algorithm>

#include "runtime/ui/image.h"
#include "say/party.h"
#include "ui/framework/bridge.h"
#include "ui/framework/bridge_dialogs.h"
#include "ui/framework/driver.h"
#include "ui/framework/focus_links.h"
#include "ui/framework/icons.h"
#include "ui/framework/input_focus.h"
#include "ui/framework/layout.h"
#include "ui/framework/sound.h"

namespace seirinki::XdGUI {

constexpr int kRows = 3;

GridBoard::GridBoard(GameLib& app, const Mapper& screen, int lanes)
    : app(app), prompt_(screen.maybe<rt::ui::Text>("odaimoku/TEXT1")) {
    for (rt::Object* cell : Layout::make_copies(screen, "cha_aeria_button", kRows * lanes, true)) {
        const int id = static_cast<int>(buttons_.size());
        buttons_.push_back(std::make_unique<UiButtonImgOnly>(app, *cell, id));
        buttons_.back()->SetOnClickListener([this](int button) { press(button); });
    }
    constexpr float kLane = 69, kEdges = 46;
    // Make the frame as high as the lanes need. Its upper edge stays in place.
    rt::ui::Box& ground = rt::ui::box_of(*screen.object("cha_side"));
    const float whole = ground.stored_size.y;
    ground.stored_size.y = kLane * static_cast<float>(lanes) + kEdges;
    ground.position.y += (whole - ground.stored_size.y) / 2;
}

void GridBoard::Refresh() {
    const std::vector<SpritePtr> figures = Bridge::Sprite::GetCharaWalkSprite(app, true);
    for (const auto& button : buttons_) {
        const int character = who(cell_at(button->Id));
        auto* figure = Mapper(*button->Root()).get<rt::ui::Image>("cha");
        const bool held = button->Id == picked_;
        figure->object().set_active(character >= 0);
        if (character < 0) continue;
        figure->sprite = figures[2 * character + held];
    }
    if (!prompt_) return;
    prompt_->text = picked_ < 0 ? say::choose_who_moves : say::choose_where_to;
}

void GridBoard::TakeFocus() {
    const auto buttons = InputFocus::widgets_of(buttons_);
    InputFocus::SetFocusAdd(app, layer, buttons, [this](int button) { focused_ = button; });
    InputFocus::Widgets taken;  // the cells with a figure; each lane has one
    for (ISelectable* button : buttons) {
        if (who(cell_at(button->Id)) >= 0) taken.push_back(button);
    }
    // In a corrupted save, all members may be outside of the grid.
    if (taken.empty()) taken = buttons;
    const bool tabs = Bridge::GetLayerTabMax(app, layer + 1) > 0;
    only_swaps ? InputFocus::ButtonKeyConnectUD(taken)
               : InputFocus::ButtonKeyConnectAll(buttons, kRows, tabs);
    const int last = static_cast<int>(taken.size()) - 1;
    InputFocus::FocusSet(app, taken[std::clamp(first, 0, last)], Driver::state(app).KeyInputFlag);
}

void GridBoard::ShowCursor(bool shown) {
    for (const auto& button : buttons_) button->SetSelected(shown && button->Id == focused_);
}

bool GridBoard::PutBack() {
    if (picked_ < 0) return false;
    hold(-1);
    Bridge::Sound::PlaySe(app, ESound::Cancel);
    return true;
}

void GridBoard::press(int button) {
    const int to = cell_at(button);
    const bool taken = who(to) >= 0;
    if (only_shows || (!taken && (picked_ < 0 || only_swaps))) return;
    if (picked_ >= 0 && picked_ != button) {
        const int from = cell_at(picked_);
        if (empties_front(from, to)) {
            return Bridge::DialogBeginTypeMessage(
                app, EDialog::Dialog_Text, {.text = say::front_row_would_be_empty, .Layer = layer});
        }
        move(from, to);
    }
    hold(picked_ < 0 ? button : -1);
    Bridge::Sound::PlaySe(app, ESound::OK);
}

/// Picks up the figure in a cell, or puts the held figure down if `button` is -1. The tabs are
/// locked while a figure is held.
void GridBoard::hold(int button) {
    picked_ = button;
    Driver::state(app).isTabLock = picked_ >= 0;
    Refresh();
}

void GridBoard::Run() {
    for (const auto& button : buttons_) button->Run();
}

}  // namespace seirinki::XdGUI
