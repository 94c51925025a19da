#include "ui/screens/parts/shopkeeper.h"

#include <string>

#include "activities/shop.h"
#include "data/tables/shops.h"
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
enum Shopkeeper : int { grocer, smith, pedlar, clerk, singer, buyer, woman, boy, girl };

/// Returns the shopkeeper who looks like the character that the party is talking to. For most
/// characters this is `fallback`, the standard grocer or smith.
Shopkeeper matching_shopkeeper(const GameLib& app, Shopkeeper fallback) {
    // Numbers of character images (`look` in `content/scripts/names.txt`).
    enum : int { kWoman = 28, kBoy = 31, kGirl = 32 };
    if (app.gchr_talk_id < 0) return fallback;
    switch (app.gchr_image_num[app.gchr_talk_id]) {
        case kWoman:
            return woman;
        case kBoy:
            return boy;
        case kGirl:
            return girl;
        default:
            return fallback;
    }
}

Shopkeeper current_shopkeeper(const GameLib& app) {
    constexpr int kWanderer = 13;  ///< the pedlar's shop in `item_shop_list`
    switch (current_trade(app)) {
        case Trade::seeds:
            return singer;
        case Trade::exchange:
        case Trade::gear_exchange:
        case Trade::sell_for_elements:
            return sells_tickets(app) ? clerk : pedlar;
        case Trade::sell_accessories:
            return pedlar;
        default:
            if (app.shopID == kWanderer) return pedlar;
            return matching_shopkeeper(app, is_arms_shop(app) ? smith : grocer);
    }
}

/// Returns the picture of a shopkeeper in the sheet "keepers".
int shopkeeper_picture(Shopkeeper shopkeeper, PurchaseState state) {
    constexpr int kFaces = 3, kCalm = 0, kGlad = 1, kSorry = 2;
    int face = kGlad;
    if (state == PurchaseState::idle) face = kCalm;
    if (state == PurchaseState::too_expensive) face = kSorry;
    return kFaces * shopkeeper + face;
}

}  // namespace

void show_shopkeeper(GameLib& app, const rt::ui::Mapper& screen, PurchaseState state) {
    constexpr int kMaxTabs = 3;  ///< more tabs than this would cover the shopkeeper's face
    const bool has_shopkeeper = current_trade(app) != Trade::premium;
    // In a shop, `Tab::GetMax` counts the shop's tabs, whichever set of tabs it is called with.
    const int tab_count = Tab::GetMax(app, EComTab::None);
    const rt::ui::Mapper panel = screen.child("keeper");
    panel.object("face")->set_active(has_shopkeeper && tab_count <= kMaxTabs);
    if (!has_shopkeeper) return;
    const Shopkeeper shopkeeper = current_shopkeeper(app);
    const auto lines = GDAT::keeper_words[SellMode(app) ? buyer : shopkeeper];
    panel.get<rt::ui::Image>("face")->sprite =
        UiPattern::sheet_pattern(app, "keepers", shopkeeper_picture(shopkeeper, state));
    panel.get<rt::ui::Text>("words")->text =
        "「" + std::string(lines[static_cast<int>(state)]) + "」";
}

}  // namespace seirinki::XdGUI
