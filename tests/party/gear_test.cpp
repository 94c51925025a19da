#include "party/gear.h"

#include <gtest/gtest.h>

#include <array>
#include <map>
#include <random>
#include <set>

#include "party/counters.h"
#include "party/equip.h"
#include "party/formations.h"
#include "party/gear_slots.h"
#include "party/items.h"
#include "party/prices.h"
#include "party/roster.h"
#include "party/stats.h"
#include "party/worn.h"
#include "state/game_lib.h"
#include "state/save_map.h"
#include "support/test_game.h"

using namespace seirinki;

namespace {

constexpr Gear kKinds[] = {Gear::weapon, Gear::armour};

/// Everything there is of a kind, worn or not.
std::vector<Piece> all_pieces(const GameLib& app, Gear gear) {
    std::vector<Piece> pieces;
    for (int i = 0; i < kWornFrom + 6; ++i) {
        const bool on_sale = i >= kBagPlaces && i < kWornFrom;
        const Piece piece = piece_at(app, gear, i);
        if (piece.item >= 0 && !on_sale) pieces.push_back(piece);
    }
    return pieces;
}

/// What a piece is to its owner: the item and its level.
using Owned = std::multiset<std::pair<int, int>>;

Owned all_owned(const GameLib& app, Gear gear) {
    Owned owned;
    for (const Piece& piece : all_pieces(app, gear))
        owned.emplace(piece.item, get_gear_param(app, gear, piece.record, gear_part::level));
    return owned;
}

void expect_in_order(const GameLib& app, Gear gear) {
    std::set<int> records;
    for (const Piece& piece : all_pieces(app, gear)) {
        ASSERT_TRUE(piece.record >= 1 && piece.record <= kOwnRecords) << piece.item;
        ASSERT_TRUE(records.insert(piece.record).second) << piece.record << " is shared";
    }
    ASSERT_LE(get_have_gear_num(app, gear), get_now_gear_max(app, gear));
}

}  // namespace

TEST(Gear, ANewPieceHasTwoOpenSlots) {
    TestGame game;
    GameLib& app = game.begin(6).app;
    const int position = add_new_gear(app, Gear::weapon, 70, std::array{12, 4, 50});
    const Piece piece = piece_at(app, Gear::weapon, position);
    EXPECT_EQ(piece.item, 70);
    EXPECT_EQ(get_wep_param(app, piece.record, gear_part::level), 12);
    EXPECT_EQ(get_wep_param(app, piece.record, gear_part::slot_kind), 4);
    EXPECT_EQ(get_wep_param(app, piece.record, gear_part::slot_value), 50);
    EXPECT_EQ(get_wep_param(app, piece.record, gear_part::slot_kind + 1), 0);
    EXPECT_EQ(get_wep_param(app, piece.record, gear_part::slot_kind + 5), 17);
    set_wep_param(app, piece.record, gear_part::lock, 1);
    EXPECT_EQ(get_wep_param(app, piece.record, gear_part::level), 12);
    EXPECT_EQ(get_wep_param(app, 187, gear_part::level), -1);
    EXPECT_EQ(gear_value(app, Gear::weapon, 70, piece.record), base_value(Gear::weapon, 70) + 12);
}

TEST(Gear, SlotsHaveColours) {
    TestGame game;
    GameLib& app = game.begin().app;
    const struct {
        std::array<int, 5> values;  ///< level, then kind and value of two slots
        int name_colour, value_colour, strength;
    } cases[] = {
        {{0, 0, 0, 17, 0}, 0, 0, 0},    {{0, 4, 35, 0, 0}, 9, 0, 210},
        {{0, 4, 36, 0, 0}, 9, 9, 216},  {{0, 4, 99, 13, 9999}, 3, 3, 594 + 900},
        {{0, 4, 100, 0, 0}, 9, 8, 600},
    };
    for (const auto& [values, name_colour, value_colour, strength] : cases) {
        for (const Gear gear : kKinds) {
            const int record =
                piece_at(app, gear, add_new_gear(app, gear, first_item_of(gear), values)).record;
            EXPECT_EQ(slots_colour(app, gear, record), name_colour);
            EXPECT_EQ(slot_value_colour(app, gear, record, 0), value_colour);
            EXPECT_EQ(slots_strength(app, gear, record), strength);
        }
    }
}

TEST(Gear, RecordsBeyondTheirAreaHaveAPlaceOfTheirOwn) {
    TestGame game;
    GameLib& app = game.begin().app;
    for (int i = 0; i < place::draw_counts.count; ++i) set(app, place::draw_counts[i], 7);
    for (int stock = 0; stock < kStockPlaces; ++stock)
        set_stock_gear(app, Gear::armour, stock, 197, stock);
    for (int stock = 0; stock < kStockPlaces; ++stock)
        EXPECT_EQ(get_amr_param(app, piece_at(app, Gear::armour, kBagPlaces + stock).record,
                                gear_part::level),
                  stock);
    for (int i = 0; i < place::draw_counts.count; ++i)
        EXPECT_EQ(get(app, place::draw_counts[i]), 7);
}

TEST(Gear, BrokenRecordsAreMended) {
    TestGame game;
    GameLib& app = game.begin(6).app;
    add_new_gear(app, Gear::weapon, 70, std::array{9});
    set(app, place::worn_weapon_record[1], 151);  // no record of ours
    set(app, place::worn_weapon_record[2],
        piece_at(app, Gear::weapon, 0).record);  // somebody else's
    wep_work_err_chk(app);
    expect_in_order(app, Gear::weapon);
    EXPECT_EQ(all_pieces(app, Gear::weapon).size(), 7u);
    EXPECT_EQ(get_wep_param(app, piece_at(app, Gear::weapon, 0).record, gear_part::level), 9);
}

