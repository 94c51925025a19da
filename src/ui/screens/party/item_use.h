#pragma once

#include <memory>
#include <vector>

#include "ui/data/item_use.h"
#include "ui/framework/description.h"
#include "ui/screens/parts/member_row.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {

/// Asks which party member to use an item on or, if the item doesn't target a member, whether to
/// use it. `ScreenRequest::param` contains the item.
class Menu01_ItemUse_Stat_View : public ViewBase {
  public:
    using ViewBase::ViewBase;

    int item = -1;
    bool needs_target = true;  ///< whether to ask for a member; otherwise only yes or no
    bool targets_all = false;
    /// Whether to use one piece, or as many as have an effect.
    enum Mode : int { use_one, use_all };
    int mode = use_one;
    std::unique_ptr<MemberRow> party;  ///< only set if `needs_target` is true
    std::vector<std::unique_ptr<ElementUseModeChangeTab>> mode_tabs;
    enum Answer : std::size_t { no, yes };
    std::vector<std::unique_ptr<UiButton>> answers;

    bool uses_one() const { return mode == use_one; }
    void Initialize(const Mapper& screen) override;
    void Run();
    void UpdateCount();
    void SelectMode(int index);

  private:
    void make_mode_tabs(const Mapper& screen);
    void show_item(const Mapper& screen);

    UiNumber count_;
};

class Menu01_ItemUse_Stat_Controller : public ControllerOf<Menu01_ItemUse_Stat_View> {
  public:
    using ControllerOf::ControllerOf;

    void Setup() override;
    void Run() override { view().Run(); }

  private:
    void set_up_members();
    void set_up_answers();
    void take_focus(const InputFocus::Widgets& widgets, std::function<void(int)> on_selected = {});
    void on_member_pressed(int member);
    void use_item(int member);
    void show_result(std::string message, bool should_close);
    void select_member(int member);
};

}  // namespace seirinki::XdGUI
