#pragma once

#include "activities/roulette.h"
#include "ui/screens/activities/button_grid.h"

namespace seirinki::XdGUI {

/// The roulette. The prize is determined when the arrow starts. The spin is only an animation,
/// which a tap or the back key skips.
class Menu11_ShopRoulette_Controller : public ControllerBase {
  public:
    using ControllerBase::ControllerBase;

    void Initialize() override;
    void Setup() override;
    void Run() override;
    bool Back() override;

  private:
    enum class Phase { idle, spinning, blinking, finished };

    void on_button_pressed();
    void stop_spin();
    void update_spin();
    void update_blinking();
    float prize_angle() const;
    void show_win_effect();
    void show_clerk(bool is_glad);
    void show_result();
    void show_card_count();
    void enter_idle_phase();
    void highlight_panel(int index);
    void set_angle(float angle);

    ButtonGrid button_{*this};
    std::vector<rt::Object*> panels_;  ///< the panels of the prizes, by position on the ring
    Phase phase_ = Phase::idle;
    RouletteResult result_;
    float start_angle_ = 0, spin_angle_ = 0, angle_ = 0;
    int frame_ = 0, highlighted_panel_ = -1;
};

}  // namespace seirinki::XdGUI
