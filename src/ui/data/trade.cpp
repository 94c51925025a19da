/*
 * Carries out what the player has chosen in a shop and closes the shop afterwards. Rows arrive as
 * HaveItem with the chosen number in BuyCount; gear is handled piece by piece, other items as a
 * count. A purchase also updates the shop's marks in the save and the mission counters. After a
 * sale, ShopItemSellEnd rebuilds the list, because its rows refer to the bag as it was before.
 * ShopKainEnd resets the display and usually hands over to an event through say_goodbye.
 */
#include "ui/data/trade.h"

#include <algorithm>
#include <array>
#include <vector>

#include "menu/shop_rows.h"
#include "party/formations.h"
#include "party/gear.h"
#include "party/items.h"
#include "party/missions.h"
#include "party/prices.h"
#include "render/images.h"
#include "state/game_system.h"
#include "state/save_map.h"
#include "ui/data/save_list.h"
#include "ui/data/work_goods.h"

namespace seirinki::XdGUI::Bridge {
namespace {

constexpr int kTreasuryKey = 375;
/// Scrolls that teach a formation when they are bought.
constexpr int kFirstScroll = 373, kScrolls = 2, kFirstTaught = 19;

bool is_piece(int item) { return IsWeapon(item) || IsArmor(item); }

void count_purchase(GameLib& app, int item) {
    constexpr int kFirstRing = kFirstAccessory, kRings = 34;
    // Depends on the order of the modes: those up to MODE_ACC_BUY count as shopping. It adds 1 per
    // purchase, not per piece.
    if (app.shop_mode <= MODE_ACC_BUY) PanelMissionCounterAdd(app, mission::shopping, 1);
    // Rings are the first 34 accessories; the ones after them don't count for the exchange
    // mission.
    const bool ring = item >= kFirstRing && item < kFirstRing + kRings;
    if (ring && app.shop_mode == MODE_GUILD_ITEM) {
        PanelMissionCounterAdd(app, mission::ring_exchange, 1);
    }
}

/// Calls the event that ends the talk with the keeper; the script clears the shop's request.
void say_goodbye(GameLib& app) {
    constexpr int kShop = 25, kExchange = 33, kSeeds = 46;
    const bool seeds = app.shop_mode == MODE_GUILD_SEED || app.shop_mode == MODE_GUILD_SEED2;
    const bool exchange = app.shop_mode == MODE_PIECE_SEL || app.shop_mode == MODE_GUILD_ITEM ||
                          app.shop_mode == MODE_GUILD_PIECE;
    set(app, place::event_kind, seeds ? kSeeds : exchange ? kExchange : kShop);
    set(app, place::event_request, 1);
    app.not_flip_cnt = 3;
    // The remaining steps are for ordinary shops; the seed and exchange counters are done once
    // their event is requested.
    if (seeds || exchange) return;
    app.shop_sel_wait = 3;
    set(app, place::shop_script_mark, 0);
}

}  // namespace

void ShopItemBuy(GameLib& app, const HaveItem& good) {
    if (good.BuyCount < 1) return;
    const int item = good.ItemId;
    if (is_piece(item)) {
        // Each piece of gear has its own level, so it is added singly instead of as a count.
        for (int i = 0; i < good.BuyCount; ++i) {
            add_new_gear(app, gear_of(item), item, std::array{good.Level});
        }
        SetSoldout(app, good.ShopHensu);
    } else {
        if (item == kTreasuryKey) add(app, place::treasury_keys_bought, good.BuyCount);
        AddItem(app, item, good.BuyCount);
        // A negative ShopHensu means that the good has no value in the save to mark as bought.
        if (good.ShopHensu >= 0) set(app, place::save16(good.ShopHensu), 1);
        const int scroll = item - kFirstScroll;
        // Item 373 teaches formation 19 and item 374 teaches formation 20.
        if (scroll >= 0 && scroll < kScrolls) SetJinkeiMaster(app, kFirstTaught + scroll);
    }
    count_purchase(app, item);
    // Requested last, when goods, marks and counters have all been changed, so that the save
    // includes the whole purchase.
    if (app.kakin_shop_flg) SaveLoad::requestSaveKakinShop(app);
}

void ShopItemSell(GameLib& app, std::span<const HaveItem> rows) {
    std::array<std::vector<int>, 2> pieces;
    for (const HaveItem& row : rows) {
        if (row.BuyCount < 1) continue;
        if (is_piece(row.ItemId)) {
            // IsArmor serves as the index: 0 collects weapons and 1 collects armour, matching the
            // two calls below.
            pieces[IsArmor(row.ItemId)].push_back(row.SoubiIndex);
        } else {
            AddItem(app, row.ItemId, -row.BuyCount);
        }
    }
    discard_gear(app, Gear::weapon, pieces[0]);
    discard_gear(app, Gear::armour, pieces[1]);
}

void ShopItemSellEnd(GameLib& app, int mode) {
    constexpr int kForCoins = 2;
    // In this mode the list depends on the kind of shop, and the `mode` argument is ignored.
    if (app.shop_mode == MODE_PIECE_SEL) {
        const bool coins = get(app, place::shop_kind) == kForCoins;
        SetMyItemList(app, coins ? Sale::accessories_for_coins : Sale::valuables_for_tickets);
    } else {
        SetMyItemList(app, mode == 0 || mode == 1 ? Sale::gear : Sale::items);
    }
}

void ShopKainEnd(GameLib& app) {
    app.setShopSellCheckList = app.setShopBuyCountList = false;
    // The premium counter returns early: it requests no event and leaves the picture and the map
    // flags as they are.
    if (app.shop_mode == MODE_KAKIN_BUY) {
        app.not_flip_cnt = 1;
        return set(app, place::shop_request, 0);
    }
    constexpr int kShopPicture = 59, kShopInMessageGame = 3;
    image_delete(app, kShopPicture);
    app.menuBupLoadFlg = false;
    // In the message game the shop's request is cleared here directly, since no event follows that
    // would do it.
    if (get(app, place::feature_state) == kShopInMessageGame) {
        set(app, place::shop_request, 0);
        set(app, place::feature_state, 1);
        app.not_flip_cnt = 1;
    } else {
        say_goodbye(app);
    }
    app.map_rewrite_flg = 1;
    // Clears bits 29 and 12 here and bit 30 below; the other flags keep their values.
    app.cptDrw &= ~0x20001000;
    app.mnuFlg &= ~0x40000000;
}

std::int64_t GetAllPrice(const HaveItem& row, std::int64_t total_gold) {
    // With 1000 gold and a price of 300, three pieces leave 100, and four would leave -200, which
    // becomes 0. The 64-bit product keeps large counts from overflowing.
    return std::max<std::int64_t>(0, total_gold - std::int64_t{row.Price} * row.BuyCount);
}

int GetAllBuyCount(std::span<const HaveItem> rows) {
    int count = 0;
    for (const HaveItem& row : rows) count += row.BuyCount;
    return count;
}

std::string_view GetZakkayaName(const GameLib& app) {
    constexpr int kSecretShop = 99;
    constexpr std::string_view kNames[] = {"じい３",     "Ｒｅ：フレッシュ", "人生のしおり",
                                           "怪し屋",     "ドリームホーム",   "新鮮組",
                                           "石達は語る", "星の導き",         "故郷"};
    // The secret shop shares the fourth name with shop 4 and must be tested before the range
    // check, which 99 would fail.
    if (app.shopLV == kSecretShop) return kNames[3];
    // Shops count from 1. For 0 the subtraction gives -1, which turns into a huge unsigned number,
    // so one comparison rejects both ends and the general name is used.
    const auto shop = static_cast<std::size_t>(app.shopLV - 1);
    return shop < std::size(kNames) ? kNames[shop] : "道具屋";
}

}  // namespace seirinki::XdGUI::Bridge
