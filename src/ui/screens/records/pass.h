#pragma once

#include <memory>

#include "features/battle_pass.h"
#include "ui/framework/menu_effect.h"
#include "ui/framework/soft_button.h"
#include "ui/screens/parts/list_screen.h"

namespace seirinki::XdGUI {

/// The levels of the battle pass with both of their rewards.
class Menu12_BtlPass00_Controller : public ListScreen<int> {
  public:
    explicit Menu12_BtlPass00_Controller(GameLib& app) : ListScreen(app, {.row = "level_BTN"}) {}

    void Initialize() override;
    void Setup() override;
    void WakeupEnd() override;
    void Run() override { effect_.Run(); }
    bool Back() override { return effect_.Skip(); }

  protected:
    std::vector<int> things() const override;
    void write(UiElementsBaseList& row, const int& level) override;
    void chosen(const int& level) override;

  private:
    void write_level();
    void take(int level);
    void unlock();

    std::unique_ptr<UiSoftButton> all_, premium_;
    MenuEffect effect_{app};
};

}  // namespace seirinki::XdGUI
