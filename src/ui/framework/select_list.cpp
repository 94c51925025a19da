#include "ui/framework/select_list.h"

#include <algorithm>
#include <utility>

#include "ui/framework/bridge.h"
#include "ui/framework/driver.h"
#include "ui/framework/driver_services.h"
#include "ui/framework/input_focus.h"
#include "ui/framework/screen_base.h"
#include "ui/framework/soft_button.h"
#include "ui/framework/sound.h"

namespace seirinki::XdGUI {
namespace {

/// Calls a function in every frame in which its object is shown.
class FrameCallback : public rt::Component {
  public:
    explicit FrameCallback(std::function<void()> on_frame) : on_frame_(std::move(on_frame)) {}
    FrameCallback(const FrameCallback&) = delete;

  protected:
    void update() override { on_frame_(); }

  private:
    std::function<void()> on_frame_;
};

}  // namespace

SelectListBase::SelectListBase(ControllerBase& screen, ListOptions options)
    : screen_(screen), options_(std::move(options)) {}

GameLib& SelectListBase::app() const { return screen_.app; }

Mapper SelectListBase::mapper() const {
    const Mapper screen_mapper(screen_.object());
    return options_.container.empty() ? screen_mapper : screen_mapper.child(options_.container);
}

void SelectListBase::set_up(UiScrollList& list) {
    list_ = &list;
    if (options_.is_read_only) {
        list.m_ScrollNoSelected = true;
        return;
    }
    list.m_FuncGetSelected = [this] { return selected(); };
    list.m_ActionSelected = [this](int row) { move_to(row); };
    const auto is_selectable = [this](int row) { return !can_select || can_select(row); };
    list.m_EnableListSelected = is_selectable;
    // Keys wrap around between the first and the last row that can be selected.
    list.m_GetTopListSelected = [this, is_selectable] {
        int row = 0;
        while (row < count_ - 1 && !is_selectable(row)) ++row;
        return row;
    };
    list.m_GetBottomListSelected = [this, is_selectable] {
        int row = std::max(0, count_ - 1);
        while (row > 0 && !is_selectable(row)) --row;
        return row;
    };
    list.Move.FuncDirScroll = [this](ESelectableDir dir) { return !on_key || on_key(dir); };
    if (!list.Snap) return;
    list.Snap->ActionDrag = [this](int first, int last) { select_in_view(first, last); };
    list.Snap->object().add<FrameCallback>([this] {
        if (is_highlight_hidden_ && Bridge::IsKeyInput(app())) show_highlight();
        pulse();
    });
}

int SelectListBase::first_visible_row() const {
    return list_ && list_->Snap ? list_->Snap->m_Index : 0;
}

void SelectListBase::scroll_to(int row) {
    if (list_ && list_->Snap) list_->Snap->SetIndex(row, SnapScroll::kCallsActionDrag);
}

void SelectListBase::save_position(ETabType tab) const {
    Tab::SetStoredInfo(app(), tab, first_visible_row(), std::max(0, selected()));
}

/// Moves the selection into the view, which shows the rows from `first` to `last`, after it has
/// been scrolled. Rows that can't be selected are skipped.
void SelectListBase::select_in_view(int first, int last) {
    if (count_ == 0) return;
    // The view may still be beyond the end of a list that has become shorter.
    last = std::min(last, count_ - 1);
    int row = std::clamp(selected_, std::min(first, last), last);
    const bool has_scrolled_down = row > selected_;
    const int step = has_scrolled_down ? 1 : -1;
    while (can_select && !can_select(row) && row >= first && row <= last) row += step;
    select(row);
}

void SelectListBase::on_rows_changed(int count, int selected) {
    count_ = count;
    selected_ = std::clamp(selected, 0, std::max(0, count - 1));
    // If this row can't be selected, take the next one that can.
    while (can_select && selected_ < count && !can_select(selected_)) ++selected_;
    if (selected_ == count) selected_ = 0;
    is_highlight_hidden_ = starts_without_highlight && !Bridge::IsKeyInput(app());
    const bool has_rows = count > 0;
    if (has_rows) {
        list_->Show();
    } else {
        return_from_button();  // there is nothing to do with the button beside an empty list
        list_->Hide();
    }
    if (has_registered_focus_) InputFocus::SetNonListDataMode(app(), screen_.Layer, !has_rows);
    show_empty_text(!has_rows);
    if (on_select) on_select(this->selected());
}

void SelectListBase::show_empty_text(bool shown) {
    rt::Object* element = mapper().find(options_.empty);
    if (!element) return;
    element->set_active(shown);
    const auto write = [&](std::string_view name, const std::string& text) {
        auto* label = text.empty() ? nullptr : Mapper(*element).find<rt::ui::Text>(name);
        if (label) label->text = text;
    };
    write("TEXT1", empty_text);
    write("TEXT3", empty_hint);
}

void SelectListBase::select(int row) {
    if (row == selected_ || row < 0 || row >= count_ || (can_select && !can_select(row))) return;
    selected_ = row;
    update_highlight();
    if (on_select) on_select(row);
}

void SelectListBase::set_has_cursor(bool has_cursor) {
    has_cursor_ = has_cursor;
    update_highlight();
}

/// Moves the selection by key. Unlike a tap, this never confirms a row.
void SelectListBase::move_to(int row) {
    if (row == selected_) return;
    Bridge::Sound::PlaySe(app(), ESound::Select);
    // The first arrow key only shows which row is selected.
    if (is_highlight_hidden_) return show_highlight();
    select(row);
}

/// Highlights the selected row. Calls `on_select` again, because many screens describe the selected
/// row only while it is highlighted.
void SelectListBase::show_highlight() {
    is_highlight_hidden_ = false;
    update_highlight();
    if (on_select) on_select(selected());
}

/// Handles a tap or the confirm key on a row. If the row was already highlighted, it is confirmed.
/// While the tabs or a button beside the list have the focus, no row counts as highlighted.
void SelectListBase::handle_press(int row) {
    if (row < 0 || row >= count_ || options_.is_read_only) return;
    const bool was_highlighted = shows_highlight();
    is_highlight_hidden_ = false;
    return_from_button();
    if (InputFocus::GetIsTabMode(app(), screen_.Layer))
        InputFocus::SetTabSelectMode(app(), screen_.Layer, false);
    if (!was_highlighted) set_has_cursor(true);

    const bool was_selected = row == selected_;
    const bool should_confirm = confirms_on_first_tap || (was_selected && was_highlighted);
    if (should_confirm) {
        select(row);
        if (selected() == row) confirm_selection();  // `select` ignores rows that can't be selected
        return;
    }
    Bridge::Sound::PlaySe(app(), ESound::Select);
    if (!was_selected) return select(row);
    if (on_select) on_select(row);  // the row is highlighted now
}

void SelectListBase::confirm_selection() {
    if (selected() >= 0 && on_confirm) on_confirm(selected_);
}

/// Hides the highlight if the selected row has appeared at the point that the player has just
/// pressed. The second half of a double click then doesn't confirm the row.
void SelectListBase::hide_highlight_under_press() {
    rt::Object* row = list_->row(selected());
    const bool is_under_last_press = row && Driver::offset_to_avoid_press(app(), *row) != 0;
    if (!is_under_last_press) return;
    is_highlight_hidden_ = true;
    update_highlight();
    if (on_select) on_select(selected());
}

void SelectListBase::take_focus() {
    GameLib& app = this->app();
    const int layer = screen_.Layer;
    const int tab_count = Bridge::GetLayerTabMax(app, tab_layer(layer));
    InputFocus::SetFocusAdd(
        app, layer, *list_, [this] { handle_press(selected()); }, InputFocus::kIsList);
    InputFocus::FocusSet(app, list_, Driver::state(app).KeyInputFlag);
    has_registered_focus_ = true;
    hide_highlight_under_press();
    const auto show_cursor = [this](bool visible) {
        const bool is_button_focused = linked_button_ && linked_button_->IsSelected;
        set_has_cursor(visible && !is_button_focused);
    };
    const bool is_empty = selected() < 0;
    InputFocus::SetTabChageData(app, layer, tab_count, while_alive(&screen_, show_cursor),
                                is_empty);
}

void SelectListBase::enable_page_keys() {
    InputFocus::SetPageKeys(app(), screen_.Layer, while_alive(&screen_, [this](int direction) {
                                list_->MoveScrollPos(direction, ISelectable::kByPage);
                            }));
}

void SelectListBase::link_to_button(UiSoftButton& button) {
    linked_button_ = &button;
    const auto on_selected = while_alive(&screen_, [this, &button](bool gained) {
        if (gained) Bridge::Sound::PlaySe(app(), ESound::Select);
        button.Cursor.SetMode(gained ? SelectableCursor::Mode::Select
                                     : SelectableCursor::Mode::None);
        set_has_cursor(!gained);
        // Makes the focus return to the same widget after a dialog.
        InputFocus::ISelectableListSet(app(), screen_.Layer, gained ? linked_button_ : list_);
    });
    const auto on_decided = while_alive(&screen_, [&button](bool confirmed) {
        if (confirmed) button.SelectActionInvoke();
    });
    InputFocus::FocusAdd(app(), screen_.Layer, button, on_selected, on_decided);
    button.Move.link(ESelectableDir::Left, list_);
    button.Move.link(ESelectableDir::Up, list_);
    on_key = [this, &button](ESelectableDir dir) {
        constexpr bool kListHandlesKey = true;
        const bool is_in_tabs = InputFocus::GetIsTabMode(app(), screen_.Layer);
        if (dir != ESelectableDir::Right || is_in_tabs) return kListHandlesKey;
        InputFocus::FocusSet(app(), &button);
        return !kListHandlesKey;
    };
}

bool SelectListBase::return_from_button() {
    if (!linked_button_ || InputFocus::Focused(app()) != linked_button_) return false;
    InputFocus::ISelectableListSet(app(), screen_.Layer, list_);
    InputFocus::FocusSet(app(), list_);
    // While the player uses touch, the focus isn't visible. Returning it to the list would look as
    // if the back key did nothing, so the key also has its usual effect.
    return Bridge::IsKeyInput(app());
}

}  // namespace seirinki::XdGUI
