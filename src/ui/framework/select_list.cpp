#include "ui/framework/select_list.h"

#include <algorithm>
#include <utility>

#include "ui/framework/bases.h"
#include "ui/framework/bridge.h"
#include "ui/framework/driver.h"
#include "ui/framework/driver_services.h"
#include "ui/framework/input_focus.h"
#include "ui/framework/soft_button.h"
#include "ui/framework/sound.h"

namespace seirinki::XdGUI {
namespace {

/// Calls a function in every frame in which its object is shown.
class EachFrame : public rt::Component {
  public:
    explicit EachFrame(std::function<void()> run) : run_(std::move(run)) {}
    EachFrame(const EachFrame&) = delete;

  protected:
    void update() override { run_(); }

  private:
    std::function<void()> run_;
};

}  // namespace

SelectListBase::SelectListBase(ControllerBase& screen, ListParts parts)
    : screen_(screen), parts_(std::move(parts)) {}

GameLib& SelectListBase::app() const { return screen_.app; }

Mapper SelectListBase::mapper() const {
    const Mapper whole(screen_.object());
    return parts_.inside.empty() ? whole : whole.child(parts_.inside);
}

void SelectListBase::set_up(UiScrollList& list) {
    list_ = &list;
    if (parts_.is_read) {
        list.m_ScrollNoSelected = true;
        return;
    }
    list.m_FuncGetSelected = [this] { return selected(); };
    list.m_ActionSelected = [this](int row) { move_to(row); };
    const auto can = [this](int row) { return !can_select || can_select(row); };
    list.m_EnableListSelected = can;
    // Keys wrap around between the first and the last row that can be selected.
    list.m_GetTopListSelected = [this, can] {
        int row = 0;
        while (row < count_ - 1 && !can(row)) ++row;
        return row;
    };
    list.m_GetBottomListSelected = [this, can] {
        int row = std::max(0, count_ - 1);
        while (row > 0 && !can(row)) --row;
        return row;
    };
    list.Move.FuncDirScroll = [this](ESelectableDir dir) { return !on_key || on_key(dir); };
    if (!list.Snap) return;
    list.Snap->ActionDrag = [this](int first, int last) {
        if (count_ == 0) return;
        // The view may still be beyond the end of a list that has become shorter.
        const int end = std::min(last, count_ - 1);
        int row = std::clamp(selected_, std::min(first, end), end);
        const int into_view = row > selected_ ? 1 : -1;
        while (can_select && !can_select(row) && row >= first && row <= end) row += into_view;
        select(row);
    };
    list.Snap->object().add<EachFrame>([this] {
        if (unmarked_ && Bridge::IsKeyInput(app())) show_mark();
        pulse();
    });
}

int SelectListBase::first_in_view() const {
    return list_ && list_->Snap ? list_->Snap->m_Index : 0;
}

void SelectListBase::scroll_to(int row) {
    if (list_ && list_->Snap) list_->Snap->SetIndex(row, true);
}

void SelectListBase::keep_place(ETabType tab) const {
    Tab::SetStoredInfo(app(), tab, first_in_view(), std::max(0, selected()));
}

void SelectListBase::shown(int count, int selected) {
    count_ = count;
    selected_ = std::clamp(selected, 0, std::max(0, count - 1));
    while (can_select && selected_ < count && !can_select(selected_)) ++selected_;
    if (selected_ == count) selected_ = 0;
    unmarked_ = opens_unmarked && !Bridge::IsKeyInput(app());
    const bool any = count > 0;
    // The list is empty, so there is nothing to do with the button beside it. Return the focus to
    // the list.
    if (!any) come_back();
    any ? list_->Show() : list_->Hide();
    if (takes_keys_) InputFocus::SetNonListDataMode(app(), screen_.Layer, !any);
    if (rt::Object* empty = mapper().maybe(parts_.empty)) {
        empty->set_active(!any);
        const auto write = [&](std::string_view name, const std::string& text) {
            auto* label = text.empty() ? nullptr : Mapper(*empty).maybe<rt::ui::Text>(name);
            if (label) label->text = text;
        };
        write("TEXT1", empty_text);
        write("TEXT3", how_to_fill);
    }
    if (on_select) on_select(this->selected());
}

void SelectListBase::select(int row) {
    if (row == selected_ || row < 0 || row >= count_ || (can_select && !can_select(row))) return;
    selected_ = row;
    mark(cursor_);
    if (on_select) on_select(row);
}

/// Moves the selection by key. Unlike a tap, this never confirms a row.
void SelectListBase::move_to(int row) {
    if (row == selected_) return;
    Bridge::Sound::PlaySe(app(), ESound::Select);
    unmarked_ ? show_mark() : select(row);  // the first arrow key only shows which row is selected
}

void SelectListBase::show_mark() {
    unmarked_ = false;
    mark(cursor_);
    if (on_select) on_select(selected());
}

/// Handles a tap or the confirm key on a row. If the row was already highlighted, it is confirmed.
/// While the tabs or a button beside the list have the focus, no row counts as highlighted.
void SelectListBase::press(int row) {
    if (row < 0 || row >= count_ || parts_.is_read) return;
    const bool first = !shows_selected();
    unmarked_ = false;
    come_back();
    if (InputFocus::GetIsTabMode(app(), screen_.Layer))
        InputFocus::SetTabSelectMode(app(), screen_.Layer, false);
    if (first) mark(cursor_ = true);
    if (row == selected_ && first && !acts_at_once) {
        if (on_select) on_select(row);
        return Bridge::Sound::PlaySe(app(), ESound::Select);
    }
    if (row == selected_) return decide();
    if (!acts_at_once) Bridge::Sound::PlaySe(app(), ESound::Select);
    select(row);
    if (acts_at_once && selected() == row) decide();
}

void SelectListBase::decide() {
    if (selected() >= 0 && on_decide) on_decide(selected_);
}

void SelectListBase::take_focus() {
    GameLib& app = this->app();
    const int layer = screen_.Layer, tabs = Bridge::GetLayerTabMax(app, layer + 1);
    InputFocus::SetFocusAdd(
        app, layer, *list_, [this] { press(selected()); }, true);
    InputFocus::FocusSet(app, list_, Driver::state(app).KeyInputFlag);
    takes_keys_ = true;
    rt::Object* row = list_->row(selected());
    if (row && Driver::way_from_press(app, *row) != 0) {
        unmarked_ = true;
        mark(cursor_);
        if (on_select) on_select(selected());
    }
    const auto show_cursor = [this](bool on) {
        const bool at_button = beside_ && beside_->IsSelected;
        mark(cursor_ = on && !at_button);
    };
    InputFocus::SetTabChageData(app, layer, tabs, while_alive(&screen_, show_cursor),
                                selected() < 0);
}

void SelectListBase::take_page_keys() {
    InputFocus::SetPageKeys(app(), screen_.Layer, while_alive(&screen_, [this](int way) {
                                list_->MoveScrollPos(way, true);
                            }));
}

void SelectListBase::lead_to(UiSoftButton& button) {
    beside_ = &button;
    const auto selected = while_alive(&screen_, [this, &button](bool gained) {
        if (gained) Bridge::Sound::PlaySe(app(), ESound::Select);
        button.Cursor.SetMode(gained ? SelectableCursor::Mode::Select
                                     : SelectableCursor::Mode::None);
        mark(cursor_ = !gained);
        // Makes the focus return to the same widget after a dialog.
        InputFocus::ISelectableListSet(app(), screen_.Layer, gained ? beside_ : list_);
    });
    const auto decided = while_alive(&screen_, [&button](bool confirmed) {
        if (confirmed) button.SelectActionInvoke();
    });
    InputFocus::FocusAdd(app(), screen_.Layer, button, selected, decided);
    button.Move.link(ESelectableDir::Left, list_);
    button.Move.link(ESelectableDir::Up, list_);
    on_key = [this, &button](ESelectableDir dir) {
        if (dir != ESelectableDir::Right || InputFocus::GetIsTabMode(app(), screen_.Layer))
            return true;
        InputFocus::FocusSet(app(), &button);
        return false;
    };
}

bool SelectListBase::come_back() {
    if (!beside_ || InputFocus::Focused(app()) != beside_) return false;
    InputFocus::ISelectableListSet(app(), screen_.Layer, list_);
    InputFocus::FocusSet(app(), list_);
    // While the player uses touch, the focus isn't visible. Returning it to the list would look as
    // if the back key did nothing, so the key also has its usual effect.
    return Bridge::IsKeyInput(app());
}

}  // namespace seirinki::XdGUI
