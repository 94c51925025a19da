/*
 * Plays the draws, purchases, daily cards, arena and statues on a real game object and compares
 * purse, saved values and displayed texts with the expected ones. The fixture gives each test a
 * new game with fixed random seeds, so even the statistical checks repeat exactly. Most tests
 * change saved values directly to reach a situation, then call the game's functions in the order a
 * player would. The tests about failed saving, killed draws and loading also check that payment
 * and goods stay together on disk.
 */
#include <gtest/gtest.h>

#include <array>
#include <fstream>
#include <map>

#include "activities/arena.h"
#include "activities/battle_pass.h"
#include "activities/crafting_draw.h"
#include "activities/daily_bonus.h"
#include "activities/magic_statue.h"
#include "activities/purchase.h"
#include "activities/roulette.h"
#include "activities/secret_room.h"
#include "common/random.h"
#include "data/tables/activities.h"
#include "data/tables/crafting.h"
#include "party/boosts.h"
#include "party/gear.h"
#include "party/items.h"
#include "platform/purse.h"
#include "platform/records.h"
#include "platform/saves.h"
#include "state/features.h"
#include "state/save_layout.h"
#include "support/killed_game.h"
#include "support/test_game.h"

namespace seirinki {
namespace {

constexpr bool kOnce = false, kTenfold = true;  ///< the two kinds of gacha draws
constexpr int kFullBox = 111;                   ///< number of prizes
// The secret room functions take the boost as a plain number, while `CheatValueGet` takes the
// `Cheat` itself, hence the cast.
constexpr int kDamageBoost = static_cast<int>(Cheat::physical_damage);

struct Activities : testing::Test {
    TestGame game;
    // Must stay below `game`: members are initialised in the order of their declaration, and this
    // reference comes from the started game.
    GameLib& app = game.start_game(3).app;

