#pragma once

#include <memory>
#include <vector>

#include "ui/framework/arrows.h"
#include "ui/screens/parts/portrait.h"
#include "ui/screens/parts/stat_table.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {

/// The status page of a party member. `ScreenRequest::phase` is the member's position in the party.
class Menu04_Status_00_View : public ViewBase {
  public:
    using ViewBase::ViewBase;

    int member = 0;
    std::vector<std::unique_ptr<UiButton>> buttons;     ///< gear, skills, break skills
    std::unique_ptr<UiButtonArrowOnly> previous, next;  ///< null for a party of one
    std::unique_ptr<StatusPortrait> portrait;

    void Initialize(const Mapper& screen) override;
    /// Switches to the member that the closed page has shown last.
    void WakeupEnd() override;
    void SelectChar(int index);
    void Run();

  private:
    void set_text(std::string_view path, std::string text);
    void make_arrows(const Mapper& screen);
    void show_neighbours();

    std::vector<std::unique_ptr<UiCockpitRank>> ranks_;
};

class Menu04_Status_00_Controller : public ControllerOf<Menu04_Status_00_View> {
  public:
    using ControllerOf::ControllerOf;

    void Setup() override;
    void Run() override;
    bool Back() override;

  private:
    void SelectChrAdd(int add);
    void Selected(int button);
};

}  // namespace seirinki::XdGUI
