/*
 * Turns a story script's request into a notice from the table, with the shop's name filled in
 * where one is given.
 */
#include "features/shop_news.h"

#include <string>

#include "data/tables/shops.h"
#include "script/field_lock.h"

namespace seirinki {
namespace {

enum { kGoods = 0, kExchange = 1 };  // rows of the table

void tell(GameLib& app, int row, std::string_view shop = "") {
    const NotifyData& notice = GDAT::notifyDataTbl[row];
    std::string text = notice.bodyMsg;
    // Replaces the first "{0}" only. Without a shop name, or without that mark, the text stays as
    // it is.
    const std::size_t place = text.find("{0}");
    if (!shop.empty() && place != text.npos) text.replace(place, 3, shop);
    story_notify_req(app, notice.headMsg, text);
}

}  // namespace

void tell_story_news(GameLib& app, StoryNews kind, int value) {
    switch (kind) {
        case StoryNews::listed:
            // Other numbers show nothing.
            if (value >= 1 && value <= 2) tell(app, value - 1);
            break;
        case StoryNews::goods:
            tell(app, kGoods, GDAT::shop_name_tbl[value]);
            break;
        case StoryNews::exchange:
            tell(app, kExchange);
            break;
    }
}

}  // namespace seirinki
