#include "ui/screens/parts/keeper.h"

#include <string>

#include "data/tables/shops.h"
#include "features/shop.h"
#include "runtime/ui/image.h"
#include "runtime/ui/text.h"
#include "state/game_lib.h"
#include "ui/framework/pattern.h"
#include "ui/framework/tabs.h"

namespace seirinki::XdGUI {
namespace {

/// The shopkeepers, in the order of their pictures (three each) and of the texts that they say.
/// `buyer` isn't a person and has no pictures: all shopkeepers say these texts when they buy things
/// from the party.
enum Keeper : int { grocer, smith, pedlar, clerk, singer, buyer, woman, boy, girl };

/// Returns the shopkeeper who looks like the character that the party is talking to. For most
/// characters this is `usual`, the standard grocer or smith.
Keeper who_serves(const GameLib& app, Keeper usual) {
    // Numbers of character images (`look` in `content/scripts/names.txt`).
    enum : int { kWoman = 28, kBoy = 31, kGirl = 32 };
    if (app.gchr_talk_id < 0) return usual;
    switch (app.gchr_image_num[app.gchr_talk_id]) {
        case kWoman:
            return woman;
        case kBoy:
            return boy;
        case kGirl:
            return girl;
        default:
            return usual;
    }
}

Keeper keeper_of(const GameLib& app) {
    constexpr int kWanderer = 13;  ///< the pedlar's shop in `item_shop_list`
    switch (trade_of(app)) {
        case Trade::seeds:
            return singer;
        case Trade::exchange:
        case Trade::gear_exchange:
        case Trade::sell_for_coins:
            return is_ticket_desk(app) ? clerk : pedlar;
        case Trade::sell_accessories:
            return pedlar;
        default:
            return app.shopID == kWanderer ? pedlar
                                           : who_serves(app, is_arms_shop(app) ? smith : grocer);
    }
}

}  // namespace

void show_keeper(GameLib& app, const rt::ui::Mapper& screen, AtCounter what) {
    constexpr int kFits = 3;  ///< more tabs than this would cover the shopkeeper's face
    const bool there = trade_of(app) != Trade::premium;
    const rt::ui::Mapper place = screen.child("keeper");
    place.object("face")->set_active(there && Tab::GetMax(app, EComTab::None) <= kFits);
    if (!there) return;
    const Keeper who = keeper_of(app);
    const auto said = GDAT::keeper_words[SellMode(app) ? buyer : who];
    const int face = what == AtCounter::too_dear ? 2 : what == AtCounter::waits ? 0 : 1;
    place.get<rt::ui::Image>("face")->sprite =
        UiPattern::sheet_pattern(app, "keepers", 3 * who + face);
    place.get<rt::ui::Text>("words")->text =
        "「" + std::string(said[static_cast<int>(what)]) + "」";
}

}  // namespace seirinki::XdGUI
