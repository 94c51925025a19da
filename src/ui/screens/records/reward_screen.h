#pragma once

#include <string>
#include <utility>

#include "activities/purchase.h"
#include "activities/rewards.h"
#include "messages/shops.h"
#include "ui/framework/menu_effect.h"
#include "ui/screens/parts/list_screen.h"
#include "ui/screens/records/rewards.h"

namespace seirinki::XdGUI {

/// A list whose rows give rewards. When the player takes a reward, a light effect is shown, and
/// then the screen shows what the party has received.
template <class Entry, class Row = UiElementsBaseList>
class RewardScreen : public ListScreen<Entry, Row> {
  public:
    using ListScreen<Entry, Row>::ListScreen;

    void Run() override { effect_.Run(); }
    bool Back() override { return effect_.Skip(); }

  protected:
    static constexpr int kRewardEffect = 495, kGreatRewardEffect = 497;

    /// Shows the rewards that the party has received, or explains why there are none. `no_room` is
    /// the text for a full bag.
    void show_rewards(RewardResult result, std::string no_room, int effect = kRewardEffect) {
        if (result != RewardResult::received) {
            return this->show_message(result == RewardResult::no_room ? std::move(no_room)
                                                                      : message::not_stored);
        }
        effect_.Play(effect, [&app = this->app] { open_rewards(app); });
    }

  private:
    MenuEffect effect_{this->app};
};

}  // namespace seirinki::XdGUI
