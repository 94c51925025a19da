#pragma once

#include <memory>

#include "ui/screens/activities/button_grid.h"
#include "ui/screens/party/tab_bar.h"
#include "ui/screens/records/reward_screen.h"

namespace seirinki::XdGUI {

/// The missions of a tab. `ScreenRequest::phase` is the tab or `kFirstUnfinishedTab`, the first tab
/// with a mission whose reward hasn't been taken.
class Menu06_Trophy_Controller : public RewardScreen<int> {
  public:
    static constexpr int kFirstUnfinishedTab = -1;

    explicit Menu06_Trophy_Controller(GameLib& app) : RewardScreen(app, {.row = "p_mission_BTN"}) {}

    void Initialize() override;
    void Setup() override;
    void WakeupEnd() override;

  protected:
    std::vector<int> entries() const override;
    void fill_row(UiElementsBaseList& row, const int& mission) override;
    void on_chosen(const int& mission) override;
    void TabSelected(int index) override;

  private:
    int bonus_mission() const;
    void update_bonus_and_buttons();
    void update_tab_markers();
    /// Rewards give points for the battle pass. If these have raised its level, shows the new level
    /// and returns true.
    bool show_new_pass_level();
    void claim_all();

    int tab_ = 0, pass_level_ = 0;
    UiSoftButton* claim_all_button_ = nullptr;
};

/// The card of a single mission, with a hint on how to complete it. `ScreenRequest::phase` is the
/// mission.
class UiTrophy : public ControllerBase {
  public:
    using ControllerBase::ControllerBase;

    void Initialize() override;
    void Setup() override { card_.take_focus(app); }
    void Run() override { card_.animate_cursor(); }

  private:
    ButtonGrid card_{*this};
};

/// The tabs of the missions. The tab whose missions are shown is selected first.
struct Menu06_Trophy_Tab_View : Menu_ComTab_View {
    using Menu_ComTab_View::Menu_ComTab_View;
    void Initialize(const Mapper& screen) override;
};
class Menu06_Trophy_Tab_Controller : public Menu_ComTab_Controller {
  public:
    using Menu_ComTab_Controller::Menu_ComTab_Controller;
    void Initialize() override;
};

}  // namespace seirinki::XdGUI
