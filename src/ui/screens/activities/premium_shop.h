#pragma once

#include <optional>

#include "ui/framework/number.h"
#include "ui/screens/activities/button_grid.h"
#include "ui/screens/activities/stone_button.h"
#include "ui/screens/parts/list_screen.h"

namespace seirinki::XdGUI {

/// The shop of the main menu. Its pages sell goods, a crafting draw and boosts for star stones. The
/// roulette and the free daily bag of star stones are here, too.
class Menu11_Shop_Controller : public ControllerBase {
  public:
    using ControllerBase::ControllerBase;

    void Initialize() override;
    void Setup() override;
    void Run() override;
    void WakeupEnd() override;
    void DestroyBegin() override;

  private:
    void show_description(int button);
    void show_money();

    ButtonGrid buttons_{*this};
    bool was_gift_available_ = false;
    std::unique_ptr<UiGoldTime> money_;
};

/// A boost with two buttons. The left one switches between the levels that the player has bought,
/// and off. The right one buys more levels.
class BoostRow : public UiElementsBaseList {
  public:
    using UiElementsBaseList::UiElementsBaseList;

    std::function<void(int row, bool is_strength)> on_press;

    void Show(int boost);
    /// Shows which of the two buttons is selected. `is_row_selected` is whether this row is
    /// selected.
    void HighlightButton(bool is_row_selected, bool is_strength_selected);

  protected:
    void OtherInit() override;
};

/// The secret room: boosts, their switches and prices.
class Menu11_ShopHimitu_Controller : public ListScreen<int, BoostRow> {
  public:
    explicit Menu11_ShopHimitu_Controller(GameLib& app) : ListScreen(app) {}

    void Initialize() override;
    void Setup() override;
    void Run() override;

  protected:
    std::vector<int> entries() const override;
    void fill_row(BoostRow& row, const int& boost) override;
    void show_details(const int* boost) override;
    void on_chosen(const int& boost) override;

  private:
    bool on_direction_key(ESelectableDir key);
    void select_button(bool select_strength);
    void buy(int boost);
    void show_stones();

    /// Whether the button for the strength is selected. If not, the button for the price is
    /// selected.
    bool is_strength_selected_ = true;
    bool has_thanked_ = false;  ///< the player was thanked during this visit
    StoneButton stone_button_{app};
    int stones_ = 0;  ///< the number of star stones when the prices were last updated
};

/// A help page. `ScreenRequest::phase` selects the page.
class Menu11_ShopGatya_Help_Controller : public ControllerBase {
  public:
    using ControllerBase::ControllerBase;
    enum : int { crafting_draw, secret_room };

    void Initialize() override;
};

}  // namespace seirinki::XdGUI
