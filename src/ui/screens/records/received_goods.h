#pragma once

#include <string>

#include "features/rewards.h"
#include "ui/screens/parts/goods_screen.h"

namespace seirinki::XdGUI {

/// What a quest, missions or the pass have just brought.
class ReceivedGoods : public GoodsScreen {
  public:
    using GoodsScreen::GoodsScreen;

    void Initialize() override { begin("報酬を受け取りました"); }

  protected:
    HaveItems things() const override;
};

/// Opens that list in a flash of light when there was something, else says what to tell the player.
std::string show_received(GameLib& app, Received how, std::string no_room);

}  // namespace seirinki::XdGUI