    Activities() {
        set_seed(app, RandomStream::prize_draws, 7);
        set_seed(app, RandomStream::game, 7);
    }
    int stones() const { return kakin_dat_get(game.app); }
    void set_stones(int stones) { kakin_dat_set(app, stones, true); }
};

// The draws aren't entered in `drawn_prize_counts`, so the box stays full and the chances stay the
// same for all draws. For a prize with a chance of 10%, the standard deviation over 100,000 draws
// is about 0.095 percentage points, so 0.25 leaves room for chance but not for a wrong table.
TEST_F(Activities, DrawsAgreeWithThePrintedChances) {
    constexpr int kDraws = 100'000;
    std::map<int, int> draw_counts;
    for (int i = 0; i < kDraws; ++i) ++draw_counts[get_gatya_item(app, 0)];
    // Goes through the table instead of the map, so a prize that never came up is compared as 0%
    // rather than skipped.
    for (int row = 0; row < GDAT::gatya_box_table[0].size(); ++row)
        EXPECT_NEAR(100.0 * draw_counts[row] / kDraws, GetGatyaPercent(app, 0, row), 0.25) << row;
}

TEST_F(Activities, SpinsAgreeWithThePrintedChances) {
    constexpr int kSpins = 100'000;
    std::array<int, 8> win_counts{};
    for (int i = 0; i < kSpins; ++i) ++win_counts[random_roulette_prize(app)];
    for (int prize = 0; prize < 8; ++prize) {
        EXPECT_NEAR(100.0 * win_counts[prize] / kSpins, GDAT::rlt_item_tbl[prize], 0.6);
        // Checks the way there and back: the cursor read at the angle where the wheel stops has to
        // show the position of the prize that was drawn.
        EXPECT_EQ(GetRouletteCursor(stop_angle(wheel_position(prize))), wheel_position(prize));
    }
}

TEST_F(Activities, GachaBoxHoldsAllCopiesAndIsRefilledWhenEmpty) {
    std::map<int, int> draw_counts;
    for (int i = 0; i < kFullBox; ++i) {
        const int row = get_gatya_item(app, 0);
        ++draw_counts[row];
        // `get_gatya_item` only picks a row. The stock shrinks through this count, which is kept
        // by the prize's slot, not by its row.
        add(app, saved::drawn_prize_counts[GDAT::gatya_box_table[0][row].slot], 1);
    }
    for (const auto& [row, times] : draw_counts)
        EXPECT_EQ(times, GDAT::gatya_box_table[0][row].copies);
    // The loop above sees only rows that were drawn at least once; an empty box shows that no
    // other prize is left over.
    EXPECT_EQ(GetGatyaBoxAmount(app, 0), 0);
    set_stones(100);
    EXPECT_EQ(gacha_question(app, gacha_price(app, kOnce)).detail,
              "(残り個数が0個のためリセットしてから錬成を行います)");
    EXPECT_EQ(SetGatyaReslut(app, gacha_price(app, kOnce)).size(), 1u);
    // The paid draw first refilled the empty box and then took one prize: 111 - 1 = 110.
    EXPECT_EQ(GetGatyaBoxAmount(app, 0), kFullBox - 1);
}

TEST_F(Activities, GachaUsesTicketsBeforeStonesAndRefusesAFullBag) {
    EXPECT_EQ(gacha_refusal(app, gacha_price(app, kTenfold))->text,
              "星晶石が足りないため、装備錬成できません。");
    set_stones(2000);
    // Nine tickets don't cover a tenfold draw, so the price is still 1000 stones. The tenth ticket
    // below makes the same draw cost tickets only.
    AddTicket(app, 9);
    EXPECT_EQ(gacha_price(app, kTenfold).amount, 1000);
    AddTicket(app, 1);
    EXPECT_EQ(SetGatyaReslut(app, gacha_price(app, kTenfold)).size(), 10u);
    EXPECT_EQ(stones(), 2000);
    EXPECT_EQ(get_have_item_num(app, item_id::draw_ticket), 0);
    // With the tickets gone, the draw costs 1000 of the 2000 stones. Paid with stones it gives 11
    // prizes, with tickets 10.
    EXPECT_EQ(SetGatyaReslut(app, gacha_price(app, kTenfold)).size(), 11u);
    EXPECT_EQ(stones(), 1000);

    while (add_new_gear(app, GearKind::weapon, kFirstWeapon) >= 0) continue;
    // `add_new_gear` returned a negative index, so no further weapon fits. Even a single draw has
    // to be refused now, although 1000 stones are left.
    const auto refusal = gacha_refusal(app, gacha_price(app, kOnce));
    ASSERT_TRUE(refusal);
    EXPECT_EQ(refusal->text, "武器が所持上限に近いので、錬成を行えません。");
}

TEST_F(Activities, DuplicateGearIsMergedOnlyOnTheFirstLoad) {
    constexpr int kSword = 84, kSlot = 23;
    set(app, saved::duplicate_gear_merged, 0);  // as in saves of older versions
    for (int i = 0; i < 3; ++i) add_new_gear(app, GearKind::weapon, kSword, std::array{10});
    set(app, saved::drawn_prize_counts[kSlot], 3);
    merge_duplicate_gear(app);
    EXPECT_EQ(get_have_gear_num(app, GearKind::weapon, kSword, CountedGear::in_bag_and_equipped),
              1);
    // The levels of the three swords are added up: 3 * 10 = 30.
    EXPECT_EQ(gear_level(app, GearKind::weapon, 0), 30);
    add_new_gear(app, GearKind::weapon, kSword, std::array{10});
    merge_duplicate_gear(app);
    EXPECT_EQ(get_have_gear_num(app, GearKind::weapon, kSword, CountedGear::in_bag_and_equipped), 2)
        << "equal weapons should be merged only once in each save";
}

TEST_F(Activities, PurchasesFailWhenSavingFails) {
    set_stones(1000);
    const std::string folder = game.sys.mem_path, file = folder + "a file is no folder";
    ASSERT_TRUE(std::ofstream(file));
    // A path below an ordinary file can't be opened, so every attempt to save there fails. Both
    // purchases then have to leave stones, box and boost level as they were.
    game.sys.mem_path = file + "/";
    EXPECT_TRUE(SetGatyaReslut(app, gacha_price(app, kTenfold)).empty());
    EXPECT_FALSE(SetHimituOpen(app, kDamageBoost, 1));
    EXPECT_EQ(stones(), 1000);
    EXPECT_EQ(GetGatyaBoxAmount(app, 0), kFullBox);
    EXPECT_EQ(GetHimituLv(app, kDamageBoost), 0);
    game.sys.mem_path = folder;
}

// Each round starts with 5000 stones and a full box, both stored, and interrupts a series of
// draws. At 100 stones each, at most 50 draws are possible, fewer than the 111 prizes, so the box
// is never refilled within a round and its missing prizes tell how many draws were paid.
TEST_F(Activities, KilledGachaDrawIsPaidAndGivenOrNeither) {
    for (int round = 0; round < kill_round_count(12); ++round) {
        set_stones(5000);
        store_system_record(app);
        ResetGatyaBox(app, 0);
        ASSERT_TRUE(refill_gacha_box(app));
        run_and_kill(round, [&] {
            while (!SetGatyaReslut(app, {.prize_count = 1, .amount = 100, .uses_tickets = false})
                        .empty() &&
                   stones() > 0)
                continue;
        });

        // A second game reads what is left in the folder, as after a restart: first the record
        // store, then the purse, then the autosave.
        TestGame later;
        later.sys.mem_path = game.sys.mem_path;
        ASSERT_TRUE(_initRecordStore(later.app));
        kakin_dat_read(later.app);
        ASSERT_EQ(read_slot(later.app, kAutoSlot, later.app), SlotState::saved);
        // After 7 draws, for example, 4300 stones and 7 missing prizes give 4300 + 700 = 5000. A
        // draw that was only paid or only given would break the sum.
        EXPECT_EQ(kakin_dat_get(later.app) + 100 * (kFullBox - GetGatyaBoxAmount(later.app, 0)),
                  5000);
    }
}

TEST_F(Activities, BoostsAreBoughtByLevelAndCanBeSwitchedOff) {
    set_stones(650);
    EXPECT_EQ(GetOpenMax(app, kDamageBoost), 2);
    EXPECT_FALSE(SetHimituOpen(app, kDamageBoost, 3));
    // Two levels cost 600 of the 650 stones, and each adds 20% damage.
    EXPECT_TRUE(SetHimituOpen(app, kDamageBoost, 2));
    EXPECT_EQ(stones(), 50);
    EXPECT_EQ(CheatValueGet(app, Cheat::physical_damage), 40);
    // Each call moves the strength one step on, and from the highest level bought back to off:
    // here 2, off, 1.
    SetHimituNum(app, kDamageBoost);
    EXPECT_EQ(GetHimituButtonText(app, kDamageBoost), "OFF");
    EXPECT_EQ(CheatValueGet(app, Cheat::physical_damage), 0);
    SetHimituNum(app, kDamageBoost);
    EXPECT_EQ(GetHimituButtonText(app, kDamageBoost), "+20%");
}

TEST_F(Activities, DamagedRecordNeverExceedsTheMaximumBoostLevel) {
    // Fills levels and strengths with 100, far outside the valid range. The getters have to limit
    // both when reading, and switching on from the maximum has to end at "OFF".
    for (const SavedList& steps : {saved::boost_levels, saved::boost_strengths})
        for (int i = 0; i < steps.count; ++i) set(app, steps[i], 100);
    EXPECT_EQ(GetHimituLv(app, kDamageBoost), GetHimituLvMax(kDamageBoost));
    EXPECT_EQ(GetHimituValue(app, kDamageBoost), GetHimituLvMax(kDamageBoost));
    SetHimituNum(app, kDamageBoost);
    EXPECT_EQ(GetHimituButtonText(app, kDamageBoost), "OFF");
}

TEST_F(Activities, LoadingASaveRestoresPurchasesMissingFromTheSharedRecord) {
    secret_room_init(app);
    set_stones(650 + kPremiumPassPrice);
    ASSERT_TRUE(SetHimituOpen(app, kDamageBoost, 2));
    ASSERT_TRUE(PremiumPassUnLock(app));
    SetHimituNum(app, kDamageBoost);
    ASSERT_GT(game_save(app, 0, 0), 0);
    ASSERT_EQ(game_load(app, 0), SlotState::saved);
    EXPECT_EQ(GetHimituValue(app, kDamageBoost), 0)
        << "the player has switched this boost off, so loading a save shouldn't switch it on again";
    // Wipes the shared record in memory, so the second load finds the purchases only in the save.
    // The boost returns at its full level 2, although it was off when the game was saved.
    app.sys_save.fill(0);
    ASSERT_EQ(game_load(app, 0), SlotState::saved);
    EXPECT_EQ(GetHimituLv(app, kDamageBoost), 2);
    EXPECT_EQ(GetHimituButtonText(app, kDamageBoost), "+40%");
    EXPECT_TRUE(IsPremiumPassOn(app));
}

TEST_F(Activities, RouletteCardsComeOncePerDayDespiteClockChanges) {
    // Has to be 64 bits wide: the time of day 47,483 is about 4.1 * 10^12 milliseconds.
    constexpr std::int64_t kDay = 24 * 3'600'000;
    const auto cards_on = [&](int day) {
        const int before = GetRouletCount(app);
        reward_daily_bonus_chk(app, day * kDay);
        return GetRouletCount(app) - before;
    };
    EXPECT_EQ(cards_on(0), 2)
        << "the player should get roulette cards even if the clock was never set";
    EXPECT_EQ(cards_on(20'000), 2);
    EXPECT_EQ(cards_on(20'000), 0);
    EXPECT_EQ(cards_on(25'000), 2)
        << "the player should get roulette cards after the clock was turned forwards";
    EXPECT_EQ(cards_on(20'000), 0)
        << "the player shouldn't get roulette cards after the clock was turned back";
    EXPECT_EQ(cards_on(20'001), 2)
        << "the next day should bring roulette cards, although the clock was ahead before";
    EXPECT_EQ(cards_on(25'000), 0);
    for (int day = 20'002; day < 20'030; ++day) EXPECT_EQ(cards_on(day), 2) << day;
    // All these days have already brought cards, so going through them again with a clock turned
    // back must bring none.
    for (int day = 20'000; day < 20'030; ++day) EXPECT_EQ(cards_on(day), 0) << day;
    RouletteCntAdd(app, -GetRouletCount(app));  // make room for more cards
    for (int day = 21'000; day < 21'018; ++day) EXPECT_EQ(cards_on(day), 2) << day;
    EXPECT_EQ(cards_on(20'030), 2)
        << "the player should get roulette cards when a clock that was a year ahead is right again";
    EXPECT_EQ(cards_on(20'030), 0);
    // The first two days lie on either side of the largest signed 16-bit number; day 47,482 after
    // 1970 is 1 January 2100.
    for (const int day : {32'767, 32'768, 47'482, 47'483})
        EXPECT_EQ(cards_on(day), 2)
            << "the player should also get roulette cards in 2059 and 2100; day " << day;
}

TEST_F(Activities, NewDayBeginsAtMidnightInJapan) {
    constexpr std::int64_t kMinute = 60'000, kHour = 60 * kMinute;
    // Japan is nine hours ahead of UTC, so its day 20,000 begins nine hours before that of UTC.
    // The last check, ten hours later, is 10:00 in Japan and 01:00 UTC: only the UTC date has
    // changed since the check before.
    constexpr std::int64_t kMidnight = 20'000 * 24 * kHour - 9 * kHour;
    const auto cards_at = [&](std::int64_t time) {
        const int before = GetRouletCount(app);
        reward_daily_bonus_chk(app, time);
        return GetRouletCount(app) - before;
    };
    EXPECT_EQ(cards_at(kMidnight - 4 * kHour), 2);
    EXPECT_EQ(cards_at(kMidnight - kMinute), 0);
    EXPECT_EQ(cards_at(kMidnight + kMinute), 2);
    EXPECT_EQ(cards_at(kMidnight + 10 * kHour), 0)
        << "the new day should begin at midnight in Japan, not at midnight UTC";
}

TEST_F(Activities, ArenaTrialsUnlockInOrder) {
    EXPECT_EQ(GetArenaSelectMax(app), 1);
    // Clears all eight ranks while `clear_count` is still 0, so that only the story can hold back
    // the last two trials.
    for (int level = 0; level < 8; ++level) set(app, saved::arena_ranks_cleared[level], 1);
    EXPECT_EQ(GetArenaSelectMax(app), 6)
        << "the last two arena trials should stay locked until the end of the story";
    set(app, saved::clear_count, 1);
    EXPECT_EQ(GetArenaSelectMax(app), 8);
    EXPECT_EQ(GetArenaTeamName(7, 2), "真のラスボス");
    // Trials count from 0, so 8 is one past the last and has no level cap.
    EXPECT_EQ(GetArenaLvCap(8), -1);
}

TEST_F(Activities, EncounterRatesStayUnlockedAfterVisitingAStatue) {
    EXPECT_EQ(GetMayoseLvTbl(app).size(), 3u);
    EXPECT_FALSE(IsMayoseGaugeOpen(app)) << "a statue should only unlock all rates of monster "
                                            "encounters if it requests `full_lure`";
    set(app, saved::requested_feature, feature::full_lure);
    EXPECT_TRUE(IsMayoseGaugeOpen(app));
    // The call before has used up the request: it answers true once and then false, while the five
    // rates stay unlocked.
    EXPECT_FALSE(IsMayoseGaugeOpen(app));
    EXPECT_EQ(GetMayoseLvTbl(app).size(), 5u);
    EXPECT_EQ(GetMayoseLv(app), 2);
}

}  // namespace
}  // namespace seirinki
