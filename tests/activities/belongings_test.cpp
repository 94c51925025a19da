// Performs random actions of a player, also with a full bag, and checks that items are only lost or
// gained as the game has announced. DEEDS=50000 sets the number of actions, SEED selects different
// ones.

#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <cstdlib>
#include <map>
#include <memory>
#include <random>
#include <sstream>

#include "activities/battle_pass.h"
#include "activities/crafting_draw.h"
#include "activities/energy_pot.h"
#include "activities/mission_rewards.h"
#include "activities/missions.h"
#include "activities/purchase.h"
#include "activities/quest_book.h"
#include "activities/roulette.h"
#include "activities/shop.h"
#include "activities/sub_quests.h"
#include "activities/synthesis.h"
#include "battle/result/drops.h"
#include "data/tables/crafting.h"
#include "party/equip.h"
#include "party/equipped_gear.h"
#include "party/gear.h"
#include "party/gold_and_statistics.h"
#include "party/inventory_lists.h"
#include "party/outfits.h"
#include "party/roster.h"
#include "platform/clock.h"
#include "platform/purse.h"
#include "platform/records.h"
#include "platform/saves.h"
#include "script/party_changes.h"
#include "state/save_layout.h"
#include "support/test_game.h"
#include "ui/data/item_use.h"

namespace seirinki {
namespace {

constexpr GearKind kKinds[] = {GearKind::weapon, GearKind::armour};
bool is_piece(int item) { return IsWeapon(item) || IsArmor(item); }

/// Items that all saves share. They are stored in separate records.
constexpr int kShared[] = {item_id::star_stones, item_id::draw_ticket, item_id::roulette_card};

/// The number of items by item and level. Money counts as an item whose number is the amount.
using Things = std::map<std::pair<int, int>, int>;

Things owned_in(const GameLib& app) {
    Things things{{{item_id::gold, 0}, get(app, saved::gold)},
                  {{item_id::energy_element, 0}, get(app, saved::guild_points)},
                  {{item_id::star_stones, 0}, kakin_dat_get(app)},
                  {{item_id::draw_ticket, 0}, get(app, saved::prize_draw_tickets)},
                  {{item_id::roulette_card, 0}, get(app, saved::roulette_plays)}};
    for (int item = 0; item < item_count(); ++item)
        if (!is_piece(item)) things.try_emplace({item, 0}, item_get(app, item));
    for (int who = 0; who < kCharacters; ++who)
        for (const int worn : {GetCharaAce(app, who), GetCharaAce2(app, who)}) ++things[{worn, 0}];
    things.erase({-1, 0});
    for (const GearKind gear : kKinds) {
        for (int at = 0; at < kFirstEquippedPosition + kCharacters; ++at) {
            const bool on_sale = at >= kBagSlots && at < kFirstEquippedPosition;
            const int item = gear_piece_at(app, gear, at).item;
            if (item >= 0 && !on_sale) ++things[{item, gear_level(app, gear, at)}];
        }
    }
    return things;
}

class Player {
  public:
    Player() {
        game_->sys.mem_path = folder_.path().string() + "/";
        game_->begin(kCharacters);
    }

    struct Deed {
        const char* name;
        void (Player::*what)();
    };
    /// Actions that are listed twice are chosen more often.
    static const std::vector<Deed>& deeds() {
        static const std::vector<Deed> all{{"fills the bag", &Player::fills_bag},
                                           {"fills the bag", &Player::fills_bag},
                                           {"finds gear", &Player::finds_gear},
                                           {"earns", &Player::earns},
                                           {"wins", &Player::wins},
                                           {"trades", &Player::trades},
                                           {"trades", &Player::trades},
                                           {"forges", &Player::forges},
                                           {"draws", &Player::draws},
                                           {"spins", &Player::spins},
                                           {"does missions", &Player::does_missions},
                                           {"walks the pass", &Player::walks_the_pass},
                                           {"does a quest", &Player::does_a_quest},
                                           {"dresses", &Player::dresses},
                                           {"dresses best", &Player::dresses_best},
                                           {"changes outfits", &Player::changes_outfits},
                                           {"fills the pot", &Player::fills_the_pot},
                                           {"uses things", &Player::uses_things},
                                           {"parts", &Player::parts},
                                           {"meets again", &Player::meets_again},
                                           {"saves", &Player::saves},
                                           {"loads", &Player::loads_any},
                                           {"starts again", &Player::starts_again}};
        return all;
    }

