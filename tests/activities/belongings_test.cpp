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

// Lets the code below loop over both kinds or pick one with `below(2)`.
constexpr GearKind kKinds[] = {GearKind::weapon, GearKind::armour};
// Only these items are counted by level; for all others the level in `ItemCounts` is 0.
bool is_gear_item(int item) { return IsWeapon(item) || IsArmor(item); }

/// Items that all saves share. They are stored in separate records.
constexpr int kSharedItems[] = {item_id::star_stones, item_id::draw_ticket, item_id::roulette_card};

/// The number of items by item and level. Money counts as an item whose number is the amount.
using ItemCounts = std::map<std::pair<int, int>, int>;

// Collects everything the party owns, wherever it is kept: money, stock, worn accessories, and
// gear in the bag or equipped. Moving a thing between these places therefore leaves the counts
// unchanged, which the actions that only change equipment rely on.
ItemCounts count_owned_items(const GameLib& app) {
    ItemCounts counts{{{item_id::gold, 0}, get(app, saved::gold)},
                      {{item_id::energy_element, 0}, get(app, saved::energy_elements)},
                      {{item_id::star_stones, 0}, kakin_dat_get(app)},
                      {{item_id::draw_ticket, 0}, get(app, saved::prize_draw_tickets)},
                      {{item_id::roulette_card, 0}, get(app, saved::roulette_plays)}};
    // `try_emplace` keeps the entries made above, so an item with a value of its own isn't
    // overwritten by its stock.
    for (int item = 0; item < item_count(); ++item)
        if (!is_gear_item(item)) counts.try_emplace({item, 0}, item_get(app, item));
    // Worn accessories are added to those in stock. An empty place counts as item -1, which is
    // erased afterwards.
    for (int character = 0; character < kCharacters; ++character)
        for (const int accessory : {GetCharaAce(app, character), GetCharaAce2(app, character)})
            ++counts[{accessory, 0}];
    counts.erase({-1, 0});
    for (const GearKind gear : kKinds) {
        for (int index = 0; index < kFirstEquippedPosition + kCharacters; ++index) {
            // The positions between the bag and the equipped gear hold pieces that are on sale and
            // don't belong to the party. After them comes one equipped position for each
            // character.
            const bool on_sale = index >= kBagSlots && index < kFirstEquippedPosition;
            const int item = gear_piece_at(app, gear, index).item;
            if (item >= 0 && !on_sale) ++counts[{item, gear_level(app, gear, index)}];
        }
    }
    return counts;
}

// Plays the game and keeps a second account of the items beside it. Each action calls the game's
// functions and enters in `expected_` what they announced; `perform` then compares this with a new
// count. `saved_` remembers the expected contents of each save slot, so that later loads can be
// checked as well.
class SimulatedPlayer {
  public:
    SimulatedPlayer() {
        // Set before the game starts, so that its saves go to the folder that `restart_game`
        // passes on to the next game.
        game_->sys.mem_path = folder_.path().string() + "/";
        game_->start_game(kCharacters);
    }

    struct Action {
        const char* name;
        void (SimulatedPlayer::*run)();
    };
    /// Actions that are listed twice are chosen more often.
    static const std::vector<Action>& actions() {
        // Each `Step` points into this list, so it must not change after it has been built.
        static const std::vector<Action> all{
            {"fills the bag", &SimulatedPlayer::fill_bag},
            {"fills the bag", &SimulatedPlayer::fill_bag},
            {"finds gear", &SimulatedPlayer::find_gear},
            {"earns money", &SimulatedPlayer::earn_money},
            {"wins items", &SimulatedPlayer::win_items},
            {"trades items", &SimulatedPlayer::trade_items},
            {"trades items", &SimulatedPlayer::trade_items},
            {"enhances gear", &SimulatedPlayer::enhance_gear},
            {"draws prizes", &SimulatedPlayer::draw_gacha},
            {"spins the roulette", &SimulatedPlayer::spin_roulette},
            {"completes missions", &SimulatedPlayer::complete_missions},
            {"collects rewards of the pass", &SimulatedPlayer::collect_pass_rewards},
            {"completes a quest", &SimulatedPlayer::complete_quest},
            {"changes accessories", &SimulatedPlayer::change_accessories},
            {"equips the best gear", &SimulatedPlayer::equip_best_gear},
            {"changes the outfit", &SimulatedPlayer::change_outfit},
            {"fills the energy pot", &SimulatedPlayer::fill_energy_pot},
            {"uses an item", &SimulatedPlayer::use_item},
            {"leaves a member behind", &SimulatedPlayer::remove_member},
            {"takes a member back", &SimulatedPlayer::rejoin_member},
            {"saves the game", &SimulatedPlayer::save_game},
            {"loads a save", &SimulatedPlayer::load_any_slot},
            {"restarts the game", &SimulatedPlayer::restart_game}};
        return all;
    }

