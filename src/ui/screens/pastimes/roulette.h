#pragma once

#include "features/roulette.h"
#include "ui/screens/pastimes/button_grid.h"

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
    enum class Phase { waits, turns, blinks, told };

    void press();
    void stop();
    void shine();
    void show_clerk(bool glad);
    void tell();
    void show_cards();
    void wait_for_start();
    void light(int place);
    void turn_to(float angle);

    ButtonGrid button_{*this};
    std::vector<rt::Object*> panels_;  ///< the panels of the prizes, by position on the ring
    Phase phase_ = Phase::waits;
    Spin spin_;
    float from_ = 0, way_ = 0, angle_ = 0;
    int frame_ = 0, lit_ = -1;
};

}  // namespace seirinki::XdGUI
