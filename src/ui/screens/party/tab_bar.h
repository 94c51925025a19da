#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "ui/framework/item_phase.h"
#include "ui/framework/tabs.h"
#include "ui/screens/parts/tab.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {

/// Tabs beside a list, which runs on the layer below. Screens with tabs of their own derive from
/// this pair and set the fields that are there before `Initialize`.
class Menu_ComTab_View : public ViewBase {
  public:
    using ViewBase::ViewBase;

    // Set them before `Initialize`.
    std::vector<std::string> TabName;  ///< labels, in the place of those that the set has
    float FontSize = -1;

    EComTab TabMode = EComTab::None;
    int Call = 0;  ///< a `ECall` when the list was called up by a shop and the like
    std::vector<std::unique_ptr<UiTab>> TabList;

    void Initialize(const Mapper& screen) override;
    int TabMax() const { return static_cast<int>(TabList.size()); }

  private:
    std::string label(int index) const;
};

class Menu_ComTab_Controller : public ControllerOf<Menu_ComTab_View> {
  public:
    using ControllerOf::ControllerOf;

    void Initialize() override;
    void Setup() override;
    void Run() override;
    void RecieveCommand(ECommand command, int param) override;

  protected:
    int selected = 0;
    std::function<void(int)> ActionSelect;  ///< told which tab was chosen
    bool IsSendCommand = true;              ///< tells the list below

    /// False when it stays where it is.
    bool SetTabCursor(int index, bool isForce);
    void DecidedTab(int index, bool isCursorMove);
    void AddTab(int add);

  private:
    bool running_ = false;
};

}  // namespace seirinki::XdGUI
