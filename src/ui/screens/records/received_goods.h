#pragma once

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

}  // namespace seirinki::XdGUI
