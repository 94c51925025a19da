#include "ui/screens/parts/grid_board.h"

#include <algorithm>

#include "messages/party.h"
#include "runtime/ui/image.h"
#include "ui/framework/bridge.h"
#include "ui/framework/bridge_dialogs.h"
#include "ui/framework/driver.h"
#include "ui/framework/focus_links.h"
#include "ui/framework/icons.h"
#include "ui/framework/input_focus.h"
#include "ui/framework/layout.h"
#include "ui/framework/sound.h"

namespace seirinki::XdGUI {

GridBoard::GridBoard(GameLib& app, const Mapper& screen, int lanes)
    : app(app), prompt_(screen.find<rt::ui::Text>("odaimoku/TEXT1")) {
    for (rt::Object* cell : Layout::make_copies(screen, "cha_aeria_button", kRows * lanes)) {
        const int id = static_cast<int>(buttons_.size());
        buttons_.push_back(std::make_unique<UiButtonImgOnly>(app, *cell, id));
        buttons_.back()->SetOnClickListener([this](int button) { on_cell_pressed(button); });
    }
    constexpr float kLaneHeight = 69, kMarginHeight = 46;
    // Make the frame as high as the lanes need. Its upper edge stays in place.
    rt::ui::Box& frame = rt::ui::box_of(*screen.object("cha_side"));
    const float full_height = frame.size_offset.y;
    frame.size_offset.y = kLaneHeight * static_cast<float>(lanes) + kMarginHeight;
    frame.position.y += (full_height - frame.size_offset.y) / 2;
}

void GridBoard::Refresh() {
    constexpr bool kForLineUp = true;
    const std::vector<SpritePtr> figures = Bridge::Sprite::GetCharaWalkSprite(app, kForLineUp);
    for (const auto& button : buttons_) {
        const int character = character_at(cell_at(button->Id));
        auto* figure = Mapper(*button->Root()).get<rt::ui::Image>("cha");
        const bool is_picked = button->Id == picked_button_;
        figure->object().set_active(character >= 0);
        if (character < 0) continue;
        constexpr int kImagesPerCharacter = 2;  // facing left, and down for the picked figure
        figure->sprite = figures[kImagesPerCharacter * character + (is_picked ? 1 : 0)];
    }
    if (!prompt_) return;
    prompt_->text = picked_button_ < 0 ? message::choose_who_moves : message::choose_where_to;
}

void GridBoard::TakeFocus() {
    const auto buttons = InputFocus::widgets_of(buttons_);
    InputFocus::SetFocusAdd(app, layer, buttons, [this](int button) { focused_button_ = button; });
    InputFocus::Widgets occupied_cells;  // the cells with a figure; each lane has one
    for (ISelectable* button : buttons) {
        if (character_at(cell_at(button->Id)) >= 0) occupied_cells.push_back(button);
    }
    // In a corrupted save, all members may be outside of the grid.
    if (occupied_cells.empty()) occupied_cells = buttons;
    if (can_only_swap) {
        InputFocus::ButtonKeyConnectUD(occupied_cells);
    } else {
        // If there are tabs, left leads from the first column to them instead of wrapping around.
        const bool has_tabs = Bridge::GetLayerTabMax(app, tab_layer(layer)) > 0;
        InputFocus::ButtonKeyConnectAll(buttons, kRows, has_tabs);
    }
    const int last = static_cast<int>(occupied_cells.size()) - 1;
    InputFocus::FocusSet(app, occupied_cells[std::clamp(first_lane, 0, last)],
                         Driver::state(app).KeyInputFlag);
}

void GridBoard::ShowCursor(bool shown) {
    for (const auto& button : buttons_) button->SetSelected(shown && button->Id == focused_button_);
}

bool GridBoard::PutBack() {
    if (picked_button_ < 0) return false;  // nothing to put back
    set_picked_button(kNoButton);
    Bridge::Sound::PlaySe(app, ESound::Cancel);
    return true;
}

/// Whether a press on a cell has an effect. An empty cell can only be the target of a figure that
/// the player has picked up.
bool GridBoard::can_press(int button) const {
    if (is_read_only) return false;
    const bool is_occupied = character_at(cell_at(button)) >= 0;
    const bool can_move_to_empty_cell = picked_button_ >= 0 && !can_only_swap;
    return is_occupied || can_move_to_empty_cell;
}

void GridBoard::on_cell_pressed(int button) {
    if (!can_press(button)) return;
    const bool is_holding_figure = picked_button_ != kNoButton;
    if (is_holding_figure && picked_button_ != button) {
        const int from = cell_at(picked_button_), to = cell_at(button);
        if (would_empty_front(from, to)) {
            return Bridge::DialogBeginTypeMessage(
                app, EDialog::Dialog_Text,
                {.text = message::front_row_would_be_empty, .Layer = layer});
        }
        on_move(from, to);
    }
    set_picked_button(is_holding_figure ? kNoButton : button);
    Bridge::Sound::PlaySe(app, ESound::OK);
}

/// Picks up the figure in a cell, or puts the held figure down if `button` is `kNoButton`. The tabs
/// are locked while a figure is held.
void GridBoard::set_picked_button(int button) {
    picked_button_ = button;
    Driver::state(app).isTabLock = picked_button_ >= 0;
    Refresh();
}

void GridBoard::Run() {
    for (const auto& button : buttons_) button->Run();
}

}  // namespace seirinki::XdGUI
