/*
 * Builds the list of goods to show from two parallel arrays in the work data, pairing each item
 * with its amount by index.
 */
#include "ui/screens/records/received_goods.h"

#include "state/game_system.h"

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

}  // namespace seirinki::XdGUI