    /// Performs an action. Returns the items of which the player then has too many or too few, or
    /// an empty string if everything is correct.
    std::string does(const Deed& deed, unsigned luck) {
        luck_.seed(luck);
        expected_ = owned_in(app());
        (this->*deed.what)();
        Things now = owned_in(app());
        std::ostringstream wrong;
        for (const auto& [thing, count] : now) {
            const auto& [item, level] = thing;
            if (count != expected_[thing])
                wrong << GetItemName(item) << "+" << level << ": " << count << " instead of "
                      << expected_[thing] << "; ";
            const bool counted = item < item_id::energy_element && !is_piece(item);
            if (count < 0 || (counted && count > kMaxItemCount))
                wrong << count << " " << GetItemName(item) << "; ";
        }
        for (const auto& [thing, count] : expected_)
            if (count != 0 && !now.contains(thing))
                wrong << GetItemName(thing.first) << " is missing; ";
        return wrong.str();
    }

  private:
    GameLib& app() { return game_->app; }
    int below(std::size_t end) { return static_cast<int>(luck_() % std::max<std::size_t>(1, end)); }
    const auto& any_of(const auto& all) { return all[static_cast<std::size_t>(below(all.size()))]; }

    void gets(int item, int count, int level = 0) {
        if (item == item_id::arena_coin) item = item_id::energy_element;
        int& held = expected_[{item, is_piece(item) ? level : 0}];
        held += count;
        if (item == item_id::gold) held = std::min(held, kMaxGold);
    }
    /// Expects the player to receive the items in the list that the game shows.
    void gets_what_is_told(int level = 0) {
        for (int i = 0; i < app().get_item_cnt; ++i)
            gets(app().getItem[i], app().getItemCount[i], level);
    }
    void is_stored() { saved_[kAutoSlot] = expected_; }

