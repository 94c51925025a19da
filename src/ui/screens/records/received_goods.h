#pragma once

#include "state/game_system.h"
#include "ui/screens/parts/goods_screen.h"

namespace seirinki::XdGUI {

/// What a quest, missions or the pass have just brought.
class ReceivedGoods : public GoodsScreen {
  public:
    using GoodsScreen::GoodsScreen;

    void Initialize() override { begin("報酬を受け取りました"); }

  protected:
    HaveItems things() const override {
        const Wk& wk = app.sys->wk;
        HaveItems goods;
        for (std::size_t i = 0; i < wk.get_item_list.size(); ++i) {
            const int item = wk.get_item_list[i];
            goods.push_back({.ItemId = item, .Amount = wk.get_item_list_num[i], .ItemIndex = item});
        }
        return goods;
    }
};

}  // namespace seirinki::XdGUI
