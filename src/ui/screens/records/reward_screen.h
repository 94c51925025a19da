#pragma once

#include <string>
#include <utility>

#include "features/purchase.h"
#include "features/rewards.h"
#include "say/shops.h"
#include "ui/framework/menu_effect.h"
#include "ui/screens/parts/list_screen.h"
#include "ui/screens/records/rewards.h"

namespace seirinki::XdGUI {

/// A list whose rows give rewards. When the player takes a reward, a light effect is shown, and
/// then the screen shows what the party has received.
template <class Thing, class Row = UiElementsBaseList>
class RewardScreen : public ListScreen<Thing, Row> {
  public:
    using ListScreen<Thing, Row>::ListScreen;

    void Run() override { light_.Run(); }
    bool Back() override { return light_.Skip(); }

  protected:
    static constexpr int kReward = 495, kGreatReward = 497;

    /// Shows the rewards that the party has received, or explains why there are none. `no_room` is
    /// the text for a full bag.
    void received(Received how, std::string no_room, int light = kReward) {
        if (how != Received::taken) {
            return this->say(how == Received::no_room ? std::move(no_room) : say::not_stored);
        }
        light_.Play(light, [&app = this->app] { open_rewards(app); });
    }

  private:
    MenuEffect light_{this->app};
};

}  // namespace seirinki::XdGUI
