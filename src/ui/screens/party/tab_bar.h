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

/// The tab bar of a list, which runs on the layer below. Screens with their own tabs derive from
/// this view and its controller.
class Menu_ComTab_View : public ViewBase {
  public:
    using ViewBase::ViewBase;

    // Set these members before calling `Initialize`.
    std::vector<std::string> TabName;  ///< labels that replace those of `TabMode`
    float FontSize = -1;

    EComTab TabMode = EComTab::None;
    int Call = 0;  ///< an `ECall` if a shop or a similar screen has opened the list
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
    std::function<void(int)> ActionSelect;  ///< called with the chosen tab
    /// Whether the list below is notified of the chosen tab.
    bool IsSendCommand = true;

    /// Moves the cursor to a tab. Returns false if the cursor stays where it is. With `kForce`, it
    /// is drawn again even then.
    bool SetTabCursor(int index, bool isForce = false);
    static constexpr bool kForce = true;
    /// Opens a tab that the player has tapped or, with `kByKey`, reached with the arrow keys.
    void DecidedTab(int index, bool isCursorMove = false);
    static constexpr bool kByKey = true;
    void AddTab(int add);

  private:
    bool has_click_actions_ = false;
};

}  // namespace seirinki::XdGUI