    void fills_bag() {
        for (int item = 0; item < kFirstKeyItem; ++item)
            if (!is_piece(item)) AddItem(app(), item, 97 + below(9));
        expected_ = owned_in(app());
    }
    void finds_gear() {
        for (const GearKind gear : kKinds) {
            const int item = first_item_of(gear) + below(59), level = below(100);
            for (int i = below(40); i >= 0; --i)
                if (add_new_gear(app(), gear, item, std::array{level}) >= 0) gets(item, 1, level);
        }
    }
    void earns() {
        hen_gold_add(app(), below(kMaxGold));
        add_energy_elements(app(), below(kMaxEnergyElements));
        kakin_dat_add(app(), below(9'000), true);
        AddTicket(app(), below(20));
        RouletteCntAdd(app(), below(5));
        store_system_record(app());
        expected_ = owned_in(app());
    }
    void wins() {
        app().get_item_cnt = 0;
        const int item = kFirstAccessory + below(kFirstKeyItem - kFirstAccessory);
        for (int i = below(3); i >= 0; --i) add_won_item(app(), item);
        gets_what_is_told();
    }
    void trades() {
        constexpr std::array kTrades{Trade::buy, Trade::sell, Trade::exchange, Trade::exchange,
                                     Trade::sell_accessories};
        set(app(), saved::save16(1 + below(11)), below(120));  // at a random point of the story
        set(app(), saved::shop_variant, below(3));
        set(app(), saved::shop_kind, 1 + below(3));
        shop_req(app(), any_of(kTrades), below(60), below(20));
        const int sign = SellMode(app()) ? -1 : 1;
        const int money =
            shop_currency(app()) == ShopCurrency::gold ? item_id::gold : item_id::energy_element;
        for (const ItemGroup group : shop_groups(app())) {
            for (int i = below(9); i >= 0; --i)
                SetShopBuyNum(app(), any_of(shop_rows(app(), group)), 1 + below(9));
            for (const HaveItem& row : shop_rows(app(), group)) {
                gets(row.ItemId, sign * row.BuyCount, row.Level);
                gets(money, -sign * row.BuyCount * row.Price);
            }
        }
        trade_basket(app());
    }
    /// Forges any pieces, also worn ones and those of other outfits.
    void forges() {
        const GearKind gear = kKinds[below(2)];
        const HaveItems all =
            gear == GearKind::weapon ? GetCustomWepList(app(), below(5)) : GetCustomArmList(app());
        if (all.size() < 2) return;
        const HaveItem &base = any_of(all), &material = any_of(all);
        if (base.SoubiIndex == material.SoubiIndex ||
            is_favourite(app(), gear, material.SoubiIndex))
            return;
        const Synthesis synthesis{gear, base.SoubiIndex, {material.SoubiIndex}};
        for (const HaveItem& piece : {base, material}) gets(piece.ItemId, -1, piece.Level);
        gets(base.ItemId, 1, base.Level + expected_growth(app(), synthesis).levels);
        CustomAction(app(), synthesis);
    }
    void draws() {
        const GachaPrice price = gacha_price(app(), below(2));
        if (gacha_refusal(app(), price)) return;
        gets(price.uses_tickets ? item_id::draw_ticket : item_id::star_stones, -price.amount);
        for (const int row : SetGatyaReslut(app(), price)) {
            const BoxPrize prize = GDAT::gatya_box_table[0][row];
            gets(prize.item, 1, prize.strength);
        }
        is_stored();
    }
    void spins() {
        if (GetRouletCount(app()) < 1) return;
        gets(item_id::roulette_card, -1);
        const RouletteResult spin = SetRouletteItem(app());
        const ItemCount prize = GDAT::rouletteItemTbl[spin.prize];
        if (spin.was_given) gets(prize.item, prize.count);
        is_stored();
    }
    void does_missions() {
        for (int i = 0; i < 5; ++i) PanelMissionCounterAdd(app(), below(40), 1 + below(40));
        const std::vector<int> waiting = missions_with_reward(app());
        if (MissionHousyuuSet(app(), waiting) != RewardResult::received) return;
        gets_what_is_told(20);
        const auto pays_stones = [](int mission) { return mission % kMissionsPerTab == 9; };
        if (std::ranges::any_of(waiting, pays_stones)) is_stored();
    }
    void walks_the_pass() {
        BtlPassCounterAdd(app(), below(3'000));
        if (BtlPassHousyuuSet(app()) != RewardResult::received) return;
        gets_what_is_told();
        is_stored();
    }
    void does_a_quest() {
        const int row = below(kSubQuests);
        set(app(), saved::quest_states[Quest::id_of(row)], quest_state::cleared);
        if (Quest::GetSubReward(app(), row) == RewardResult::received) gets_what_is_told();
    }
    void dresses() {
        for (int slot = 0; slot < kCharacters; ++slot) {
            const int who = GetCharaID(app(), slot), ornament = below(2);
            const HaveItems all = GetEquipAceList(app(), who, ornament);
            if (who >= 0 && !all.empty())
                item_soubi_sub(app(), 2 + ornament, packed_gear(any_of(all).ItemId), who);
        }
    }
    void dresses_best() {
        if (const int who = GetCharaID(app(), below(kCharacters)); who >= 0)
            saikyou_soubi_set(app(), std::array{who});
    }
    void changes_outfits() {
        const int who = GetCharaID(app(), below(kCharacters));
        if (who >= 0) equip_next_outfit(app(), who);
    }
    void fills_the_pot() {
        SetEnaziTuboItemList(app());
        const auto& goods = app().sys->wk;
        for (int i = below(9); i >= 0 && goods.get_item_list_cnt; --i)
            SetItemSellNum(app(), below(goods.get_item_list_cnt), 1 + below(9));
        if (pot_state(app()) != PotState::ready) return;
        for (int row = 0; row < goods.get_item_list_cnt; ++row)
            gets(goods.get_item_list[row], -GetItemSellNum(app(), row),
                 goods.get_item_list_add[row]);
        gets(item_id::energy_element, ItemComposterProc(app()));
    }
    void uses_things() {
        const int item = below(kFirstWeapon), held = item_get(app(), item);
        set(app(), saved::hp[GetCharaID(app(), 0)], 1);
        itemUse(app(), 0, item, 1);
        EXPECT_GE(held, item_get(app(), item));
        gets(item, item_get(app(), item) - held);
    }
    void parts() {
        if (player_num_get(app()) > 1) leave_party(app(), GetCharaID(app(), below(kCharacters)));
    }
    void meets_again() { join_party(app(), below(kCharacters)); }
    void saves() {
        const int slot = below(kSlots);
        save_manually(app(), slot);
        saved_[slot] = saved_[kAutoSlot] = expected_;
    }
    void loads(int slot) {
        if (game_load(app(), slot) != SlotState::saved) return;
        Things before = std::exchange(expected_, saved_[slot]);
        for (const int item : kShared) expected_[{item, 0}] = before[{item, 0}];
    }
    void loads_any() { loads(below(kSlots)); }
    void starts_again() {
        if (!saved_.contains(kAutoSlot)) return;
        auto next = std::make_unique<TestGame>();
        next->sys.mem_path = game_->sys.mem_path;
        game_ = std::move(next);
        _initRecordStore(app());
        getRecord(app(), record::system, app().sys_save);
        kakin_dat_read(app());
        loads(kAutoSlot);
    }

    TemporaryFolder folder_;
    std::unique_ptr<TestGame> game_ = std::make_unique<TestGame>();
    std::mt19937 luck_;
    Things expected_;
    std::map<int, Things> saved_;
};

struct Step {
    const Player::Deed* deed;
    unsigned luck;
};

/// Runs the steps and returns the first error. `steps` is truncated after the step that caused it.
std::string play(std::vector<Step>& steps) {
    Player player;
    for (std::size_t i = 0; i < steps.size(); ++i) {
        std::string wrong = player.does(*steps[i].deed, steps[i].luck);
        if (wrong.empty()) continue;
        steps.resize(i + 1);
        return wrong;
    }
    return {};
}

int setting(const char* name, int otherwise) {
    const char* value = std::getenv(name);
    return value ? std::atoi(value) : otherwise;
}

TEST(Belongings, AreWhatWasAskedAndTold) {
    std::mt19937 random(static_cast<unsigned>(setting("SEED", 1)));
    std::vector<Step> steps(static_cast<std::size_t>(setting("DEEDS", 600)));
    for (Step& step : steps)
        step = {&Player::deeds().at(random() % Player::deeds().size()),
                static_cast<unsigned>(random())};
    std::string wrong = play(steps);
    if (wrong.empty()) return;
    // Remove the steps that aren't needed to reproduce the error: first half of them at once, in
    // the end one at a time.
    for (std::size_t part = steps.size() / 2; part > 0; part /= 2) {
        for (std::size_t at = 0; at + part < steps.size();) {
            const auto first = steps.begin() + static_cast<std::ptrdiff_t>(at);
            std::vector<Step> fewer(steps.begin(), first);
            fewer.insert(fewer.end(), first + static_cast<std::ptrdiff_t>(part), steps.end());
            const std::string same = play(fewer);
            if (same.empty()) {
                at += part;
                continue;
            }
            steps = fewer;
            wrong = same;
        }
    }
    for (const Step& step : steps) wrong += std::string("\n") + step.deed->name;
    FAIL() << "the party's items differ from what the game has announced: " << wrong;
}

}  // namespace
}  // namespace seirinki
