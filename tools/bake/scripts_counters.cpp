// What shops sell, as questions and answers.

#include <string>

#include "bake/scripts.h"
#include "data/tables/shops.h"
#include "data/texts/items.h"

namespace bake {
namespace {

using namespace seirinki;

constexpr std::size_t kOnAPage = 3;

/// Cheap things are sold by the five.
struct Offer {
    std::string name;
    // `price` is for the whole bundle, not for one piece.
    int count, price;
};

std::vector<Offer> offers(const Cells<ShopGood>& goods) {
    constexpr int kCheap = 1000, kBundle = 5;
    std::vector<Offer> found;
    for (const ShopGood& good : goods) {
        const int price = GDAT::item_price_tbl[good.item];
        // Goods without a price or with an extra level are left out, so the list can be shorter
        // than the stock, or empty.
        if (price <= 0 || good.extra_level > 0) continue;
        const bool supply = good.item < 66 && price < kCheap;
        // A supply with a price of 30 is offered as 5 for 150. From a price of 1000 on, it is sold
        // singly.
        const int count = supply ? kBundle : 1;
        found.push_back({std::string(ISTR::item_nam_tbl[good.item]), count, count * price});
    }
    return found;
}

/// A few goods at a time; "ほかの品" leads on.
void write_page(std::string& text, const std::vector<Offer>& all, std::size_t from,
                const std::string& indent) {
    text += indent + ": どれにしますか？\n";
    const std::size_t end = std::min(all.size(), from + kOnAPage);
    for (std::size_t i = from; i < end; ++i) {
        const auto& [name, count, price] = all[i];
        const std::string cost = std::to_string(price);
        const std::string bundle = count > 1 ? "×" + std::to_string(count) : "";
        text += indent + "? " + name + bundle + "　" + cost + "ＧＯＬＤ\n" + indent + "  @sold " +
                name + " " + std::to_string(count) + " " + cost + "\n";
    }
    if (end < all.size()) {
        // The next page is nested below this answer, two spaces deeper. Seven offers give pages
        // that begin at 0, 3 and 6; the last has no such answer.
        text += indent + "? ほかの品\n";
        write_page(text, all, end, indent + "  ");
    }
    text += indent + "?< もういい\n" + indent + "  : またどうぞ。\n";
}

/// From which point of the story on a stock is sold.
std::string since(int level) {
    // These lines use the syntax of `read_conditions`: level 12 gives "10 >= 80:", so value 10 has
    // to be at least 80.
    return level >= 15   ? "11 >= 60:"
           : level >= 10 ? "10 >= 80:"
           : level >= 5  ? "3 >= 10:"
                         : "else:";
}

}  // namespace

void add_counters(Names& names) {
    for (int shop = 0; shop < GDAT::item_shop_list.size(); ++shop) {
        const auto stocks = GDAT::item_shop_list[shop];
        std::string text;
        // Goes backwards, so that a first stock below level 5 puts its "else:" behind the stocks
        // with conditions. A single stock needs no condition and is indented less.
        for (int i = stocks.size() - 1; i >= 0; --i) {
            const bool only = stocks.size() == 1;
            if (!only) text += "  " + since(stocks[i].level) + "\n";
            write_page(text, offers(stocks[i].goods), 0, only ? "  " : "    ");
        }
        names.recipes["counter-" + std::to_string(shop)].lines = read_script(text);
    }
}

}  // namespace bake
