/*
 * Shows an item's description, flavour text, remark and optional price in a panel, or the panel's
 * empty state when there is no item.
 */
#include "ui/screens/parts/item_info.h"

#include "party/descriptions.h"

namespace seirinki::XdGUI {
namespace {

// Copies the lines into strings that the vector owns, whatever container they come in.
template <class Lines>
std::vector<std::string> to_vector(const Lines& lines) {
    return {lines.begin(), lines.end()};
}

}  // namespace

ItemInfo::ItemInfo(GameLib& app, const Mapper& mapper) : app(app), panel_(mapper) {
    panel_.SetHyoudai("説　明");
}

void ItemInfo::SetItem(int item, bool with_price, std::string_view remark) {
    panel_.DescriptionEmptyActive(false);
    panel_.SetDescription(to_vector(GetItemDescription(app, item)));
    panel_.SetFlavoer(to_vector(GetItemFlavorText(app, item)));
    panel_.SetHosokuFlavoer(remark, with_price ? GetItemPriceText(item) : "");
}

void ItemInfo::SetNone() { panel_.DescriptionEmptyActive(true); }

}  // namespace seirinki::XdGUI