    /// Performs an action. Returns the items of which the player then has too many or too few, or
    /// an empty string if everything is correct.
    std::string perform(const Action& action, unsigned seed) {
        // Each step brings its own seed, so its random numbers stay the same when steps before it
        // are removed to shorten a failing run.
        random_.seed(seed);
        // Starts from the real counts, so an action only has to enter its changes.
        expected_ = count_owned_items(app());
        (this->*action.run)();
        ItemCounts actual = count_owned_items(app());
        std::ostringstream wrong;
        for (const auto& [thing, count] : actual) {
            const auto& [item, level] = thing;
            // `expected_[thing]` adds a 0 for things that weren't expected, so an unannounced item
            // is reported too.
            if (count != expected_[thing])
                wrong << GetItemName(item) << "+" << level << ": " << count << " instead of "
                      << expected_[thing] << "; ";
            // The upper limit applies to items counted in the stock, not to money or gear.
            const bool counted = item < item_id::energy_element && !is_gear_item(item);
            if (count < 0 || (counted && count > kMaxItemCount))
                wrong << count << " " << GetItemName(item) << "; ";
        }
        // Finds what the loop above can't see: things that have vanished from the real counts
        // altogether. Entries of 0 are expected to be absent.
        for (const auto& [thing, count] : expected_)
            if (count != 0 && !actual.contains(thing))
                wrong << GetItemName(thing.first) << " is missing; ";
        return wrong.str();
    }

  private:
    GameLib& app() { return game_->app; }
    // Returns a number from 0 to `end` - 1. For an empty range it returns 0 instead of dividing by
    // zero.
    int below(std::size_t end) {
        return static_cast<int>(random_() % std::max<std::size_t>(1, end));
    }
    // Needs at least one element, since `below` returns 0 even for an empty list.
    const auto& any_of(const auto& all) { return all[static_cast<std::size_t>(below(all.size()))]; }

    void expect_item(int item, int count, int level = 0) {
        // Arena coins are paid out as energy elements, so they are expected there.
        if (item == item_id::arena_coin) item = item_id::energy_element;
        int& expected_count = expected_[{item, is_gear_item(item) ? level : 0}];
        expected_count += count;
        // Gold beyond the maximum is lost without being a fault. With 10 gold of room, a win of 50
        // raises the expected sum by 10.
        if (item == item_id::gold) expected_count = std::min(expected_count, kMaxGold);
    }
    /// Expects the player to receive the items in the list that the game shows.
    void expect_announced_items(int level = 0) {
        for (int i = 0; i < app().get_item_cnt; ++i)
            expect_item(app().getItem[i], app().getItemCount[i], level);
    }
    // Copies the expected items as they are now, so an action must call this after its last
    // `expect_item`.
    void expect_autosave() { saved_[kAutoSlot] = expected_; }

