#pragma once

#include "ui/screens/party/tab_bar.h"

namespace seirinki::XdGUI {

/// Tabs for saves, options and help. The phase of the layer (`SystemTabPha`) says which there are;
/// the screen of the open one runs on the layer below.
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
    /// After the ending it asks before it leads to the title.
    bool Back() override;

  private:
    Opening page(int index) const;
};

/// Whether such tabs have anything to show.
bool has_system_page(GameLib& app, int phase);

}  // namespace seirinki::XdGUI
