#pragma once

#include <functional>

#include "activities/crafting_draw.h"
#include "data/tables/crafting.h"
#include "ui/framework/number.h"
#include "ui/screens/activities/button_grid.h"
#include "ui/screens/activities/stone_button.h"
#include "ui/screens/parts/item_list_screen.h"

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
    void confirm_draw(bool draws_ten);

    int stones_ = 0;  ///< the number of star stones when the prices were last updated
    ButtonGrid buttons_{*this};
    StoneButton stone_button_{app};
};

/// The animation of a draw: a light that shows how rare the best prize is, then one prize after the
/// other. A tap or a key shows all prizes at once. After that, another tap or key returns to the
/// previous screen. `ScreenRequest::param` contains the prizes, as row numbers in the table of
/// prizes.
class Menu11_ShopGatya_Efe_Controller : public ControllerBase {
  public:
    using ControllerBase::ControllerBase;

    void Initialize() override;
    void Setup() override;
    void Run() override;
    bool Back() override;

  private:
    void make_cards();
    void start_animation(std::vector<int> prizes);
    void skip_or_leave();
    int prize_frame(std::size_t index) const;
    void show_next_prize();
    bool was_owned_before(std::size_t index) const;
    void show_name_and_rank(const Mapper& card, const BoxPrize& prize);
    void describe_prize(const BoxPrize& prize);
    void play_prize_effect(std::size_t index);
    void finish_animation();
    void draw_again();
    void leave();
    void offer_share(std::function<void()> on_finished);
    bool is_finished() const { return shown_count_ == cards_.size(); }
    bool is_single() const { return cards_.size() == 1; }

    std::vector<int> prizes_;
    std::vector<rt::Object*> cards_;
    std::size_t shown_count_ = 0;
    double end_time_ = 0;  ///< when the animation ended, in real time
    int frame_ = 0;
    float angle_ = 0;  ///< rotation of the rays, in degrees
    ButtonGrid button_{*this};
    UiSoftButton* again_button_ = nullptr;
};

/// All prizes, with their chances and the number of copies that can still be drawn.
class DrawBox : public ItemListScreen {
  public:
    using ItemListScreen::ItemListScreen;

    void Initialize() override;

  protected:
    HaveItems entries() const override;
    void fill_row(ItemListRow& row, const HaveItem& entry) override;
    void on_selected(const HaveItem& entry) override;

  private:
    void show_rank_chances();
    void confirm_reset();
};

}  // namespace seirinki::XdGUI