    // Adds 97 to 105 of each item to bring the stock to its limit. The result is counted anew
    // instead of predicted, so for this action `perform` checks only that no count is negative or
    // above the maximum.
    void fill_bag() {
        for (int item = 0; item < kFirstKeyItem; ++item)
            if (!is_gear_item(item)) AddItem(app(), item, 97 + below(9));
        expected_ = count_owned_items(app());
    }
    // Tries to add 1 to 40 equal pieces of each kind. Pieces that no longer fit give a negative
    // index and aren't expected.
    void find_gear() {
        for (const GearKind gear : kKinds) {
            const int item = first_item_of(gear) + below(kFirstAccessory - kFirstArmour),
                      level = below(100);
            for (int i = below(40); i >= 0; --i)
                if (add_new_gear(app(), gear, item, std::array{level}) >= 0)
                    expect_item(item, 1, level);
        }
    }
    void earn_money() {
        hen_gold_add(app(), below(kMaxGold));
        add_energy_elements(app(), below(kMaxEnergyElements));
        kakin_dat_add(app(), below(9'000), true);
        AddTicket(app(), below(20));
        RouletteCntAdd(app(), below(5));
        // Writes the record that `restart_game` reads back, since loading a save is expected to
        // leave these shared amounts alone.
        store_system_record(app());
        expected_ = count_owned_items(app());
    }
    void win_items() {
        // Clears the list of the last announcement; otherwise its items would be expected a second
        // time.
        app().get_item_cnt = 0;
        const int item = kFirstAccessory + below(kFirstKeyItem - kFirstAccessory);
        for (int i = below(3); i >= 0; --i) add_won_item(app(), item);
        expect_announced_items();
    }
    void trade_items() {
        constexpr std::array kTrades{Trade::buy, Trade::sell, Trade::exchange, Trade::exchange,
                                     Trade::sell_accessories};
        set(app(), saved::save16(1 + below(11)), below(120));  // at a random point of the story
        set(app(), saved::shop_variant, below(3));
        set(app(), saved::shop_kind, 1 + below(3));
        shop_req(app(), any_of(kTrades), below(60), below(20));
        // Buying adds items and takes money, selling does the reverse. Buying 3 pieces at 200
        // gives +3 and -600; selling them gives -3 and +600.
        const int sign = SellMode(app()) ? -1 : 1;
        const int money =
            shop_currency(app()) == ShopCurrency::gold ? item_id::gold : item_id::energy_element;
        for (const ItemGroup group : shop_groups(app())) {
            for (int i = below(9); i >= 0; --i)
                SetShopBuyNum(app(), any_of(shop_rows(app(), group)), 1 + below(9));
            // Reads the amounts that the game has accepted, which may differ from those asked for.
            // This has to happen before `trade_basket` carries out the trade.
            for (const HaveItem& row : shop_rows(app(), group)) {
                expect_item(row.ItemId, sign * row.BuyCount, row.Level);
                expect_item(money, -sign * row.BuyCount * row.Price);
            }
        }
        trade_basket(app());
    }
    /// Enhances any gear, also equipped pieces and those of other outfits.
    void enhance_gear() {
        const GearKind gear = kKinds[below(2)];
        const HaveItems all =
            gear == GearKind::weapon ? GetCustomWepList(app(), below(5)) : GetCustomArmList(app());
        if (all.size() < 2) return;
        const HaveItem &base = any_of(all), &material = any_of(all);
        // A piece can't be its own material, and favourites aren't used up, so the action ends
        // here without touching the game.
        if (base.SoubiIndex == material.SoubiIndex ||
            is_favourite(app(), gear, material.SoubiIndex))
            return;
        const Synthesis synthesis{gear, base.SoubiIndex, {material.SoubiIndex}};
        // Gear is counted by level, so the base leaves its old entry as well. If a +10 piece gains
        // 3 levels, one piece disappears at level 10 and one appears at level 13, while the
        // material is gone.
        for (const HaveItem& piece : {base, material}) expect_item(piece.ItemId, -1, piece.Level);
        // The growth has to be asked for before `CustomAction`, while both pieces still exist.
        expect_item(base.ItemId, 1, base.Level + expected_growth(app(), synthesis).levels);
        CustomAction(app(), synthesis);
    }
    void draw_gacha() {
        const GachaPrice price = gacha_price(app(), below(2));
        // A refused draw isn't attempted, so nothing is expected to change.
        if (gacha_refusal(app(), price)) return;
        expect_item(price.uses_tickets ? item_id::draw_ticket : item_id::star_stones,
                    -price.amount);
        // The returned rows of the box are the announcement: each stands for one prize, with its
        // strength as the level of gear.
        for (const int row : SetGatyaReslut(app(), price)) {
            const BoxPrize prize = GDAT::gatya_box_table[0][row];
            expect_item(prize.item, 1, prize.strength);
        }
        expect_autosave();
    }
    void spin_roulette() {
        if (GetRouletCount(app()) < 1) return;
        expect_item(item_id::roulette_card, -1);
        const RouletteResult spin = SetRouletteItem(app());
        const ItemCount prize = GDAT::rouletteItemTbl[spin.prize];
        // The card is spent even if the prize couldn't be given.
        if (spin.was_given) expect_item(prize.item, prize.count);
        expect_autosave();
    }
    void complete_missions() {
        for (int i = 0; i < 5; ++i) PanelMissionCounterAdd(app(), below(40), 1 + below(40));
        // Has to be read before the rewards are collected, because the list tells afterwards which
        // missions were paid.
        const std::vector<int> waiting = missions_with_reward(app());
        if (MissionHousyuuSet(app(), waiting) != RewardResult::received) return;
        // Gear from missions comes at level 20; for other items `expect_item` ignores the level.
        expect_announced_items(20);
        // The mission with index 9 in each tab pays star stones, and after such a reward the game
        // is expected to have written the autosave.
        const auto pays_stones = [](int mission) { return mission % kMissionsPerTab == 9; };
        if (std::ranges::any_of(waiting, pays_stones)) expect_autosave();
    }
    void collect_pass_rewards() {
        BtlPassCounterAdd(app(), below(3'000));
        if (BtlPassHousyuuSet(app()) != RewardResult::received) return;
        expect_announced_items();
        expect_autosave();
    }
    void complete_quest() {
        const int row = below(kSubQuests);
        set(app(), saved::quest_states[Quest::sub_quest_id(row)], quest_state::cleared);
        if (Quest::GetSubReward(app(), row) == RewardResult::received) expect_announced_items();
    }
    // Enters nothing in `expected_`: changing an accessory only moves it between stock and
    // character, and both are counted. The same goes for the best gear, the outfit and members who
    // leave or return.
    void change_accessories() {
        for (int slot = 0; slot < kCharacters; ++slot) {
            const int character = GetCharaID(app(), slot), ornament = below(2);
            const HaveItems all = GetEquipAceList(app(), character, ornament);
            if (character >= 0 && !all.empty())
                item_soubi_sub(app(), equip_slot::accessory1 + ornament,
                               packed_gear(any_of(all).ItemId), character);
        }
    }
    void equip_best_gear() {
        if (const int character = GetCharaID(app(), below(kCharacters)); character >= 0)
            saikyou_soubi_set(app(), std::array{character});
    }
    void change_outfit() {
        const int character = GetCharaID(app(), below(kCharacters));
        if (character >= 0) equip_next_outfit(app(), character);
    }
    void fill_energy_pot() {
        SetEnaziTuboItemList(app());
        const auto& goods = app().sys->wk;
        // The list may be empty, in which case there is no row to select and the loop ends at
        // once.
        for (int i = below(9); i >= 0 && goods.get_item_list_cnt; --i)
            SetItemSellNum(app(), below(goods.get_item_list_cnt), 1 + below(9));
        if (pot_state(app()) != PotState::ready) return;
        // The selected amounts must be read before `ItemComposterProc` consumes the items; its
        // return value is the number of elements gained.
        for (int row = 0; row < goods.get_item_list_cnt; ++row)
            expect_item(goods.get_item_list[row], -GetItemSellNum(app(), row),
                        goods.get_item_list_add[row]);
        expect_item(item_id::energy_element, ItemComposterProc(app()));
    }
    void use_item() {
        const int item = below(kFirstWeapon), owned = item_get(app(), item);
        set(app(), saved::hp[GetCharaID(app(), 0)], 1);
        itemUse(app(), 0, item, 1);
        // Whether an item is used up depends on the item, so its own count may only stay or fall.
        // All other items must remain unchanged.
        EXPECT_GE(owned, item_get(app(), item));
        expect_item(item, item_get(app(), item) - owned);
    }
    void remove_member() {
        if (player_num_get(app()) > 1) leave_party(app(), GetCharaID(app(), below(kCharacters)));
    }
    void rejoin_member() { join_party(app(), below(kCharacters)); }
    void save_game() {
        const int slot = below(kSaveSlots);
        save_manually(app(), slot);
        // Saving by hand also renews the autosave, so both slots now hold the same items.
        saved_[slot] = saved_[kAutoSlot] = expected_;
    }
    void load_slot(int slot) {
        if (game_load(app(), slot) != SlotState::saved) return;
        // The party gets back the items of the save, except those in `kSharedItems`. Stones earned
        // after saving, for example, are still there after loading. If loading fails, the expected
        // items stay as they are.
        ItemCounts before = std::exchange(expected_, saved_[slot]);
        for (const int item : kSharedItems) expected_[{item, 0}] = before[{item, 0}];
    }
    void load_any_slot() { load_slot(below(kSaveSlots)); }
    void restart_game() {
        // Without an autosave there is nothing to continue from.
        if (!saved_.contains(kAutoSlot)) return;
        auto next = std::make_unique<TestGame>();
        next->sys.mem_path = game_->sys.mem_path;
        game_ = std::move(next);
        // Opens the record store first, because the system record, the purse and the autosave are
        // read through it. The shared items are still expected to be those of the old game, so
        // this also checks that they had been stored.
        _initRecordStore(app());
        getRecord(app(), record::system, app().sys_save);
        kakin_dat_read(app());
        load_slot(kAutoSlot);
    }

    // Declared before `game_`, so the folder outlives the game that writes into it.
    TemporaryFolder folder_;
    std::unique_ptr<TestGame> game_ = std::make_unique<TestGame>();
    std::mt19937 random_;
    ItemCounts expected_;
    std::map<int, ItemCounts> saved_;
};

// One action with the seed for its random choices; together they make it possible to repeat the
// step in another run.
struct Step {
    const SimulatedPlayer::Action* action;
    unsigned seed;
};

/// Runs the steps and returns the first error. `steps` is truncated after the step that caused it.
std::string run_steps(std::vector<Step>& steps) {
    // Each run starts with a new player and an empty folder, so its result depends only on the
    // steps.
    SimulatedPlayer player;
    for (std::size_t i = 0; i < steps.size(); ++i) {
        std::string wrong = player.perform(*steps[i].action, steps[i].seed);
        if (wrong.empty()) continue;
        steps.resize(i + 1);
        return wrong;
    }
    return {};
}

int environment_number(const char* name, int default_value) {
    const char* value = std::getenv(name);
    // `std::atoi` turns text that isn't a number into 0.
    return value ? std::atoi(value) : default_value;
}

TEST(Belongings, ItemsChangeOnlyAsAnnounced) {
    std::mt19937 random(static_cast<unsigned>(environment_number("SEED", 1)));
    std::vector<Step> steps(static_cast<std::size_t>(environment_number("DEEDS", 600)));
    // Chooses all steps in advance, so that the list can be shortened and replayed. The values in
    // braces are evaluated from left to right, so the same SEED gives the same steps.
    for (Step& step : steps)
        step = {&SimulatedPlayer::actions().at(random() % SimulatedPlayer::actions().size()),
                static_cast<unsigned>(random())};
    std::string wrong = run_steps(steps);
    if (wrong.empty()) return;
    // Remove the steps that aren't needed to reproduce the error: first half of them at once, in
    // the end one at a time.
    for (std::size_t part = steps.size() / 2; part > 0; part /= 2) {
        // Tries the run without the steps from `at` to `at + part`. The last step is the one that
        // failed, and the strict comparison keeps it from being removed. A run of 40 steps is
        // tried with parts of 20, 10, 5, 2 and 1.
        for (std::size_t at = 0; at + part < steps.size();) {
            const auto first = steps.begin() + static_cast<std::ptrdiff_t>(at);
            std::vector<Step> fewer(steps.begin(), first);
            fewer.insert(fewer.end(), first + static_cast<std::ptrdiff_t>(part), steps.end());
            const std::string same = run_steps(fewer);
            if (same.empty()) {
                // Without this part the error disappears, so the part stays and the next one is
                // tried.
                at += part;
                continue;
            }
            // Any error counts, even a different one. `at` stays where it is because the following
            // steps have moved up, and `run_steps` may have cut the list further.
            steps = fewer;
            wrong = same;
        }
    }
    for (const Step& step : steps) wrong += std::string("\n") + step.action->name;
    FAIL() << "the party's items differ from what the game has announced: " << wrong;
}

}  // namespace
}  // namespace seirinki
