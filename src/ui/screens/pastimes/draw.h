#pragma once

#include <functional>

#include "data/tables/crafting.h"
#include "features/draw.h"
#include "ui/framework/number.h"
#include "ui/screens/parts/goods_screen.h"
#include "ui/screens/pastimes/button_grid.h"
#include "ui/screens/pastimes/stone_button.h"

namespace seirinki::XdGUI {

/// The crafting draw, in the shop or at a stall in a town: the player pays for one or ten random
/// pieces of equipment at a time.
class Menu11_ShopGatya_Top_Controller : public ControllerBase {
  public:
    using ControllerBase::ControllerBase;

    void Initialize() override;
    void Setup() override;
    void Run() override;
    void WakeupEnd() override { show_prices(); }

  private:
    void show_prices();
    void ask(bool ten);

    int stones_ = 0;  ///< the number of star stones when the prices were last updated
    ButtonGrid buttons_{*this};
    StoneButton more_{app};
};

/// The animation of a draw: a light that shows how rare the best prize is, then one prize after the
/// other. A tap or a key shows all prizes at once. After that, another tap or key returns to the
/// previous screen. `Opening::param` contains the prizes, as row numbers in the table of prizes.
class Menu11_ShopGatya_Efe_Controller : public ControllerBase {
  public:
    using ControllerBase::ControllerBase;

    void Initialize() override;
    void Setup() override;
    void Run() override;
    bool Back() override;

  private:
    void begin(std::vector<int> prizes);
    void go_on();
    void show_prize(std::size_t place, bool with_effect);
    void tell_of(const BoxPrize& prize);
    void end_show();
    void draw_again();
    void leave();
    void offer_share(std::function<void()> then);
    bool ended() const { return shown_ == cards_.size(); }

    std::vector<int> prizes_;
    std::vector<rt::Object*> cards_;
    std::size_t shown_ = 0;
    double ended_at_ = 0;  ///< when the animation ended, in real time
    int frame_ = 0;
    float angle_ = 0;  ///< rotation of the rays, in degrees
    ButtonGrid buttons_{*this};
    UiSoftButton* again_ = nullptr;
};

/// All prizes, with their chances and the number of copies that can still be drawn.
class DrawBox : public GoodsScreen {
  public:
    using GoodsScreen::GoodsScreen;

    void Initialize() override;

  protected:
    HaveItems things() const override;
    void write(GoodsRow& row, const HaveItem& thing) override;
    void selected(const HaveItem& thing) override;

  private:
    void show_ranks();
    void ask_to_reset();
};

}  // namespace seirinki::XdGUI
