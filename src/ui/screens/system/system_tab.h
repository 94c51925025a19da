#pragma once

#include "ui/screens/party/tab_bar.h"

namespace seirinki::XdGUI {

/// The tabs for saves, options and help. `ScreenRequest::phase` (a value of `SystemTabPha`)
/// determines which tabs there are. The screen of the open tab runs on the layer below.
class MenuSystemTab_View : public Menu_ComTab_View {
  public:
    using Menu_ComTab_View::Menu_ComTab_View;

    void Initialize(const Mapper& screen) override;
};

class MenuSystemTab_Controller : public Menu_ComTab_Controller {
  public:
    using Menu_ComTab_Controller::Menu_ComTab_Controller;

    void Initialize() override;
    void Setup() override;
    /// Handles the back key. After the ending, asks for confirmation before returning to the title.
    bool Back() override;

  private:
    ScreenRequest page_of_tab(int index) const;
};

/// Whether the game has at least one of the screens that the tabs of a phase open.
bool has_system_page(GameLib& app, int phase);

}  // namespace seirinki::XdGUI