TEST(Gear, ListsGoByItemThenByWorth) {
    TestGame game;
    GameLib& app = game.begin(6).app;
    add_new_gear(app, Gear::weapon, 74, std::array{0, 4, 5});
    add_new_gear(app, Gear::weapon, 78);
    add_new_gear(app, Gear::weapon, 74, std::array{9});
    add_new_gear(app, Gear::weapon, 74, std::array{5});
    add_new_gear(app, Gear::weapon, 74, std::array{5});
    std::array positions{0, 1, 2, 3, 4};
    sort_gear(app, Gear::weapon, positions);
    EXPECT_EQ(positions, (std::array{1, 4, 3, 2, 0}));  // 78 stands before 74 in every list
}

// Everything a player can do with things, in any order: nothing may get lost, doubled or shared.
TEST(Gear, NothingIsLostInAHundredThousandSteps) {
    TestGame game;
    GameLib& app = game.begin(6).app;
    std::mt19937 random(7);
    const auto pick = [&](int count) {
        return static_cast<int>(random() % static_cast<unsigned>(count));
    };
    std::map<Gear, Owned> owned;
    for (const Gear gear : kKinds) owned[gear] = all_owned(app, gear);

    for (int step = 0; step < 100'000; ++step) {
        const Gear gear = kKinds[pick(2)];
        const int slot = static_cast<int>(gear), character = pick(6), level = pick(100);
        const int position = pick(10) ? pick(kBagPlaces) : kWornFrom + character;
        const Piece piece = piece_at(app, gear, position);
        const auto mine = owned[gear].find(
            {piece.item, get_gear_param(app, gear, piece.record, gear_part::level)});
        const auto is_there = [&] { return piece.item >= 0; };
        switch (pick(9)) {
            case 0:
            case 1: {  // find or buy
                const int item = first_item_of(gear) + pick(59);
                if (add_new_gear(app, gear, item, std::array{level}) >= 0)
                    owned[gear].emplace(item, level);
                break;
            }
            case 2:  // sell
                if (!is_there() || position >= kBagPlaces) break;
                discard_gear(app, gear, std::array{position});
                owned[gear].erase(mine);
                hen_gold_add(app, gear_price(piece.item, level));
                break;
            case 3:  // enhance
                if (!is_there()) break;
                set_gear_param(app, gear, piece.record, gear_part::level, level);
                owned[gear].erase(mine);
                owned[gear].emplace(piece.item, level);
                hen_gold_add(app, -level * 10'000);
                break;
            case 4:
                if (is_there())
                    item_soubi_sub(app, slot, packed_gear(piece.item, piece.record), character);
                break;
            case 5:
                item_soubi_sub(app, slot, kTakeOff, character);
                break;
            case 6: {
                const int accessory = 256 + pick(65);
                AddItem(app, accessory, pick(40) - 10);
                item_soubi_sub(app, 2 + pick(2), pick(3) ? accessory : kTakeOff, character);
                ASSERT_LE(get_have_item_num(app, accessory), kMostOfAnItem);
                break;
            }
            case 7:  // somebody changes places, leaves or comes back
                ChangeJinkeiNarabiPos(app, 0, pick(18), pick(18));
                set(app, place::party_slots[5], pick(2) ? -1 : GetJinkeiPosChr(app, 0, 5));
                hen_player_reset(app);
                break;
            default:
                if (pick(50) == 0) saikyou_soubi_set(app, character);
                break;
        }
        if (step % 100 != 0) continue;
        for (const Gear kind : kKinds) {
            expect_in_order(app, kind);
            ASSERT_EQ(all_owned(app, kind), owned[kind]) << "step " << step;
        }
        if (HasFatalFailure()) FAIL() << "step " << step;
        ASSERT_TRUE(get(app, place::gold) >= 0 && get(app, place::gold) <= 99'999'999);
    }
}

TEST(Gear, TheBestIsWhatTryingEverythingFinds) {
    TestGame game;
    GameLib& app = game.begin(6).app;
    std::mt19937 random(3);
    for (int i = 0; i < 60; ++i) {
        add_new_gear(app, Gear::weapon, 66 + static_cast<int>(random() % 131),
                     std::array{static_cast<int>(random() % 50)});
        add_new_gear(app, Gear::armour, 197 + static_cast<int>(random() % 59),
                     std::array{static_cast<int>(random() % 50)});
    }
    for (int c = 0; c < 6; ++c) {
        const Owned before = all_owned(app, Gear::weapon);
        const int accessory = GetCharaAce2(app, c);
        saikyou_soubi_set(app, c);
        EXPECT_EQ(all_owned(app, Gear::weapon), before);
        EXPECT_EQ(GetCharaAce2(app, c), accessory);
        EXPECT_EQ(chr_para_get(app, c, StatValue::hp), chr_para_get(app, c, StatValue::max_hp));

        for (const Gear gear : kKinds) {
            const int index = gear == Gear::weapon ? 2 : 3;
            const int chosen = GetCharaStatus(app, c)[static_cast<std::size_t>(index)];
            for (int i = 0; i < kBagPlaces; ++i) {
                const Piece piece = piece_at(app, gear, i);
                if (piece.item < 0 || !CanSoubiChara(c, piece.item) ||
                    encountSoubiCheck(app, piece.item, c))
                    continue;
                const auto tried = status_with(app, static_cast<int>(gear),
                                               packed_gear(piece.item, piece.record), c);
                EXPECT_LE(tried[static_cast<std::size_t>(index)], chosen)
                    << "character " << c << ", item " << piece.item;
            }
        }
    }
}
