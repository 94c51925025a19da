/*
 * Fills a description panel for one item or switches it to its empty state, turning the item's
 * texts into the string vectors that the panel's setters are given.
 */
#include "ui/screens/parts/goods_panel.h"

#include "party/texts.h"

namespace seirinki::XdGUI {
namespace {

template <class Lines>
std::vector<std::string> list_of(const Lines& lines) {
    return {lines.begin(), lines.end()};
}

}  // namespace

ItemInfo::ItemInfo(GameLib& app, const Mapper& mapper) : app(app), panel_(mapper) {
    panel_.SetHyoudai("説　明");
}

// Leaves the empty state first, because an earlier SetNone may have turned it on.
void ItemInfo::SetItem(int item, bool with_price, std::string_view remark) {
    panel_.DescriptionEmptyActive(false);
    panel_.SetDescription(list_of(GetItemDescription(app, item)));
    panel_.SetFlavoer(list_of(GetItemFlavorText(app, item)));
    panel_.SetHosokuFlavoer(remark, with_price ? GetItemPriceText(item) : "");
}

void ItemInfo::SetNone() { panel_.DescriptionEmptyActive(true); }

}  // namespace seirinki::XdGUI
