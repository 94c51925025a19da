#pragma once

#include <memory>
#include <string_view>

#include "ui/framework/select_list.h"
#include "ui/screens/parts/member_row.h"
#include "ui/screens/parts/value_row.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {

/// The tactics of the party members in automatic battles: a fixed tactic or, with "カスタム", how
/// often each kind of action is used. `ScreenRequest::phase` is the member's position in the party.
/// With keys, the player has to confirm a row before left and right change it.
class Menu09_strategy02_Controller : public ControllerBase {
  public:
    using ControllerBase::ControllerBase;

    void Initialize() override;
    void Setup() override;
    void Run() override;
    bool Back() override;

  protected:
    void TabSelected(int index) override;

  private:
    int character() const { return members_->members[selected_member()]->CharId; }
    std::size_t selected_member() const { return static_cast<std::size_t>(members_->selected()); }
    void show_member(int member);
    void fill_row(ValueRow& row, int index);
    std::string_view value_text(int row) const;
    bool can_change(int row) const;
    void on_row_selected(int row);
    void on_row_pressed(int row);
    void change_value(int step);
    void confirm_tactic_for_all();
    void explain_fixed_tactic();
    void show_rescue_priority();
    bool on_direction_key(ESelectableDir dir);

    SelectList<ValueRow> rows_{*this};
    std::unique_ptr<MemberRow> members_;
    bool is_editing_ = false;  ///< whether left and right change the value
};

}  // namespace seirinki::XdGUI
