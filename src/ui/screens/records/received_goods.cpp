#include "ui/screens/records/received_goods.h"

#include "features/purchase.h"
#include "state/game_system.h"
#include "ui/framework/bridge.h"
#include "ui/framework/effect.h"
#include "ui/screens/page_table.h"

namespace seirinki::XdGUI {

HaveItems ReceivedGoods::things() const {
    const Wk& wk = app.sys->wk;
    HaveItems goods;
    for (std::size_t i = 0; i < wk.get_item_list.size(); ++i) {
        const int item = wk.get_item_list[i];
        goods.push_back({.ItemId = item, .Amount = wk.get_item_list_num[i], .ItemIndex = item});
    }
    return goods;
}

std::string show_received(GameLib& app, Received how, std::string no_room) {
    constexpr int kLight = 495;
    switch (how) {
        case Received::no_room:
            return no_room;
        case Received::not_stored:
            return std::string(kNotStored);
        case Received::taken:
            Bridge::Effect::Request(app, Bridge::ScreenCenterX, Bridge::ScreenCenterY, kLight);
            open_page(app, Page::rewards);
    }
    return "";
}

}  // namespace seirinki::XdGUI
